using System.Runtime.InteropServices;
using Silk.NET.OpenGL;

namespace Engine;

/// <summary>What every shader knows: where one looks from, the light, the mist, the weather and the time. It is the block `View` in pieces/common.glsl.</summary>
[StructLayout(LayoutKind.Sequential)]
unsafe struct ViewBlock
{
    const float Round = MathF.Tau * 600;             // seconds: the shaders' waves swing in hundredths, so all of them begin anew here

    static GpuStream? stream;

    static ViewBlock() => Statics.OnReset(() => stream = null);

    public Matrix4x4 ToClip;
    public Vector4 Eye, Ahead, Side, Up, Sun, Key, Shade, SkyLight, Rim, Fog, Haze, Weather;

    internal ViewBlock(View view)
    {
        static Vector4 Of(Color c) => new(c.R, c.G, c.B, c.A);
        bool isFoggy = Surroundings.Fog && !view.IsFlat;
        ToClip = view.ToClip;
        (Eye, Ahead) = (new(view.Eye, view.IsFlat ? 1 : 0), new(view.Ahead, 0));
        (Side, Up) = (new(view.Right * view.Wide, 0), new(view.Up * view.High, 0));
        (Sun, Key, Shade) = (new(Surroundings.Sun.Unit(), 0), Of(Surroundings.Key), Of(Surroundings.Shade));
        (SkyLight, Rim) = (Of(Surroundings.SkyLight), Of(Surroundings.Rim));
        Fog = Of(Surroundings.FogColor with { A = !isFoggy ? 0 : Surroundings.FogIsLinear ? -Surroundings.FogDensity : Surroundings.FogDensity });
        Haze = new(Surroundings.FogStart, 1 / MathF.Max(Surroundings.FogEnd - Surroundings.FogStart, 1e-4f), Time.Now % Round, Time.Delta);
        Weather = new(Surroundings.Wet, Surroundings.Snow, view.Width, view.Height);
    }

    /// <summary>For all that is drawn from now on.</summary>
    internal static void Send(View view)
    {
        var it = new ViewBlock(view);
        stream ??= new(BufferTargetARB.UniformBuffer, 64 * 1024);
        int at = stream.Add(&it, sizeof(ViewBlock), 256);
        Gpu.Gl.BindBufferRange(BufferTargetARB.UniformBuffer, 0, stream.Id, at, (nuint)sizeof(ViewBlock));
    }
}
