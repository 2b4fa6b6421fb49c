using System.Globalization;
using TrophySystem;
using Velmora.Analytics;
using Vorel.Audio;
using Vorel.Audio.Voiceovers;
using Vorel.Flow;
using Vorel.TouchInput.Components;
using Vorel.UI.Components;
using Vorel.UI.Components.Text;

namespace Velmora;

/// <summary>All trophies in one list: first those that can be collected, then those still to be won.</summary>
public partial class TrophyMenuView : TransitionView
{
    public const string ACHIEVEMENTS_ACCESSED_FIRST_TIME_NO_TROPHY = "ACHIEVEMENTS_ACCESSED_FIRST_TIME_NO_TROPHY", COLLECT_TROHPY_FTUX = "COLLECT_TROHPY_FTUX";
    public const string RESOURCE_PATH_BANNER_IPAD = "Prefabs/Scenes/TrophyMenu/Banner_IPad",
        RESOURCE_PATH_BANNER_IPHONE = "Prefabs/Scenes/TrophyMenu/Banner_IPhone";
    public const string RESOURCE_PATH_TROPHY = "Prefabs/Scenes/TrophyMenu/TrophyAchievement", TOTAL_TROPHY_FRACTION = "{0}/{1}";
    public const string TROPHY_MENU_TRANSITION_PREFAB_PATH = "Prefabs/MainMenu/Transition/TrophyTransitionController";
    const float WideAspectRatio = 1.6f, ShelfScale = 0.72f, ShelfTime = 0.35f;
    static readonly Vector3 ShelfPosition = new(0, -337, 0);

    [Stored] public UIButton m_MainMenuButton = null!;
    [Stored] public BoundedText? m_TotalTrophyCounter;
    [Stored] public List<string> m_RendererNamesToIgnore = [];
    [Stored] public EmberUIController? m_EmberUI;
    [Stored] public Node? m_Divider, m_ScrollBar;
    [Stored] public BoxCollider? m_Collider;
    [Stored] public ExtendedScrollableView? m_Scroller;
    [Stored] public FairyGuideBehaviour? m_FairyGuide;
    [Stored] public Vector3 m_FairyGuidOffsetX = new(-70, -10, -50);
    [Stored] public TouchBlocker? m_Touchblocker;
    [Stored] public PulseTapHint? m_PulseHint;
    [Stored] public TrophyShelf? m_Shelf;
    [Stored] public Sound? m_BurnSFX, m_CollectCompleteSFX;
    readonly List<MenuTrophyBanner> m_ToCollectBanners = [], m_IncompleteBanners = [];
    Bounds? m_BannerBounds;
    Material? m_ScrollingTextMaterial;
    int m_CompletedTrophyCount, m_TotalTrophyCount;
    bool isLeaving;

    public bool HasRewards => m_ToCollectBanners.Count > 0;
    Node BannerParent => m_Scroller == null ? Node : m_Scroller.ScrollingObject;

    protected override void OnCreated()
    {
        base.OnCreated();
        m_TrophyFtux = false;
        if (FlowManager.Current?.LastActiveViewKey != "MAIN_MENU") return;
        InitializeTransitionController(TROPHY_MENU_TRANSITION_PREFAB_PATH, BaseTransitionController.eTransitionDirection.DOWN);
    }

    public override void OnViewLoaded(FlowParameters? parameters)
    {
        base.OnViewLoaded(parameters);
        m_MainMenuButton.ButtonFiredResponse += OnMainMenuButtonFired;
        FlowManager.Current?.BackButtonReleased += OnMainMenuButtonFired;
        List<Trophy>? unearned = [], toCollect = [], collected = [];
        TrophyManager.Instance.PopulateTrophyLists(ref unearned, ref toCollect, ref collected);
        VelmoraAnalyticsEvents.TrophiesAvailable = toCollect!;
        m_CompletedTrophyCount = collected!.Count;
        m_TotalTrophyCount = unearned!.Count + toCollect!.Count + m_CompletedTrophyCount;
        if (unearned.Count + toCollect.Count > 0) CreateBanners(toCollect, unearned);
        else if (PendingMoments.Contains(eMoment.Cup)) MakeRoomForCup();                     // shown once the page is open
        else if (collected.Count > 0) LoadFinalAchievement(false);
        m_Shelf?.Fill(collected);
        ShowTotal();
        if (toCollect.Count > 0 && m_CompletedTrophyCount == 0 && m_FairyGuide != null) PrepareFtux();
    }

