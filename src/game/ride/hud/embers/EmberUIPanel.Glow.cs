namespace Velmora;

/// <summary>While the number is counting, the orb pulses and everything glows.</summary>
public partial class EmberUIPanel
{
    const int GLOW_INTENSITY = 3, GlowWidth = 128, GlowHeight = 64;       // layers; pixels
    const float PulseGrowth = 0.2f;
    static readonly Vector3 EMBER_SCALE_UP_AMOUNT = new(PulseGrowth, PulseGrowth, 1);

    [Stored] public Node? m_EmberPulse;
    [Stored] public Camera? m_GlowCamera;
    [Stored] public Renderer? m_GlowRenderer;
    [Stored] public Color m_GlowColor = new(1, 1, 1);
    [Stored] public float m_GlowExpansionSpeed = 1;                       // alpha per second

    RenderTexture? m_GlowRenderTexture;
    float glow;
    bool m_PulseIcon, m_EmberScalingDown;
    float m_EmberPulseTime;                           // seconds for half a pulse
    Vector3 m_OriginalScale = Vector3.One;
    int m_NumberOfPulses = 1;
    Action? scaleUp, scaleDown, onScaledDown;         // cached, as they alternate for as long as embers arrive

    // Without a camera, the renderer's own picture is the glow.
    void InitializeGlow()
    {
        if (m_GlowRenderer is { SharedMaterial: not null })
        {
            m_GlowColor = m_GlowRenderer.Material.Tint;
            if (m_GlowCamera != null) CaptureGlow(m_GlowCamera, m_GlowRenderer);
        }
        SetGlow(0);
    }

    void CaptureGlow(Camera camera, Renderer renderer)
    {
        m_GlowRenderTexture = RenderTexture.Rent(GlowWidth, GlowHeight);
        Material material = renderer.Material;
        material.Texture = m_GlowRenderTexture;
        Node source = renderer.Node;
        camera.Target = m_GlowRenderTexture;
        camera.Size = source.WorldScale.Y / 2;
        camera.Aspect = source.WorldScale.X / source.WorldScale.Y;
        for (int i = 1; i < GLOW_INTENSITY; i++)
        {
            Node layer = Copy(source, source.Parent);
            layer.Name = source.Name + i;
            if (layer.Get<Renderer>() is { } copy) copy.SharedMaterial = material;
        }
    }

    void SetGlow(float alpha)
    {
        glow = Math.Clamp(alpha, 0, 1);
        if (m_GlowRenderer is not { SharedMaterial: not null }) return;
        m_GlowRenderer.Enabled = glow > 0;
        m_GlowRenderer.Material.Tint = m_GlowColor with { A = glow };
        if (m_GlowRenderTexture != null) m_GlowCamera!.Render();
    }

    void RaiseGlow()
    {
        if (glow < 1) SetGlow(glow + Time.Delta * m_GlowExpansionSpeed);
    }

    // Returns false if there was no glow left.
    bool LowerGlow()
    {
        if (glow <= 0) return false;
        SetGlow(glow - Time.Delta * m_GlowExpansionSpeed);
        return true;
    }

    void ReleaseGlow()
    {
        m_GlowRenderTexture?.Return();
        m_GlowRenderTexture = null;
    }

    void InitializePulse(bool pulseIconOnCollect, int pulseCount)
    {
        m_PulseIcon = pulseIconOnCollect;
        if (!pulseIconOnCollect || m_EmberPulse == null) return;
        m_OriginalScale = m_EmberPulse.LocalScale;
        m_NumberOfPulses = Math.Max(pulseCount, 1);
    }

    void StartPulse(float time)
    {
        if (!m_PulseIcon || m_EmberPulse == null) return;
        m_EmberPulseTime = time / m_NumberOfPulses / 2;
        ScaleUp();
    }

    void ScaleUp()
    {
        m_EmberScalingDown = false;
        Vector3 target = m_OriginalScale + EMBER_SCALE_UP_AMOUNT;
        PulseTo(target, (target.X - m_EmberPulse!.LocalScale.X) / PulseGrowth, Ease.InOutQuad).OnComplete(scaleDown ??= ScaleDown);
    }

    void ScaleDown() => PulseTo(m_OriginalScale, (m_EmberPulse!.LocalScale.X - m_OriginalScale.X) / PulseGrowth, Ease.InOutQuad).OnComplete(scaleUp ??= ScaleUp);

    void EndPulse()
    {
        if (!m_PulseIcon || m_EmberPulse == null || m_EmberScalingDown) return;
        m_EmberScalingDown = true;
        PulseTo(m_OriginalScale, (m_EmberPulse.LocalScale.X - m_OriginalScale.X) / PulseGrowth, Ease.OutQuad)
            .OnComplete(onScaledDown ??= () => m_EmberScalingDown = false);
    }

    Tween PulseTo(Vector3 scale, float ratio, Ease ease)
    {
        Tween.KillAll(m_EmberPulse!);
        return Tween.ScalePooled(m_EmberPulse!, scale, MathF.Max(ratio, 0) * m_EmberPulseTime).With(ease);
    }
}
