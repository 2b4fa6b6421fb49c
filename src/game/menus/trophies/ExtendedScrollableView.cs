using Vorel.Cameras;
using Vorel.Sprites;
using Vorel.TouchInput;
using Vorel.TouchInput.Components;
using Vorel.UI.Components;

namespace Velmora;

/// <summary>A scrolling list that moves its background and scroll bar along.</summary>
public class ExtendedScrollableView : ScrollableView
{
    public const string LAYER_TO_PRESERVE_SHADER = "PreserveShader", SHADER_PROPERTY_TOP = "_PositionTop", SHADER_PROPERTY_BOTTOM = "_PositionBottom";

    [Stored] public Node? m_Background, m_ScrollBar;
    [Stored] public Vector3 m_BGOffsetUpper, m_BGOffsetLower, m_BarOffsetUpper, m_BarOffsetLower;
    readonly Dictionary<Material, Material> m_OriginalMaterials = [];
    Material? defaultTextMaterial;
    float m_ScrollTopOrLeft, m_LengthOfScroll, m_PreviousRatio;
    bool m_WasScrolling;

    public event Action? OnScrollingStarted, OnScrollingDone;
    public float ContentLength { get; private set; }
    public bool CanScroll => ContentLength > m_LengthOfScroll;
    public float ViewportLength => m_LengthOfScroll;
    float HiddenLength => ContentLength - m_LengthOfScroll;
    float Ratio => MathF.Abs(GetScrollingObjectTopOrLeft() - m_ScrollTopOrLeft) / HiddenLength;

    /// <summary>Local Y position of the scroll bar. Setting it scrolls the list.</summary>
    public float BarPosition
    {
        get => m_BarOffsetUpper.Y + (m_BarOffsetLower.Y - m_BarOffsetUpper.Y) * Ratio;
        set
        {
            if (!CanScroll) return;
            float ratio = Math.Clamp((value - m_BarOffsetUpper.Y) / (m_BarOffsetLower.Y - m_BarOffsetUpper.Y), 0, 1);
            MoveWithDelta((ratio - Ratio) * HiddenLength);
        }
    }

    public override void UpdateBoundingBox()
    {
        base.UpdateBoundingBox();
        ContentLength = MathF.Abs(GetScrollingObjectTopOrLeft() - GetScrollingObjectBottomOrRight());
        m_ScrollTopOrLeft = GetScrollViewTopOrLeft();
        m_LengthOfScroll = MathF.Abs(m_ScrollTopOrLeft - GetScrollViewBottomOrRight());
    }

    protected override void OnFrame()
    {
        base.OnFrame();
        if (!CanScroll) return;
        float ratio = Ratio;
        m_Background?.LocalPosition = m_BGOffsetUpper + (m_BGOffsetLower - m_BGOffsetUpper) * ratio;
        m_ScrollBar?.LocalPosition = m_BarOffsetUpper + (m_BarOffsetLower - m_BarOffsetUpper) * ratio;
        if (ratio != m_PreviousRatio)
        {
            m_WasScrolling = true;
            OnScrollingStarted?.Invoke();
        }
        else if (m_WasScrolling)
        {
            m_WasScrolling = false;
            OnScrollingDone?.Invoke();
        }
        m_PreviousRatio = ratio;
    }

    public void MoveByRatio(float ratio) => MoveWithDelta(ContentLength * ratio);

    public void RefreshAndSnapToBegin()
    {
        Refresh();
        SnapTopOrLeft();
    }

    /// <summary>Renderers that shared a material share its clipped copy.</summary>
    protected override void UpdateClipingShader(Node parent, float clipPosTopOrLeft, float clipPosBottomOrRight, Shader? clipShader, Shader? clipTextShader)
    {
        foreach (var renderer in parent.FindAll<Renderer>(includeInactive: true))
        {
            if (renderer is WorldText { SharedMaterial: null } && clipTextShader != null)
                renderer.SharedMaterial = defaultTextMaterial ??= new Material(clipTextShader);
            if (renderer is Particles || renderer.SharedMaterial is not { } material) continue;
            if (!m_OriginalMaterials.TryGetValue(material, out var clipped))
            {
                bool keepsShader = Layers.NameOf(renderer.Node.Layer) == LAYER_TO_PRESERVE_SHADER;
                clipped = keepsShader ? material : new Material(material);
                if (!keepsShader && (renderer is WorldText && clipTextShader != null ? clipTextShader : clipShader) is { } shader) clipped.Shader = shader;
                m_OriginalMaterials[material] = m_OriginalMaterials[clipped] = clipped;
            }
            if (clipped.Has(SHADER_PROPERTY_TOP)) clipped.Set(SHADER_PROPERTY_TOP, clipPosTopOrLeft);
            if (clipped.Has(SHADER_PROPERTY_BOTTOM)) clipped.Set(SHADER_PROPERTY_BOTTOM, clipPosBottomOrRight);
            if (clipped != material) renderer.SharedMaterial = clipped;
            renderer.Node.Get<VorelSprite>()?.CheckForOriginalMaterial();                  // else its next sprite would not be clipped
        }
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        m_OriginalMaterials.Clear();
    }
}

/// <summary>Scrolls the list when it is dragged, and stays under the finger.</summary>
public class TrophyScrollBar : Component, ITouchable
{
    [Stored] public TouchPriority m_TouchPriority = TouchPriority.Interface6;
    [Stored] public bool m_HandleMultiTouches;
    [Stored] public ExtendedScrollableView? m_Scroller;
    TouchableComponent? m_TouchableComponent;
    float grabOffset;                                                                      // from the finger to the bar

    protected override void OnFirstFrame()
    {
        if (m_Scroller == null) return;
        m_TouchableComponent = new(this);                                                  // takes the touches: the list below the bar would scroll the other way
        m_TouchableComponent.TouchHandler.HandleMultipleTouch = m_HandleMultiTouches;
        m_TouchableComponent.TouchHandler.ShouldCancelPreviousTouches = true;              // two fingers would pull it back and forth
        m_TouchableComponent.RegisterTouchComponent(m_TouchPriority);
    }

    protected override void OnDestroyed() => m_TouchableComponent?.UnregisterTouchComponent();

    static float GetTouchY(TouchEvent touch) => CameraManager.Instance.GUICamera!.ScreenToWorld(new(touch.Position, 0)).Y;

    public bool OnTouchBegan(TouchEvent touch)
    {
        grabOffset = m_Scroller!.BarPosition - GetTouchY(touch);
        return true;
    }

    public void OnTouchMoved(TouchEvent touch) => m_Scroller!.BarPosition = GetTouchY(touch) + grabOffset;
    public void OnTouchEnded(TouchEvent touch) { }
}
