using VelMora.Extensions;
using Vorel.Patterns.Observer;
using Vorel.Utilities;
using static Velmora.ActivityScrollableObject;

namespace Velmora;

/// <summary>What the horse thinks of: a brush when it is dirty, something to eat when it is hungry.</summary>
public class StableBubbleHintManager : Observer
{
    public const float BASE_TIME = 15, BRUSH_TIMER_SUBTRACTION = 5, BRUSH_MIDDLE_LIMIT = 0.41f, FOOD_TIMER_SUBTRACTION = 2;
    const float Rest = 4, Aside = 0.05f, BehindNeck = 250;

    [Stored] public Node m_HintLocationNoZoom = null!, m_HintLocationZoom = null!;
    [Stored] public BubbleHint m_BubbleHint = null!;
    [Stored] public StableScrollData m_BrushScrollData = null!, m_FoodhScrollData = null!;
    [Stored] public int m_FoodAnchorIndex, m_BrushAnchorIndex = 1;
    [Stored] public Node? m_Horse;

    /// <summary>From which appetite on, after how many seconds, and of what.</summary>
    public static readonly IReadOnlyList<(float appetite, float time, eFoodId food)> FOOD_WISHES =
    [
        (0.9f, 15, eFoodId.APPLE), (0.8f, 12, eFoodId.CARROT), (0.7f, 10, eFoodId.CORN_COB),
        (0.5f, 8, eFoodId.BANANA), (0.3f, 5, eFoodId.WATERMELON), (0, 5, eFoodId.GOLDEN_APPLE),
    ];

    readonly Timer m_Timer = new();
    eActivity m_CurrentActivity = eActivity.NONE;
    eCharacterId? m_Character;
    Vector3 m_HintLocation;
    float m_Appetite, m_Cleaniness;
    bool m_ShowedFood, m_IsActive;

    public bool IsActive => m_IsActive;
    /// <summary>What would grant the last thought.</summary>
    public eActivity Wish => m_ShowedFood ? eActivity.FOOD : eActivity.BRUSH;
    /// <summary>What the last thought showed.</summary>
    public StableBaseTrayItem? WishedItem { get; private set; }
    bool IsDirty => m_Cleaniness < 1;
    bool IsHungry => m_Appetite < 1;
    static bool KnowsBrushing => StableSaveManager.Instance.BrushFtuxComplete;

    public void Initialize(eCharacterId character)
    {
        m_Character = character;
        m_Timer.IsHandlingPauseManager = true;
        m_HintLocation = m_HintLocationNoZoom.Position;
        ReadValues();
    }

    void ReadValues()
    {
        if (m_Character is null) return;
        m_Appetite = StableDataManager.Instance.GetAppetite(m_Character);
        m_Cleaniness = StableDataManager.Instance.GetCleanliness(m_Character);
    }

    protected override void OnFrame()
    {
        m_Timer.Update();
        if (m_BubbleHint.IsShowing && LooksLeft != IsBehindNeck) m_BubbleHint.Hide(false);      // turned meanwhile
    }

    public void StartBubbleHints()
    {
        m_IsActive = true;
        SetTimer();
    }

    public void StopHint()
    {
        m_Timer.Stop();
        m_BubbleHint.StopBubbleHint(true);
        m_IsActive = false;
    }

    // Chooses the next thought.
    void SetTimer()
    {
        if (!m_IsActive) return;
        ReadValues();
        m_Timer.OnDone = null;
        m_Timer.Stop();
        if (!IsHungry && !IsDirty) return;
        bool mayBrush = IsDirty && KnowsBrushing;
        if (m_CurrentActivity != eActivity.FOOD && m_ShowedFood && mayBrush) Schedule(BrushTime, ShowBrush);
        else if (IsHungry && StableSaveManager.Instance.FoodFtuxComplete)
        {
            if (!IsDirty || m_CurrentActivity != eActivity.BRUSH)
                Schedule(FOOD_WISHES.First(wish => wish.appetite <= 0 || wish.appetite < m_Appetite).time, ShowFood);
            else if (mayBrush) Schedule(BrushTime, ShowBrush);
        }
        else if (mayBrush) Schedule(BrushTime, ShowBrush);
    }

