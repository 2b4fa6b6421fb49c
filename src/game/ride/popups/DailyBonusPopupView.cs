using Velmora.Analytics;
using VelMora.Extensions;
using Vorel.Configurations;
using Vorel.Flow;
using Vorel.Ntp;
using Vorel.Sprites;
using Vorel.Types.Coroutines;
using Vorel.Utilities;

namespace Velmora;

/// <summary>The daily reward: embers for every player, once a day. One box, one tap; a second box only if an ad is available.</summary>
public sealed partial class DailyBonusPopupView : View
{
    [Record]
    public struct sDailyBonusLayout(Node parent, DailyBonusReward[] boxes, Node? idle, Node? offscreen)
    {
        [Stored] public Node ParentObject = parent;
        [Stored] public DailyBonusReward[] RewardBoxes = boxes;
        [Stored] public Node? FairyIdleTransform = idle, FairyOffscreenTransform = offscreen;
    }

    public const string DAILY_BONUS_VIEW_EVENT = "DAILY_BONUS_VIEW_EVENT", SHOW_INCENTIVIZED_DAILY_BONUS_KEY = "DailyBonusShowIncentivized",
        DAILY_BONUS_LOCATION = "DAILY_BONUS",
        ENTRY_POINT = "EntryPoint", GAME_START = "GameStart", START_GAME_TREE = "StartGameTree", CAROUSEL_TREE_BUTTON = "CarouselTreeButton";
    const float FAIRY_GUIDE_SPEED = 175, FadeTime = 0.5f, HideDelay = 1.5f;
    static readonly System.Numerics.Vector3 FAIRY_GUIDE_SCALE = new(-100, 100, 100);       // mirrored, to point the other way
    static readonly NtpClient NtpClient = new();

    [Stored] public List<Node> m_UIElements = [];
    [Stored] public List<VorelSprite> m_BackgroundAssets = [];
    [Stored] public sDailyBonusLayout m_SingleLayout, m_DoubleLayout;
    [Stored] public EmberUIController m_EmberUI = null!;
    [Stored] public FairyGuideContext? m_Fairy;

    readonly Timer m_Timer = new();
    readonly RewardedAd rewardedAd = new(DAILY_BONUS_LOCATION);
    readonly ExitAction exitAction;
    DailyBonusReward? m_DailyBonusReward;
    DateTime? m_InternetTime;
    StoppableCoroutine? m_BackgroundFade, m_RewardFade;
    string m_EntryPoint = "";

    public sDailyBonusLayout CurrentLayout { get; private set; }
    public bool IsAdRequested => rewardedAd.IsWaiting;

    public DailyBonusPopupView() => exitAction = new(this);

    public override void OnViewLoaded(FlowParameters? parameters)
    {
        base.OnViewLoaded(parameters);
        VelmoraAnalyticsEvents.StartTimeTracker();
        SetLayout(ConfigurationManager.Instance.GetBoolValue(SHOW_INCENTIVIZED_DAILY_BONUS_KEY, false) && RewardedAd.IsAvailable(DAILY_BONUS_LOCATION));
        if (m_Fairy != null)
        {
            m_Fairy.ResizeFairyGuide(FAIRY_GUIDE_SCALE);
            m_Fairy.FlightSpeed = FAIRY_GUIDE_SPEED;
        }
        PlaceFairy();
        if (parameters?.GetValueOrDefault(ENTRY_POINT) is { } entry) m_EntryPoint = Equals(entry, GAME_START) ? START_GAME_TREE : CAROUSEL_TREE_BUTTON;
    }

    void SetLayout(bool isDouble)
    {
        CurrentLayout = isDouble ? m_DoubleLayout : m_SingleLayout;
        m_SingleLayout.ParentObject.Active = !isDouble;
        m_DoubleLayout.ParentObject.Active = isDouble;
        foreach (var box in CurrentLayout.RewardBoxes) box.Initialize(m_EmberUI.EmberTransForm, OnBonusButtonFired, OnExplode, OnFirstParticleReachedTarget);
        if (isDouble) rewardedAd.ReportOffer(CurrentLayout.RewardBoxes.Max(it => it.EmberReward));
    }

    void PlaceFairy()
    {
        if (CurrentLayout.FairyOffscreenTransform is { } node) m_Fairy?.IdleAt(node.Position, true);
    }

    void MoveFairy(Node? target, eFairyGuideStateId nextState)
    {
        if (target != null) m_Fairy?.MoveToPosition(target.Position, nextState, null, Vorel.Curves.Space.World);
    }

    protected override void OnViewOpened()
    {
        base.OnViewOpened();
        VelmoraAnalyticsUserProperties.UpdateTotalAmountOfDailyRewardsEarned();
        if (m_Fairy != null) m_Fairy.Node.SetLayer(Layers.IndexOf("Fairy"), includeChildren: true);
        MoveFairy(CurrentLayout.FairyIdleTransform, eFairyGuideStateId.TAP_ME_STATE);
        NotifyObservers(VoiceoverEventHandler.BuildParameters(DAILY_BONUS_VIEW_EVENT, CustomSaveManager.Instance.DailyBonusViewCount + 1));
    }

    protected override void OnFrame()
    {
        ApplyInternetTime();
        if (!Time.IsPaused) m_Timer.Update();
        exitAction.Update();
    }

    public void OnExplode() =>
        m_BackgroundFade = this.StartStoppableCoroutine(FadeExtensions.FadeVorelSprites(m_BackgroundAssets, FadeTime, 0, () => m_BackgroundFade = null));

    public void OnFirstParticleReachedTarget()
    {
        m_EmberUI.UpdateEmberCounter(1);
        m_Timer.OnDone = () => m_EmberUI.Hide(() => exitAction.TryRequest("CLOSE"), false);
        m_Timer.Start(HideDelay);
    }

    /// <summary>Hides the boxes, which stand so far in front that they would cover any popup above this one.</summary>
    protected override void OnFocusLost()
    {
        base.OnFocusLost();
        ShowRewards(false);
    }

    protected override void OnFocusGain()
    {
        base.OnFocusGain();
        ShowRewards(true);
    }

    void ShowRewards(bool isShown)
    {
        CurrentLayout.ParentObject.Active = isShown;
        m_Fairy?.Node.Active = isShown;
    }

    protected override void OnViewClosed()
    {
        rewardedAd.Cancel();
        VelmoraAnalyticsEvents.GetDailyReward(m_EntryPoint, m_DailyBonusReward?.EmberReward ?? 0);
        m_DailyBonusReward = null;
        base.OnViewClosed();
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        m_BackgroundFade?.Stop();
        m_RewardFade?.Stop();
    }
}
