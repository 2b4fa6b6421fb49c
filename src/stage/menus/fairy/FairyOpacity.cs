namespace Velmora.Stage;

/// <summary>The game fades the fairy by opacity, but a half-transparent body would show holes. Instead she grows out of her light
/// and shrinks back into it, even when the game hides her at once. She shrinks where she was, though the game may already have moved her.</summary>
sealed class FairyOpacity : Component
{
    static readonly Property effects = "_Effects";

    const float MaxHaloAlpha = 0.3f, MinAlpha = 0.03f, MinFadeTime = 0.16f;

    [Stored] public Renderer m_Skin = null!, m_Halo = null!;
    [Stored] public Node m_ScaledNode = null!;                                     // not the body, which screens scale themselves
    float shownAlpha;
    Vector3 lastPosition;

    protected override void OnEnabled()
    {
        Show(0);                                                                   // or she would appear at full size before she grows
        m_Halo.Enabled = true;
    }

    protected override void OnDisabled() => m_Halo.Enabled = false;                // no light without her

    protected override void OnLateFrame()
    {
        if (m_Skin.SharedMaterial is not { } skin) return;
        float targetAlpha = skin.Tint.A, step = Time.Delta / MinFadeTime, alpha = Math.Clamp(targetAlpha, shownAlpha - step, shownAlpha + step);
        if (alpha > targetAlpha) m_ScaledNode.Position = lastPosition;
        else
        {
            m_ScaledNode.LocalPosition = default;
            lastPosition = m_ScaledNode.Position;
        }
        if (alpha == shownAlpha) return;
        Show(alpha);
        if (m_Halo.SharedMaterial is { } halo && halo.Tint is { A: > MaxHaloAlpha } light) halo.Tint = light with { A = MaxHaloAlpha };
    }

    void Show(float alpha)
    {
        shownAlpha = alpha;
        m_Skin.Material.Set(effects, new Vector4(0, 0, 0, alpha > MinAlpha ? 1 : 0));
        m_ScaledNode.LocalScale = new(MathF.Max(MinAlpha, MathF.Sqrt(alpha)));
    }
}
