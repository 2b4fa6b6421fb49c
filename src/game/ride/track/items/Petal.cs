using System.Numerics;
using Engine;

namespace Velmora;

public class Petal : PathItem
{
    [Stored] public List<Node> m_PetalLeaves = [];
    [Stored] public Particles? m_TransformationParticles;
    [Stored] public SegmentLaneCell.eType m_PetalType = SegmentLaneCell.eType.PETAL_INDIVIDUAL;

    public SegmentLaneCell.eType Petal_Type => m_PetalType;
    public float TimeStartedLerping { get; set; } = -1;
    public float TimeToPlayer { get; set; } = -1;
    public void Initialize(SegmentLaneCell.eType petalType) => m_PetalType = petalType;
    public void Reposition(Vector3 positionOffset) { }
    public void PlayParticleBurst() { }
    public void ResetLeavesPositions(bool firstTime) { }
    public void RandomizePetalLeavesPosition() { }
    public void PetalLeafsIdleUpdate() { }
    public void AddPetalsToList() { }
}

public class PetalLeaf : Component
{
    public Vector3 InitialPosition { get; protected set; }
    public void Initialize() { }
    public void SetTargetPosition() { }
    public virtual void IdleUpdate() { }
}

public class PetalGroupLeaf : PetalLeaf;
