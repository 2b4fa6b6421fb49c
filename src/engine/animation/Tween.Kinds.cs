namespace Engine;

/// <summary>The kinds of tween.</summary>
public sealed partial class Tween
{
    public static Tween Move(Node it, Vector3 to, float seconds, bool local = false) => new(it, seconds, () =>
    {
        var from = local ? it.LocalPosition : it.Position;
        return (Vector3.Distance(from, to), t =>
        {
            var now = t == 1 ? to : from + (to - from) * t;
            if (local) it.LocalPosition = now;
            else it.Position = now;
        });
    });

    /// <summary>Allocates no closures, because it is also used for frequent pulses.</summary>
    public static Tween Scale(Node it, Vector3 to, float seconds) => new(it, seconds, null) { to = to };

    /// <summary>Like Scale, for frequent pulses. Do not keep the result: once over, the tween is reused.</summary>
    public static Tween ScalePooled(Node it, Vector3 to, float seconds)
    {
        if (pool.TryPop(out var pooled)) return pooled.Renew(it, to, seconds);
        var fresh = Scale(it, to, seconds);
        fresh.isPooled = true;
        return fresh;
    }

    Vector3 from, to;

    float BeginScale()
    {
        from = ((Node)owner).LocalScale;
        return Vector3.Distance(from, to);
    }

    void ApplyScale(float t) => ((Node)owner).LocalScale = t == 1 ? to : from + (to - from) * t;

    /// <summary>Adds angles: 1460 degrees are a little more than four turns.</summary>
    public static Tween Rotate(Node it, Vector3 angles, float seconds) => new(it, seconds, () =>
    {
        var from = it.LocalAngles;
        return (angles.Length(), t => it.LocalAngles = from + angles * t);
    });

    /// <summary>Moves along straight segments from the current position, evenly by distance.</summary>
    public static Tween FollowPath(Node it, IReadOnlyList<Vector3> points, float seconds) => new(it, seconds, () =>
    {
        Vector3[] path = [it.Position, .. points];
        float[] distances = new float[path.Length];
        for (int i = 1; i < path.Length; i++) distances[i] = distances[i - 1] + Vector3.Distance(path[i - 1], path[i]);
        return (distances[^1], t =>
        {
            float distance = distances[^1] * t;
            int i = 1;
            while (i < path.Length - 1 && distances[i] < distance) i++;
            if (i >= path.Length) return;
            float ratio = distances[i] > distances[i - 1] ? (distance - distances[i - 1]) / (distances[i] - distances[i - 1]) : 1;
            it.Position = path[i - 1] + (path[i] - path[i - 1]) * ratio;
        });
    });

    public static Tween Value(object owner, Func<float> get, Action<float> set, float to, float seconds) => new(owner, seconds, () =>
    {
        float from = get();
        return (MathF.Abs(to - from), t => set(t == 1 ? to : from + (to - from) * t));
    });

    /// <summary>Swings around the current value, less each time. "swings": per second. "elasticity" 0: only toward the punched side.</summary>
    public static Tween Punch(Node it, Vector3 strength, float seconds, bool scale, int swings = 10, float elasticity = 1) => new Tween(it, seconds, () =>
    {
        var from = scale ? it.LocalScale : it.LocalPosition;
        float totalAngle = MathF.Max(2, MathF.Floor(swings * seconds)) * MathF.PI;
        return (strength.Length(), t =>
        {
            float swing = MathF.Sin(t * totalAngle) * (1 - t);
            if (swing < 0) swing *= elasticity;
            var now = t == 1 ? from : from + strength * swing;
            if (scale) it.LocalScale = now;
            else it.LocalPosition = now;
        });
    }).With(Ease.Linear);

    /// <summary>Shakes in the local x-y plane; "randomness" is the largest deviation of each direction, in degrees.</summary>
    public static Tween Shake(Node it, float strength, float seconds, int swings = 10, float randomness = 90) => new Tween(it, seconds, () =>
    {
        var from = it.LocalPosition;
        int count = Math.Max(2, (int)(swings * seconds));
        var stops = new Vector3[count + 1];
        var noise = new Random(++shakeCount);                                             // its own: the game's Rng stays untouched
        float angle = noise.NextSingle() * 360;
        for (int i = 1; i < count; i++)
        {
            angle += 180 + (noise.NextSingle() * 2 - 1) * randomness;
            var (sine, cosine) = MathF.SinCos(angle * MathF.PI / 180);
            stops[i] = new Vector3(cosine, sine, 0) * strength * (1 - i / (float)count);
        }
        return (strength, t =>
        {
            int at = Math.Min((int)(t * count), count - 1);
            it.LocalPosition = t == 1 ? from : from + Vector3.Lerp(stops[at], stops[at + 1], t * count - at);
        });
    }).With(Ease.Linear);

    /// <summary>Runs the tweens one after another.</summary>
    public static Tween Sequence(params Tween[] steps) => new([.. steps]);
}