    void ShowTotal()
    {
        if (m_TotalTrophyCounter != null)
            m_TotalTrophyCounter.UpdateText(string.Format(CultureInfo.InvariantCulture, TOTAL_TROPHY_FRACTION, m_CompletedTrophyCount, m_TotalTrophyCount));
    }

    void CreateBanners(List<Trophy> toCollect, List<Trophy> unearned)
    {
        if (GetDefaultBanner() is not { } template) return;
        m_BannerBounds = null;
        Vector3 position = default;
        float step = BANNER_SPACING;
        foreach (var trophy in toCollect) m_ToCollectBanners.Add(CreateBanner(template, trophy, ref position, ref step));
        UpdateDivider(toCollect.Count > 0 && unearned.Count > 0, ref position, step, m_BannerBounds);
        unearned.Sort(SortByTier);
        foreach (var trophy in unearned) m_IncompleteBanners.Add(CreateBanner(template, trophy, ref position, ref step));
        HighlightFirstReward();
        UpdateScroller(RowCount, m_BannerBounds, true);
    }

    // Highlights only one reward at a time.
    void HighlightFirstReward()
    {
        var first = m_ToCollectBanners.Find(it => !it.Trophy.IsCollected);
        foreach (var banner in m_ToCollectBanners)
        {
            if (banner.m_Halo != null) banner.m_Halo.Active = banner == first;
            banner.m_CollectButton.IsDefault = banner == first;
        }
    }

    /// <summary>Up and down move from reward to reward; where there is none, they scroll the list.</summary>
    public override bool HandlesNavigation(Vector2 direction, BaseTouchable? focused)
    {
        if (direction.Y == 0 || m_Scroller is not { Node.ActiveInTree: true } || m_BannerBounds is not { } bannerBounds) return false;
        int focusedIndex = m_ToCollectBanners.FindIndex(it => it.m_CollectButton == focused);
        if (m_TrophyFtux) return focusedIndex >= 0;                                         // the fairy points at it
        bool movesFocus = focused == null ? m_Scroller.IsAtBeginning && HasRewards
            : direction.Y < 0 ? focusedIndex < m_ToCollectBanners.Count - 1 : focusedIndex >= 0 || m_Scroller.IsAtBeginning;
        if (!movesFocus) m_Scroller.SmoothScrollBy(-direction.Y * (bannerBounds.Size.Y + BANNER_SPACING));
        return !movesFocus;
    }

    // The shelf counts as one more row, on top of the list.
    int RowCount => m_ToCollectBanners.Count + m_IncompleteBanners.Count + (m_Shelf == null ? 0 : 1);

    public static MenuTrophyBanner? GetDefaultBanner() =>
        Resources.Load<MenuTrophyBanner>(Host.Width / (float)Host.Height > WideAspectRatio ? RESOURCE_PATH_BANNER_IPHONE : RESOURCE_PATH_BANNER_IPAD);

    MenuTrophyBanner CreateBanner(MenuTrophyBanner template, Trophy trophy, ref Vector3 position, ref float step)
    {
        var banner = Copy(template, BannerParent);
        if (m_BannerBounds is null)
        {
            m_BannerBounds = GetTotalBounds(banner.Node);
            float height = m_BannerBounds.Value.Size.Y;
            step = BANNER_SPACING + height;
            position.Y = -(height / 2 + BANNER_SPACING);
            if (m_Shelf != null)
            {
                m_Shelf.Node.LocalPosition = position;
                position.Y -= step;
            }
        }
        banner.Node.LocalPosition = position;
        InitializeBanner(banner, trophy);
        position.Y -= step;
        return banner;
    }

    public Bounds GetTotalBounds(Node root)
    {
        Bounds? all = null;
        foreach (var renderer in root.FindAll<Renderer>(includeInactive: true))
        {
            if (m_RendererNamesToIgnore.Contains(renderer.Node.Name)) continue;
            var bounds = renderer.Bounds;
            if (all is { } total) total.Include(bounds);
            else total = bounds;
            all = total;
        }
        return all ?? default;
    }

