namespace Engine;

/// <summary>A movement of named nodes and values over time, with events. Written in C#, shared by all who play it.</summary>
public sealed class Clip : EngineObject
{
    internal sealed record Track(string Bone, Channel Channel, float[] Times, Vector3[] Values, Vector3[] Slopes);
    internal sealed record ClipEvent(float Time, string Method, ClipCall Call);

    internal readonly List<Track> Tracks = [];
    internal readonly List<Action<Func<string, Node?>, float>> Formulas = [];
    internal readonly List<ClipEvent> Events = [];                                        // by time

    public Clip(string name, float length, bool loops) => (Name, Length, Loops) = (name, MathF.Max(length, 0), loops);

    public float Length { get; }
    public bool Loops { get; }

    /// <summary>Keys are turns, moves and scales on top of the pose that the nodes had at first: one clip then fits bodies of different build.</summary>
    public bool FromRest { get; set; }

    public bool HasEvent(string method) => Events.Exists(it => it.Method == method);

    /// <summary>Local angles in degrees; they may pass 360.</summary>
    public void Turn(string bone, params (float time, Vector3 angles)[] keys) => Add(bone, Channel.Turn, keys);
    public void Move(string bone, params (float time, Vector3 position)[] keys) => Add(bone, Channel.Move, keys);
    public void Scale(string bone, params (float time, Vector3 scale)[] keys) => Add(bone, Channel.Scale, keys);

    /// <summary>A formula instead of keys: asks for nodes by name and sets their local values for a time in seconds.</summary>
    public void Pose(Action<Func<string, Node?>, float> pose) => Formulas.Add(pose);

    public void Event(float time, string method, float number = 0, string? text = null)
    {
        int at = Events.Count;
        while (at > 0 && Events[at - 1].Time > time) at--;
        Events.Insert(at, new(Math.Clamp(time, 0, Length), method, new(number, text ?? "")));
    }

    void Add(string bone, Channel channel, (float time, Vector3 value)[] keys)
    {
        if (keys.Length == 0) return;
        keys = [.. keys.OrderBy(key => key.time)];
        float[] times = [.. keys.Select(key => key.time)];
        Vector3[] values = [.. keys.Select(key => key.value)];
        Tracks.Add(new(bone, channel, times, values, Slopes(times, values)));
    }

    // Smooth, flat at turning points, and without a jerk where a loop closes.
    Vector3[] Slopes(float[] times, Vector3[] values)
    {
        int last = values.Length - 1;
        var slopes = new Vector3[values.Length];
        if (last == 0) return slopes;
        for (int axis = 0; axis < 3; axis++)
        {
            float Rise(int i) => times[i + 1] > times[i] ? (values[i + 1][axis] - values[i][axis]) / (times[i + 1] - times[i]) : 0;
            for (int i = 1; i < last; i++) slopes[i][axis] = Between(Rise(i - 1), Rise(i));
            slopes[0][axis] = slopes[last][axis] = Loops && times[0] <= 0 && times[last] >= Length ? Between(Rise(last - 1), Rise(0)) : 0;
            if (Loops || last > 1) continue;
            slopes[0][axis] = slopes[last][axis] = 0;
        }
        return slopes;
    }

    static float Between(float before, float after) => before * after <= 0 ? 0 : 2 * before * after / (before + after);

    internal static Vector3 At(Track track, float time)
    {
        var (times, values, slopes) = (track.Times, track.Values, track.Slopes);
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

    /// <summary>Events passed on the way between two times. Forwards the start is excluded and the end included, backwards as well;
    /// with the start included where a pass begins.</summary>
    internal void Fire(Node node, float from, float to, bool withStart)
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

    // To the nearest node, at or above, that knows the method: whoever drives the player may sit on a parent.
    static void Deliver(Node node, ClipEvent it)
    {
        for (var up = node; up is not null; up = up.Parent)
            if (Calls.Named(up, it.Method, it.Call)) return;
    }
}

[Flags]
internal enum Channel { Move = 1, Turn = 2, Scale = 4 }
