using System.Numerics;
using Engine;

namespace Velmora;

public class Heart : PathItem
{
    [Stored] public float m_RotationSpeed = 100;
}

public class PowerupItem : PathItem
{
    [Stored] public Node? m_RotationAnchor;
    [Stored] public float m_RotationSpeed = 100;
    public void SetTexture(Texture mainTexture) { }
}

/// The way into the next biome.
public class Portal : PathItem;

/// Tells the ride which segment begins here.
public class SegmentTitle : PathItem
{
    [Stored] public WorldText? m_Title;
    public string SegmentName => m_Title.Alive()?.Text ?? "";
    public void Reposition(Vector3 worldPosition, Vector3 lookAt, Segment segment) { }
    public void SetVisible(bool visible) { }
}
