using System.Collections;
using Velmora.Analytics;
using VelMora.Extensions;
using Vorel.Advertising;
using Vorel.Audio.Voiceovers;
using Vorel.Extensions;
using Vorel.Flow;
using Vorel.Sprites;
using Vorel.Types.Coroutines;
using Vorel.UI.Components;
using static Velmora.ActivityScrollableObject;

namespace Velmora;

public partial class StableView
{
    public static readonly Vector3 TRANSITION_ZOOM_ADDITION = new(0.05f, 0.05f, 0), DEFAULT_CHARACTER_CAMERA_POSTION = new(0, 1000.9f, -7),
        CHARACTER_CAMERA_ZOOMED_OUT_POSTION = new(0, 1001, -8);
    public const float TRANSITION_ZOOM_TIME = 1.5f, UI_FADE_TIME = 0.3f;
    public static readonly IReadOnlyList<string> VALID_LAST_ACTIVE_VIEWS = ["FAILED_RUN_MENU"];
    const int RidesUntilFamiliar = 4;
    const float PanelHideTime = 1.5f, RideDelay = 0.6f, HomeDelay = 0.1f;                   // seconds; the next screen opens while the camera still zooms out
    const string AdvertisementLocation = "Stable";

    [Stored] public Camera? m_CharacterCamera;
    [Stored] public Node m_BgAnchor = null!;
    [Stored] public List<Node> m_UiElements = [];
    [Stored] public UIPanel? m_LeftTreePanel, m_RightTreePanel, m_CircleScrollerPanel;
    bool m_MinigameDone = true, m_ZoomDone, isClosing;

    protected override void OnCreated()
    {
        base.OnCreated();
        m_PlayButton?.ButtonFiredResponse += PlayGame;
        foreach (var element in m_UiElements) FadeUIElement(element, UI_FADE_TIME, 0);
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        m_PlayButton?.ButtonFiredResponse -= PlayGame;
        m_StableScrollItemController?.UnregisterObserver(this);
        StableDataManager.Current?.OnDataUpdated -= UpdateCharacterData;
    }

    void FadeUIElement(Node? uiElement, float fadeTime, float target)
    {
        if (uiElement == null) return;
        List<VorelSprite> sprites = [];
        List<WorldText> texts = [];
        List<Renderer> others = [];
        foreach (var renderer in uiElement.FindAll<Renderer>(includeInactive: true))
        {
            if (renderer.Node.Get<VorelSprite>() is { } sprite) sprites.Add(sprite);
            else if (renderer is WorldText text) texts.Add(text);
            else others.Add(renderer);
        }
        this.StartStoppableCoroutine(FadeExtensions.FadeVorelSprites(sprites, fadeTime, target));
        this.StartStoppableCoroutine(FadeExtensions.FadeTextMesh(texts, 0, target, fadeTime));
        this.StartStoppableCoroutine(FadeExtensions.FadeRenderer(others, target, fadeTime));
    }

    public override void OnViewLoaded(FlowParameters? parameters)
    {
        base.OnViewLoaded(parameters);
        MenuDeepLinks.CancelPending();
        VelmoraAnalyticsEvents.ResetStableValues();
        VelmoraAnalyticsEvents.StartTimeTracker();
        m_EnhancementPanel?.Disable(false, null);
        if (GetParameter("RideDefinition") is RideDefinition ride)
        {
            m_CurrentRide = ride;
            m_CharacterId = ride.CharacterId;
        }
        else m_CurrentRide = RideDefinition.CreateRide(m_CharacterId, m_CharacterData);
        CharacterData.Update(CharacterId, false);

        m_MiniGameController?.Initialize(m_EmberUIController);
        if (m_StableScrollItemController != null)
        {
            m_StableScrollItemController.Initialize(CharacterId, m_MiniGameController);
            m_StableScrollItemController.RegisterObserver(this);
        }
        HappinessController?.Initialize(CharacterId);
        m_EnhancementPanel?.Initialize(CharacterData);
        m_BrushGameController?.Initialize(CharacterId);
        m_StableHintManager?.Initialize(CharacterId);
        m_StableBubbleHintManager?.Initialize(CharacterId);
        LoadCharacter();
        StableDataManager.Instance.OnDataUpdated += UpdateCharacterData;
        if (m_LeftTreePanel != null && m_RightTreePanel != null)
        {
            m_LeftTreePanel.Show();
            m_RightTreePanel.Show();
        }
        m_BackgroundSetUP?.Initialize(m_CharacterId);
        (m_MinigameDone, m_ZoomDone, isClosing) = (true, false, false);
        this.StartStoppableCoroutine(Zoom(true), true);
        m_HomeButton?.ButtonFiredResponse += HomeButtonTapped;
    }

