namespace Engine;

internal struct Placement
{
    public Vector3 Position, Scale;
    public Quaternion Rotation;

    public static Placement Blend(in Placement a, in Placement b, float t) => new()
    {
        Position = a.Position + (b.Position - a.Position) * t,
        Scale = a.Scale + (b.Scale - a.Scale) * t,
        Rotation = Maths.Blend(a.Rotation, b.Rotation, t),
    };
}

/// <summary>The nodes that clips move, found by name below a player, and the pose they had at first.</summary>
internal sealed class Rig
{
    readonly Node top;
    readonly List<Node> nodes = [];
    readonly List<Placement> rest = [];
    readonly List<Channel> channels = [];                                                 // what clips move; the rest belongs to others
    readonly Dictionary<string, int> byName = [];
    readonly Dictionary<Clip, int[]> bound = [];
    readonly Func<string, Node?> ask;
    readonly List<int> asked = [];

    public Rig(Node top)
    {
        this.top = top;
        ask = Ask;
    }

    public int Count => nodes.Count;
    public ReadOnlySpan<Placement> Rest => System.Runtime.InteropServices.CollectionsMarshal.AsSpan(rest);

    /// <summary>Grows the pose where new nodes were met.</summary>
    public void Fit(ref Placement[] pose)
    {
        if (pose.Length >= nodes.Count) return;
        int old = pose.Length;
        Array.Resize(ref pose, nodes.Count);
        Rest[old..].CopyTo(pose.AsSpan(old));
    }

    int IndexOf(string name)
    {
        if (byName.TryGetValue(name, out int index)) return index;
        if ((name.Length == 0 ? top : name.Contains('/') ? top.Child(name) : Below(top, name)) is not { } node) return -1;
        index = nodes.Count;
        nodes.Add(node);
        rest.Add(new() { Position = node.LocalPosition, Rotation = node.LocalRotation, Scale = node.LocalScale });
        channels.Add(0);
        return byName[name] = index;
    }

    static Node? Below(Node node, string name)
    {
        foreach (var child in node.ChildList)
            if (child.Name == name) return child;
            else if (Below(child, name) is { } found) return found;
        return null;
    }

    public int[] Bind(Clip clip)
    {
        if (bound.TryGetValue(clip, out int[]? indices) && indices.Length == clip.Tracks.Count) return indices;
        indices = new int[clip.Tracks.Count];
        for (int i = 0; i < indices.Length; i++)
        {
            indices[i] = IndexOf(clip.Tracks[i].Bone);
            if (indices[i] >= 0) channels[indices[i]] |= clip.Tracks[i].Channel;
        }
        return bound[clip] = indices;
    }

    /// <summary>Puts what the clip moves into the pose, fully or by a share.</summary>
    public void Sample(Clip clip, float time, ref Placement[] pose, float share = 1)
    {
        int[] indices = Bind(clip);
        Fit(ref pose);
        for (int i = 0; i < indices.Length; i++)
        {
            int index = indices[i];
            if (index < 0) continue;
            var track = clip.Tracks[i];
            var value = Clip.At(track, time);
            ref var place = ref pose[index];
            var first = Rest[index];
            switch (track.Channel)
            {
                case Channel.Move:
                    if (clip.FromRest) value += first.Position;
                    place.Position = share >= 1 ? value : place.Position + (value - place.Position) * share;
                    break;
                case Channel.Scale:
                    if (clip.FromRest) value *= first.Scale;
                    place.Scale = share >= 1 ? value : place.Scale + (value - place.Scale) * share;
                    break;
                default:
                    var turn = Maths.Turned(value.X, value.Y, value.Z);
                    if (clip.FromRest) turn = first.Rotation * turn;
                    place.Rotation = share >= 1 ? turn : Maths.Blend(place.Rotation, turn, share);
                    break;
            }
        }
        foreach (var formula in clip.Formulas) Sample(formula, time, ref pose, share);
    }

    // A formula writes to the nodes themselves: from the pose so far, read back afterwards.
    void Sample(Action<Func<string, Node?>, float> formula, float time, ref Placement[] pose, float share)
    {
        asked.Clear();
        formula(ask, time);
        Fit(ref pose);
        foreach (int index in asked)
        {
            var node = nodes[index];
            var now = new Placement { Position = node.LocalPosition, Rotation = node.LocalRotation, Scale = node.LocalScale };
            pose[index] = share >= 1 ? now : Placement.Blend(pose[index], now, share);
        }
    }

    Node? Ask(string name)
    {
        int index = IndexOf(name);
        if (index < 0) return null;
        if (!asked.Contains(index))
        {
            asked.Add(index);
            channels[index] = Channel.Move | Channel.Turn | Channel.Scale;
            nodes[index].Put(rest[index], channels[index]);
        }
        return nodes[index];
    }

    public void Show(Placement[] pose)
    {
        for (int i = 0; i < nodes.Count; i++)
            if (channels[i] != 0 && !nodes[i].IsGone) nodes[i].Put(pose[i], channels[i]);
    }
}
