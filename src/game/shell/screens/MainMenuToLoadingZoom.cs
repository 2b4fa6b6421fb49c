using VelMora.Extensions;

namespace Velmora;

/// <summary>The main menu's part of the zoom to the curtain of trees. Selected buttons and titles move along.</summary>
public class MainMenuToLoadingZoom : Component
{
    [Stored] public ZoomableObject m_ZoomAnchor = new();
    [Stored] public Node? m_ComponentSearchAnchor;
    [Stored] public List<string> m_ComponentsToZoom = [];
    [Stored] public Camera? m_CharacterCamera;
    readonly Dictionary<Node, Node?> m_OriginalComponentAnchors = [];

    public void Zoom(bool isLeavingMainMenu, float timeForZoom)
    {
        SetComponentsToZoomAnchor();
        m_ZoomAnchor.SetZoomTimes(timeForZoom);
        if (!isLeavingMainMenu) m_ZoomAnchor.SnapToZoomValues(true);
        m_ZoomAnchor.Zoom(isLeavingMainMenu, isLeavingMainMenu ? null : ResetComponentAnchors);
    }

    public void SetComponentsToZoomAnchor()
    {
        m_OriginalComponentAnchors.Clear();
        if (m_ComponentSearchAnchor == null || m_ZoomAnchor.Object is not { } anchor) return;
        foreach (string name in m_ComponentsToZoom)
        {
            if (name.Length == 0) continue;
            List<Node>? found = null;
            TransformExtensions.FindAllTransformsContainingName(name, m_ComponentSearchAnchor, ref found, exactMatch: true, ignoreCase: false);
            foreach (var it in found ?? [])
            {
                m_OriginalComponentAnchors[it] = it.Parent;
                it.SetParent(anchor);
            }
        }
    }

    public void ResetComponentAnchors()
    {
        foreach (var (it, parent) in m_OriginalComponentAnchors)
            it.IfExists()?.SetParent(parent);
        m_OriginalComponentAnchors.Clear();
    }
}
