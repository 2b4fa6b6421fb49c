using VelMora.Extensions;
using Vorel.Animations.Interpolation;
using Vorel.TouchInput;
using Vorel.TouchInput.Components;

namespace Velmora;

/// <summary>An overlay across the whole screen, with selected objects in front of it. It survives scene changes until it has faded out.</summary>
public class OverlayController : Component
{
    public enum eType { DIM_BACKGROUND, FADE_TO_WHITE, DIM_BACKGROUND_TOUCH_BLOCKER, FADE_TO_WHITE_TOUCH_BLOCKER,
        DIM_BACKGROUND_LAYER_OVERLAY, TRUMPETS_BACKGROUND }
    public enum eState { FADING_IN, FADING_OUT }

    public struct sLayerItem
    {
        public Node m_Item;
        public float m_OriginalDepth;
        public int m_OriginalLayer;
    }

    public const string DEFAULT_OVERLAY_ID = "default";
    public const float TIME_FADE_IN = 0.5f, TIME_FADE_OUT = 1, OFFSET_FROM_OVERLAY = -5;
    const string NodeName = "OverlayController_";

    public static readonly IReadOnlyDictionary<eType, string> OVERLAY_PREFAB_PATH = new Dictionary<eType, string>
    {
        [eType.DIM_BACKGROUND] = "Prefabs/Overlays/DimBackground",
        [eType.FADE_TO_WHITE] = "Prefabs/Overlays/FadeToWhite",
        [eType.DIM_BACKGROUND_TOUCH_BLOCKER] = "Prefabs/Overlays/DimBackgroundTouchBlocker",
        [eType.FADE_TO_WHITE_TOUCH_BLOCKER] = "Prefabs/Overlays/FadeToWhiteTouchBlocker",
        [eType.DIM_BACKGROUND_LAYER_OVERLAY] = "Prefabs/Overlays/DimBackgroundLayerOverlay",
        [eType.TRUMPETS_BACKGROUND] = "Prefabs/Overlays/TrumpetsBackground",
    };

    static readonly Dictionary<string, OverlayController> m_Overlays = [];

    readonly List<sLayerItem> m_LayerItems = [];
    Action? m_OnFadeCompleted;
    InterpolationEaseInOutType m_EaseType;
    float m_FadeTime = TIME_FADE_IN, m_Timer;
    eState? m_State;
    Renderer? m_OverlayAsset;

    static OverlayController() => Statics.OnReset(m_Overlays.Clear);

    public new string Id { get; set; } = "";

    public static OverlayController GetOverlay(string overlayId = DEFAULT_OVERLAY_ID)
    {
        if (m_Overlays.TryGetValue(overlayId, out var existing) && existing.Exists) return existing;
        var overlay = (Node.FindByName(NodeName + overlayId) ?? new Node(NodeName + overlayId)).GetOrAdd<OverlayController>();
        overlay.Id = overlayId;
        return m_Overlays[overlayId] = overlay;
    }

    public static bool IsOverlayNull(string overlayId) => m_Overlays.GetValueOrDefault(overlayId) is not { Exists: true };

    protected override void OnCreated() => Node.Persist();

    protected override void OnDestroyed()
    {
        if (ReferenceEquals(m_Overlays.GetValueOrDefault(Id), this)) m_Overlays.Remove(Id);
        (m_State, m_OnFadeCompleted, m_OverlayAsset) = (null, null, null);
    }

