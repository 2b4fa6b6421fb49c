namespace Engine;

/// <summary>Emission and simulation.</summary>
public sealed partial class Particles
{
    const float StandardGravity = 9.81f, ConeSpread = 0.42f;
    Particle[] particles = [];                       // most systems burst rarely or never: allocated with the first particle
    bool[] isInTrigger = [];
    int count;
    Bounds bounds;

    void Step(float delta)
    {
        if (delta <= 0) return;
        if (isPlaying) UpdateEmission(delta);
        var down = new Vector3(0, -StandardGravity, 0);
        if (!InWorldSpace) down = Vector3.Transform(down, Quaternion.Inverse(Node.Rotation));
        var here = Node.Position;
        int entered = 0;
        bool hasTrigger = Trigger.IfExists() is not null && TriggerEntered != null;
        Bounds triggerBounds = hasTrigger ? Trigger!.Bounds : default;
        Vector3 low = new(float.MaxValue), high = new(float.MinValue);
        float widest = 0;
        for (int i = 0; i < count;)
        {
            ref var p = ref particles[i];
            p.TimeLeft -= delta;
            if (p.TimeLeft <= 0)
            {
                count--;
                particles[i] = particles[count];
                isInTrigger[i] = isInTrigger[count];
                if (TrailMaterial is not null) MoveTrail(count, i);
                continue;
            }
            float age = 1 - p.TimeLeft / p.Lifetime, chance = ToUnitFloat(p.Seed);
            float gravity = Gravity.Evaluate(age, chance);
            if (gravity != 0) p.Velocity += down * (gravity * delta);
            p.Position += (p.Velocity + Velocity) * delta;
            p.Angle += Spin.Evaluate(age, chance) * delta;
            if (CollisionPlanes.Count > 0) BounceOff(ref p);
            if (hasTrigger)
            {
                bool isInside = triggerBounds.Contains(InWorldSpace ? p.Position : Node.ToWorld(p.Position));
                if (isInside && !isInTrigger[i]) entered++;
                isInTrigger[i] = isInside;
            }
            if (TrailMaterial is not null) UpdateTrail(i, p.Position, delta);
            low = Vector3.Min(low, p.Position);
            high = Vector3.Max(high, p.Position);
            widest = MathF.Max(widest, p.Size);
            i++;
        }
        lastPosition = here;
        bounds = count == 0 ? default : new((low + high) / 2, high - low + new Vector3(widest * MathF.Max(1.5f, IsStretched ? StretchLength : 0)));
        if (isPlaying && !Loops && clock > Duration && count == 0) isPlaying = false;
        if (entered > 0) TriggerEntered!(entered);
    }

    void UpdateEmission(float delta)
    {
        float previousClock = clock;
        clock += delta;
        if (clock < 0 || (!Loops && previousClock > Duration)) return;
        float length = MathF.Max(Duration, 0.01f), t = MathF.Max(clock, 0) % length / length;
        emissionRemainder += EmissionRate.Evaluate(t, 0.5f) * MathF.Min(delta, clock)
            + EmissionPerDistance.Evaluate(t, 0.5f) * Vector3.Distance(Node.Position, lastPosition);
        int spawnCount = (int)emissionRemainder;
        emissionRemainder -= spawnCount;
        for (int i = 0; i < spawnCount; i++) Spawn((i + 0.5f) / spawnCount * delta);
        foreach (var (time, min, max) in Bursts)
        {
            float from = Loops ? MathF.Max(previousClock, 0) % length : previousClock, to = from + delta;
            bool isNow = (time >= from && time < to) || (Loops && time + length >= from && time + length < to) || (previousClock < 0 && time == 0);
            if (!isNow) continue;
            int n = min + (int)(Next() * (max - min + 1));
            for (int i = 0; i < Math.Min(n, Math.Max(max, min)); i++) Spawn(0);
        }
    }

