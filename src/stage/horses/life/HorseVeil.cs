namespace Velmora.Stage;

/// <summary>After a hit the game switches the horse's opacity on and off many times a second. Drawn as it is, that would hurt the eyes:
/// this makes a pale, softly breathing ghost of it. Slow fades are drawn as they are.</summary>
sealed class HorseVeil : Component
{
    const float Calm = 9, Pulses = 2.4f;

    static readonly Property veil = "_Veil", aura = "_Aura";

    [Stored] public Renderer[] m_Parts = [];

    float restless, last = 1, shownAura;

    public float Shown { get; private set; } = 1;

    /// <summary>Light round its edges, 0 to 1, and its colour.</summary>
    public float Aura;
    public Vector3 AuraInk;

    /// <summary>The game writes dirt and blinking into shared materials. Shared by the parts of this horse, not by its doubles.</summary>
    protected override void OnCreated()
    {
        var own = new Dictionary<Material, Material>();
        foreach (var part in m_Parts)
        {
            if (part.SharedMaterial is not { } common) continue;
            if (!own.TryGetValue(common, out var mine)) own[common] = mine = new(common);
            part.SharedMaterial = mine;
        }
    }

    protected override void OnLateFrame()
    {
        if (m_Parts.Length == 0 || m_Parts[0] == null || m_Parts[0].SharedMaterial is not { } skin) return;
        float alpha = skin.Tint.A;
        if (alpha == 1 && Shown > 0.999f && restless < 0.001f && last == 1 && Aura == 0 && shownAura == 0) return;
        bool isPaused = Time.IsPaused;                                    // then the blinking waits, perhaps just when it is off
        if (!isPaused) restless = MathF.Abs(alpha - last) > 0.5f ? 1 : MathF.Max(0, restless - Time.Delta * 4);
        last = alpha;
        Shown += ((restless > 0 ? 1 : alpha) - Shown) * MathF.Min(1, Time.Delta * Calm * 3);
        if (Shown > 0.995f) Shown = 1;
        float pale = restless > 0 && !isPaused ? (0.20f + 0.16f * MathF.Sin(Time.Now * Pulses * MathF.Tau)) * MathF.Min(1, restless * 2) : 0;
        shownAura = Aura;
        foreach (var part in m_Parts)
        {
            if (part == null || part.SharedMaterial is not { } skinOrHair) continue;
            skinOrHair.Set(veil, new Vector4(pale, Aura, 0, Shown));
            if (Aura > 0) skinOrHair.Set(aura, new Vector4(AuraInk, 1));
        }
    }
}
