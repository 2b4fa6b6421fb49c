namespace Velmora.Stage;

/// <summary>The game fades the fairy by opacity, but a half-transparent body would show holes. Instead she grows out of her light
/// and shrinks back into it, even when the game hides her at once. She shrinks where she was, though the game may already have moved her.</summary>
sealed class FairyOpacity : Component
{
    static readonly Property effects = "_Effects";

    const float MinHaloAlpha = 0.12f, MaxHaloAlpha = 0.34f, MinAlpha = 0.03f, MinFadeTime = 0.16f;

    [Stored] public Renderer Skin = null!, Halo = null!;
    [Stored] public Pulse HaloPulse = null!;
    [Stored] public Node ScaledNode = null!;                                       // not the body, which screens scale themselves
    float shownAlpha;
    Vector3 lastPosition;

    protected override void OnEnabled()
    {
        Show(0);                                                                   // or she would appear at full size before she grows
        Halo.Enabled = true;
    }

    protected override void OnDisabled() => Halo.Enabled = false;                  // no light without her

    protected override void OnLateFrame()
    {
        if (Skin.SharedMaterial is not { } skin) return;
        float targetAlpha = skin.Tint.A, step = Time.Delta / MinFadeTime, alpha = Math.Clamp(targetAlpha, shownAlpha - step, shownAlpha + step);
        if (alpha > targetAlpha) ScaledNode.Position = lastPosition;
        else
        {
            ScaledNode.LocalPosition = default;
            lastPosition = ScaledNode.Position;
        }
        if (alpha != shownAlpha) Show(alpha);
        // every frame, as the game fades her light in to full strength along with her body
        if (Halo.SharedMaterial is { } halo) halo.Tint = halo.Tint with { A = alpha * Maths.Lerp(MinHaloAlpha, MaxHaloAlpha, HaloPulse.TimeScale) };
    }

    void Show(float alpha)
    {
        shownAlpha = alpha;
        Skin.Material.Set(effects, new Vector4(0, 0, 0, alpha > MinAlpha ? 1 : 0));
        ScaledNode.LocalScale = new(MathF.Max(MinAlpha, MathF.Sqrt(alpha)));
    }
}
