using System.Text;
using Silk.NET.OpenGL;

namespace Engine;

/// <summary>A compiled shader, with the locations of its uniforms looked up once.</summary>
sealed unsafe class GpuProgram
{
    internal static string CommonSource = "";
    internal const int MaxBones = 128;
    internal static int LastCreatedFrame { get; private set; }

    readonly record struct UniformBinding(int Location, int TilingLocation, int Unit, int Hash, Shader.UniformType Type, Vector4 Default, Vector4? NeutralValue);
    readonly UniformBinding[] uniforms = [];
    readonly int generation;
    ulong lastHash;

    internal uint Id { get; }
    internal bool IsValid => generation == Gpu.Generation && Gpu.IsInitialized;

    internal GpuProgram(Shader shader, int keywords, int bonesPerVertex)
    {
        generation = Gpu.Generation;
        LastCreatedFrame = Time.Frame;
        var header = new StringBuilder("#version 330 core\n");
        for (int i = 0; i < shader.Keywords.Count; i++)
            if ((keywords >> i & 1) != 0) header.Append("#define ").Append(shader.Keywords[i]).Append('\n');
        string skinned = bonesPerVertex > 0 ? $"#define SKINNED {bonesPerVertex}\n" : "";
        header.Append(skinned);
        foreach (var uniform in shader.Uniforms)
        {
            string type = uniform.Type switch { Shader.UniformType.Float => "float", Shader.UniformType.Texture => "sampler2D",
                Shader.UniformType.Matrix => "mat4", _ => "vec4" };
            header.Append("uniform ").Append(type).Append(' ').Append(uniform.Name).Append(";\n");
            if (uniform.Type == Shader.UniformType.Texture) header.Append("uniform vec4 ").Append(uniform.Name).Append("_ST;\n");
        }
        uint id = Link(Gpu.Gl, shader.Name, $"{header}#define VERTEX\n{CommonSource}\n#line 1\n{shader.VertexSource}",
            $"{header}{CommonSource}\n#line 1\n{shader.FragmentSource}");
        if (id == 0)
            id = Link(Gpu.Gl, "missing",
                $"#version 330 core\n{skinned}#define VERTEX\n{CommonSource}\nvoid main() {{ transformVertex(); gl_Position = toClipSpace(worldPosition); }}",
                "#version 330 core\nout vec4 fragColor; void main() { fragColor = vec4(1, 0, 1, 1); }");
        Id = id;
        var gl = Gpu.Gl;
        uint block = gl.GetUniformBlockIndex(id, "View");
        if (block != uint.MaxValue) gl.UniformBlockBinding(id, block, 0);
        block = gl.GetUniformBlockIndex(id, "Bones");
        if (block != uint.MaxValue) gl.UniformBlockBinding(id, block, 1);

        var bindings = new List<UniformBinding>();
        int unit = 0;
        Gpu.UseProgram(id);
        foreach (var uniform in shader.Uniforms)
        {
            int location = gl.GetUniformLocation(id, uniform.Name);
            int tiling = uniform.Type == Shader.UniformType.Texture ? gl.GetUniformLocation(id, uniform.Name + "_ST") : -1;
            if (location < 0 && tiling < 0) continue;                      // some shaders only use the offset of a texture that they never read
            bindings.Add(new(location, tiling, unit, uniform.Hash, uniform.Type, uniform.Default,
                uniform.Hash == shader.VertexTintProperty ? Vector4.One : uniform.Hash == shader.VertexGlowProperty ? Vector4.Zero : null));
            if (uniform.Type == Shader.UniformType.Texture) gl.Uniform1(location, unit++);
        }
        uniforms = [.. bindings];
    }

    internal static uint Link(GL gl, string name, string vertex, string fragment)
    {
        uint id = gl.CreateProgram();
        string errors = "";
        Span<uint> parts = [gl.CreateShader(ShaderType.VertexShader), gl.CreateShader(ShaderType.FragmentShader)];
        foreach (uint part in parts)
        {
            var (kind, text) = part == parts[0] ? (ShaderType.VertexShader, vertex) : (ShaderType.FragmentShader, fragment);
            gl.ShaderSource(part, text);
            gl.CompileShader(part);
            if (gl.GetShader(part, ShaderParameterName.CompileStatus) == 0) errors += $"{kind}: {gl.GetShaderInfoLog(part)}";
            gl.AttachShader(id, part);
            gl.DeleteShader(part);
        }
        if (errors == "")
        {
            gl.LinkProgram(id);
            if (gl.GetProgram(id, ProgramPropertyARB.LinkStatus) != 0)
            {
                foreach (uint part in parts) gl.DetachShader(id, part);      // otherwise the driver keeps the parsed source: half a megabyte each
                return id;
            }
            errors = gl.GetProgramInfoLog(id);
        }
        Log.Error($"Shader \"{name}\" cannot be compiled: {errors.Trim()}");
        gl.DeleteProgram(id);
        return 0;
    }

    internal void Free()
    {
        if (!IsValid) return;
        Gpu.UseProgram(0);
        Gpu.Gl.DeleteProgram(Id);
    }

    /// <summary>Sets the material's values, unless they are already set. mainTexture replaces its own. isBatched: the vertices contain tint and glow.</summary>
    internal void Apply(Material material, Texture? mainTexture = null, bool isBatched = false)
    {
        Gpu.UseProgram(Id);
        ulong hash = isBatched ? material.BatchHash : material.StateHash;
        bool isUnchanged = lastHash == hash;
        lastHash = mainTexture is not { Exists: true } ? hash : 0;
        var gl = Gpu.Gl;
        foreach (ref readonly var p in uniforms.AsSpan())
        {
            switch (p.Type)
            {
                case Shader.UniformType.Texture:
                    var texture = mainTexture is { Exists: true } && p.Hash == Material.MainTexture ? mainTexture : material.TextureOf(p.Hash);
                    (texture is null || texture.IsDestroyed ? Texture.White : texture).Bind(p.Unit);
                    if (isUnchanged || p.TilingLocation < 0) break;
                    var st = material.TilingOf(p.Hash);
                    gl.Uniform4(p.TilingLocation, st.X, st.Y, st.Z, st.W);
                    break;
                case Shader.UniformType.Matrix:
                    if (isUnchanged) break;
                    var m = material.MatrixOf(p.Hash);
                    gl.UniformMatrix4(p.Location, 1, false, (float*)&m);
                    break;
                case Shader.UniformType.Float:
                    if (!isUnchanged) gl.Uniform1(p.Location, (isBatched && p.NeutralValue is { } none ? none : material.ValueOf(p.Hash, p.Default)).X);
                    break;
                default:
                    if (isUnchanged) break;
                    var v = isBatched && p.NeutralValue is { } white ? white : material.ValueOf(p.Hash, p.Default);
                    if (p.Type == Shader.UniformType.Color) v = Vector4.Clamp(v, Vector4.Zero, Vector4.One);
                    gl.Uniform4(p.Location, v.X, v.Y, v.Z, v.W);
                    break;
            }
        }
    }
}