    float Next()
    {
        randomState ^= randomState << 13;
        randomState ^= randomState >> 17;
        randomState ^= randomState << 5;
        return (randomState >> 8) / 16777216f;
    }

    static float ToUnitFloat(uint seed) => (seed >> 8) / 16777216f;

    // age: seconds since the birth. Births are spread over the frame, so that a fast emitter leaves no clumps.
    void Spawn(float age)
    {
        if (count >= MaxParticles) return;
        if (count == particles.Length)
        {
            PooledArrays<Particle>.Grow(ref particles, Math.Max(16, count * 2));
            PooledArrays<bool>.Grow(ref isInTrigger, particles.Length);
        }
        var (position, direction) = SampleShape();
        float t = Duration > 0 ? Math.Clamp(clock / Duration % 1, 0, 1) : 0, chance = Next();
        float life = Lifetime.Evaluate(t, Next()), speed = StartSpeed.Evaluate(t, Next());
        if (life <= 0) return;
        var velocity = direction * speed;
        if (InWorldSpace)
        {
            var rotation = Node.Rotation;
            position = Node.ToWorld(position);
            velocity = Vector3.Transform(velocity, rotation);
            if (Time.Delta > 0) position -= (Node.Position - lastPosition) * Math.Clamp(age / Time.Delta, 0, 1);
        }
        Color color = new(1, 1, 1);
        if (StartColorMax is { } high)
        {
            color = high.Evaluate(t);
            if (StartColorMin is { } low) color = Color.Lerp(low.Evaluate(t), color, chance);
        }
        else if (StartColorMin is { } only) color = only.Evaluate(t);
        isInTrigger[count] = false;
        if (TrailMaterial is not null) BeginTrail(count, position);
        particles[count++] = new()
        {
            Position = position + velocity * age, Velocity = velocity, TimeLeft = life, Lifetime = life,
            Size = StartSize.Evaluate(t, Next()), Angle = StartAngle.Evaluate(t, Next()), Color = color, Seed = randomState,
        };
    }

    (Vector3 position, Vector3 heading) SampleShape()
    {
        float angle = Next() * Arc * MathF.PI / 180, radiusRatio = MathF.Sqrt(Next()), up = Next() * 2 - 1;
        var (sin, cos) = MathF.SinCos(angle);
        switch (EmissionShape)
        {
            case Shape.Sphere:
                float flat = MathF.Sqrt(1 - up * up);
                var direction = new Vector3(flat * cos, up, flat * sin);
                return (direction * (Radius * MathF.Cbrt(Next())), direction);
            case Shape.Cone: return (new Vector3(cos, sin, 0) * (Radius * radiusRatio),
                new Vector3(cos * radiusRatio * ConeSpread, sin * radiusRatio * ConeSpread, 1).Normalized());
            case Shape.Circle: return (new Vector3(cos, sin, 0) * (Radius * radiusRatio), new(cos, sin, 0));
            case Shape.Box: return (new Vector3(Next() - 0.5f, Next() - 0.5f, Next() - 0.5f) * BoxSize, Vector3.UnitZ);
            case Shape.Edge: return (new(up * Radius, 0, 0), Vector3.UnitY);
            default: return (default, Vector3.UnitZ);
        }
    }

    void BounceOff(ref Particle p)
    {
        foreach (var plane in CollisionPlanes)
        {
            if (plane.IfExists() is null) continue;
            Vector3 position = InWorldSpace ? p.Position : Node.ToWorld(p.Position), normal = plane.Up;
            float depth = Vector3.Dot(position - plane.Position, normal);
            if (depth >= 0) continue;
            position -= normal * depth;
            p.Position = InWorldSpace ? position : Node.ToLocal(position);
            if (!InWorldSpace) normal = Vector3.Transform(normal, Quaternion.Inverse(Node.Rotation));
            float into = Vector3.Dot(p.Velocity, normal);
            if (into < 0) p.Velocity -= normal * (into * (1 + Bounce));
        }
    }
}
