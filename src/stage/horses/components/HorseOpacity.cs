namespace Velmora.Stage;

/// <summary>After a hit the game toggles the horse's opacity many times a second, which would hurt the eyes.
/// This draws a pale, softly pulsing ghost instead. Slow fades are drawn as they are.</summary>
sealed class HorseOpacity : Component
{
    const float FadeRate = 9, PulseRate = 2.4f;

    static readonly Property effects = "_Effects", auraColor = "_AuraColor";

    [Stored] public Renderer[] Parts = [];

    float flicker, lastAlpha = 1, shownAura;

    public float SmoothedAlpha { get; private set; } = 1;

    /// <summary>Strength of the rim light, 0 to 1, and its color.</summary>
    public float Aura;
    public Vector3 AuraColor;

    /// <summary>The game writes dirt and flicker into shared materials, so each horse gets its own copies, shared only by its parts.</summary>
    protected override void OnCreated()
    {
        var own = new Dictionary<Material, Material>();
        foreach (var part in Parts)
        {
            if (part.SharedMaterial is not { } common) continue;
            if (!own.TryGetValue(common, out var mine)) own[common] = mine = new(common);
            part.SharedMaterial = mine;
        }
    }

    protected override void OnLateFrame()
    {
        if (Parts.Length == 0 || Parts[0] == null || Parts[0].SharedMaterial is not { } skin) return;
        float alpha = skin.Tint.A;
        if (alpha == 1 && SmoothedAlpha > 0.999f && flicker < 0.001f && lastAlpha == 1 && Aura == 0 && shownAura == 0) return;
        bool isPaused = Time.IsPaused;                                    // the flicker stops too, perhaps just when the horse is invisible
        if (!isPaused) flicker = MathF.Abs(alpha - lastAlpha) > 0.5f ? 1 : MathF.Max(0, flicker - Time.Delta * 4);
        lastAlpha = alpha;
        SmoothedAlpha += ((flicker > 0 ? 1 : alpha) - SmoothedAlpha) * MathF.Min(1, Time.Delta * FadeRate * 3);
        if (SmoothedAlpha > 0.995f) SmoothedAlpha = 1;
        float pale = flicker > 0 && !isPaused ? (0.20f + 0.16f * MathF.Sin(Time.Now * PulseRate * MathF.Tau)) * MathF.Min(1, flicker * 2) : 0;
        shownAura = Aura;
        foreach (var part in Parts)
        {
            if (part == null || part.SharedMaterial is not { } skinOrHair) continue;
            skinOrHair.Set(effects, new Vector4(pale, Aura, 0, SmoothedAlpha));
            if (Aura > 0) skinOrHair.Set(auraColor, new Vector4(AuraColor, 1));
        }
    }
}
