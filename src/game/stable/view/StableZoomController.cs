using Vorel.TouchInput;

namespace Velmora;

/// <summary>Zooms in for brush and fruit, out for room and armor. While zooming, only controls that lead elsewhere can be touched.</summary>
public class StableZoomController : Component
{
    [Stored] public float m_Resolution = 1, m_ZoomTime = 1.5f;
    [Stored] public Node m_BackGroundZoomAnchor = null!, m_ZoomCharacter = null!;
    [Stored] public Vector3 m_BackgroundInZoomScale = Vector3.One, m_BackgroundOutZoomScale = Vector3.One, m_CharacterZoomInPosition;
    [Stored] public Node[] m_TouchableWhileZooming = [];
    Vector3 m_CharacterOutZoomPosition;
    bool m_IsZoomed, m_IsZooming;
    float m_Total;
    Action? m_OnZoomDone;

    public float IdealResolution => m_Resolution;
    public bool IsZoomedIn => m_IsZoomed;

    protected override void OnCreated()
    {
        m_CharacterOutZoomPosition = m_ZoomCharacter.LocalPosition;
        m_Total = Distance(m_BackgroundOutZoomScale, m_BackgroundInZoomScale);
    }

    protected override void OnDestroyed() => StopZoom();

    static float Distance(Vector3 a, Vector3 b) => new Vector2(a.X - b.X, a.Y - b.Y).Length();

    public void Zoom(Action? onDone, bool zoomIn)
    {
        m_OnZoomDone = onDone;
        Zoom(zoomIn);
        TouchManager.Instance.SuspendWhile(this, () => m_IsZooming, m_TouchableWhileZooming);
    }

    public void Zoom(bool zoomIn)
    {
        if (zoomIn == m_IsZoomed) NotifyDone();
        Tween.KillAll(m_ZoomCharacter);
        Tween.KillAll(m_BackGroundZoomAnchor);
        (m_IsZoomed, m_IsZooming) = (zoomIn, true);
        var scale = zoomIn ? m_BackgroundInZoomScale : m_BackgroundOutZoomScale;
        float time = m_Total > 0 ? Distance(m_BackGroundZoomAnchor.LocalScale, scale) / m_Total * m_ZoomTime : 0;
        Tween.Move(m_ZoomCharacter, zoomIn ? m_CharacterZoomInPosition : m_CharacterOutZoomPosition, time, local: true).With(Ease.InOutQuad).OnComplete(OnZoomDone);
        Tween.Scale(m_BackGroundZoomAnchor, scale, time).With(Ease.InOutQuad);
    }

    void OnZoomDone()
    {
        m_IsZooming = false;
        NotifyDone();
    }

    void NotifyDone() => Pending.Take(ref m_OnZoomDone)?.Invoke();

    public void StopZoom()
    {
        (m_OnZoomDone, m_IsZooming) = (null, false);
        if (m_ZoomCharacter != null) Tween.KillAll(m_ZoomCharacter);
        if (m_BackGroundZoomAnchor != null) Tween.KillAll(m_BackGroundZoomAnchor);
    }
}