    float BrushTime => m_Cleaniness > BRUSH_MIDDLE_LIMIT ? BASE_TIME : BASE_TIME - BRUSH_TIMER_SUBTRACTION;

    void Schedule(float time, Action bubble)
    {
        m_Timer.OnDone = bubble;
        m_Timer.Start(time);
    }

    // Not between two strokes.
    void RemindOfBrush()
    {
        if (!m_BubbleHint.IsShowing) Schedule(Rest, ShowBrush);
    }

    void ShowBrush()
    {
        ReadValues();
        m_ShowedFood = false;
        if (!IsDirty) SetTimer();
        else if (m_BrushScrollData.TrayItems.Where(it => it.IsWithinReach).ToList() is { Count: > 0 } brushes)
            Show(brushes[Dice.Range(0, brushes.Count)], m_BrushAnchorIndex);
    }

    void ShowFood()
    {
        ReadValues();
        if (!IsHungry)
        {
            SetTimer();
            return;
        }
        m_ShowedFood = true;
        int wish = 0;
        while (FOOD_WISHES[wish].appetite > m_Appetite) wish++;
        while (wish > 0 && Fruit(wish) is { IsWithinReach: false }) wish--;                 // it wants nothing that the purse cannot pay
        if (Fruit(wish) is { } item) Show(item, m_FoodAnchorIndex);
        else Log.Error("No Food ScrollDataItem Found");
    }

    StableBaseTrayItem? Fruit(int wish) => m_FoodhScrollData.GetScrollDataItemItemByItemID(FOOD_WISHES[wish].food) as StableBaseTrayItem;

    void Show(StableBaseTrayItem? item, int anchor)
    {
        WishedItem = item;
        var (side, place) = LooksLeft ? (-1, m_HintLocation + new Vector3(BehindNeck, 0, 0)) : (1, m_HintLocation);
        m_BubbleHint.Node.LocalScale = new(side, 1, 1);
        m_BubbleHint.Show(item?.ItemAsset, place, BubbleHint.DEFAULT_DURATION, item?.ItemID ?? "", anchor, SetTimer);
    }

    bool IsBehindNeck => m_BubbleHint.Node.LocalScale.X < 0;

    // Whoever was turned round would have its thought before its face.
    bool LooksLeft => m_Horse?.FindTransform(StableCharacterBehaviour.HEAD_ANCHOR) is { } head && head.Position.X < m_Horse.Position.X - Aside;

    public override void OnNotify(ISubject subject, object args)
    {
        ReadValues();
        if (args is eActivity activity) OnActivity(activity);
        else if (m_IsActive && args is string news) OnPlayerNews(news);
        else if (m_IsActive && args is eStableFtuxStateId step) OnStep(subject, step);
    }

    void OnActivity(eActivity activity)
    {
        m_CurrentActivity = activity;
        m_HintLocation = (activity is eActivity.BRUSH or eActivity.FOOD ? m_HintLocationZoom : m_HintLocationNoZoom).Position;
        bool waitsForFood = m_Timer.OnDone == ShowFood;
        if (m_BubbleHint.IsShowing) m_BubbleHint.Hide(true);
        else if ((activity == eActivity.FOOD && !waitsForFood) || (activity == eActivity.BRUSH && waitsForFood && m_IsActive)) SetTimer();
    }

    void OnPlayerNews(string news)
    {
        if (news == StableHintManager.USER_ACTIVE_DRAG) m_BubbleHint.StopBubbleHint(false);
        else if (news != StableHintManager.USER_INACTIVE) return;
        else if (m_CurrentActivity == eActivity.BRUSH && IsDirty) RemindOfBrush();
        else SetTimer();
    }

    void OnStep(ISubject subject, eStableFtuxStateId step)
    {
        bool teaches = step == eStableFtuxStateId.TEACH_ACTIVITY;
        if (step == eStableFtuxStateId.DRAGGING_ITEM)
        {
            m_BubbleHint.StopBubbleHint(true);
            m_Timer.Stop();
        }
        else if (subject is BrushGameController && m_CurrentActivity == eActivity.BRUSH && IsDirty && teaches) RemindOfBrush();
        else if (subject is BrushGameController || (subject is FoodGameController && (teaches || step == eStableFtuxStateId.ITEM_IN_TRAY))) SetTimer();
    }
}
