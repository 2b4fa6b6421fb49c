using System.Globalization;
using System.Reflection;

namespace Engine;

/// <summary>A GLSL file with a short header (see shaders/lit.glsl). All files embedded in the assemblies of the engine and the stage are found by
/// name; shared code lies in shaders/includes. Also loaded in runs without graphics, so that materials behave the same.</summary>
public sealed class Shader : EngineObject
{
    static readonly Dictionary<string, Shader> all = [];
    static readonly Dictionary<string, string> includes = [];
    static readonly HashSet<Assembly> searched = [];

    internal enum UniformType { Float, Color, Vector, Texture, Matrix }
    internal readonly record struct Uniform(string Name, int Hash, UniformType Type, Vector4 Default);

    internal readonly List<Uniform> Uniforms = [];
    internal readonly List<string> Keywords = [];
    internal int OpacityProperty;
    internal string? AlternateShader;                // its materials switch to this shader at times
    internal string? SecondPass;                     // draws the same objects a second time
    internal int VertexTintProperty, VertexGlowProperty;  // properties stored per vertex in a DynamicBatch
    internal bool UsesVertexOpacity => OpacityProperty != 0 && OpacityProperty == VertexTintProperty;  // meshes whose vertices all have opacity 0 are skipped
    readonly List<(int hash, Vector4 defaultValue)> rareValues = [];
    int rareKeyword = -1;                            // index in Keywords
    internal int WetKeyword;                         // bit of the keyword for rain
    internal string VertexSource = "", FragmentSource = "";
    internal BlendMode Blend;
    internal CullMode Cull = CullMode.Back;
    internal bool TestsDepth = true;
    bool? writesDepth;
    int? queue;
    internal const int Opaque = 2000, Transparent = 3000;
    readonly Dictionary<int, GpuProgram?> programs = [];
    int lastUsedFrame;

    Shader() { }

    /// <summary>Blended shaders write no depth and are drawn after the rest, unless their file says otherwise.</summary>
    internal bool WritesDepth => writesDepth ?? Blend == BlendMode.None;
    internal int Queue => queue ?? (Blend == BlendMode.None ? Opaque : Transparent);

    /// <summary>Null when no file has this name: materials then keep the shader they have.</summary>
    public static Shader? Find(string name)
    {
        if (all.TryGetValue(name, out var it)) return it;
        LoadEmbedded();
        return all.GetValueOrDefault(name);
    }

    internal static IReadOnlyCollection<Shader> All
    {
        get
        {
            LoadEmbedded();
            return all.Values;
        }
    }

    internal static void LoadEmbedded()
    {
        var found = new List<(string file, string text)>();
        foreach (var assembly in AppDomain.CurrentDomain.GetAssemblies())
        {
            if (assembly.IsDynamic || !searched.Add(assembly) || assembly.FullName is not { } fullName) continue;
            if (fullName.StartsWith("System", StringComparison.Ordinal) || fullName.StartsWith("Microsoft", StringComparison.Ordinal)) continue;
            foreach (string file in assembly.GetManifestResourceNames())
            {
                if (!file.EndsWith(".glsl", StringComparison.Ordinal)) continue;
                using var reader = new StreamReader(assembly.GetManifestResourceStream(file)!);
                string text = reader.ReadToEnd();
                int include = file.IndexOf(".includes.", StringComparison.Ordinal);
                if (include < 0) found.Add((file, text));
                else includes[file[(include + 10)..^5]] = text;
            }
        }
        GpuProgram.CommonSource = includes.GetValueOrDefault("common", "");
        foreach (var (file, text) in found)
        {
            var shader = new Shader { Name = file };
            shader.Parse(text);
            if (shader.VertexSource == "" || shader.FragmentSource == "") Log.Error($"The shader {file} needs a part [vertex] and after it a part [fragment]");
            else if (!all.TryAdd(shader.Name, shader)) Log.Error($"There are two shaders with the name \"{shader.Name}\"; {file} is left out");
        }
    }

    // The header has one setting per line: "texture _MainTex", "float _Gloss 0.5", "blend premultiplied", "queue 3000". "include text" adds the
    // file includes/text.glsl: its settings, and its code before this file's own.
    void Parse(string text)
    {
        int end = text.Length, fragment = text.IndexOf("[fragment]", StringComparison.Ordinal), vertex = text.IndexOf("[vertex]", StringComparison.Ordinal);
        int headerEnd = vertex >= 0 ? vertex : fragment >= 0 ? fragment : end;
        foreach (string line in text[..headerEnd].Split('\n'))
        {
            string[] words = line.Split(' ', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries);
            if (words.Length >= 2 && !words[0].StartsWith("//", StringComparison.Ordinal)) ParseSetting(words);
        }
        if (vertex >= 0) VertexSource += text[(vertex + 8)..(fragment >= 0 ? fragment : end)];
        if (fragment >= 0) FragmentSource += text[(fragment + 10)..];
    }

