using System.Runtime.InteropServices;
using Silk.NET.OpenGL;

namespace Engine;

/// <summary>Uniforms of all shaders: camera, light, fog, weather and time. Matches the block `View` in includes/common.glsl.</summary>
[StructLayout(LayoutKind.Sequential)]
unsafe struct ViewUniforms
{
    const float TimePeriod = MathF.Tau * 600;        // seconds: shader waves have frequencies in hundredths, so all of them repeat here

    static StreamBuffer? stream;

    static ViewUniforms() => Statics.OnReset(() => stream = null);

    public Matrix4x4 ViewProjection;
    public Vector4 Eye, ViewForward, ViewRight, ViewUp, SunDirection, SunLight, AmbientLight, SkyLight, RimLight, Fog, FogRange, Weather;

    internal ViewUniforms(View view)
    {
        static Vector4 ToVector4(Color c) => new(c.R, c.G, c.B, c.A);
        bool isFoggy = SceneEnvironment.HasFog && !view.IsOrthographic;
        ViewProjection = view.ViewProjection;
        (Eye, ViewForward) = (new(view.Eye, view.IsOrthographic ? 1 : 0), new(view.Forward, 0));
        (ViewRight, ViewUp) = (new(view.Right * view.HalfWidth, 0), new(view.Up * view.HalfHeight, 0));
        (SunDirection, SunLight, AmbientLight) =
            (new(SceneEnvironment.SunDirection.Normalized(), 0), ToVector4(SceneEnvironment.SunLight), ToVector4(SceneEnvironment.AmbientLight));
        (SkyLight, RimLight) = (ToVector4(SceneEnvironment.SkyLight), ToVector4(SceneEnvironment.RimLight));
        Fog = ToVector4(SceneEnvironment.FogColor with
            { A = !isFoggy ? 0 : SceneEnvironment.FogIsLinear ? -SceneEnvironment.FogDensity : SceneEnvironment.FogDensity });
        FogRange = new(SceneEnvironment.FogStart, 1 / MathF.Max(SceneEnvironment.FogEnd - SceneEnvironment.FogStart, 1e-4f), Time.Now % TimePeriod, Time.Delta);
        Weather = new(SceneEnvironment.Wetness, SceneEnvironment.Snow, view.Width, view.Height);
    }

    /// <summary>Applies to everything drawn from now on.</summary>
    internal static void Upload(View view)
    {
        var it = new ViewUniforms(view);
        stream ??= new(BufferTargetARB.UniformBuffer, 64 * 1024);
        int at = stream.Add(&it, sizeof(ViewUniforms), 256);
        Gpu.Gl.BindBufferRange(BufferTargetARB.UniformBuffer, 0, stream.Id, at, (nuint)sizeof(ViewUniforms));
    }
}
