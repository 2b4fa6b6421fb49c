namespace Velmora;

/// <summary>Moves and scales an object to its zoomed state and back.</summary>
[Record]
public sealed class ZoomableObject
{
    [Stored] public Node? m_ZoomableObject;
    [Stored] public Ease m_ForwardEasing, m_ReverseEasing;
    [Stored] public float m_ForwardZoomTime = 1, m_ReverseZoomTime = 1, m_ForwardDelay, m_ReverseDelay;
    [Stored] public bool m_ForwardEnableDelay, m_ReverseEnableDelay, m_IsPositionable = true, m_IsScalable = true;
    [Stored] public Vector3 m_ZoomPosition, m_ZoomScale = Vector3.One;
    Vector3 m_OriginalPosition, m_OriginalScale;

    public Node? Object => m_ZoomableObject;
    public Node? Parent => Object?.Parent;

    public void SetZoomTimes(float time) => SetZoomTimes(time, time);
    public void SetZoomTimes(float forwardTime, float reverseTime) => (m_ForwardZoomTime, m_ReverseZoomTime) = (forwardTime, reverseTime);

    /// <summary>Only the movement is delayed. An object that can neither move nor scale is done at once.</summary>
    public void Zoom(bool isForwardZoom, Action? onComplete)
    {
        if (Object is not { } node || !m_IsPositionable && !m_IsScalable)
        {
            onComplete?.Invoke();
            return;
        }
        if (isForwardZoom) StoreOriginal(node);
        var (ease, time) = isForwardZoom ? (m_ForwardEasing, m_ForwardZoomTime) : (m_ReverseEasing, m_ReverseZoomTime);
        float delay = isForwardZoom ? m_ForwardEnableDelay ? m_ForwardDelay : 0 : m_ReverseEnableDelay ? m_ReverseDelay : 0;
        if (m_IsPositionable)
        {
            var move = Tween.Move(node, isForwardZoom ? m_ZoomPosition : m_OriginalPosition, time, local: true).With(ease).Delay(delay);
            if (!m_IsScalable) move.OnComplete(() => onComplete?.Invoke());
        }
        if (m_IsScalable) Tween.Scale(node, isForwardZoom ? m_ZoomScale : m_OriginalScale, time).With(ease).OnComplete(() => onComplete?.Invoke());
    }

    public void SnapToZoomValues(bool snapForward)
    {
        if (Object is not { } node) return;
        if (snapForward) StoreOriginal(node);
        if (m_IsPositionable) node.LocalPosition = snapForward ? m_ZoomPosition : m_OriginalPosition;
        if (m_IsScalable) node.LocalScale = snapForward ? m_ZoomScale : m_OriginalScale;
    }

    void StoreOriginal(Node node) => (m_OriginalPosition, m_OriginalScale) = (node.LocalPosition, node.LocalScale);
}