    void ParseSetting(string[] words)
    {
        switch (words[0])
        {
            case "name": Name = string.Join(' ', words[1..]); break;
            case "include":
                if (includes.TryGetValue(words[1], out string? included)) Parse(included);
                else Log.Error($"The shader \"{Name}\" includes \"{words[1]}\", but there is no such file in shaders/includes");
                break;
            case "keyword" when words is [_, _, "when", "raining"]:
                WetKeyword = 1 << Keywords.Count;
                Keywords.Add(words[1]);
                break;
            case "keyword" when words is [_, _, "when", ..]:  // "keyword SPECIAL when _Effects": defined while a value differs from its default
                rareKeyword = Keywords.IndexOf(words[1]);
                if (rareKeyword < 0)
                {
                    rareKeyword = Keywords.Count;
                    Keywords.Add(words[1]);
                }
                foreach (string value in words[3..]) rareValues.Add((Maths.HashOf(value), DefaultOf(Maths.HashOf(value))));
                break;
            case "keyword": Keywords.AddRange(words[1..]); break;  // defined by Material.SetKeyword
            case "opacity": OpacityProperty = Maths.HashOf(words[1]); break;  // nothing is drawn when this color's opacity is 0
            case "alternate": AlternateShader = string.Join(' ', words[1..]); break;  // "alternate Velmora/Plants Fading"
            case "second-pass": SecondPass = string.Join(' ', words[1..]); break;  // "second-pass Velmora/Road Rim"
            case "per-vertex":                               // "per-vertex _Color _Glow": objects that differ only in these share a draw call
                VertexTintProperty = Maths.HashOf(words[1]);
                if (words.Length > 2) VertexGlowProperty = Maths.HashOf(words[2]);
                break;
            case "blend": Blend = Enum.Parse<BlendMode>(words[1], true); break;
            case "cull": Cull = Enum.Parse<CullMode>(words[1], true); break;
            case "depth":
                writesDepth = words[1] == "write";
                TestsDepth = words[1] != "ignore";
                break;
            case "queue": queue = int.Parse(words[1], CultureInfo.InvariantCulture); break;
            case "float" or "color" or "vector" or "texture" or "matrix":
                var d = Vector4.Zero;
                if (words[0] != "texture")
                    for (int i = 0; i < 4 && i + 2 < words.Length; i++) d[i] = float.Parse(words[i + 2], CultureInfo.InvariantCulture);
                Uniforms.Add(new(words[1], Maths.HashOf(words[1]), Enum.Parse<UniformType>(words[0], true), d));
                break;
            default: Log.Error($"The shader \"{Name}\" has an unknown setting: \"{string.Join(' ', words)}\""); break;
        }
    }

    internal bool Has(int hash)
    {
        foreach (var uniform in Uniforms) if (uniform.Hash == hash) return true;
        return false;
    }

    internal Vector4 DefaultOf(int hash)
    {
        foreach (var uniform in Uniforms) if (uniform.Hash == hash) return uniform.Default;
        return default;
    }

    /// <summary>Software renderers evaluate every branch for every pixel, so rare looks have a program of their own.</summary>
    internal int RareKeyword => rareKeyword < 0 ? 0 : 1 << rareKeyword;
    internal int WeatherKeyword => SceneEnvironment.Wetness > 0.3f ? WetKeyword : 0;
    internal bool IsRare(Material material)
    {
        foreach (var (hash, defaultValue) in rareValues)
            if (Vector4.DistanceSquared(material.ValueOf(hash, defaultValue), defaultValue) > 1e-5f) return true;
        return false;
    }

    internal bool HasProgram(int keywords, int bonesPerVertex) => programs.TryGetValue(keywords << 3 | bonesPerVertex, out var it) && it is { IsValid: true };

    /// <summary>Returns the program for a set of keywords and a number of bones per vertex. It is created on first use.</summary>
    internal GpuProgram GetProgram(int keywords, int bonesPerVertex)
    {
        lastUsedFrame = Time.Frame;
        int key = keywords << 3 | bonesPerVertex;
        if (programs.TryGetValue(key, out var it) && it is { IsValid: true }) return it;
        return programs[key] = new GpuProgram(this, keywords, bonesPerVertex);
    }

    /// <summary>Frees the programs of shaders not used for this many frames: a software renderer keeps a megabyte for each.</summary>
    internal static void FreeUnused(int frames)
    {
        foreach (var shader in all.Values)
        {
            if (Time.Frame - shader.lastUsedFrame <= frames) continue;
            foreach (var it in shader.programs.Values) it?.Free();
            shader.programs.Clear();
        }
    }
}
