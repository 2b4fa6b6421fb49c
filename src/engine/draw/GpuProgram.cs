using System.Text;
using Silk.NET.OpenGL;

namespace Engine;

/// <summary>A shader as the graphics driver knows it, with the places of its properties looked up once.</summary>
sealed unsafe class GpuProgram
{
    internal static string Common = "";
    internal const int BonesMost = 128;
    internal static int LatestMade { get; private set; }         // in which frame

    readonly record struct Place(int Location, int Tiling, int Unit, int Hash, Shader.Kind Kind, Vector4 Default, Vector4? InCorners);
    readonly Place[] places = [];
    readonly int born;
    ulong last;

    internal uint Id { get; }
    internal bool IsValid => born == Gpu.Age && Gpu.IsUp;

    internal GpuProgram(Shader shader, int keywords, int holds)
    {
        born = Gpu.Age;
        LatestMade = Time.Frame;
        var head = new StringBuilder("#version 330 core\n");
        for (int i = 0; i < shader.Keywords.Count; i++)
            if ((keywords >> i & 1) != 0) head.Append("#define ").Append(shader.Keywords[i]).Append('\n');
        string skinned = holds > 0 ? $"#define SKINNED {holds}\n" : "";
        head.Append(skinned);
        foreach (var slot in shader.Slots)
        {
            string type = slot.Kind switch { Shader.Kind.Number => "float", Shader.Kind.Texture => "sampler2D", Shader.Kind.Matrix => "mat4", _ => "vec4" };
            head.Append("uniform ").Append(type).Append(' ').Append(slot.Name).Append(";\n");
            if (slot.Kind == Shader.Kind.Texture) head.Append("uniform vec4 ").Append(slot.Name).Append("_ST;\n");
        }
        uint id = Link(Gpu.Gl, shader.Name, $"{head}#define VERTEX\n{Common}\n#line 1\n{shader.Vertex}", $"{head}{Common}\n#line 1\n{shader.Fragment}");
        if (id == 0)
            id = Link(Gpu.Gl, "missing", "#version 330 core\n" + skinned + $"#define VERTEX\n{Common}\nvoid main() {{ place(); gl_Position = seen(at); }}",
                "#version 330 core\nout vec4 o; void main() { o = vec4(1, 0, 1, 1); }");
        Id = id;
        var gl = Gpu.Gl;
        uint block = gl.GetUniformBlockIndex(id, "View");
        if (block != uint.MaxValue) gl.UniformBlockBinding(id, block, 0);
        block = gl.GetUniformBlockIndex(id, "Bones");
        if (block != uint.MaxValue) gl.UniformBlockBinding(id, block, 1);

        var found = new List<Place>();
        int unit = 0;
        Gpu.Use(id);
        foreach (var slot in shader.Slots)
        {
            int location = gl.GetUniformLocation(id, slot.Name);
            int tiling = slot.Kind == Shader.Kind.Texture ? gl.GetUniformLocation(id, slot.Name + "_ST") : -1;
            if (location < 0 && tiling < 0) continue;                      // some move a pattern of their own by the offset of a picture that they never read
            found.Add(new(location, tiling, unit, slot.Hash, slot.Kind, slot.Default,
                slot.Hash == shader.Ink ? Vector4.One : slot.Hash == shader.Glow ? Vector4.Zero : null));
            if (slot.Kind == Shader.Kind.Texture) gl.Uniform1(location, unit++);
        }
        places = [.. found];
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
                foreach (uint part in parts) gl.DetachShader(id, part);      // else the driver keeps what it parsed: half a megabyte each
                return id;
            }
            errors = gl.GetProgramInfoLog(id);
        }
        Log.Error($"The shader \"{name}\" was refused by the graphics driver: {errors.Trim()}");
        gl.DeleteProgram(id);
        return 0;
    }

    internal void Free()
    {
        if (!IsValid) return;
        Gpu.Use(0);
        Gpu.Gl.DeleteProgram(Id);
    }

    /// <summary>Hands over the material's values, unless they are the ones that were there already. Bare: the corners have their share.</summary>
    internal void Take(Material material, Texture? instead = null, bool isBare = false)
    {
        Gpu.Use(Id);
        ulong look = isBare ? material.BareLook : material.Look;
        bool same = last == look;
        last = instead is not { Exists: true } ? look : 0;
        var gl = Gpu.Gl;
        foreach (ref readonly var p in places.AsSpan())
        {
            switch (p.Kind)
            {
                case Shader.Kind.Texture:
                    var texture = instead is { Exists: true } && p.Hash == Material.MainTexture ? instead : material.TextureOf(p.Hash);
                    (texture is null || texture.IsGone ? Texture.White : texture).Bind(p.Unit);
                    if (same || p.Tiling < 0) break;
                    var st = material.TilingOf(p.Hash);
                    gl.Uniform4(p.Tiling, st.X, st.Y, st.Z, st.W);
                    break;
                case Shader.Kind.Matrix:
                    if (same) break;
                    var m = material.MatrixOf(p.Hash);
                    gl.UniformMatrix4(p.Location, 1, false, (float*)&m);
                    break;
                case Shader.Kind.Number:
                    if (!same) gl.Uniform1(p.Location, (isBare && p.InCorners is { } none ? none : material.ValueOf(p.Hash, p.Default)).X);
                    break;
                default:
                    if (same) break;
                    var v = isBare && p.InCorners is { } white ? white : material.ValueOf(p.Hash, p.Default);
                    if (p.Kind == Shader.Kind.Color) v = Vector4.Clamp(v, Vector4.Zero, Vector4.One);
                    gl.Uniform4(p.Location, v.X, v.Y, v.Z, v.W);
                    break;
            }
        }
    }
}
