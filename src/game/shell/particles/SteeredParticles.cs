namespace Velmora;

/// <summary>Steers particles to a point, where they arrive shortly before the end of their lifetime.</summary>
public class SteeredParticles : Component
{
    public delegate void OnEventComplete(object[] args);

    public const float ABSORB_DURATION = 0.1f;

    [Stored] public bool m_IsPausable = true;

    Particles? m_ParticleSystem;
    bool m_IsDoneStearing, m_IsDoneAbsorbing, m_HasStartedEmission, m_DeactivateOnComplete, m_IsInitialized;
    object[] m_Parameters = [];
    OnEventComplete? m_OnFirstParticleTargetReached, m_OnSingleParticleAbsorbed, m_OnAllParticlesAbsorbed;
    Vector3 m_Target;

    // Particles are identified by their seeds: one that is no longer there has arrived.
    List<uint> m_CurrentParticleSeeds = [], m_PreviousParticleSeeds = [];

    public bool IsPlayingEffect { get; private set; }

    protected override void OnCreated() => m_ParticleSystem = Node.Get<Particles>();

    public void Initialize(Vector3 target, bool deactivateOnComplete, OnEventComplete? onFirstParticleReachedTarget, OnEventComplete? onSingleParticleAbsorbed,
        OnEventComplete? onAbsorbComplete, params object[] parameters)
    {
        m_Target = target;
        m_DeactivateOnComplete = deactivateOnComplete;
        m_OnFirstParticleTargetReached = onFirstParticleReachedTarget;
        m_OnSingleParticleAbsorbed = onSingleParticleAbsorbed;
        m_OnAllParticlesAbsorbed = onAbsorbComplete;
        m_Parameters = parameters;
        m_IsInitialized = true;
    }

    public void SetTarget(Vector3 target) => m_Target = target;

    public void Emit(Vector3 emissionPosition, int emissionCount)
    {
        m_ParticleSystem ??= Node.Get<Particles>();      // OnCreated has not run yet on a hidden effect
        m_IsDoneStearing = m_IsDoneAbsorbing = m_HasStartedEmission = false;
        if (m_DeactivateOnComplete) Node.Active = true;
        IsPlayingEffect = true;
        if (m_ParticleSystem == null) return;
        m_ParticleSystem.Node.Position = emissionPosition;
        int before = m_ParticleSystem.Live.Length;
        m_ParticleSystem.Emit(emissionCount);
        m_HasStartedEmission = m_ParticleSystem.Live.Length > 0;
        if (m_OnSingleParticleAbsorbed == null) return;
        // else those that end during a pause would not be reported
        foreach (ref var particle in m_ParticleSystem.Live[before..]) m_PreviousParticleSeeds.Add(particle.Seed);
    }

    public void Reset()
    {
        m_Parameters = [];
        m_OnFirstParticleTargetReached = m_OnSingleParticleAbsorbed = m_OnAllParticlesAbsorbed = null;
        m_CurrentParticleSeeds.Clear();
        m_PreviousParticleSeeds.Clear();
    }

    protected override void OnDestroyed() => Reset();

    protected override void OnFrame()
    {
        if (!m_IsInitialized || m_ParticleSystem == null || (m_IsDoneStearing && m_IsDoneAbsorbing)) return;
        if (m_IsPausable && Time.IsPaused) return;
        int count = m_ParticleSystem.Live.Length;
        if (!m_HasStartedEmission)
        {
            if (count == 0) return;
            m_HasStartedEmission = true;
        }
        if (m_OnSingleParticleAbsorbed != null) ReportAbsorbed();
        if (count > 0) Steer();
        else if (!m_IsDoneAbsorbing) End();
    }

    void ReportAbsorbed()
    {
        m_CurrentParticleSeeds.Clear();
        foreach (ref var particle in m_ParticleSystem!.Live) m_CurrentParticleSeeds.Add(particle.Seed);
        foreach (uint seed in m_PreviousParticleSeeds)
            if (!m_CurrentParticleSeeds.Contains(seed)) m_OnSingleParticleAbsorbed?.Invoke(m_Parameters);
        (m_PreviousParticleSeeds, m_CurrentParticleSeeds) = (m_CurrentParticleSeeds, m_PreviousParticleSeeds);
    }

    void Steer()
    {
        bool hasArrived = false;
        foreach (ref var particle in m_ParticleSystem!.Live)
        {
            float time = MathF.Max(0, particle.TimeLeft - ABSORB_DURATION);
            particle.Position = new(Maths.SmoothDamp(particle.Position.X, m_Target.X, ref particle.Velocity.X, time, Time.Delta),
                Maths.SmoothDamp(particle.Position.Y, m_Target.Y, ref particle.Velocity.Y, time, Time.Delta), m_Target.Z);
            hasArrived |= particle.TimeLeft < ABSORB_DURATION;
        }
        if (!hasArrived || m_IsDoneStearing) return;
        m_IsDoneStearing = true;
        m_OnFirstParticleTargetReached?.Invoke(m_Parameters);
    }

    void End()
    {
        IsPlayingEffect = false;
        if (!m_IsDoneStearing) m_OnFirstParticleTargetReached?.Invoke(m_Parameters);      // arrived and gone within one long frame
        m_IsDoneStearing = m_IsDoneAbsorbing = true;
        m_OnAllParticlesAbsorbed?.Invoke(m_Parameters);
        if (m_DeactivateOnComplete) Node.Active = false;
    }
}
