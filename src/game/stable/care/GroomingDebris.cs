using Vorel.Types;

namespace Velmora;

/// <summary>Straw and leaves in one hair mesh; each bit is attached to a vertex.</summary>
public sealed class VertexParticleHandler
{
    const int MaxDraws = 20;
    const float OuterSide = 0.5f;                                                           // least part of the normal that points away from the horse

    readonly Node m_ParticleAnchor;
    readonly Hair m_Cloth;
    readonly GroomingDebrisTrigger m_OriginalDebris;
    readonly Collider? trigger;
    readonly int m_MaxSystems;
    readonly Dictionary<int, GroomingDebrisTrigger> m_VertexParticles = [];
    readonly List<(int vertex, GroomingDebrisTrigger debris)> m_Particles = [];

    public int Count => m_Particles.Count;
    Mesh? HairMesh => m_Cloth.Node.Get<SkinRenderer>()?.Mesh;

    public VertexParticleHandler(CharacterHairComponent hair, GroomingDebrisTrigger debris, int maxSystems, float cleanliness, Collider? trigger)
    {
        (m_ParticleAnchor, m_Cloth, m_OriginalDebris, m_MaxSystems, this.trigger) = (hair.RootBone, hair.Cloth, debris, maxSystems, trigger);
        Initialize(cleanliness);
    }

    /// <summary>The dirtier the horse, the more straw.</summary>
    public void Initialize(float cleanliness)
    {
        int targetCount = (int)MathF.Floor((1 - cleanliness) * m_MaxSystems), tries = targetCount - m_VertexParticles.Count;
        if (m_Cloth.Count == 0) return;
        for (int i = 0; i < tries; i++)
        {
            int vertex = DrawVertex();
            if (m_VertexParticles.ContainsKey(vertex) || HangsOverFace(vertex)) continue;
            m_OriginalDebris.System.Seed = (uint)Rng.Range(0, int.MaxValue);
            var debris = EngineObject.Copy(m_OriginalDebris, m_ParticleAnchor);
            debris.Node.Active = true;
            debris.Node.SetLayer(m_ParticleAnchor.Layer, includeChildren: true);
            (debris.Node.LocalPosition, debris.Node.LocalRotation) = (m_Cloth.Points[vertex], Quaternion.Identity);
            if (HairMesh?.Colors is { } colors && colors[vertex].G > colors[vertex].R)
                debris.System.StartColorMin = debris.System.StartColorMax;                  // straw only: leaves would not show in green hair
            m_VertexParticles[vertex] = debris;
        }
        m_Particles.Clear();
        foreach (var (vertex, debris) in m_VertexParticles)
        {
            m_Particles.Add((vertex, debris));
            debris.System.Trigger = trigger;
            debris.Initialize();
        }
    }

    // On the inner side of a lock, the hair would hide it.
    int DrawVertex()
    {
        var mesh = HairMesh;
        int vertex = Rng.Range(0, m_Cloth.Count);
        for (int i = 0; i < MaxDraws && mesh?.Normals is { } normals && normals[vertex].X * MathF.Sign(mesh.Positions[vertex].X) < OuterSide; i++)
            vertex = Rng.Range(0, m_Cloth.Count);
        return vertex;
    }

    // Straw in the forelock would hang in front of an eye.
    bool HangsOverFace(int vertex) =>
        m_Cloth.Node.Get<SkinRenderer>() is { Mesh.Skin: { } skin, Bones: var bones } && (int)skin[vertex].Bones.R is var boneIndex
        && boneIndex < bones.Length && bones[boneIndex].IfExists() is { } boneNode && boneNode.Name.StartsWith("Tuft");

    public void Pause(bool isPaused)
    {
        foreach (var (_, debris) in m_Particles) debris.Pause(isPaused);
    }

    public void Follow()
    {
        for (int i = 0; i < m_Particles.Count; i++) m_Particles[i].debris.SetPosition(m_Cloth.Points[m_Particles[i].vertex]);
    }

    public void ForceFinish()
    {
        foreach (var (_, debris) in m_Particles) debris.Trigger();
    }
}

/// <summary>One or a few bits of straw at a vertex. They hang still until the brush touches them, then they fall.</summary>
[Requires(typeof(Particles))]
public class GroomingDebrisTrigger : Component
{
    public const float SIM_SPEED_NORMAL = 1, SIM_SPEED_STOPPED = 0.01f;

    [Stored] public MinMaxInt m_EmissionRange = new(1, 4);
    Particles? m_ParticleSystem;
    bool m_IsTriggered;

    public Particles System => m_ParticleSystem ??= Node.Get<Particles>()!;

    protected override void OnCreated() => System.TriggerEntered += OnParticlesEntered;

    public void Initialize()
    {
        System.TimeScale = SIM_SPEED_STOPPED;
        System.Emit(Rng.Range(m_EmissionRange.Min, m_EmissionRange.Max));
        m_IsTriggered = false;
        System.Pause();
    }

    public void Pause(bool isPaused)
    {
        if (m_IsTriggered) return;
        if (isPaused) System.Pause();
        else System.Play();
    }

    void OnParticlesEntered(int count) => Trigger();

    public void Trigger()
    {
        if (m_IsTriggered) return;
        System.TimeScale = SIM_SPEED_NORMAL;
        System.Play();
        m_IsTriggered = true;
    }

    public void SetPosition(Vector3 localPosition)
    {
        if (!m_IsTriggered) Node.LocalPosition = localPosition;
    }
}
