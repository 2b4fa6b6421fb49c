using System.Globalization;
using System.Numerics;
using System.Reflection;

namespace Engine;

/// A way of drawing: a GLSL file with a short head (see shaders/lit.glsl). All files embedded in the engine's and the stage's
/// assemblies are found by their names. Also known without a picture, so that materials behave the same.
public sealed class Shader : EngineObject
{
    static readonly Dictionary<string, Shader> known = [];
    static readonly HashSet<Assembly> searched = [];

    internal enum Kind { Number, Color, Vector, Texture, Matrix }
    internal readonly record struct Slot(string Name, int Hash, Kind Kind, Vector4 Default);

    internal readonly List<Slot> Slots = [];
    internal readonly List<string> Keywords = [];
    internal int Fades;
    readonly List<(int hash, Vector4 resting)> states = [];
    int stateWord = -1;                              // among the keywords
    internal string Vertex = "", Fragment = "";
    internal Blend Blend;
    internal Cull Cull = Cull.Back;
    internal bool WritesDepth = true, TestsDepth = true;
    internal int Queue = Opaque;
    internal const int Opaque = 2000, Cutout = 2450, SeeThrough = 3000, Overlay = 4000;
    readonly Dictionary<int, GpuProgram?> programs = [];

    Shader() { }

    /// Null when no file has this name: materials then keep the shader they have.
    public static Shader? Find(string name)
    {
        if (known.TryGetValue(name, out var it)) return it;
        Search();
        return known.GetValueOrDefault(name);
    }

    internal static IReadOnlyCollection<Shader> All
    {
        get
        {
            Search();
            return known.Values;
        }
    }

    static void Search()
    {
        foreach (var assembly in AppDomain.CurrentDomain.GetAssemblies())
        {
            if (assembly.IsDynamic || !searched.Add(assembly) || assembly.FullName is not { } full) continue;
            if (full.StartsWith("System", StringComparison.Ordinal) || full.StartsWith("Microsoft", StringComparison.Ordinal)) continue;
            foreach (string file in assembly.GetManifestResourceNames())
            {
                if (!file.EndsWith(".glsl", StringComparison.Ordinal)) continue;
                using var reader = new StreamReader(assembly.GetManifestResourceStream(file)!);
                string text = reader.ReadToEnd();
                if (file.EndsWith("common.glsl", StringComparison.Ordinal)) GpuProgram.Common = text;
                else if (Read(text, file) is { } shader) known[shader.Name] = shader;
            }
        }
    }

    /// The head: one setting a line, up to [vertex]. "texture _MainTex white", "number _Gloss 0.5", "blend premultiplied", "queue 3000".
    internal static Shader? Read(string text, string file)
    {
        int vertex = text.IndexOf("[vertex]", StringComparison.Ordinal), fragment = text.IndexOf("[fragment]", StringComparison.Ordinal);
        if (vertex < 0 || fragment < vertex)
        {
            Log.Error($"The shader {file} needs a part [vertex] and after it a part [fragment]");
            return null;
        }
        var it = new Shader { Name = Path.GetFileNameWithoutExtension(file), Vertex = text[(vertex + 8)..fragment], Fragment = text[(fragment + 10)..] };
        bool hasDepth = false;
        foreach (string line in text[..vertex].Split('\n'))
        {
            string[] w = line.Split(' ', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries);
            if (w.Length < 2 || w[0].StartsWith("//", StringComparison.Ordinal)) continue;
            switch (w[0])
            {
                case "name": it.Name = string.Join(' ', w[1..]); break;
                case "keyword": it.Keywords.AddRange(w[1..]); break;
                case "when":                             // "when VEILED _Veil": the word is known while a value is not at its default
                    it.stateWord = it.Keywords.Count;
                    it.Keywords.Add(w[1]);
                    foreach (string value in w[2..]) it.states.Add((Maths.HashOf(value), it.DefaultOf(Maths.HashOf(value))));
                    break;
                case "fades": it.Fades = Maths.HashOf(w[1]); break;      // nothing is drawn when this color's opacity is 0
                case "blend":
                    it.Blend = Enum.Parse<Blend>(w[1], true);
                    if (it.Blend != Blend.None) { it.Queue = SeeThrough; it.WritesDepth = hasDepth && it.WritesDepth; }
                    break;
                case "cull": it.Cull = Enum.Parse<Cull>(w[1], true); break;
                case "depth":
                    hasDepth = true;
                    it.WritesDepth = w[1] == "write";
                    it.TestsDepth = w[1] != "ignore";
                    break;
                case "queue": it.Queue = int.Parse(w[1], CultureInfo.InvariantCulture); break;
                case "number" or "color" or "vector" or "texture" or "matrix":
                    var d = Vector4.Zero;
                    if (w[0] != "texture")
                        for (int i = 0; i < 4 && i + 2 < w.Length; i++) d[i] = float.Parse(w[i + 2], CultureInfo.InvariantCulture);
                    it.Slots.Add(new(w[1], Maths.HashOf(w[1]), Enum.Parse<Kind>(w[0], true), d));
                    break;
                default: Log.Error($"The shader {file} says \"{line.Trim()}\", which means nothing"); break;
            }
        }
        return it;
    }

    internal bool Has(int hash)
    {
        foreach (var slot in Slots) if (slot.Hash == hash) return true;
        return false;
    }

    internal Vector4 DefaultOf(int hash)
    {
        foreach (var slot in Slots) if (slot.Hash == hash) return slot.Default;
        return default;
    }

    /// Software renderers go through every branch for every pixel. So rare looks have a program of their own.
    internal int RareWord => stateWord < 0 ? 0 : 1 << stateWord;
    internal bool IsRare(Material material)
    {
        foreach (var (hash, resting) in states)
            if (Vector4.DistanceSquared(material.ValueOf(hash, resting), resting) > 1e-5f) return true;
        return false;
    }

    internal bool HasProgram(int keywords, bool skinned) => programs.TryGetValue(keywords << 1 | (skinned ? 1 : 0), out var it) && it is { IsValid: true };

    /// One program for each set of keywords, made when first drawn with.
    internal GpuProgram Program(int keywords, bool skinned)
    {
        int key = keywords << 1 | (skinned ? 1 : 0);
        if (programs.TryGetValue(key, out var it) && it is { IsValid: true }) return it;
        return programs[key] = new GpuProgram(this, keywords, skinned);
    }
}
