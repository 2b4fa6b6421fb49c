namespace Engine;

/// <summary>Keyframes, formulas and events for named nodes. Built in code and shared by all players.</summary>
public sealed class AnimationClip : EngineObject
{
    internal sealed record KeyframeTrack(string Bone, TransformChannels Channel, float[] Times, Vector3[] Values, Vector3[] Tangents);
    internal sealed record AnimationEvent(float Time, string Method, string? Text);

    internal readonly List<KeyframeTrack> Tracks = [];
    internal readonly List<Action<Func<string, Node?>, float>> Formulas = [];
    internal readonly List<AnimationEvent> Events = [];                                   // sorted by time

    public AnimationClip(string name, float length, bool loops) => (Name, Length, Loops) = (name, MathF.Max(length, 0), loops);

    public float Length { get; }
    public bool Loops { get; }

    /// <summary>Keys apply on top of the rest pose, so that one clip fits bodies of different build.</summary>
    public bool IsRelativeToRest { get; set; }

    public bool HasEvent(string method) => Events.Exists(it => it.Method == method);

    /// <summary>Local angles in degrees; may exceed 360.</summary>
    public void Rotate(string bone, params (float time, Vector3 angles)[] keys) => AddTrack(bone, TransformChannels.Rotation, keys);
    public void Move(string bone, params (float time, Vector3 position)[] keys) => AddTrack(bone, TransformChannels.Position, keys);
    public void Scale(string bone, params (float time, Vector3 scale)[] keys) => AddTrack(bone, TransformChannels.Scale, keys);

    /// <summary>Adds a formula instead of keys: it looks up nodes by name and sets their local transforms for a time in seconds.</summary>
    public void Pose(Action<Func<string, Node?>, float> pose) => Formulas.Add(pose);

    public void AddEvent(float time, string method, string? text = null)
    {
        int at = Events.Count;
        while (at > 0 && Events[at - 1].Time > time) at--;
        Events.Insert(at, new(Math.Clamp(time, 0, Length), method, text));
    }

    void AddTrack(string bone, TransformChannels channel, (float time, Vector3 value)[] keys)
    {
        if (keys.Length == 0) return;
        keys = [.. keys.OrderBy(key => key.time)];
        float[] times = [.. keys.Select(key => key.time)];
        Vector3[] values = [.. keys.Select(key => key.value)];
        Tracks.Add(new(bone, channel, times, values, ComputeTangents(times, values)));
    }

    // Smooth, flat at turning points, and continuous where a loop closes.
    Vector3[] ComputeTangents(float[] times, Vector3[] values)
    {
        int last = values.Length - 1;
        var slopes = new Vector3[values.Length];
        if (last == 0) return slopes;
        for (int axis = 0; axis < 3; axis++)
        {
            float SegmentSlope(int i) => times[i + 1] > times[i] ? (values[i + 1][axis] - values[i][axis]) / (times[i + 1] - times[i]) : 0;
            for (int i = 1; i < last; i++) slopes[i][axis] = HarmonicMean(SegmentSlope(i - 1), SegmentSlope(i));
            slopes[0][axis] = slopes[last][axis] = Loops && times[0] <= 0 && times[last] >= Length ? HarmonicMean(SegmentSlope(last - 1), SegmentSlope(0)) : 0;
            if (Loops || last > 1) continue;
            slopes[0][axis] = slopes[last][axis] = 0;
        }
        return slopes;
    }

    static float HarmonicMean(float before, float after) => before * after <= 0 ? 0 : 2 * before * after / (before + after);

    internal static Vector3 Evaluate(KeyframeTrack track, float time)
    {
        var (times, values, slopes) = (track.Times, track.Values, track.Tangents);
        if (!(time > times[0])) return values[0];
        for (int i = 1; i < times.Length; i++)
        {
            if (time >= times[i]) continue;
            float width = times[i] - times[i - 1], s = (time - times[i - 1]) / width, s2 = s * s, s3 = s2 * s;
            return (2 * s3 - 3 * s2 + 1) * values[i - 1] + (s3 - 2 * s2 + s) * width * slopes[i - 1]
                + (3 * s2 - 2 * s3) * values[i] + (s3 - s2) * width * slopes[i];
        }
        return values[^1];
    }

    /// <summary>Fires the events between two times. In both directions, the start is excluded and the end included;
    /// "withStart" includes the start, for the beginning of a pass.</summary>
    internal void FireEvents(Node node, float from, float to, bool withStart)
    {
        if (Events.Count == 0) return;
        if (to >= from)
        {
            for (int i = 0; i < Events.Count; i++)
                if ((Events[i].Time > from || withStart && Events[i].Time == from) && Events[i].Time <= to) Deliver(node, Events[i]);
        }
        else
        {
            for (int i = Events.Count - 1; i >= 0 && i < Events.Count; i--)
                if ((Events[i].Time < from || withStart && Events[i].Time == from) && Events[i].Time >= to) Deliver(node, Events[i]);
        }
    }

    // Calls the nearest node, at or above this one, that has the method: the component that drives the player may sit on a parent.
    static void Deliver(Node node, AnimationEvent it)
    {
        for (var up = node; up is not null; up = up.Parent)
            if (Invoker.Invoke(up, it.Method, it.Text)) return;
    }
}

[Flags]
internal enum TransformChannels { Position = 1, Rotation = 2, Scale = 4 }
