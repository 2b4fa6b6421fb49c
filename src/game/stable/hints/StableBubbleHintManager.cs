using VelMora.Extensions;
using Vorel.Audio.Voiceovers;
using Vorel.Patterns.Observer;
using Vorel.Utilities;
using static Velmora.ActivityScrollableObject;

namespace Velmora;

/// <summary>Shows what the horse wishes for: a brush when it is dirty, food when it is hungry.</summary>
public class StableBubbleHintManager : Observer
{
    public const float BASE_TIME = 15, BRUSH_TIMER_SUBTRACTION = 5, BRUSH_MIDDLE_LIMIT = 0.41f, FOOD_TIMER_SUBTRACTION = 2;
    const float StrokeDelay = 4, FacingTolerance = 0.05f, FlippedOffset = 250;

    [Stored] public Node m_HintLocationNoZoom = null!, m_HintLocationZoom = null!, m_Horse = null!;
    [Stored] public BubbleHint m_BubbleHint = null!;
    [Stored] public StableScrollData m_BrushScrollData = null!, m_FoodhScrollData = null!;
    [Stored] public int m_FoodAnchorIndex, m_BrushAnchorIndex = 1;
    [Stored] public StableScrollItemController m_Tray = null!;
    [Stored] public StableTouchableGameController m_Brush = null!, m_Food = null!;

    /// <summary>Minimum appetite (1 is full), delay in seconds, and the food to wish for.</summary>
    public static readonly IReadOnlyList<(float minAppetite, float delay, eFoodId food)> FOOD_WISHES =
    [
        (0.9f, 15, eFoodId.APPLE), (0.8f, 12, eFoodId.CARROT), (0.7f, 10, eFoodId.CORN_COB),
        (0.5f, 8, eFoodId.BANANA), (0.3f, 5, eFoodId.WATERMELON), (0, 5, eFoodId.GOLDEN_APPLE),
    ];

    readonly Timer m_Timer = new() { IsHandlingPauseManager = true };
    eActivity m_CurrentActivity = eActivity.NONE;
    eCharacterId m_Character = null!;
    (bool isDragging, bool hasBrush, bool hasFruit) handState;
    Node? head;
    float m_Appetite, m_Cleaniness;
    bool m_ShowedFood, m_IsActive;

    /// <summary>The activity that fulfills the last wish.</summary>
    public eActivity WishedActivity => m_ShowedFood ? eActivity.FOOD : eActivity.BRUSH;
    /// <summary>The item shown in the last wish.</summary>
    public StableBaseTrayItem? WishedItem { get; private set; }

    public bool IsActive
    {
        get => m_IsActive;
        set
        {
            if (value == m_IsActive) return;
            if (value) StartBubbleHints();
            else StopHint();
        }
    }

    public void Initialize(eCharacterId character) => m_Character = character;

    public void StartBubbleHints()
    {
        m_IsActive = true;
        SetTimer();
    }

    public void StopHint()
    {
        m_IsActive = false;
        m_Timer.Stop();
        m_BubbleHint.StopBubbleHint(true);
    }

    protected override void OnFrame()
    {
        if (!m_IsActive) return;
        if (!IsAnnouncingReady) m_Timer.Update();
        else
        {
            m_BubbleHint.Hide(false);
            if (m_Timer.IsStarted) m_Timer.Restart();
        }
        if (m_BubbleHint.IsShowing && IsFacingLeft != IsFlipped) m_BubbleHint.Hide(false);      // the horse has turned
        if (m_Tray.CurrentActivity != m_CurrentActivity) OnShelfChanged();
        var before = handState;
        handState = (m_Tray.IsDragging, m_Brush.HasItem, m_Food.HasItem);
        if (handState == before) return;
        if (handState.isDragging)
        {
            m_Timer.Stop();
            m_BubbleHint.StopBubbleHint(!m_Tray.IsItemContainerDragged);
        }
        else if (!m_BubbleHint.IsShowing) SetTimer();
        if (m_Timer.OnDone == ShowBrush && handState is { isDragging: false, hasBrush: true }) m_Timer.Start(StrokeDelay);  // not between two strokes
    }