    protected override void OnViewOpened()
    {
        base.OnViewOpened();
        VelmoraAnalyticsUserProperties.StartStableTimer();
        float happiness = Happiness;
        if (CustomSaveManager.Instance.HasViewedStable)
        {
            if (happiness <= HappinessMeterController.LOW_ENERGY_THRESHOLD) NotifyVoiceover(HAPPINESS_VO_EVENT, happiness);
        }
        else
        {
            // If the player leaves early, the welcome is repeated, but not forever: some only want to ride.
            CustomSaveManager.Instance.HasViewedStable = CustomSaveManager.Instance.RunNumber >= RidesUntilFamiliar;
            NotifyVoiceover(FIRST_TIME_VISIT_EVENT, null, () =>
            {
                CustomSaveManager.Instance.HasViewedStable |= !isClosing && m_TransitionAction.Length == 0;
                if (m_StableScrollItemController is not { CurrentActivity: not eActivity.NONE }) NotifyVoiceover(WHEEL_HINT_EVENT);
            });
        }
        m_EmberUIController.UpdateEmberCounter(0);
        if (!VALID_LAST_ACTIVE_VIEWS.Contains(FlowManager.Instance.LastActiveViewKey)) return;
        AdvertisementHelper.PreloadAdvertisement(AdvertisementLocation, false);
        AdvertisementHelper.ShowAdvertisement(AdvertisementLocation, 0, "", false);
    }

    /// <summary>Zooms in slowly at the start, and back out at the end.</summary>
    public IEnumerator Zoom(bool isZoomingIn)
    {
        Vector3 from = isZoomingIn ? CHARACTER_CAMERA_ZOOMED_OUT_POSTION : m_CharacterCamera?.Node.Position ?? default;
        Vector3 to = isZoomingIn ? DEFAULT_CHARACTER_CAMERA_POSTION : from + CHARACTER_CAMERA_ZOOMED_OUT_POSTION - DEFAULT_CHARACTER_CAMERA_POSTION;
        Vector3 startScale = m_BgAnchor.LocalScale, endScale = isZoomingIn ? startScale + TRANSITION_ZOOM_ADDITION : startScale - TRANSITION_ZOOM_ADDITION;
        float closeTime = isZoomingIn ? float.MaxValue : m_TransitionAction == PLAY_ACTION ? RideDelay : HomeDelay;
        for (float time = 0; time < TRANSITION_ZOOM_TIME; time += Time.Delta)
        {
            if (isZoomingIn && isClosing) yield break;
            Place(time / TRANSITION_ZOOM_TIME);
            yield return null;
            if (time < closeTime) continue;
            closeTime = float.MaxValue;
            m_ZoomDone = true;
            StartClosing();
        }
        Place(1);
        if (isZoomingIn && !isClosing)
        {
            ShowCircletray(true);
            foreach (var element in m_UiElements) FadeUIElement(element, UI_FADE_TIME, 1);
        }

        void Place(float t)
        {
            m_BgAnchor.LocalScale = Vector3.Lerp(startScale, endScale, t);
            m_CharacterCamera?.Node.Position = Vector3.Lerp(from, to, t) with { X = 0 };
        }
    }

    public void ShowCircletray(bool show)
    {
        if (m_CircleScrollerPanel == null) return;
        m_CircleScrollerPanel.Node.Find<ActivityRotationScroller>(includeInactive: true)?.Enabled = show;  // stops a turn when leaving
        if (!show)
        {
            m_CircleScrollerPanel.Hide();
            return;
        }
        m_CircleScrollerPanel.PanelAnimationComplete += OnWheelShown;
        m_CircleScrollerPanel.Show();
    }

    void OnWheelShown(bool isHidden)
    {
        m_CircleScrollerPanel!.PanelAnimationComplete -= OnWheelShown;
        if (!isHidden) m_FtuxContext?.Initialize(GetParameter(PROMISED_ACTIVITY) as eActivity? ?? eActivity.NONE);
        CustomAudioManager.Instance.PlayStableMenuMusic();
    }

    public void EnableButtons(bool isEnabled)
    {
        foreach (var element in m_UiElements)
            element?.Active = isEnabled;
    }

