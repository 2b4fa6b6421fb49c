namespace Velmora.Stage;

/// <summary>Keeps the face alive: breathing, blinking, wandering pupils, listening ears. The eyes turn to a touch or a speaker before the head
/// does, and the ears prick up. Works on top of the animated pose.</summary>
sealed class HorseFace : Component
{
    const float ClosedLidAngle = 1.32f, MaxYaw = 0.9f, MaxPitch = 0.6f, PrickAngle = 0.35f;  // radians: lids closed; limits of the gaze; ears
    const float MemoryTime = 0.7f, EnjoyTime = 0.5f, GlanceTime = 1.7f;                     // seconds
    const float HandDepthRatio = 0.8f;                                                      // a touch counts as nearer to the camera than the head
    const float MaxWalkSpeed = 3, ResponseRate = 14;

    [Stored] public Node[] Lids = [], Eyes = [], Ears = [], Ribs = [];
    [Stored] public Node Head = null!;

    Animator? animator;
    StableCharacterBehaviour? stableHorse;
    Camera? lastCamera;
    Vector2? interest;                                                                      // where it looks, each -1 to 1; null: the gaze wanders
    Vector2 touchPosition, gaze, ears;
    float elapsed, timeSinceTouch = MemoryTime, squint, prickRatio;
    int seed;

    static int instanceCount;
    static HorseFace() => Statics.OnReset(() => instanceCount = 0);

    protected override void OnCreated()
    {
        animator = Node.FindUp<Animator>();
        stableHorse = Node.Get<StableCharacterBehaviour>();
        seed = ++instanceCount * 31;                // no two horses blink together
        elapsed = Hash(seed) * 20;
    }

    [Pausable] protected override void OnLateFrame()
    {
        elapsed += Time.Delta;
        Breathe();
        UpdateInterest();
        UpdateEyes();
        UpdateEars();
    }

    void Breathe()
    {
        float breath = MathF.Sin(elapsed * 1.7f);
        foreach (var rib in Ribs) rib.LocalScale = V(1 + 0.022f * breath, 1 + 0.016f * breath, 1);
    }

    // Follows a touch first, then a voice, with glances away. Ignores both when faster than a walk, and when its camera does not show the head:
    // portraits are rendered far from all touches.
    void UpdateInterest()
    {
        timeSinceTouch += Time.Delta;
        foreach (var touch in Input.Touches)
            if (touch.Phase is not (TouchPhase.Ended or TouchPhase.Canceled)) (touchPosition, timeSinceTouch) = (touch.Position, 0);
        interest = null;
        float targetSquint = EnjoysBrush ? 1 : 0;
        var speakerPosition = Hash((int)(elapsed / GlanceTime) * 5 + seed) < 0.75f ? FairyLipSync.ScreenPosition : null;
        if ((timeSinceTouch < MemoryTime ? touchPosition : speakerPosition) is { } position && Speed <= MaxWalkSpeed && FindCamera() is { } camera
            && HeadDepth(camera) is { } depth)
        {
            interest = GazeTo(camera.ScreenToWorld(new(position, depth * HandDepthRatio)));
            if (timeSinceTouch == 0) targetSquint = MathF.Max(targetSquint, Flinch(camera));
        }
        squint += (targetSquint - squint) * MathF.Min(1, Time.Delta * ResponseRate);
    }

    float Speed => animator is { Exists: true } ? animator.GetFloat("Speed") : 0;

    // Closes the eyes fully, since half-closed lids look bored; now and then it peeks.
    bool EnjoysBrush => stableHorse is { Exists: true } && Time.Now - stableHorse.LastBrushTime < EnjoyTime && Hash((int)(elapsed / 1.3f) * 11 + seed) < 0.6f;

    Camera? FindCamera()
    {
        if (lastCamera is { IsLive: true }) return lastCamera;
        lastCamera = null;
        foreach (var it in Camera.All)
            if (it is { IsOrthographic: false, Target: null } && (it.Mask & 1 << Node.Layer) != 0) lastCamera = it;
        return lastCamera;
    }

