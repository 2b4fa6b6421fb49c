using VelMora.Extensions;
using Vorel.Types.Coroutines;

namespace Velmora;

/// <summary>Darkens the screen behind selected objects.</summary>
public class HighLightOverlay : Component
{
    [Stored] public Renderer? m_Overlay;
    [Stored] public List<Node> m_HighlightItems = [];
    [Stored] public float m_OverlayAlpha = 0.5f, m_OverlayFadeDuration = 0.2f, m_OverlayDepth = -60, m_ItemOffSets = 2, m_TouchBlockerDepth = -60;
    [Stored] public Node? m_TouchBlocker;
    readonly Dictionary<Node, float> m_HighlightOriginalDepthValues = [];
    Action? m_OnFadeDone;

    protected override void OnCreated()
    {
        ResetOverlay();
        Sort();
        if (m_TouchBlocker == null) return;
        SetDepth(m_TouchBlocker, m_TouchBlockerDepth);
        m_TouchBlocker.Active = false;
    }

    protected override void OnDestroyed() => StopCoroutines();

    static void SetDepth(Node item, float z) => item.Position = item.Position with { Z = z };
    void Sort() => m_HighlightItems = [.. m_HighlightItems.Where(item => item is { Exists: true }).OrderBy(item => item.Position.Z)];

    void ResetOverlay()
    {
        if (m_Overlay == null) return;
        FadeExtensions.SetRendererAlpha(m_Overlay, 0, false);
        m_Overlay.Node.Active = false;
    }

    public void AddHighlightObject(Node item)
    {
        m_HighlightItems.Add(item);
        Sort();
    }

    public void BeginHighLight(Action? onDone)
    {
        m_TouchBlocker?.Active = true;
        m_HighlightOriginalDepthValues.Clear();
        for (int i = 0; i < m_HighlightItems.Count; i++)
        {
            m_HighlightOriginalDepthValues[m_HighlightItems[i]] = m_HighlightItems[i].Position.Z;
            SetDepth(m_HighlightItems[i], m_OverlayDepth - m_ItemOffSets * (i + 1));
        }
        m_OnFadeDone = onDone;
        if (m_Overlay == null)
        {
            NotifyDone();
            return;
        }
        m_Overlay.Node.Active = true;
        this.StartStoppableCoroutine(FadeExtensions.FadeRenderer(m_Overlay, m_OverlayAlpha, m_OverlayFadeDuration, NotifyDone), true);
    }

    public void RemoveHighLight(bool immediate, Action? onDone)
    {
        StopCoroutines();
        m_OnFadeDone = onDone;
        m_TouchBlocker?.Active = false;
        if (immediate || m_Overlay == null) End();
        else this.StartStoppableCoroutine(FadeExtensions.FadeRenderer(m_Overlay, 0, m_OverlayFadeDuration, End), true);
    }

    void End()
    {
        ResetOverlay();
        foreach (var (item, depth) in m_HighlightOriginalDepthValues)
            if (item.Exists) SetDepth(item, depth);
        NotifyDone();
    }

    void NotifyDone() => Pending.Take(ref m_OnFadeDone)?.Invoke();
}
