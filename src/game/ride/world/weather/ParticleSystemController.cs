namespace Velmora;

/// <summary>Thins particles out and lets them come again, however their rate is given.</summary>
[Record]
public sealed class ParticleSystemController
{
    [Stored] public Particles? m_ParticleSystem;
    [Stored] public float m_LevelMovementRatio = 1;

    Amount m_EmissionRate;
    readonly float[] m_InitialRates = new float[2], m_StartRates = new float[2], m_EndRates = new float[2];
    bool m_IsInitialied;

    public Particles? ParticleSystem { get => m_ParticleSystem; set => m_ParticleSystem = value; }
    public float LevelMovementRatio => m_LevelMovementRatio;

    public void Initialize()
    {
        if (m_IsInitialied) return;
        m_IsInitialied = true;
        if (m_ParticleSystem == null) return;
        m_EmissionRate = m_ParticleSystem.OverTime;
        Read(m_InitialRates);
    }

    // Curves are scaled as a whole; constants move each by itself.
    void Read(float[] rates)
    {
        bool isCurve = m_EmissionRate.Mode is Spread.Curve or Spread.TwoCurves;
        (rates[0], rates[1]) = isCurve ? (m_EmissionRate.Factor, m_EmissionRate.Factor) : (m_EmissionRate.Min, m_EmissionRate.Max);
    }

    /// <summary>Immediately, or prepared for LerpEmissionRate. It starts from what falls now.</summary>
    public void SetFadeEmissionRate(bool fadeIn, bool immediate)
    {
        Initialize();
        if (m_ParticleSystem == null) return;
        bool isNew = fadeIn && !m_ParticleSystem.IsPlaying;
        if (isNew) Array.Clear(m_StartRates);
        else Read(m_StartRates);
        for (int i = 0; i < 2; i++) m_EndRates[i] = fadeIn ? m_InitialRates[i] : 0;
        if (immediate || isNew) LerpEmissionRate(immediate ? 1 : 0);
        if (isNew) m_ParticleSystem.Play();                                                // a warm one is as full as its rate is now
    }

    public void LerpEmissionRate(float t)
    {
        if (m_ParticleSystem == null || !m_IsInitialied) return;
        float low = Maths.Lerp(m_StartRates[0], m_EndRates[0], t), high = Maths.Lerp(m_StartRates[1], m_EndRates[1], t);
        if (m_EmissionRate.Mode is Spread.Curve or Spread.TwoCurves) m_EmissionRate.Factor = low;
        else
        {
            m_EmissionRate.Min = low;
            m_EmissionRate.Max = high;
        }
        m_ParticleSystem.OverTime = m_EmissionRate;
    }
}
