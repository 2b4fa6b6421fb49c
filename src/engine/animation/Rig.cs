namespace Engine;

internal struct BoneTransform
{
    public Vector3 Position, Scale;
    public Quaternion Rotation;

    public static BoneTransform Lerp(in BoneTransform a, in BoneTransform b, float t) => new()
    {
        Position = a.Position + (b.Position - a.Position) * t,
        Scale = a.Scale + (b.Scale - a.Scale) * t,
        Rotation = Maths.Nlerp(a.Rotation, b.Rotation, t),
    };
}

/// <summary>The nodes that clips animate, found by name below a player, and their rest pose.</summary>
internal sealed class Rig
{
    readonly Node root;
    readonly List<Node> nodes = [];
    readonly List<BoneTransform> restPose = [];
    readonly List<TransformChannels> channels = [];                                       // what clips animate; the rest belongs to other code
    readonly Dictionary<string, int> byName = [];
    readonly Dictionary<AnimationClip, int[]> bindings = [];
    readonly Func<string, Node?> resolveNode;
    readonly List<int> resolved = [];

    public Rig(Node top)
    {
        this.root = top;
        resolveNode = ResolveNode;
    }

    public int Count => nodes.Count;
    public ReadOnlySpan<BoneTransform> RestPose => System.Runtime.InteropServices.CollectionsMarshal.AsSpan(restPose);

    /// <summary>Extends the pose by newly found nodes, at rest.</summary>
    public void EnsureSize(ref BoneTransform[] pose)
    {
        if (pose.Length >= nodes.Count) return;
        int old = pose.Length;
        Array.Resize(ref pose, nodes.Count);
        RestPose[old..].CopyTo(pose.AsSpan(old));
    }

    int IndexOf(string name)
    {
        if (byName.TryGetValue(name, out int index)) return index;
        if ((name.Length == 0 ? root : name.Contains('/') ? root.FindChild(name) : FindDescendant(root, name)) is not { } node) return -1;
        index = nodes.Count;
        nodes.Add(node);
        restPose.Add(new() { Position = node.LocalPosition, Rotation = node.LocalRotation, Scale = node.LocalScale });
        channels.Add(0);
        return byName[name] = index;
    }

    static Node? FindDescendant(Node node, string name)
    {
        foreach (var child in node.ChildList)
            if (child.Name == name) return child;
            else if (FindDescendant(child, name) is { } found) return found;
        return null;
    }

    public int[] Bind(AnimationClip clip)
    {
        if (bindings.TryGetValue(clip, out int[]? indices) && indices.Length == clip.Tracks.Count) return indices;
        indices = new int[clip.Tracks.Count];
        for (int i = 0; i < indices.Length; i++)
        {
            indices[i] = IndexOf(clip.Tracks[i].Bone);
            if (indices[i] >= 0) channels[indices[i]] |= clip.Tracks[i].Channel;
        }
        return bindings[clip] = indices;
    }

    /// <summary>Blends the clip into the pose by the given share.</summary>
    public void Sample(AnimationClip clip, float time, ref BoneTransform[] pose, float share = 1)
    {
        int[] indices = Bind(clip);
        EnsureSize(ref pose);
        for (int i = 0; i < indices.Length; i++)
        {
            int index = indices[i];
            if (index < 0) continue;
            var track = clip.Tracks[i];
            var value = AnimationClip.Evaluate(track, time);
            ref var bone = ref pose[index];
            var rest = RestPose[index];
            switch (track.Channel)
            {
                case TransformChannels.Position:
                    if (clip.IsRelativeToRest) value += rest.Position;
                    bone.Position = share >= 1 ? value : bone.Position + (value - bone.Position) * share;
                    break;
                case TransformChannels.Scale:
                    if (clip.IsRelativeToRest) value *= rest.Scale;
                    bone.Scale = share >= 1 ? value : bone.Scale + (value - bone.Scale) * share;
                    break;
                default:
                    var rotation = Maths.FromEuler(value.X, value.Y, value.Z);
                    if (clip.IsRelativeToRest) rotation = rest.Rotation * rotation;
                    bone.Rotation = share >= 1 ? rotation : Maths.Nlerp(bone.Rotation, rotation, share);
                    break;
            }
        }
        foreach (var formula in clip.Formulas) Sample(formula, time, ref pose, share);
    }

    // A formula writes to the nodes themselves, starting from their rest pose; the result is read back.
    void Sample(Action<Func<string, Node?>, float> formula, float time, ref BoneTransform[] pose, float share)
    {
        resolved.Clear();
        formula(resolveNode, time);
        EnsureSize(ref pose);
        foreach (int index in resolved)
        {
            var node = nodes[index];
            var now = new BoneTransform { Position = node.LocalPosition, Rotation = node.LocalRotation, Scale = node.LocalScale };
            pose[index] = share >= 1 ? now : BoneTransform.Lerp(pose[index], now, share);
        }
    }

    Node? ResolveNode(string name)
    {
        int index = IndexOf(name);
        if (index < 0) return null;
        if (!resolved.Contains(index))
        {
            resolved.Add(index);
            channels[index] = TransformChannels.Position | TransformChannels.Rotation | TransformChannels.Scale;
            nodes[index].SetLocalTransform(restPose[index], channels[index]);
        }
        return nodes[index];
    }

    public void ApplyPose(BoneTransform[] pose)
    {
        for (int i = 0; i < nodes.Count; i++)
            if (channels[i] != 0 && !nodes[i].IsDestroyed) nodes[i].SetLocalTransform(pose[i], channels[i]);
    }
}
