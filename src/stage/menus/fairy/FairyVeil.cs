namespace Velmora.Stage;

/// <summary>The game fades the fairy by her opacity; a body that is half there would be full of holes, so she grows
/// out of her light and back into it. She does so too when the game wants her gone at once, and where she was, though it may have sent her elsewhere.</summary>
sealed class FairyVeil : Component
{
    static readonly Property veil = "_Veil";

    const float Softest = 0.3f, Gone = 0.03f, Quickest = 0.16f;

    [Stored] public Renderer m_Skin = null!, m_Halo = null!;
    [Stored] public Node m_Grows = null!;                                          // screens size the body itself
    float shown;
    Vector3 place;

    protected override void OnEnabled()
    {
        Show(0);                                                                   // else she would stand there whole until she begins to grow
        m_Halo.Enabled = true;
    }

    protected override void OnDisabled() => m_Halo.Enabled = false;                // no light without her

    protected override void OnLateFrame()
    {
        if (m_Skin.SharedMaterial is not { } skin) return;
        float wanted = skin.Tint.A, step = Time.Delta / Quickest, alpha = Math.Clamp(wanted, shown - step, shown + step);
        if (alpha > wanted) m_Grows.Position = place;
        else
        {
            m_Grows.LocalPosition = default;
            place = m_Grows.Position;
        }
        if (alpha == shown) return;
        Show(alpha);
        if (m_Halo.SharedMaterial is { } halo && halo.Tint is { A: > Softest } light) halo.Tint = light with { A = Softest };
    }

    void Show(float alpha)
    {
        shown = alpha;
        m_Skin.Material.Set(veil, new Vector4(0, 0, 0, alpha > Gone ? 1 : 0));
        m_Grows.LocalScale = new(MathF.Max(Gone, MathF.Sqrt(alpha)));
    }
}
