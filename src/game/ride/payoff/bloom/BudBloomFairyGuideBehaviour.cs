using Vorel.Curves;

namespace Velmora;

/// <summary>The fairy flies to the bud, points at it and celebrates when it opens.</summary>
public class BudBloomFairyGuideBehaviour : FairyGuideBehaviour
{
    const float FAIRY_GUIDE_SPEED = 500;
    static readonly Vector3 FAIRY_GUIDE_SCALE = new(350);

    [Stored] public Node? m_OffscreenAnchor;

    public override void Initialize()
    {
        base.Initialize();
        if (m_FairyGuide == null) return;
        m_FairyGuide.ResizeFairyGuide(FAIRY_GUIDE_SCALE);
        m_FairyGuide.FlightSpeed = FAIRY_GUIDE_SPEED;
        if (m_OffscreenAnchor != null) m_FairyGuide.IdleAt(m_OffscreenAnchor.Position, true);
        m_FairyGuide.Node.SetLayer(Layers.IndexOf("GUI"), includeChildren: true);
    }

    public void MoveToPosition(Vector3 position, FairyGuideContext.ePointDirection pointDirection, Action? onDone)
    {
        if (m_FairyGuide == null)
        {
            onDone?.Invoke();
            return;
        }
        m_FairyGuide.PointDirection = pointDirection;
        m_FairyGuide.MoveToPosition(position, eFairyGuideStateId.TAP_ME_STATE, onDone, Space.World);
    }

    public void Celebrate() => m_FairyGuide?.SetGigglingState(eFairyGuideStateId.IDLE_STATE, null);
}
