using Vorel.Utilities;

namespace Velmora;

/// <summary>Particle effects around the tree.</summary>
public class TreeVFX : Component
{
    [Record]
    public class sParticleSpawnerList
    {
        [Stored] public List<ParticleSpawner> Spawners = [];
    }

    public const string PETAL_PARTICLE_PATH = "Prefabs/Treetop/PetalFall", DUST_PARTICLE_PATH = "Prefabs/Treetop/Dust";
    public const string PETAL_PARTICLE_TRANSFORM_NAME = "Flower_5_child", DUST_PARTICLE_TRANSFORM_NAME = "Flower_8_child";
    public const float PETAL_WORLD_DEPTH = -3, DUST_WORLD_DEPTH = -3.2f;

    [Stored] public List<Vector2> m_BirdParticleSpawnTimes = [];                           // shortest and longest delay for each stage
    [Stored] public List<sParticleSpawnerList> m_BirdParticleSpawners = [];
    [Stored] public BranchCompleteVFXController? m_BranchCompleteVFX;
    [Stored] public List<Particles> m_TreeParticles = [];
    readonly List<Particles> m_AllParticles = [];
    readonly Timer m_BirdTimer = new();
    int m_ProgressionState, m_LastBirdParticleIndex = -1;

    List<ParticleSpawner> BirdSpawners => m_ProgressionState < m_BirdParticleSpawners.Count ? m_BirdParticleSpawners[m_ProgressionState].Spawners : [];

    public void Initialize(int progressionState)
    {
        m_ProgressionState = progressionState;
        m_AllParticles.Clear();
        m_AllParticles.AddRange(m_TreeParticles);
        foreach (var particles in m_TreeParticles) particles.Play();                       // they may have been paused
        InitializeBirdParticles();
        SetParticleAlpha(1);
    }

    public void InitializeBirdParticles()
    {
        foreach (var spawner in BirdSpawners)
            if (spawner.ParticleSystem is { } particles) m_AllParticles.Add(particles);
        m_BirdTimer.OnDone = PlayRandomBirdParticle;
        StartBirdTimer();
    }

    void StartBirdTimer()
    {
        if (m_ProgressionState >= m_BirdParticleSpawnTimes.Count || BirdSpawners.Count == 0) return;
        var delayRange = m_BirdParticleSpawnTimes[m_ProgressionState];
        m_BirdTimer.Start(Rng.Range(delayRange.X, delayRange.Y));
    }

    public void PlayRandomBirdParticle()
    {
        var birds = BirdSpawners;
        if (birds.Count == 0) return;
        int i = Rng.Range(0, birds.Count);
        if (i == m_LastBirdParticleIndex) i = (i + 1) % birds.Count;
        m_LastBirdParticleIndex = i;
        birds[i].Spawn();
        StartBirdTimer();
    }

    public void PlayBirdImmediate() => PlayRandomBirdParticle();

    protected override void OnFrame() => m_BirdTimer.Update();

    public void PauseVFX()
    {
        foreach (var particles in m_AllParticles) particles.Pause();
        m_BranchCompleteVFX?.PauseParticles();
        m_BirdTimer.OnDone = null;
        m_BirdTimer.Stop();
    }

    /// <summary>Changes shared materials: whoever fades them out must restore them.</summary>
    public void SetParticleAlpha(float alpha)
    {
        foreach (var particles in m_AllParticles)
            if (particles != null && particles.SharedMaterial is { } material) material.Tint = material.Tint with { A = alpha };
    }

    public void StartBranchCompletePayoff()
    {
        if (m_BranchCompleteVFX != null && PayoffController.PayoffCharacter is { } horse) m_BranchCompleteVFX.StartPayoff(horse);
    }

    /// <summary>Used when the scene is built: attaches one effect to every node whose name contains transformName.</summary>
    public void InitializeAnchoredParticles(Node parent, Node particlePrefab, string transformName, float optimizedDepth)
    {
        List<Node>? anchors = null;
        VelMora.Extensions.TransformExtensions.FindAllTransformsContainingName(transformName, parent, ref anchors);
        foreach (var anchor in anchors ?? [])
        {
            var particles = anchor.Find<Particles>(includeInactive: true);
            if (particles == null)
            {
                var copy = Copy(particlePrefab, anchor);
                copy.Position = anchor.Position with { Z = optimizedDepth };
                particles = copy.Find<Particles>(includeInactive: true);
            }
            if (particles != null) m_TreeParticles.Add(particles);
        }
    }
}

/// <summary>Lights that run along a horse's branch once all its flowers are open.</summary>
public class BranchCompleteVFXController : Component
{
    [Record]
    public class BranchVFX
    {
        [Stored] public string m_CharacterId = "";
        [Stored] public List<TrailFX> TrailFXs = [];
        public eCharacterId CharacterId => m_CharacterId;
    }

    [Stored] public List<BranchVFX> m_BranchFXs = [];

    public void StartPayoff(eCharacterId characterId)
    {
        if (m_BranchFXs.Find(it => it.CharacterId == characterId) is not { } branch) return;
        foreach (var trail in branch.TrailFXs) trail.StartSequence();
    }

    public void PauseParticles()
    {
        foreach (var branch in m_BranchFXs)
            foreach (var trail in branch.TrailFXs) trail.PauseParticles();
    }
}
