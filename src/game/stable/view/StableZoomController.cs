using Vorel.TouchInput;

namespace Velmora;

/// <summary>Near for brush and fruit, further away for the room and the armour. On the way only what leads elsewhere feels a finger.</summary>
public class StableZoomController : Component
{
    [Stored] public float m_Resolution = 1, m_ZoomTime = 1.5f;
    [Stored] public Node m_BackGroundZoomAnchor = null!, m_ZoomCharacter = null!;
    [Stored] public Vector3 m_BackgroundInZoomScale = Vector3.One, m_BackgroundOutZoomScale = Vector3.One, m_CharacterZoomInPosition;
    [Stored] public Node[] m_Awake = [];
    Vector3 m_CharacterOutZoomPosition;
    bool m_IsZoomed, m_IsZooming;
    float m_Total;
    Action? m_OnZoomDone;

    public float IdealResolution => m_Resolution;
    public bool IsZoomedIn => m_IsZoomed;

    protected override void OnCreated()
    {
        m_CharacterOutZoomPosition = m_ZoomCharacter.LocalPosition;
        m_Total = Way(m_BackgroundOutZoomScale, m_BackgroundInZoomScale);
    }

    protected override void OnDestroyed() => StopZoom();

    static float Way(Vector3 a, Vector3 b) => new Vector2(a.X - b.X, a.Y - b.Y).Length();

    public void Zoom(Action? onDone, bool zoomIn)
    {
        m_OnZoomDone = onDone;
        Zoom(zoomIn);
        TouchManager.Instance.RestWhile(this, () => m_IsZooming, m_Awake);
    }

    public void Zoom(bool zoomIn)
    {
        if (zoomIn == m_IsZoomed) TellDone();
        Tween.KillAll(m_ZoomCharacter);
        Tween.KillAll(m_BackGroundZoomAnchor);
        (m_IsZoomed, m_IsZooming) = (zoomIn, true);
        var scale = zoomIn ? m_BackgroundInZoomScale : m_BackgroundOutZoomScale;
        float time = m_Total > 0 ? Way(m_BackGroundZoomAnchor.LocalScale, scale) / m_Total * m_ZoomTime : 0;
        Tween.Move(m_ZoomCharacter, zoomIn ? m_CharacterZoomInPosition : m_CharacterOutZoomPosition, time, local: true).With(Ease.InOutQuad).OnDone(OnZoomDone);
        Tween.Scale(m_BackGroundZoomAnchor, scale, time).With(Ease.InOutQuad);
    }

    void OnZoomDone()
    {
        m_IsZooming = false;
        TellDone();
    }

    void TellDone() => Once.Take(ref m_OnZoomDone)?.Invoke();

    public void StopZoom()
    {
        (m_OnZoomDone, m_IsZooming) = (null, false);
        if (m_ZoomCharacter != null) Tween.KillAll(m_ZoomCharacter);
        if (m_BackGroundZoomAnchor != null) Tween.KillAll(m_BackGroundZoomAnchor);
    }
}
