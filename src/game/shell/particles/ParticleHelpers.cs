// Helpers for particle systems: positions, removal, pausing and depth.
using Vorel.Pausing;

namespace Velmora;

/// <summary>Plays a particle system at one of several positions, never at the same one twice in a row.</summary>
public class ParticleSpawner : Component
{
    [Stored] public Particles? m_ParticleSystem;
    [Stored] public List<Node> m_SpawningAnchors = [];

    int m_LastSpawnAnchorIndex = -1;

    public Particles? ParticleSystem => m_ParticleSystem;

    public void Spawn()
    {
        if (m_ParticleSystem == null) return;
        var system = m_ParticleSystem.Node;
        if (m_SpawningAnchors.Count == 0) system.Position = Vector3.Zero;
        else
        {
            int index = Rng.Range(0, m_SpawningAnchors.Count);
            if (index == m_LastSpawnAnchorIndex) index = (index + 1) % m_SpawningAnchors.Count;
            m_LastSpawnAnchorIndex = index;
            system.SetParent(m_SpawningAnchors[index]);
            (system.LocalPosition, system.LocalAngles, system.LocalScale) = (Vector3.Zero, Vector3.Zero, Vector3.One);
        }
        m_ParticleSystem.Play();
    }
}

/// <summary>Removes an effect once it has finished. A paused one counts as playing.</summary>
public class OneShotParticles : Component
{
    [Stored] public Particles? m_Particles;

    bool m_Played;

    protected override void OnCreated()
    {
        if (m_Particles == null) m_Particles = Node.Get<Particles>();
        if (m_Particles == null) Destroy(this);
    }

    protected override void OnLateFrame()
    {
        if (m_Particles == null) return;
        if (m_Particles.IsPlaying) m_Played = true;
        else if (m_Played) Destroy(Node);
    }
}

/// <summary>Freezes particles while the game is paused.</summary>
public class PausableParticleSystem : Component, IPausable
{
    [Stored] public bool m_IncludeChildren = true, m_RefreshOnPause;

    Particles[] m_ParticleSystems = [];
    bool[] m_WasSystemPlaying = [];
    PausableComponent? m_PausableComponent;

    protected override void OnFirstFrame()
    {
        m_PausableComponent ??= new(this);
        Collect();
    }

    void Collect()
    {
        m_ParticleSystems = m_IncludeChildren ? Node.FindAll<Particles>(true) : [.. Node.Components.OfType<Particles>()];
        m_WasSystemPlaying = new bool[m_ParticleSystems.Length];
    }

    public virtual void OnPause()
    {
        if (m_RefreshOnPause) Collect();
        for (int i = 0; i < m_ParticleSystems.Length; i++)
        {
            var system = m_ParticleSystems[i];
            m_WasSystemPlaying[i] = system != null && system.IsPlaying;
            if (m_WasSystemPlaying[i]) system!.Pause();
        }
    }

    public virtual void OnResume()
    {
        for (int i = 0; i < m_ParticleSystems.Length; i++)
            if (m_WasSystemPlaying[i] && m_ParticleSystems[i] is { Exists: true } system) system.Play(includeChildren: false);
    }

    protected override void OnDestroyed() => m_PausableComponent?.Unregister();
}

/// <summary>Draws an effect at a single depth, so that it stays within its layer of a flat screen.</summary>
public class FlattenParticleWorldDepth : Component
{
    public const string SHADER = "Vorel Works/Flat Particle Alpha Blended";

    [Stored] public Particles? m_ParticleSystem;

    protected override void OnCreated()
    {
        m_ParticleSystem = Node.Get<Particles>();
        if (m_ParticleSystem == null) return;
        m_ParticleSystem.Node.Position = Node.Position;
        if (m_ParticleSystem.Node.Find<Renderer>() is not { SharedMaterial: not null } renderer) return;
        if (Shader.Find(SHADER) is { } shader) renderer.Material.Shader = shader;
        renderer.Material.Set("_WorldDepth", Node.Position.Z);
    }
}
