using Vorel.Sprites;

namespace Velmora;

/// <summary>Pulses the opacity of a sprite, or else of a material, between two values.</summary>
public class PulseAlpha : Component
{
    const float Phase = 1.5f;      // begins near the minimum, rising

    [Stored] public bool m_PlayOnAwake, m_UseSharedMaterial;
    [Stored] public float m_DisabledAlpha, m_MinAlpha, m_MaxAlpha = 1, m_Speed = 1;

    VorelSprite? m_Sprite;
    Renderer? m_Renderer;
    Color m_MaterialColor = new(1, 1, 1, 1);
    float m_Timer;
    bool m_IsEnabled;

    public bool UseSharedMaterial { get => m_UseSharedMaterial; set => m_UseSharedMaterial = value; }
    public float DisabledAlpha { get => m_DisabledAlpha; set => m_DisabledAlpha = value; }
    public float MinAlpha { get => m_MinAlpha; set => m_MinAlpha = value; }
    public float MaxAlpha { get => m_MaxAlpha; set => m_MaxAlpha = value; }
    public float Speed { get => m_Speed; set => m_Speed = value; }
    public bool IsPaused { get; set; }

    public virtual bool IsEnabled
    {
        get => m_IsEnabled;
        set
        {
            if (value && !m_IsEnabled)
            {
                m_Timer = 0;
                UpdatePulse();
            }
            else UpdateAlpha(m_DisabledAlpha);
            m_IsEnabled = value;
        }
    }

    public void Initialize()
    {
        m_Sprite = Node.Find<VorelSprite>();
        if (m_Sprite != null) return;
        m_Renderer = Node.Find<Renderer>();
        if (Target is { } material) m_MaterialColor = material.Tint;
    }

    Material? Target => m_Renderer == null ? null : m_UseSharedMaterial ? m_Renderer.SharedMaterial : m_Renderer.Material;

    public void UpdateAlpha(float alpha)
    {
        if (m_Sprite != null) m_Sprite.Alpha = alpha;
        else if (Target is { } material)
        {
            m_MaterialColor = m_MaterialColor with { A = alpha };
            material.Tint = m_MaterialColor;
        }
    }

    protected override void OnCreated()
    {
        if (!m_PlayOnAwake) return;
        Initialize();
        IsEnabled = true;
    }

    [Pausable] protected override void OnFrame()
    {
        if (m_IsEnabled && !IsPaused) UpdatePulse();
    }

    protected virtual void UpdatePulse()
    {
        m_Timer += Time.Delta * m_Speed;
        UpdateAlpha(Maths.Lerp(m_MinAlpha, m_MaxAlpha, (MathF.Sin(m_Timer - Phase) + 1) / 2));
    }
}
