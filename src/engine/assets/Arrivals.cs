using System.Runtime.CompilerServices;

namespace Engine;

/// Pictures that a load in mid-game brings: workers unpack them, then they go to the graphics memory one a frame. So nothing halts when they are first seen.
static class Arrivals
{
    static readonly ConditionalWeakTable<EngineObject, List<Texture>> pictures = [];      // that a template was made with
    static List<Texture>? noted;

    /// Makes an asset and remembers its pictures.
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

    /// It is needed for what is being made now.
    internal static void Note(EngineObject it)
    {
        if (noted != null && pictures.TryGetValue(it, out var mine)) noted.AddRange(mine);
    }

    /// Calls back when the pictures of this asset are ready.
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
