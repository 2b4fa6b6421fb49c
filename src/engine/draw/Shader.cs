using System.Globalization;
using System.Reflection;

namespace Engine;

/// <summary>A way of drawing: a GLSL file with a short head (see shaders/lit.glsl). All files embedded in the engine's and the stage's
/// assemblies are found by their names; what several of them need is a piece (see shaders/pieces). Also known without a picture, so that materials behave
/// the same.</summary>
public sealed class Shader : EngineObject
{
    static readonly Dictionary<string, Shader> known = [];
    static readonly Dictionary<string, string> pieces = [];
    static readonly HashSet<Assembly> searched = [];

    internal enum Kind { Number, Color, Vector, Texture, Matrix }
    internal readonly record struct Slot(string Name, int Hash, Kind Kind, Vector4 Default);

    internal readonly List<Slot> Slots = [];
    internal readonly List<string> Keywords = [];
    internal int Fades;
    internal string? Later;                          // what its materials are drawn with at other times
    internal string? Again;                          // what its things are drawn with a second time
    internal int Ink, Glow;                          // of these the corners of short-lived things know themselves
    internal bool HidesClear => Fades != 0 && Fades == Ink;            // nothing is drawn either where the corners' own opacity is 0
    readonly List<(int hash, Vector4 resting)> states = [];
    int stateWord = -1;                              // among the keywords
    internal int WetWord;                            // the same for rain
    internal string Vertex = "", Fragment = "";
    internal Blend Blend;
    internal Cull Cull = Cull.Back;
    internal bool TestsDepth = true;
    bool? writesDepth;
    int? queue;
    internal const int Opaque = 2000, SeeThrough = 3000;
    readonly Dictionary<int, GpuProgram?> programs = [];
    int seen;                                        // the frame that drew with it last

    Shader() { }

    /// <summary>what blends leaves no depth behind and comes after the rest, unless its file says otherwise</summary>
    internal bool WritesDepth => writesDepth ?? Blend == Blend.None;
    internal int Queue => queue ?? (Blend == Blend.None ? Opaque : SeeThrough);

    /// <summary>Null when no file has this name: materials then keep the shader they have.</summary>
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

    internal static void Search()
    {
        var found = new List<(string file, string text)>();
        foreach (var assembly in AppDomain.CurrentDomain.GetAssemblies())
        {
            if (assembly.IsDynamic || !searched.Add(assembly) || assembly.FullName is not { } full) continue;
            if (full.StartsWith("System", StringComparison.Ordinal) || full.StartsWith("Microsoft", StringComparison.Ordinal)) continue;
            foreach (string file in assembly.GetManifestResourceNames())
            {
                if (!file.EndsWith(".glsl", StringComparison.Ordinal)) continue;
                using var reader = new StreamReader(assembly.GetManifestResourceStream(file)!);
                string text = reader.ReadToEnd();
                int piece = file.IndexOf(".pieces.", StringComparison.Ordinal);
                if (piece < 0) found.Add((file, text));
                else pieces[file[(piece + 8)..^5]] = text;
            }
        }
        GpuProgram.Common = pieces.GetValueOrDefault("common", "");
        foreach (var (file, text) in found)
        {
            var shader = new Shader { Name = file };
            shader.Read(text);
            if (shader.Vertex == "" || shader.Fragment == "") Log.Error($"The shader {file} needs a part [vertex] and after it a part [fragment]");
            else if (!known.TryAdd(shader.Name, shader)) Log.Error($"There are two shaders with the name \"{shader.Name}\"; {file} is left out");
        }
    }

    // The head has one setting a line: "texture _MainTex", "number _Gloss 0.5", "blend premultiplied", "queue 3000". "with letters"
    // takes over all that the file pieces/letters.glsl holds: its settings, and its code before this file's own.
    void Read(string text)
    {
        int end = text.Length, fragment = text.IndexOf("[fragment]", StringComparison.Ordinal), vertex = text.IndexOf("[vertex]", StringComparison.Ordinal);
        int code = vertex >= 0 ? vertex : fragment >= 0 ? fragment : end;
        foreach (string line in text[..code].Split('\n'))
        {
            string[] w = line.Split(' ', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries);
            if (w.Length >= 2 && !w[0].StartsWith("//", StringComparison.Ordinal)) Set(w);
        }
        if (vertex >= 0) Vertex += text[(vertex + 8)..(fragment >= 0 ? fragment : end)];
        if (fragment >= 0) Fragment += text[(fragment + 10)..];
    }