    // Null if the head is well outside the camera's view.
    float? HeadDepth(Camera camera) =>
        camera.WorldToViewport(Head.Position) is { X: > -0.5f and < 1.5f, Y: > -0.5f and < 1.5f, Z: > 0 } viewportPoint && viewportPoint.Z < camera.Far
        ? viewportPoint.Z : null;

    Vector2 GazeTo(Vector3 position)
    {
        Vector3 offset = position - Head.Position, forward = Head.Up, side = -Head.Forward, up = Vector3.Cross(forward, side);
        float x = Vector3.Dot(offset, side), y = Vector3.Dot(offset, up), z = Vector3.Dot(offset, forward);
        return new(Math.Clamp(MathF.Atan2(x, z) / MaxYaw, -1, 1), Math.Clamp(MathF.Atan2(y, MathF.Sqrt(x * x + z * z)) / MaxPitch, -1, 1));
    }

    // Closes the eyes when a touch comes near one.
    float Flinch(Camera camera)
    {
        float nearest = float.MaxValue;
        foreach (var it in Eyes)
            nearest = MathF.Min(nearest, Vector3.Distance(it.Position, camera.ScreenToWorld(new(touchPosition, camera.WorldToViewport(it.Position).Z))));
        return SmoothStep(0.34f, 0.24f, nearest);
    }

    static float Pulse(float t, float length) => t < 0 || t > length ? 0 : MathF.Sin(MathF.PI * t / length);

    void UpdateEyes()
    {
        int cycle = (int)(elapsed / 2.6f);
        float t = elapsed - cycle * 2.6f - 1.8f * Hash(cycle + seed), blink = MathF.Max(Pulse(t, 0.20f), cycle % 4 == 0 ? Pulse(t - 0.26f, 0.18f) : 0);
        float closed = MathF.Min(1, MathF.Max(blink * 1.25f, squint));

        int glance = (int)(elapsed / GlanceTime);
        var wander = Hash(glance * 3 + seed) < 0.45f ? Vector2.Zero : new Vector2(Hash(glance + seed) - 0.5f, (Hash(glance * 7 + seed) - 0.5f) * 0.7f) * 1.3f;
        gaze = Vector2.Lerp(gaze, interest ?? wander, MathF.Min(1, Time.Delta * ResponseRate));
        for (int i = 0; i < Lids.Length; i++)
        {
            float side = i == 0 ? -1 : 1;
            Lids[i].LocalRotation = Quaternion.CreateFromAxisAngle(Vector3.UnitX, closed * ClosedLidAngle);
            Eyes[i].LocalRotation = Quaternion.CreateFromAxisAngle(Vector3.UnitX, -gaze.Y * 0.30f)
                * Quaternion.CreateFromAxisAngle(Vector3.UnitY, gaze.X * side * 0.42f);
        }
    }

    void UpdateEars()
    {
        int cycle = (int)(elapsed / 1.9f);
        float twitch = Pulse(elapsed - cycle * 1.9f - Hash(cycle + seed + 9), 0.45f) * 1.1f;
        prickRatio += ((animator != null && animator.GetState().Is("Greet") ? 1 : interest != null ? 0.6f : 0) - prickRatio)
            * MathF.Min(1, Time.Delta * ResponseRate);
        float lift = PrickAngle * prickRatio + 0.04f * MathF.Sin(elapsed * 1.3f) - 0.5f * SmoothStep(6, 11, Speed);  // laid back in the gallop
        ears = Vector2.Lerp(ears, cycle % 2 == 0 ? new(-twitch, 0) : new(0, twitch), MathF.Min(1, Time.Delta * 18));
        for (int i = 0; i < Ears.Length; i++)
            Ears[i].LocalRotation = Quaternion.Conjugate(HorseRig.HeadRotation) * Quaternion.CreateFromAxisAngle(Vector3.UnitX, -lift)
                * Quaternion.CreateFromAxisAngle(Vector3.UnitY, i == 0 ? ears.X : ears.Y);
    }
}
