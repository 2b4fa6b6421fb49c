using System.Diagnostics;
using System.Runtime.CompilerServices;

namespace Engine;

/// <summary>Pictures that a load in mid-game brings: workers unpack them, then they go to the graphics memory, a few a frame. So nothing halts when they are
/// first seen.</summary>
static class Arrivals
{
    const double Most = 5, MostCovered = 20;                                              // milliseconds in each frame
    const int Ahead = 8;                                                                  // so many lie unpacked: each takes some megabytes
    static readonly ConditionalWeakTable<EngineObject, List<Texture>> pictures = [];      // that a template was made with
    static readonly Dictionary<string, List<Texture>> ofScenes = [];                      // that were built for a look
    static List<Texture>? noted;

    static Arrivals() => Statics.OnReset(ofScenes.Clear);

    /// <summary>Makes an asset and remembers its pictures.</summary>
    internal static EngineObject? Make(Catalogue.Maker maker)
    {
        var (outer, mine) = (noted, new List<Texture>());
        noted = mine;
        var it = Workshop.Run(null, maker.Make);
        noted = outer;
        if (it is Texture picture) mine.Add(picture);
        if (it is null || mine.Count == 0) return it;
        pictures.Add(it, mine);
        Note(it);
        return it;
    }

    /// <summary>Builds a scene that may come soon, and remembers its pictures.</summary>
    internal static void Learn(string scene, Action build)
    {
        var outer = noted;
        ofScenes[scene] = noted = [];
        build();
        noted = outer;
    }

    /// <summary>It comes now: workers unpack its pictures while it is built.</summary>
    internal static void Begin(string scene)
    {
        foreach (var picture in ofScenes.GetValueOrDefault(scene, [])) picture.Begin();
    }

    /// <summary>Whether the pictures of this scene are known, where anybody waits for them.</summary>
    internal static bool Knows(string scene) => !Gpu.IsUp || Time.IsFixed || ofScenes.ContainsKey(scene);

    /// <summary>Calls back when the pictures of this scene are ready, as far as they are known.</summary>
    internal static void Await(string scene, Action then)
    {
        if (Gpu.IsUp && !Time.IsFixed && ofScenes.TryGetValue(scene, out var mine)) Await(mine, then);
        else then();
    }

    /// <summary>It is needed for what is being made now.</summary>
    internal static void Note(EngineObject it)
    {
        if (noted != null && pictures.TryGetValue(it, out var mine)) noted.AddRange(mine);
    }

    /// <summary>Calls back when the pictures of this asset are ready.</summary>
    internal static void Await(EngineObject? it, Action then)
    {
        if (it is null) then();
        else Await(PicturesOf(it is Component part ? part.Node : it), then);
    }

    // Also those that a template asks for only when its copy wakes.
    internal static List<Texture> PicturesOf(EngineObject it)
    {
        var (outer, mine) = (noted, new List<Texture>());
        noted = mine;
        Note(it);
        Component.Foresee(it as Node);
        noted = outer;
        return mine;
    }

    internal static void Await(List<Texture> mine, Action then) => Next(mine, 0, then);

    static void Next(List<Texture> all, int at, Action then)
    {
        while (at < all.Count && all[at].IsSent) at++;
        if (!Gpu.IsUp || at >= all.Count)
        {
            then();
            return;
        }
        for (int i = at; i < all.Count && i < at + Ahead; i++) all[i].Begin();
        double most = Rehearsal.IsCovered ? MostCovered : Most;
        long begun = Stopwatch.GetTimestamp();
        while (at < all.Count && (Time.IsFixed || all[at].IsHere))          // equal steps: the same run again, however quick the workers are
        {
            if (at + Ahead < all.Count) all[at + Ahead].Begin();            // or it would be unpacked here
            try { all[at++].Prepare(); }
            catch (Exception error) { Log.Error(error); }                   // whoever waits goes on without it
            if (Time.IsFixed || Stopwatch.GetElapsedTime(begun).TotalMilliseconds > most) break;
        }
        Messages.Post(() => Next(all, at, then));
    }
}
