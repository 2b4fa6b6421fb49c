namespace Velmora;

/// <summary>A flare that can grow until it whites out the screen.</summary>
public sealed class TransitionFlare : Component
{
    Flare? m_Flare;
    float m_StartValue, m_TargetValue = 1;

    public bool IsEnabled
    {
        get => m_Flare != null && m_Flare.Enabled;
        set
        {
            if (m_Flare != null) m_Flare.Enabled = value;
        }
    }

    public void Initialize(float targetValue, bool searchChildrenForFlare)
    {
        if (m_Flare == null)
        {
            m_Flare = searchChildrenForFlare ? Node.Find<Flare>(includeInactive: true) : Node.Get<Flare>();
            if (m_Flare != null) m_StartValue = m_Flare.Brightness;
            else
            {
                m_Flare = Node.Add<Flare>();
                m_Flare.Brightness = 0;
            }
        }
        m_TargetValue = targetValue;
    }

    public void LerpBrightness(float ratio) => m_Flare?.Brightness = Maths.Lerp(m_StartValue, m_TargetValue, ratio);
}
