using Engine;

namespace Velmora;

public class Ember : PathItem
{
    [Stored] public SegmentLaneCell.eType m_EmberType = SegmentLaneCell.eType.EMBER;
    public SegmentLaneCell.eType EmberType => m_EmberType;
    public void Initialize(SegmentLaneCell.eType emberType) => m_EmberType = emberType;
    public void PlayVFX() { }
}

/// The plain form of an ember's sparks for slow machines.
public class EmberParticle : Component;
