using Vorel.Patterns.Observer;

namespace Scroller.Rotation;

public delegate void VisabilityStateChangedDelegate(ScrollableObject? target, bool becameVisible);
public delegate void FocusChangedDelegate(ScrollableObject? newFocus);
public delegate void OnTurnCompleteDelegate(ScrollableObject? turnTarget);
public delegate void OnJumpToComplete();

/// <summary>Another wheel that moves along.</summary>
[Record]
public struct ParallaxRotationScroller
{
    [Stored] public float Influence;
    [Stored] public RotationScroller? Scroller;
}

/// <summary>A wheel of elements around a center. Angles are in degrees, counterclockwise from the right. This part: shape and focus.</summary>
public partial class RotationScroller : SubjectObserver, IWait
{
    public const float SMALL_EPSILON = 0.05f, EPSILON = 0.5f, MINIMUM_TURN_TO_ANGLE_DIFFERENCE = 0.01f, DEFAULT_TURN_SPEED = 30;
    public const int STARTING_ANCHOR_INDEX = 0, CLOCKWISE = 1, COUNTER_CLOCKWISE = -1;
    public enum eScrollDirections { CLOCKWISE = 1, COUNTER_CLOCKWISE = -1 }

    [Stored] public bool m_InitOnAwake = true, m_CarriesMomentum, m_ForceAngleBetweenElements, m_ScrollingEnabled = true;
    [Stored] public float m_MomentumDeceleration = 5, m_MaxAbsMomentum = 60;                // momentum is in degrees per frame, deceleration is its loss per second
    [Stored] public string m_CenterTag = "MM_SLICE_CENTER";
    [Stored] public Node? m_ScrolledObjectTransform, m_CenterPoint, m_ScrollableItemsAnchor;
    [Stored] public float m_Radius = 10, m_ForcedAngle = 15, m_VisibleAngleRange = 90, m_BaseAngle = 45, m_AutoScrollSpeed;
    [Stored] public int m_VisibleItemsCount = 5;
    [Stored] public List<ParallaxRotationScroller> m_ParallaxRotationScrollers = [];
    [Stored] public List<ScrollableObject> m_Elements = [];

    protected ScrollableList m_ScrollableItems = new();
    protected readonly LoopedList<RotationScrollItemContainer> m_Anchors = [];
    protected int m_AnchorIndex = -1, m_ElementIndex = -1, m_NextAnchorIndex = -1, m_NextElementIndex = -1, m_AnchorCount;
    protected float m_AngleBetweenElements;
    protected bool m_RadiusInitialized;
    VisabilityStateChangedDelegate? m_OnElementVisiableStateChanged;
    FocusChangedDelegate? m_OnFocusChanged;

    public event VisabilityStateChangedDelegate? OnElementVisiableStateChanged
    {
        add => m_OnElementVisiableStateChanged += value;
        remove => m_OnElementVisiableStateChanged -= value;
    }

    public event FocusChangedDelegate? OnFocusChanged { add => m_OnFocusChanged += value; remove => m_OnFocusChanged -= value; }

    public ScrollableObject? this[int index] => m_ScrollableItems[index];
    public int ElementCount => m_ScrollableItems.Count;
    public IReadOnlyList<ScrollableObject> Elements => [.. m_ScrollableItems];
    public IReadOnlyList<RotationScrollItemContainer> Anchors => [.. m_Anchors];
    public int AnchorIndex => m_AnchorIndex;
    public int ElementIndex => m_ElementIndex;
    public int NextAnchorIndex => m_NextAnchorIndex;
    public int NextElementIndex => m_NextElementIndex;
    public float AngleBetweenElements => m_AngleBetweenElements;
    public float Radius => m_Radius;
    public Node? CenterPoint => m_CenterPoint;
    public bool IsScrollingEnabled => m_ScrollingEnabled;
    public float VisibleAngle => m_VisibleAngleRange;
    public float CurrentRotation => m_CenterPoint!.Angles.Z;
    public bool IsOver => !m_Anchors.Any(anchor => anchor.IsLoading);

