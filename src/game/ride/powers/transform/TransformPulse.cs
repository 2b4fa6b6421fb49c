using Vorel.Types;

namespace Velmora;

/// <summary>Rings that spread outward from the horse, one after the other.</summary>
public class TransformPulse : Component
{
    const float START_TEXTURE_OFFSET = -0.04f, TEXTURE_OFFSET_CHANGE = -0.82f;

    [Stored] public Vector3 m_OffsetFromPlayer;
    [Stored] public float m_PulseSpeed = 10;              // pulses per second
    [Stored] public InterpolateValue.EaseType m_PulseEasing, m_FadeEasing;
    [Stored] public float m_FadeRatioPercentage = 1;
    [Stored] public Particles? m_Effect;
    [Stored] public MinMaxFloat m_RadiusRange = new(0, 1);

    Vector3 m_CurrentScale = Vector3.One;
    Renderer? m_Pulse;
    Material? material;
    Color m_CurrentColor = new(1, 1, 1);
    Vector2 m_CurrentTextureOffset;
    bool m_IsActive;
    float m_CurrentRatio;

    public void Initialize(InGameCharacterBehaviour characterBehaviour)
    {
        Node.SetParent(characterBehaviour.Node, false);
        (Node.LocalPosition, Node.LocalRotation, Node.LocalScale) = (m_OffsetFromPlayer, Quaternion.Identity, Vector3.One);
        m_Pulse = Node.Find<Renderer>(true);
        if (m_Pulse?.SharedMaterial is { } shared)
        {
            m_Pulse.SharedMaterial = material = new(shared);
            m_CurrentColor = material.Tint;
            m_CurrentTextureOffset = material.TextureOffset;
        }
        if (m_Effect != null) m_CurrentScale = m_Effect.Node.LocalScale;
        m_CurrentRatio = 0;
        UpdateAll();
        m_CurrentColor.A = 0;                             // invisible until the first pulse
        ApplyColor();
    }

    public void Activate()
    {
        m_CurrentColor.A = 1;
        m_CurrentTextureOffset.Y = START_TEXTURE_OFFSET;
        m_Effect?.Play();
        m_CurrentRatio = 0;
        UpdateAll();
        m_IsActive = true;
    }

    public void Disable()
    {
        m_Effect?.Stop();
        m_IsActive = false;
    }

    [Pausable] protected override void OnFrame()
    {
        if (m_IsActive)
        {
            m_CurrentRatio += Time.Delta * m_PulseSpeed;
            UpdateAll();
        }
        else if (m_CurrentColor.A > 0)
        {
            m_CurrentColor.A = Math.Clamp(m_CurrentColor.A - Time.Delta * m_PulseSpeed, 0, 1);
            ApplyColor();
        }
    }

    public void UpdateAll()
    {
        if (m_CurrentRatio > 1) m_CurrentRatio = 0;
        if (material == null) return;
        m_CurrentColor.A = m_FadeRatioPercentage > 0
            ? InterpolateValue.GetValue(m_FadeEasing, MathF.Min((1 - m_CurrentRatio) / m_FadeRatioPercentage, 1), 1, 0) : 1;
        m_CurrentTextureOffset.Y = InterpolateValue.GetValue(m_PulseEasing, m_CurrentRatio, TEXTURE_OFFSET_CHANGE, START_TEXTURE_OFFSET);
        ApplyColor();
        material.TextureOffset = m_CurrentTextureOffset;
        if (m_Effect == null) return;
        m_CurrentScale.X = m_CurrentScale.Y = InterpolateValue.GetValue(m_PulseEasing, m_CurrentRatio, m_RadiusRange.Max, m_RadiusRange.Min);
        m_Effect.Node.LocalScale = m_CurrentScale;
    }

    void ApplyColor()
    {
        material?.Tint = m_CurrentColor;
        if (m_Pulse != null) m_Pulse.Enabled = m_CurrentColor.A > 0;
    }

    protected override void OnDestroyed() => Destroy(material);
}
