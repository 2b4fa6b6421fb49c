namespace Velmora;

/// <summary>Marks where a segment begins.</summary>
public class SegmentTitle : PathItem
{
    [Stored] public WorldText? m_Title;

    public string SegmentName => m_Title?.Text ?? "";

    public override void Initialize()
    {
        base.Initialize();
        if (m_Title != null) m_Renderers.Remove(m_Title);                     // a fade must not show it
    }

    public void Reposition(Vector3 worldPosition, Vector3 direction, Segment? segment)
    {
        Reposition(worldPosition, direction);
        if (segment is not null && m_Title != null) m_Title.Text = segment.SegmentId;
    }

    public void SetVisible(bool visible)
    {
        if (m_Title != null && m_Title.Node.Active != visible) m_Title.Node.Active = visible;
    }
}