    void Set(string[] w)
    {
        switch (w[0])
        {
            case "name": Name = string.Join(' ', w[1..]); break;
            case "with":
                if (pieces.TryGetValue(w[1], out string? piece)) Read(piece);
                else Log.Error($"The shader \"{Name}\" wants the piece \"{w[1]}\", which does not exist");
                break;
            case "keyword": Keywords.AddRange(w[1..]); break;
            case "when":                                     // "when VEILED _Veil": the word is known while a value is not at its default
                stateWord = Keywords.IndexOf(w[1]);
                if (stateWord < 0)
                {
                    stateWord = Keywords.Count;
                    Keywords.Add(w[1]);
                }
                foreach (string value in w[2..]) states.Add((Maths.HashOf(value), DefaultOf(Maths.HashOf(value))));
                break;
            case "wet":                                      // "wet RINGS": the word is known while it rains
                WetWord = 1 << Keywords.Count;
                Keywords.Add(w[1]);
                break;
            case "fades": Fades = Maths.HashOf(w[1]); break;         // nothing is drawn when this color's opacity is 0
            case "later": Later = string.Join(' ', w[1..]); break;      // "later Velmora/Plants Fading"
            case "again": Again = string.Join(' ', w[1..]); break;      // "again Velmora/Road Rim"
            case "corners":                                  // "corners _Color _Glow": things that differ only there are drawn at once
                Ink = Maths.HashOf(w[1]);
                if (w.Length > 2) Glow = Maths.HashOf(w[2]);
                break;
            case "blend": Blend = Enum.Parse<Blend>(w[1], true); break;
            case "cull": Cull = Enum.Parse<Cull>(w[1], true); break;
            case "depth":
                writesDepth = w[1] == "write";
                TestsDepth = w[1] != "ignore";
                break;
            case "queue": queue = int.Parse(w[1], CultureInfo.InvariantCulture); break;
            case "number" or "color" or "vector" or "texture" or "matrix":
                var d = Vector4.Zero;
                if (w[0] != "texture")
                    for (int i = 0; i < 4 && i + 2 < w.Length; i++) d[i] = float.Parse(w[i + 2], CultureInfo.InvariantCulture);
                Slots.Add(new(w[1], Maths.HashOf(w[1]), Enum.Parse<Kind>(w[0], true), d));
                break;
            default: Log.Error($"The shader \"{Name}\" says \"{string.Join(' ', w)}\", which means nothing"); break;
        }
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

    /// <summary>Software renderers go through every branch for every pixel. So rare looks have a program of their own.</summary>
    internal int RareWord => stateWord < 0 ? 0 : 1 << stateWord;
    internal int WeatherWord => Surroundings.Wet > 0.3f ? WetWord : 0;
    internal bool IsRare(Material material)
    {
        foreach (var (hash, resting) in states)
            if (Vector4.DistanceSquared(material.ValueOf(hash, resting), resting) > 1e-5f) return true;
        return false;
    }

    internal bool HasProgram(int keywords, int holds) => programs.TryGetValue(keywords << 3 | holds, out var it) && it is { IsValid: true };

    /// <summary>One program for each set of keywords and number of bones that hold a point, made when first drawn with.</summary>
    internal GpuProgram Program(int keywords, int holds)
    {
        seen = Time.Frame;
        int key = keywords << 3 | holds;
        if (programs.TryGetValue(key, out var it) && it is { IsValid: true }) return it;
        return programs[key] = new GpuProgram(this, keywords, holds);
    }

    /// <summary>Those not drawn with for so many frames lose their programs: a software renderer keeps a megabyte for each.</summary>
    internal static void ForgetUnseen(int frames)
    {
        foreach (var shader in known.Values)
        {
            if (Time.Frame - shader.seen <= frames) continue;
            foreach (var it in shader.programs.Values) it?.Free();
            shader.programs.Clear();
        }
    }
}
