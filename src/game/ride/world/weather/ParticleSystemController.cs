namespace Velmora;

/// <summary>Fades the emission rate of particles out and in, whether it is given as a curve or as constants.</summary>
[Record]
public sealed class ParticleSystemController
{
    [Stored] public Particles? m_ParticleSystem;
    [Stored] public float m_LevelMovementRatio = 1;

    ParticleValue m_EmissionRate;
    readonly float[] m_InitialRates = new float[2], m_StartRates = new float[2], m_EndRates = new float[2];
    bool m_IsInitialied;

    public Particles? ParticleSystem { get => m_ParticleSystem; set => m_ParticleSystem = value; }
    public float LevelMovementRatio => m_LevelMovementRatio;

    public void Initialize()
    {
        if (m_IsInitialied) return;
        m_IsInitialied = true;
        if (m_ParticleSystem == null) return;
        m_EmissionRate = m_ParticleSystem.EmissionRate;
        Read(m_InitialRates);
    }

    // Curves are scaled as a whole; constants are faded individually.
    void Read(float[] rates)
    {
        bool isCurve = m_EmissionRate.Mode is ParticleValueMode.Curve or ParticleValueMode.TwoCurves;
        (rates[0], rates[1]) = isCurve ? (m_EmissionRate.Factor, m_EmissionRate.Factor) : (m_EmissionRate.Min, m_EmissionRate.Max);
    }

    /// <summary>Applies the change immediately, or prepares it for LerpEmissionRate. Starts from the current rate.</summary>
    public void SetFadeEmissionRate(bool fadeIn, bool immediate)
    {
        Initialize();
        if (m_ParticleSystem == null) return;
        bool isNew = fadeIn && !m_ParticleSystem.IsPlaying;
        if (isNew) Array.Clear(m_StartRates);
        else Read(m_StartRates);
        for (int i = 0; i < 2; i++) m_EndRates[i] = fadeIn ? m_InitialRates[i] : 0;
        if (immediate || isNew) LerpEmissionRate(immediate ? 1 : 0);
        if (isNew) m_ParticleSystem.Play();                                                // prewarming uses the current rate
    }

    public void LerpEmissionRate(float t)
    {
        if (m_ParticleSystem == null || !m_IsInitialied) return;
        float low = Maths.Lerp(m_StartRates[0], m_EndRates[0], t), high = Maths.Lerp(m_StartRates[1], m_EndRates[1], t);
        if (m_EmissionRate.Mode is ParticleValueMode.Curve or ParticleValueMode.TwoCurves) m_EmissionRate.Factor = low;
        else
        {
            m_EmissionRate.Min = low;
            m_EmissionRate.Max = high;
        }
        m_ParticleSystem.EmissionRate = m_EmissionRate;
    }
}
