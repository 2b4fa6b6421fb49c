using System.Runtime.CompilerServices;

namespace Engine;

/// <summary>Pictures that a load in mid-game brings: workers unpack them, then they go to the graphics memory one a frame. So nothing halts when they are
/// first seen.</summary>
static class Arrivals
{
    static readonly ConditionalWeakTable<EngineObject, List<Texture>> pictures = [];      // that a template was made with
    static List<Texture>? noted;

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

    /// <summary>It is needed for what is being made now.</summary>
    internal static void Note(EngineObject it)
    {
        if (noted != null && pictures.TryGetValue(it, out var mine)) noted.AddRange(mine);
    }

    /// <summary>Calls back when the pictures of this asset are ready.</summary>
    internal static void Await(EngineObject? it, Action then)
    {
        if (!Gpu.IsUp || it is null || !pictures.TryGetValue(it is Component part ? part.Node : it, out var mine))
        {
            then();
            return;
        }
        foreach (var picture in mine) picture.Begin();
        Next(mine, 0, then);
    }

    static void Next(List<Texture> all, int at, Action then)
    {
        while (at < all.Count && all[at].IsSent) at++;
        if (!Gpu.IsUp || at >= all.Count)
        {
            then();
            return;
        }
        if (Time.IsFixed || all[at].IsHere) all[at].Prepare();   // equal steps: the same run again, however quick the workers are
        Messages.Post(() => Next(all, at, then));
    }
}