    protected override void OnFocusLost()
    {
        m_EmberUIController.Node.Active = false;
        EnableButtons(false);
        m_StableScrollItemController?.PutAway();                                            // or it would cover the page
        NotifyObservers(eStableFtuxStateId.PURCHASE_ITEM);
        NotifyVoiceover(ACTIVITY_CHANGED_EVENT);                                        // pending lines would play on the page
        base.OnFocusLost();
        Run(AwaitPage());
    }

    // The page shows a screenshot of the stable with its buttons. They must not be missing before it opens, nor while it fades out.
    IEnumerator AwaitPage()
    {
        while (FlowManager.Current is { IsBusy: true } flow && flow.CurrentView == this)
        {
            Host.ReuseLastFrame();
            yield return null;
        }
        var page = FlowManager.Current?.CurrentView;
        if (page == this) yield break;
        while (page is { Exists: true, State: not ViewStateId.Closing }) yield return null;
        if (State == ViewStateId.FocusLost) EnableButtons(true);
    }

    public override void GainFocus(FlowParameters? parameters)
    {
        m_EmberUIController.Node.Active = true;
        m_EmberUIController.UpdateEmberCounter(0);
        m_ItemPurchased = parameters?.ContainsKey(ItemPurchasePopupView.ITEM_PURCHASED) == true;
        if (!m_ItemPurchased) NotifyVoiceover(ACTIVITY_CHANGED_EVENT);                      // pending lines of the page would play here
        EnableButtons(true);                                                                // the lessons check what is there
        NotifyObservers(m_ItemPurchased ? eStableFtuxStateId.TEACH_ACTIVITY : eStableFtuxStateId.RETURN_FROM_PURCHASE_NO_ITEM);
        m_StableScrollItemController?.CheckCanBuyItem();
        base.GainFocus(parameters);
    }

    protected override void OnFocusGain()
    {
        RefreshItems(false);
        base.OnFocusGain();
    }

    protected override void StartClosingSequence()
    {
        isClosing = true;
        StableDataManager.Instance.OnDataUpdated -= UpdateCharacterData;
        foreach (var piece in CharacterData.EquippedArmours) VelmoraAnalyticsEvents.ArmorUsed.Add(piece);
        ShowCircletray(false);
        foreach (var element in m_UiElements) FadeUIElement(element, UI_FADE_TIME, 0);
        m_StableScrollItemController?.Disable();
        m_StableScrollItemController?.ZoomController?.StopZoom();
        m_CharacterBehaviour?.OnActivityChanged(true, false);
        if (m_TransitionAction == PLAY_ACTION)
        {
            Room?.MoveFrontItemsBack();
            m_CharacterBehaviour?.StartLeaving();
        }
        this.StartStoppableCoroutine(Zoom(false), true);
        m_MiniGameController?.CleanGame(MiniGameComplete);
        m_StableScrollItemController?.PutAway();
        m_LeftTreePanel?.Hide(PanelHideTime, true, true, false);
        m_RightTreePanel?.Hide(PanelHideTime, true, true, false);
        m_EnhancementPanel?.Disable(false, null);
        m_EnhancementLegend?.SetEnabled(false);
        if (m_CharacterBehaviour != null)
        {
            m_FoodGameController?.UnregisterObserver(m_CharacterBehaviour);
            m_DecorationItemManager?.UnregisterObserver(m_CharacterBehaviour);
        }
        m_FtuxContext?.OnSceneClose();
        Room?.SaveStickers();
    }

    static DecorationStickerOnStageManager? Room => Vorel.Gameplay.Stickers.StickerOnStageManager.Current as DecorationStickerOnStageManager;

    void MiniGameComplete()
    {
        m_MinigameDone = true;
        StartClosing();
    }

    public void StartClosing()
    {
        if (!m_MinigameDone || !m_ZoomDone) return;
        m_ZoomDone = false;                                                                 // once per closing
        base.StartClosingSequence();
    }

    protected override void OnViewClosed()
    {
        base.OnViewClosed();
        m_HomeButton?.ButtonFiredResponse -= HomeButtonTapped;
        var decorations = Room?.StickersOnStage.Select(it => it.Node.Find<Vorel.UI.Scrollers.Draggable.DroppedItem>(true)?.ItemId).OfType<string>() ?? [];
        VelmoraAnalyticsUserProperties.EndStableTimer();
        VelmoraAnalyticsEvents.CloseStable(m_TransitionAction, EnumExtensions.EnumToAssetName(CharacterId), (int)(Happiness * 100),
            string.Join(", ", decorations));
        VoiceoverManager.Instance.Stop();
    }
}