    /// <summary>Stored relative to straight up.</summary>
    public float BaseAngle { get => (m_BaseAngle + 90) % 360; set => m_BaseAngle = (value + 270) % 360; }
    public float MinVisibleAngleLimit => (BaseAngle + 360 - m_VisibleAngleRange / 2) % 360;
    public float MaxVisibleAngleLimit => (BaseAngle + 360 + m_VisibleAngleRange / 2) % 360;

    public ScrollableObject? GetClosestElement() => m_ElementIndex < 0 ? null : m_ScrollableItems[m_ElementIndex];
    public ScrollableObject? GetNextClosestElement() => m_NextElementIndex < 0 ? null : m_ScrollableItems[m_NextElementIndex];

    protected override void OnCreated()
    {
        BaseAngle = m_BaseAngle;
        m_ScrollableItems = new(m_Elements);
        if (m_InitOnAwake) Init();
    }

    protected override void OnFirstFrame()
    {
        base.OnFirstFrame();
        CalculateRadius();
    }

    public virtual void Init()
    {
        if (ElementCount == 0)
        {
            Log.Error($"No Items in ScrollableItems for :{Node.Name}, cannot Initialize");
            return;
        }
        Build();
        InitializationComplete();
    }

    void Build()
    {
        CalculateRadius();
        CalculateAngleBetweenElements();
        InstantiateAnchors();
        PositionAnchors();
        if (m_ScrollableItemsAnchor == null) m_ScrollableItemsAnchor = m_ScrollableItems[0].Node.Parent;
        CalculateIndexes();
    }

    public virtual void InitializeWithFocus(ScrollableObject target)
    {
        if (ElementCount == 0) throw new InvalidOperationException("No scrollable items have been defined in this rotation scroller");
        Build();
        JumpTo(target);
    }

    public void InitializeWithFocus(int index) => InitializeWithFocus(index >= 0 && index < ElementCount ? m_ScrollableItems[index]
        : throw new IndexOutOfRangeException($"Rotation Scroller was initialized with an index of {index} which is out of range. Valid indexes are 0 -> {ElementCount - 1}"));

    protected virtual void CalculateRadius()
    {
        if (m_CenterPoint == null) m_CenterPoint = Node.FindByTag(m_CenterTag).FirstOrDefault();
        if (m_CenterPoint == null || m_ScrolledObjectTransform == null) return;
        m_ScrolledObjectTransform.Position = m_ScrolledObjectTransform.Position with { Z = m_CenterPoint.Position.Z };
        m_Radius = Vector3.Distance(m_ScrolledObjectTransform.Position, m_CenterPoint.Position);
        m_RadiusInitialized = true;
    }

    protected virtual void CalculateAngleBetweenElements()
    {
        float desiredAngle = m_ForceAngleBetweenElements ? m_ForcedAngle : m_VisibleAngleRange / Math.Min(m_VisibleItemsCount, ElementCount - 1);
        m_AnchorCount = float.IsFinite(desiredAngle) ? (int)MathF.Ceiling(360 / desiredAngle) : 0;
        m_AngleBetweenElements = 360f / m_AnchorCount;
    }

    protected virtual void InstantiateAnchors()
    {
        for (int i = 0; i < m_AnchorCount; i++)
        {
            var anchor = CreateAnchor();
            anchor.ParentScroller = this;
            anchor.ScrollIndex = i;
            anchor.Node.Name = "Anchor" + i;
            anchor.Node.SetParent(m_CenterPoint);
            m_Anchors.Add(anchor);
        }
    }

    protected virtual RotationScrollItemContainer CreateAnchor() => new Node("Anchor").Add<RotationScrollItemContainer>();

    protected virtual void PositionAnchors()
    {
        var center = m_CenterPoint!.Position;
        foreach (var anchor in m_Anchors)
        {
            SetPosition(anchor.Node, GetNewPosition());
            anchor.Node.Rotation = Quaternion.Identity;
            anchor.Node.RotateAround(center, Vector3.UnitZ, GetStartAngle() + m_AngleBetweenElements * (m_AnchorCount - anchor.ScrollIndex));
        }
    }

