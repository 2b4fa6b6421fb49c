namespace Velmora;

/// <summary>Zooms in on the horse on the carousel, and back out. Horses below the zoom anchor are detached meanwhile, so that they keep their place.</summary>
public class CarouselZoomController : Component
{
    [Stored] public float m_Resolution = 1;
    [Stored] public ZoomableObject m_ZoomAnchor = new(), m_FairyGuide = new(), m_CharacterCamera = new();
    [Stored] public Node? m_TouchBlocker;
    readonly Dictionary<MainMenuCharacterBehaviour, Node?> m_OriginalCharacterAnchors = [];
    bool m_IsZoomed, m_IsZooming;
    Action? m_OnZoomDone;

    /// <summary>The aspect ratio it is designed for.</summary>
    public float IdealResolution => m_Resolution;
    public bool IsZooming => m_IsZooming;
    /// <summary>True from the beginning of the way in to the end of the way out.</summary>
    public bool IsZoomed => m_IsZoomed || m_IsZooming;
    public float ReverseZoomTime => m_ZoomAnchor.m_ReverseZoomTime;

    protected override void OnCreated() => BlockTouches(false);

    void BlockTouches(bool isBlocked) => m_TouchBlocker?.Active = isBlocked;

    public void Zoom() => Zoom(null, false);

    public void Zoom(Action? onDone, bool snap)
    {
        if (m_IsZooming) return;
        (m_OnZoomDone, m_IsZooming) = (onDone, true);
        if (m_IsZoomed) ReverseZoom(snap);
        else ForwardZoom(snap);
    }

    void ForwardZoom(bool snap)
    {
        m_OriginalCharacterAnchors.Clear();
        foreach (var horse in m_ZoomAnchor.Object?.FindAll<MainMenuCharacterBehaviour>(includeInactive: true) ?? [])
        {
            m_OriginalCharacterAnchors[horse] = horse.Node.Parent;
            horse.FollowAnchor = false;
            horse.Node.SetParent(m_ZoomAnchor.Parent);
        }
        if (snap) SnapToZoom(true);
        else StartZooming(true, OnZoomDone);
    }

    void ReverseZoom(bool snap)
    {
        if (snap) SnapToZoom(false);
        else StartZooming(false, ResetCharacterAnchors);
    }

    void StartZooming(bool isForwardZoom, Action onDone)
    {
        BlockTouches(true);
        m_ZoomAnchor.Zoom(isForwardZoom, onDone);
        m_FairyGuide.Zoom(isForwardZoom, null);
        m_CharacterCamera.Zoom(isForwardZoom, null);
    }

    void SnapToZoom(bool isForwardZoom)
    {
        m_ZoomAnchor.SnapToZoomValues(isForwardZoom);
        m_FairyGuide.SnapToZoomValues(isForwardZoom);
        m_CharacterCamera.SnapToZoomValues(isForwardZoom);
        OnZoomDone();
    }

    void ResetCharacterAnchors()
    {
        foreach (var (horse, anchor) in m_OriginalCharacterAnchors)
        {
            if (horse == null) continue;
            horse.Node.SetParent(anchor);
            horse.FollowAnchor = true;
        }
        OnZoomDone();
    }

    void OnZoomDone()
    {
        (m_IsZooming, m_IsZoomed) = (false, !m_IsZoomed);
        BlockTouches(false);
        Pending.Take(ref m_OnZoomDone)?.Invoke();
    }
}