    public void InitializeBanner(MenuTrophyBanner banner, Trophy trophy)
    {
        banner.Initialize(trophy);
        banner.Description.SetTextMaterial(ref m_ScrollingTextMaterial, true);
        banner.SetupCollectButton(m_EmberUI?.EmberTransForm, OnBurnBegin, OnCollectBurnEnd, StopFtux);
    }

    public static int SortByTier(Trophy a, Trophy b) => a.Tier != b.Tier ? a.Tier.CompareTo(b.Tier) : a.Index.CompareTo(b.Index);

    protected override void OnViewOpened()
    {
        base.OnViewOpened();
        VelmoraAnalyticsEvents.StartTimeTracker();
        CustomAudioManager.Instance.PlayTrophyMenuMusic();
        DisplayUI(true);
        if (m_ToCollectBanners.Count + m_IncompleteBanners.Count == 0 && PendingMoments.Contains(eMoment.Cup)) LoadFinalAchievement(true);
        var unrevealed = m_ToCollectBanners.FindAll(it => !it.IsRevealed);
        foreach (var banner in unrevealed) banner.ShowCollectButtonFill();
        if (unrevealed.Count > 0) AudioManager.Instance.PlaySFX(m_CollectCompleteSFX);
        bool isFirstVisit = !CustomSaveManager.Instance.HasVisitedAchievements;
        CustomSaveManager.Instance.HasVisitedAchievements = true;
        if (m_TrophyFtux) StartFtux();
        else if (isFirstVisit) NotifyObservers(VoiceoverEventHandler.BuildParameters(ACHIEVEMENTS_ACCESSED_FIRST_TIME_NO_TROPHY));
        UpdateReminder();
    }

    // Tells a player who leaves rewards behind how to collect them.
    void UpdateReminder() =>
        Reminder.Task = m_ToCollectBanners.Exists(it => !it.Trophy.IsCollected) ? VoiceoverResourcesData.FTUX_18_COLLECT : null;

    void MakeRoomForCup(bool isAnimated = false)
    {
        if (m_Shelf?.Node is { } shelf)                                                    // the medals stay in sight
        {
            shelf.SetParent(Node, keepWorld: isAnimated);
            if (isAnimated)
            {
                Tween.Move(shelf, ShelfPosition, ShelfTime, local: true);
                Tween.Scale(shelf, new(ShelfScale), ShelfTime);
            }
            else (shelf.LocalPosition, shelf.LocalScale) = (ShelfPosition, new(ShelfScale));
        }
        if (m_Scroller != null) m_Scroller.Node.Active = false;
        if (m_ScrollBar != null) m_ScrollBar.Active = false;
    }

    public void LoadFinalAchievement(bool showIntro)
    {
        MakeRoomForCup();
        if (Resources.Load<FinalVorelTrophy>(RESOURCE_PATH_TROPHY) is not { } template) return;
        var trophy = Copy(template, Node);
        trophy.Node.LocalPosition = default;
        trophy.Initialize(showIntro);
    }

    public void OnMainMenuButtonFired() => TriggerTransition();

    protected override bool GoHome()
    {
        if (!isLeaving) TriggerTransition();
        return true;
    }

    public void TriggerTransition()
    {
        isLeaving = true;
        m_MainMenuButton.ButtonFiredResponse -= OnMainMenuButtonFired;
        FlowManager.Current?.BackButtonReleased -= OnMainMenuButtonFired;
        DisplayUI(false);
        TakeScreenshot();
    }

    protected override void OnScreenshotTaken(Texture? texture)
    {
        base.OnScreenshotTaken(texture);
        FlowParameters parameters = [];
        if (texture != null) parameters[VelMoraLoadingScreen.LOADING_SCREEN_SHOT] = texture;
        FlowManager.Instance.TriggerAction(GO_TO_MAIN_MENU_ACTION, parameters);
    }

    protected override void OnViewClosed()
    {
        base.OnViewClosed();
        Reminder.Task = null;
        VelmoraAnalyticsEvents.CloseAchievementMenu();
        m_MainMenuButton.ButtonFiredResponse -= OnMainMenuButtonFired;
        StopPulseHint();
        VoiceoverManager.Instance.Stop();                                                  // else the next horse's name would not be heard
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        FlowManager.Current?.BackButtonReleased -= OnMainMenuButtonFired;
        Destroy(m_ScrollingTextMaterial);
    }
}