    protected virtual float GetStartAngle() => m_BaseAngle;
    protected virtual void SetPosition(Node anchor, Vector3 position) => anchor.Position = position;
    protected virtual Vector3 GetNewPosition() => m_CenterPoint!.Position with { Y = m_CenterPoint.Position.Y + m_Radius };

    protected virtual void InitializationComplete() => InitializationVisibilitySetup();

    protected virtual void InitializationVisibilitySetup()
    {
        MakeAllItemsInvisible();
        UpdateVisibility();
    }

    protected virtual void MakeAllItemsInvisible()
    {
        for (int i = ElementCount - 1; i >= 0; i--) m_ScrollableItems[i].Hide();
    }

    protected void UpdateAnchors()
    {
        CalculateIndexes();
        UpdateVisibility();
    }

    void UpdateVisibility()
    {
        for (int i = 0; i < m_Anchors.Count; i++) m_Anchors[i].UpdateVisibility();
    }

    /// <summary>Finds the anchors nearest to the focus angle, and their elements.</summary>
    protected void CalculateIndexes()
    {
        int before = m_ElementIndex;
        float nearest = float.MaxValue, second = float.MaxValue;
        for (int i = 0; i < m_Anchors.Count; i++)
        {
            float distance = MathF.Abs((m_Anchors[i].Node.Angles.Z + 90) % 360 - BaseAngle);
            int element = m_Anchors[i].ScrollableObject is { } shown ? m_ScrollableItems.IndexOf(shown) : -1;
            if (distance < nearest)
            {
                (second, m_NextAnchorIndex, m_NextElementIndex) = (nearest, m_AnchorIndex, m_ElementIndex);
                (nearest, m_AnchorIndex, m_ElementIndex) = (distance, i, element);
            }
            else if (distance < second) (second, m_NextAnchorIndex, m_NextElementIndex) = (distance, i, element);
        }
        if (m_ElementIndex != before) ChangeFocus(before, m_ElementIndex);
    }

    protected virtual void ChangeFocus(int lastIndex, int currentIndex)
    {
        m_ScrollableItems[lastIndex]?.OnFocusChanged(false);
        m_ScrollableItems[currentIndex]?.OnFocusChanged(true);
        m_OnFocusChanged?.Invoke(m_ScrollableItems[currentIndex]);
    }

    public virtual void OnFocusGained()
    {
        if (ElementCount > 0) m_ScrollableItems[m_ElementIndex].OnFocusChanged(true);
    }

    public virtual void AddElement(ScrollableObject element)
    {
        if (m_ScrollableItems.Contains(element)) return;
        m_ScrollableItems.Add(element);
        element.Hide();
    }

    public virtual void TakeBackScrollableObject(ScrollableObject element) => element.OnChangedParent(m_ScrollableItemsAnchor!);

    /// <summary>Returns the next hidden element in the direction of rotation.</summary>
    public virtual ScrollableObject? GetScrollableObject()
    {
        int direction = m_IsTurningTo ? (m_StartingTurnToAngle > m_TargetTurnToAngle ? -1 : 1) : m_Momentum > 0 ? 1 : -1;
        for (int k = 1; k < ElementCount; k++)
            if (m_ScrollableItems[m_ElementIndex + k * direction] is { IsVisible: false } hidden) return hidden;
        return null;
    }

    public int GetIndexOf(ScrollableObject target) => m_ScrollableItems.IndexOf(target);
    public int GetIndexByID(string itemId) => m_ScrollableItems.ToList().FindIndex(it => it.ID == itemId);
    public ScrollableObject? GetScrollableObjectByID(string itemId) => m_ScrollableItems.LastOrDefault(it => it.ID == itemId);
    public void OnElementVisibiltyChanged(ScrollableObject? target, bool becameVisible) => m_OnElementVisiableStateChanged?.Invoke(target, becameVisible);
}