    // While "Your horse is ready!" is playing, it wishes for nothing.
    static bool IsAnnouncingReady => VoiceoverManager.Instance.IsPlaying && Reminder.IsAsking(VoiceoverResourcesData.FTUX_16_RUN_BUTTON);

    void OnShelfChanged()
    {
        m_CurrentActivity = m_Tray.CurrentActivity;
        if (m_BubbleHint.IsShowing) m_BubbleHint.Hide(true);
        else if (m_Timer.OnDone != GetNextWish().show) SetTimer();
    }

    // Schedules the next wish.
    void SetTimer()
    {
        (m_Timer.OnDone, float delay) = GetNextWish();
        if (m_Timer.OnDone != null) m_Timer.Start(delay);
        else m_Timer.Stop();
    }

    // Alternates between food and brush, but an open shelf of one of them takes precedence.
    (Action? show, float delay) GetNextWish()
    {
        m_Appetite = StableDataManager.Instance.GetAppetite(m_Character);
        m_Cleaniness = StableDataManager.Instance.GetCleanliness(m_Character);
        var saveManager = StableSaveManager.Instance;
        bool isDirty = m_Cleaniness < 1, mayBrush = isDirty && saveManager.BrushFtuxComplete, mayEat = m_Appetite < 1 && saveManager.FoodFtuxComplete;
        if (mayEat && !(isDirty && m_CurrentActivity == eActivity.BRUSH) && !(mayBrush && m_ShowedFood && m_CurrentActivity != eActivity.FOOD))
            return (ShowFood, FOOD_WISHES.First(wish => wish.minAppetite <= 0 || wish.minAppetite < m_Appetite).delay);
        return mayBrush ? (ShowBrush, m_Cleaniness > BRUSH_MIDDLE_LIMIT ? BASE_TIME : BASE_TIME - BRUSH_TIMER_SUBTRACTION) : default;
    }

    void ShowBrush()
    {
        m_ShowedFood = false;
        if (m_BrushScrollData.TrayItems.Where(it => it.IsAvailable).ToList() is { Count: > 0 } brushes)
            Show(brushes[Rng.Range(0, brushes.Count)], m_BrushAnchorIndex);
    }

    void ShowFood()
    {
        m_ShowedFood = true;
        int wishIndex = 0;
        while (FOOD_WISHES[wishIndex].minAppetite > m_Appetite) wishIndex++;
        while (wishIndex > 0 && GetFruit(wishIndex) is { IsAvailable: false }) wishIndex--;  // it only wishes for what the player can afford
        if (GetFruit(wishIndex) is { } item) Show(item, m_FoodAnchorIndex);
        else Log.Error("No Food ScrollDataItem Found");
    }

    StableBaseTrayItem? GetFruit(int wishIndex) => m_FoodhScrollData.GetScrollDataItemItemByItemID(FOOD_WISHES[wishIndex].food) as StableBaseTrayItem;

    void Show(StableBaseTrayItem item, int anchorIndex)
    {
        WishedItem = item;
        var (scaleX, position) = IsFacingLeft ? (-1, m_HintLocation + new Vector3(FlippedOffset, 0, 0)) : (1, m_HintLocation);
        m_BubbleHint.Node.LocalScale = new(scaleX, 1, 1);
        m_BubbleHint.Show(item.ItemAsset, position, BubbleHint.DEFAULT_DURATION, item.ItemID ?? "", anchorIndex, SetTimer);
    }

    Vector3 m_HintLocation => (m_CurrentActivity is eActivity.BRUSH or eActivity.FOOD ? m_HintLocationZoom : m_HintLocationNoZoom).Position;
    bool IsFlipped => m_BubbleHint.Node.LocalScale.X < 0;

    // True once the horse has been turned around. The bubble is then mirrored, or it would cover the face.
    bool IsFacingLeft => (head ??= m_Horse.FindTransform(StableCharacterBehaviour.HEAD_ANCHOR)) is { } headNode
        && headNode.Position.X < m_Horse.Position.X - FacingTolerance;
}
