namespace Engine;

/// <summary>Birth, flight and death of particles.</summary>
public sealed partial class Particles
{
    const float Earth = 9.81f, ConeSpread = 0.42f;
    Particle[] all = [];                             // most burst rarely or never: room comes with the first
    bool[] inside = [];
    int count;
    Bounds box;

    void Step(float delta)
    {
        if (delta <= 0) return;
        if (isPlaying) Bring(delta);
        var down = new Vector3(0, -Earth, 0);
        if (!InWorld) down = Vector3.Transform(down, Quaternion.Inverse(Node.Rotation));
        var here = Node.Position;
        int entered = 0;
        bool watches = Watched.IfExists() is not null && Entered != null;
        Bounds watched = watches ? Watched!.Bounds : default;
        Vector3 low = new(float.MaxValue), high = new(float.MinValue);
        float widest = 0;
        for (int i = 0; i < count;)
        {
            ref var p = ref all[i];
            p.Left -= delta;
            if (p.Left <= 0)
            {
                count--;
                all[i] = all[count];
                inside[i] = inside[count];
                if (TrailMaterial is not null) MoveTail(count, i);
                continue;
            }
            float age = 1 - p.Left / p.Lifetime, luck = Part(p.Seed);
            float pull = Gravity.At(age, luck);
            if (pull != 0) p.Velocity += down * (pull * delta);
            p.Position += (p.Velocity + Velocity) * delta;
            p.Angle += Spin.At(age, luck) * delta;
            if (Planes.Count > 0) BounceOff(ref p);
            if (watches)
            {
                bool now = watched.Has(InWorld ? p.Position : Node.ToWorld(p.Position));
                if (now && !inside[i]) entered++;
                inside[i] = now;
            }
            if (TrailMaterial is not null) Draw(i, p.Position, delta);
            low = Vector3.Min(low, p.Position);
            high = Vector3.Max(high, p.Position);
            widest = MathF.Max(widest, p.Size);
            i++;
        }
        before = here;
        box = count == 0 ? default : new((low + high) / 2, high - low + new Vector3(widest * MathF.Max(1.5f, IsStretched ? StretchLength : 0)));
        if (isPlaying && !Loops && clock > Duration && count == 0) isPlaying = false;
        if (entered > 0) Entered!(entered);
    }

    void Bring(float delta)
    {
        float was = clock;
        clock += delta;
        if (clock < 0 || (!Loops && was > Duration)) return;
        float length = MathF.Max(Duration, 0.01f), t = MathF.Max(clock, 0) % length / length;
        debt += OverTime.At(t, 0.5f) * MathF.Min(delta, clock) + OverDistance.At(t, 0.5f) * Vector3.Distance(Node.Position, before);
        int births = (int)debt;
        debt -= births;
        for (int i = 0; i < births; i++) Bear((i + 0.5f) / births * delta);
        foreach (var (time, fewest, most) in Bursts)
        {
            float from = Loops ? MathF.Max(was, 0) % length : was, to = from + delta;
            bool isNow = (time >= from && time < to) || (Loops && time + length >= from && time + length < to) || (was < 0 && time == 0);
            if (!isNow) continue;
            int n = fewest + (int)(Next() * (most - fewest + 1));
            for (int i = 0; i < Math.Min(n, Math.Max(most, fewest)); i++) Bear(0);
        }
    }

    float Next()
    {
        chance ^= chance << 13;
        chance ^= chance >> 17;
        chance ^= chance << 5;
        return (chance >> 8) / 16777216f;
    }

    static float Part(uint seed) => (seed >> 8) / 16777216f;

    // Early: how long ago in this frame, so that a quick emitter leaves no clots.
    void Bear(float early)
    {
        if (count >= Most) return;
        if (count == all.Length)
        {
            SpareArrays<Particle>.Grow(ref all, Math.Max(16, count * 2));
            SpareArrays<bool>.Grow(ref inside, all.Length);
        }
        var (place, way) = Start();
        float t = Duration > 0 ? Math.Clamp(clock / Duration % 1, 0, 1) : 0, luck = Next();
        float life = Lifetime.At(t, Next()), speed = StartSpeed.At(t, Next());
        if (life <= 0) return;
        var velocity = way * speed;
        if (InWorld)
        {
            var turn = Node.Rotation;
            place = Node.ToWorld(place);
            velocity = Vector3.Transform(velocity, turn);
            if (Time.Delta > 0) place -= (Node.Position - before) * Math.Clamp(early / Time.Delta, 0, 1);
        }
        Color color = new(1, 1, 1);
        if (ColorHigh is { } high)
        {
            color = high.At(t);
            if (ColorLow is { } low) color = Color.Mix(low.At(t), color, luck);
        }
        else if (ColorLow is { } only) color = only.At(t);
        inside[count] = false;
        if (TrailMaterial is not null) BeginTail(count, place);
        all[count++] = new()
        {
            Position = place + velocity * early, Velocity = velocity, Left = life, Lifetime = life,
            Size = StartSize.At(t, Next()), Angle = StartAngle.At(t, Next()), Color = color, Seed = chance,
        };
    }

    (Vector3 place, Vector3 way) Start()
    {
        float turn = Next() * Arc * MathF.PI / 180, out1 = MathF.Sqrt(Next()), up = Next() * 2 - 1;
        var (sin, cos) = MathF.SinCos(turn);
        switch (From)
        {
            case Shape.Sphere:
                float flat = MathF.Sqrt(1 - up * up);
                var way = new Vector3(flat * cos, up, flat * sin);
                return (way * (Radius * MathF.Cbrt(Next())), way);
            case Shape.Cone: return (new Vector3(cos, sin, 0) * (Radius * out1), new Vector3(cos * out1 * ConeSpread, sin * out1 * ConeSpread, 1).Unit());
            case Shape.Circle: return (new Vector3(cos, sin, 0) * (Radius * out1), new(cos, sin, 0));
            case Shape.Box: return (new Vector3(Next() - 0.5f, Next() - 0.5f, Next() - 0.5f) * BoxSize, Vector3.UnitZ);
            case Shape.Edge: return (new(up * Radius, 0, 0), Vector3.UnitY);
            default: return (default, Vector3.UnitZ);
        }
    }

    void BounceOff(ref Particle p)
    {
        foreach (var plane in Planes)
        {
            if (plane.IfExists() is null) continue;
            Vector3 place = InWorld ? p.Position : Node.ToWorld(p.Position), normal = plane.Up;
            float depth = Vector3.Dot(place - plane.Position, normal);
            if (depth >= 0) continue;
            place -= normal * depth;
            p.Position = InWorld ? place : Node.ToLocal(place);
            if (!InWorld) normal = Vector3.Transform(normal, Quaternion.Inverse(Node.Rotation));
            float into = Vector3.Dot(p.Velocity, normal);
            if (into < 0) p.Velocity -= normal * (into * (1 + Bounce));
        }
    }
}
