namespace Velmora;

/// <summary>A cluster of leaves that spin and drift.</summary>
public class Petal : PathItem
{
    public static readonly Vector3 RAMDOM_POSITION_LIMIT = new(0.3f, 0.3f, 0);
    public const float TRANSFORMED_PETAL_FADE_DELAY = 0.3f, TRANSFORMED_PETAL_FADE_IN_TIME = 0.15f;

    static readonly List<PetalLeaf> leaves = [];

    [Stored] public List<Node> m_PetalLeaves = [];
    [Stored] public Particles? m_TransformationParticles;
    [Stored] public SegmentLaneCell.eType m_PetalType = SegmentLaneCell.eType.PETAL_INDIVIDUAL;

    readonly List<PetalLeaf> m_PetalLeaveItems = [];

    public SegmentLaneCell.eType Petal_Type => m_PetalType;
    public override float FadeOutTime => 0;

    /// <summary>Set by a power-up that attracts the petal: start time and duration. -1 while nothing attracts it.</summary>
    public float TimeStartedLerping { get; set; } = -1;
    public float TimeToPlayer { get; set; } = -1;

    public void Initialize(SegmentLaneCell.eType petalType)
    {
        m_PetalType = petalType;
        RemoveParticlesFromRendererList();
        AddPetalsToList();
        TimeStartedLerping = TimeToPlayer = -1;
    }

    public void AddPetalsToList()
    {
        m_PetalLeaveItems.Clear();
        foreach (Node leaf in m_PetalLeaves)
        {
            if (leaf == null) continue;
            leaf.FindAll(leaves);
            foreach (PetalLeaf item in leaves)
            {
                item.Initialize();
                m_PetalLeaveItems.Add(item);
            }
        }
    }

    public override void Reposition(Vector3 worldPosition, Vector3 direction, Vector3 laneOffset)
    {
        base.Reposition(worldPosition, direction, laneOffset);
        if (m_PetalType == SegmentLaneCell.eType.PETAL_GROUP) return;
        ResetLeavesPositions(false);
        RandomizePetalLeavesPosition();
    }

    /// <summary>Offsets the visible part from its original position; the item itself stays.</summary>
    public void Reposition(Vector3 positionOffset)
    {
        m_Item.LocalPosition = m_OriginalPosition + positionOffset;
        m_Item.LocalRotation = m_OriginalRotation;
        m_LocalVariation?.ApplyRandomChanges(m_Item, true);
    }

    public void ResetLeavesPositions(bool firstTime)
    {
        foreach (PetalLeaf leaf in m_PetalLeaveItems)
        {
            if (leaf == null) continue;
            if (firstTime) leaf.Initialize();
            leaf.Node.LocalPosition = leaf.InitialPosition;
            leaf.SetTargetPosition();
        }
    }

    public void RandomizePetalLeavesPosition()
    {
        Vector3 limit = RAMDOM_POSITION_LIMIT;
        foreach (Node leaf in m_PetalLeaves)
            if (leaf != null) leaf.LocalPosition += new Vector3(Rng.Range(-limit.X, limit.X), Rng.Range(-limit.Y, limit.Y), 0);
    }

    public void PetalLeafsIdleUpdate()
    {
        for (int i = m_PetalLeaveItems.Count - 1; i >= 0; i--)
        {
            if (m_PetalLeaveItems[i].Exists) m_PetalLeaveItems[i].IdleUpdate();
            else m_PetalLeaveItems.RemoveAt(i);
        }
    }

    /// <summary>Makes the petal appear out of a burst of sparks.</summary>
    public void PlayParticleBurst()
    {
        if (m_TransformationParticles == null) return;
        m_TransformationParticles.Play();
        StartRendererFade(TRANSFORMED_PETAL_FADE_IN_TIME, TRANSFORMED_PETAL_FADE_DELAY, false);
    }

    public override void RemoveParticlesFromRendererList() => RemoveFromRendererList(m_TransformationParticles);
}
