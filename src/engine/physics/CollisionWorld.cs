namespace Engine;

public readonly struct Hit
{
    internal Hit(Collider collider, float distance) => (Collider, Distance) = (collider, distance);

    public Collider Collider { get; }
    public float Distance { get; }
}

/// <summary>The physics: detects contacts between colliders, and casts rays. No forces are simulated.</summary>
public static class CollisionWorld
{
    const float TeleportDistance = 20;                                                    // units per frame: beyond that it is a jump, not a move
    const float MinStep = 0.02f;

    static readonly List<(Collider item, Bounds bounds)> items = [];
    static readonly List<(Collider collider, KinematicBody body)> movers = [];
    static readonly List<(Collider item, float step)> hits = [];
    static readonly List<Collider> touching = [];                                         // movers with contacts
    static readonly List<(Collider mover, Collider item)> ended = [];                     // in this frame: leaving must not start a new contact

    static CollisionWorld() => Statics.OnReset(touching.Clear);

    /// <summary>Finds all solids, triggers too; nearest first, ties in tree order.</summary>
    public static void RayCast(Ray ray, int mask, List<Hit> into)
    {
        into.Clear();
        ray.Direction = ray.Direction.Normalized();
        foreach (var it in Collider.Solids.Items)
        {
            if (it is null || it.IsForHair || it.IsDestroyQueuedInTree || (mask & 1 << it.Node.Layer) == 0) continue;
            float distance = it.RayCast(ray);
            if (distance < 0) continue;
            int at = into.Count;
            while (at > 0 && (into[at - 1].Distance > distance || into[at - 1].Distance == distance && it.Node.IsBeforeInTree(into[at - 1].Collider.Node))) at--;
            into.Insert(at, new(it, distance));
        }
    }

    /// <summary>Finds flat colliders only.</summary>
    public static void IntersectPoint(Vector2 point, int mask, List<Collider> into)
    {
        into.Clear();
        foreach (var it in Collider.Flats.Items)
            if (it is { IsDestroyQueuedInTree: false } && (mask & 1 << it.Node.Layer) != 0 && it.Contains(point)) into.Add(it);
    }

    /// <summary>Runs in the Contacts step. A pair is tested when exactly one side belongs to a body.</summary>
    internal static void Step()
    {
        GatherColliders();
        EndContacts();
        for (int i = 0; i < movers.Count; i++) Sweep(movers[i].collider, movers[i].body);
        foreach (var (_, body) in movers) body.HasTeleported = false;
    }

    static void GatherColliders()
    {
        items.Clear();
        movers.Clear();
        foreach (var it in Collider.Solids.Items)
        {
            if (it is null || it.IsForHair || it.IsDestroyQueuedInTree) continue;
            if (it.Body is not { } body) items.Add((it, default));
            else if (body.DetectsContacts) movers.Add((it, body));
            else it.HasLastPosition = false;
        }
        if (movers.Count == 0) return;
        for (int i = 0; i < items.Count; i++) items[i] = (items[i].item, items[i].item.Bounds);
    }

    // Ends contacts when the two separate, or when one of them is disabled or destroyed.
    static void EndContacts()
    {
        ended.Clear();
        for (int i = touching.Count - 1; i >= 0; i--)
        {
            var mover = touching[i];
            ref readonly var shape = ref mover.WorldShape;
            bool isMoverActive = mover.IsActivated && mover.LiveSince == mover.TouchesSince && mover.Body is { DetectsContacts: true };
            for (int j = mover.Touching.Count - 1; j >= 0 && j < mover.Touching.Count; j--)
            {
                var (item, since) = mover.Touching[j];
                if (isMoverActive && item.IsActivated && item.LiveSince == since && !item.IsForHair && RoundedBox.Overlap(shape, item.WorldShape)) continue;
                mover.Touching.RemoveAt(j);
                if (isMoverActive && item.IsActivated && item.LiveSince == since) ended.Add((mover, item));
                Notify(mover, mover.Body, item, true);
            }
            if (mover.Touching.Count == 0) touching.Remove(mover);
        }
    }

    static void Sweep(Collider mover, KinematicBody body)
    {
        if (!mover.IsActivated) return;
        var shape = mover.WorldShape;
        var movement = mover.HasLastPosition && !body.HasTeleported ? shape.Center - mover.LastPosition : default;
        if (movement.Length() > TeleportDistance) movement = default;
        (mover.LastPosition, mover.HasLastPosition) = (shape.Center, true);
        var reach = shape.WorldHalfSize + Vector3.Abs(movement) / 2;
        var center = shape.Center - movement / 2;
        int steps = 1 + (int)(movement.Length() / MathF.Max(shape.MinHalfSize, MinStep));

        hits.Clear();
        foreach (var (item, bounds) in items)
        {
            var gap = Vector3.Abs(bounds.Center - center) - bounds.Size / 2 - reach;
            if (gap.X > 0 || gap.Y > 0 || gap.Z > 0 || !item.IsActivated || mover.IsTouching(item) || ended.Contains((mover, item))) continue;
            ref readonly var other = ref item.WorldShape;
            for (int step = movement.LengthSquared() > 0 ? 1 : steps; step <= steps; step++)
            {
                var sweptShape = shape;
                sweptShape.Center -= movement * (1 - step / (float)steps);
                if (!RoundedBox.Overlap(sweptShape, other)) continue;
                int at = hits.Count;
                while (at > 0 && hits[at - 1].step > step) at--;
                hits.Insert(at, (item, step));
                break;
            }
        }
        // In order along the path. A handler may disable whatever comes later.
        while (hits.Count > 0)
        {
            var item = hits[0].item;
            hits.RemoveAt(0);
            if (!mover.IsActivated || mover.IsDestroyQueuedInTree || !item.IsActivated || item.IsDestroyQueuedInTree) continue;
            if (mover.Touching.Count == 0) touching.Add(mover);
            mover.TouchesSince = mover.LiveSince;
            mover.Touching.Add((item, item.LiveSince));
            Notify(mover, body, item, false);
        }
    }

    static void Notify(Collider mover, KinematicBody? body, Collider item, bool isEnd)
    {
        Notify(mover.Node, mover, item, isEnd);
        if (body is not null && !ReferenceEquals(body.Node, mover.Node)) Notify(body.Node, mover, item, isEnd);
        Notify(item.Node, item, mover, isEnd);
    }

    static void Notify(Node node, Collider mine, Collider other, bool isEnd)
    {
        foreach (var component in node.Components)
            if (component is { IsActivated: true, IsDestroyQueuedInTree: false, Info.HasContacts: true }) component.NotifyContact(mine, other, isEnd);
    }
}