    public void Show(eType type, float? overlayDepth = null, int? overlayLayer = null, InterpolationEaseInOutType easeType = InterpolationEaseInOutType.Linear,
        Action? onFadedIn = null, float fadeInTime = TIME_FADE_IN)
    {
        Begin(eState.FADING_IN, easeType, onFadedIn, fadeInTime);
        if (Resources.Load<Node>(OVERLAY_PREFAB_PATH.GetValueOrDefault(type, OVERLAY_PREFAB_PATH[eType.DIM_BACKGROUND])) is not { } template) return;
        var overlay = Copy(template, Node);
        if (overlayLayer is { } layer) overlay.SetLayer(layer, includeChildren: true);
        if (overlayDepth is { } depth) overlay.Position = overlay.Position with { Z = depth };
        if (overlayLayer is { } blockerLayer && overlay.Find<TouchBlocker>() is { } blocker)
        {
            var priority = Layers.NameOf(blockerLayer) is "UI" or "GUI" ? TouchPriority.Interface6 : TouchPriority.Medium;
            if (blocker.BlockingComponent is { } blocking) blocking.GetTouchHandler().Priority = priority;
            else blocker.Priority = priority;
        }
        m_OverlayAsset = overlay.Find<Renderer>();
        SetAlpha(fadeInTime > 0 ? 0 : 1);
    }

    /// <summary>Keeps the given objects in front of the overlay until it is gone.</summary>
    public void Show(IReadOnlyList<Node> objectsInFrontOfOverlay, eType type, float? overlayDepth = null, int? overlayLayer = null,
        InterpolationEaseInOutType easeType = InterpolationEaseInOutType.Linear, Action? onFadedIn = null, float fadeInTime = TIME_FADE_IN)
    {
        Show(type, overlayDepth, overlayLayer, easeType, onFadedIn, fadeInTime);
        if (m_OverlayAsset == null) return;
        foreach (var it in objectsInFrontOfOverlay)
        {
            m_LayerItems.Add(new() { m_Item = it, m_OriginalDepth = it.Position.Z, m_OriginalLayer = it.Layer });
            if (overlayLayer is not null) it.SetLayer(m_OverlayAsset.Node.Layer, includeChildren: true);
            it.Position = it.Position with { Z = it.Position.Z + m_OverlayAsset.Node.Position.Z + OFFSET_FROM_OVERLAY };
        }
    }

    /// <summary>Calls onFadedOut even if the overlay was never shown.</summary>
    public void Hide(InterpolationEaseInOutType easeType = InterpolationEaseInOutType.Linear, Action? onFadedOut = null, float fadeOutTime = TIME_FADE_OUT)
    {
        bool wasShown = m_State is not null;
        Begin(eState.FADING_OUT, easeType, onFadedOut, fadeOutTime);
        if (!wasShown) Complete();
        else if (fadeOutTime <= 0) SetAlpha(0);
    }

    void Begin(eState state, InterpolationEaseInOutType easeType, Action? onDone, float time)
    {
        (m_State, m_EaseType, m_OnFadeCompleted) = (state, easeType, onDone);
        m_FadeTime = m_Timer = Math.Max(time, float.Epsilon);
    }

    [Pausable] protected override void OnFrame()
    {
        if (m_State is null || m_Timer <= 0) return;
        m_Timer -= Time.Delta;
        if (m_Timer <= 0)
        {
            Complete();
            return;
        }
        float ratio = InterpolationAnimation.GetInterpolationRatio(0, m_FadeTime, m_FadeTime - m_Timer, m_EaseType);
        SetAlpha(m_State == eState.FADING_IN ? ratio : 1 - ratio);
    }

    void Complete()
    {
        var done = m_OnFadeCompleted;
        (m_OnFadeCompleted, m_Timer) = (null, 0);
        var state = m_State;
        SetAlpha(state == eState.FADING_IN ? 1 : 0);
        if (state == eState.FADING_OUT)
        {
            foreach (var it in m_LayerItems)
            {
                if (it.m_Item == null) continue;
                it.m_Item.SetLayer(it.m_OriginalLayer, includeChildren: true);
                it.m_Item.Position = it.m_Item.Position with { Z = it.m_OriginalDepth };
            }
            m_LayerItems.Clear();
            m_Overlays.Remove(Id);                                      // later requests get a new overlay,
            Node.Name += " (gone)";                                     // even while this one still exists in this frame
            Destroy(Node);
        }
        done?.Invoke();
    }

    void SetAlpha(float alpha) => FadeExtensions.SetRendererAlpha(m_OverlayAsset, alpha, false);
}
