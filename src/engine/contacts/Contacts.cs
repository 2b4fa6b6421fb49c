namespace Engine;

public readonly struct Hit
{
    internal Hit(Collider collider, Vector3 point, float distance) => (Collider, Point, Distance) = (collider, point, distance);

    public Collider Collider { get; }
    public Vector3 Point { get; }
    public float Distance { get; }
}

/// <summary>Who meets whom, and what lies along a ray.</summary>
public static class Contacts
{
    const float Jump = 20;                                                                // units in one frame: not a move but a jump
    const float ShortestStep = 0.02f;

    static readonly List<(Collider item, Bounds bounds)> items = [];
    static readonly List<(Collider collider, Body body)> movers = [];
    static readonly List<(Collider item, float at)> met = [];
    static readonly List<Collider> touching = [];                                         // movers that had contacts when last looked at
    static readonly List<(Collider mover, Collider item)> parted = [];                    // in this frame: the way out is no new contact

    static Contacts() => Statics.OnReset(touching.Clear);

    /// <summary>All solids, triggers too; nearest first, ties in tree order.</summary>
    public static void Along(Ray ray, int mask, List<Hit> into)
    {
        into.Clear();
        ray.Direction = ray.Direction.Unit();
        foreach (var it in Collider.Solids.Items)
        {
            if (it is null || it.IsForHair || it.IsHushed || (mask & 1 << it.Node.Layer) == 0) continue;
            float distance = it.Distance(ray);
            if (distance < 0) continue;
            int at = into.Count;
            while (at > 0 && (into[at - 1].Distance > distance || into[at - 1].Distance == distance && it.Node.IsBefore(into[at - 1].Collider.Node))) at--;
            into.Insert(at, new(it, ray.From + ray.Direction * distance, distance));
        }
    }

    /// <summary>Flat ones.</summary>
    public static void At(Vector2 point, int mask, List<Collider> into)
    {
        into.Clear();
        foreach (var it in Collider.Flats.Items)
            if (it is { IsHushed: false } && (mask & 1 << it.Node.Layer) != 0 && it.Has(point)) into.Add(it);
    }

    /// <summary>The step Contacts. A pair is tested when exactly one side belongs to a body.</summary>
    internal static void Step()
    {
        Sort();
        End();
        for (int i = 0; i < movers.Count; i++) Meet(movers[i].collider, movers[i].body);
        foreach (var (_, body) in movers) body.HasJumped = false;
    }

    static void Sort()
    {
        items.Clear();
        movers.Clear();
        foreach (var it in Collider.Solids.Items)
        {
            if (it is null || it.IsForHair || it.IsHushed) continue;
            if (it.Body is not { } body) items.Add((it, default));
            else if (body.Detects) movers.Add((it, body));
            else it.WasThere = false;
        }
        if (movers.Count == 0) return;
        for (int i = 0; i < items.Count; i++) items[i] = (items[i].item, items[i].item.Bounds);
    }

    // Contacts end when the two part, and when one of them is switched off or gone.
    static void End()
    {
        parted.Clear();
        for (int i = touching.Count - 1; i >= 0; i--)
        {
            var mover = touching[i];
            ref readonly var solid = ref mover.Solid;
            bool isOn = mover.IsUp && mover.LiveSince == mover.TouchesSince && mover.Body is { Detects: true };
            for (int j = mover.Touching.Count - 1; j >= 0 && j < mover.Touching.Count; j--)
            {
                var (item, since) = mover.Touching[j];
                if (isOn && item.IsUp && item.LiveSince == since && !item.IsForHair && Solid.Overlap(solid, item.Solid)) continue;
                mover.Touching.RemoveAt(j);
                if (isOn && item.IsUp && item.LiveSince == since) parted.Add((mover, item));
                Tell(mover, mover.Body, item, true);
            }
            if (mover.Touching.Count == 0) touching.Remove(mover);
        }
    }

    static void Meet(Collider mover, Body body)
    {
        if (!mover.IsUp) return;
        var now = mover.Solid;
        var way = mover.WasThere && !body.HasJumped ? now.Center - mover.Before : default;
        if (way.Length() > Jump) way = default;
        (mover.Before, mover.WasThere) = (now.Center, true);
        var reach = now.Reach + Vector3.Abs(way) / 2;
        var middle = now.Center - way / 2;
        int steps = 1 + (int)(way.Length() / MathF.Max(now.Thinnest, ShortestStep));

        met.Clear();
        foreach (var (item, bounds) in items)
        {
            var gap = Vector3.Abs(bounds.Center - middle) - bounds.Size / 2 - reach;
            if (gap.X > 0 || gap.Y > 0 || gap.Z > 0 || !item.IsUp || mover.Touches(item) || parted.Contains((mover, item))) continue;
            ref readonly var other = ref item.Solid;
            for (int step = way.LengthSquared() > 0 ? 1 : steps; step <= steps; step++)
            {
                var there = now;
                there.Center -= way * (1 - step / (float)steps);
                if (!Solid.Overlap(there, other)) continue;
                int at = met.Count;
                while (at > 0 && met[at - 1].at > step) at--;
                met.Insert(at, (item, step));
                break;
            }
        }
        // In the order of the way. A handler may switch off whoever comes later.
        while (met.Count > 0)
        {
            var item = met[0].item;
            met.RemoveAt(0);
            if (!mover.IsUp || mover.IsHushed || !item.IsUp || item.IsHushed) continue;
            if (mover.Touching.Count == 0) touching.Add(mover);
            mover.TouchesSince = mover.LiveSince;
            mover.Touching.Add((item, item.LiveSince));
            Tell(mover, body, item, false);
        }
    }

    static void Tell(Collider mover, Body? body, Collider item, bool isEnd)
    {
        Tell(mover.Node, mover, item, isEnd);
        if (body is not null && !ReferenceEquals(body.Node, mover.Node)) Tell(body.Node, mover, item, isEnd);
        Tell(item.Node, item, mover, isEnd);
    }

    static void Tell(Node node, Collider mine, Collider other, bool isEnd)
    {
        foreach (var component in node.Components)
            if (component is { IsUp: true, IsHushed: false, Traits.HasContacts: true }) component.TellContact(mine, other, isEnd);
    }
}
