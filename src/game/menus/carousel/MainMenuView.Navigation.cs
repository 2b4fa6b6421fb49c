// Navigation from the menu to the tree, the trophies, the stable and the store, and back from the store.
using System.Collections;
using VelMora.Extensions;
using Vorel.Achievements;
using Vorel.Audio.Voiceovers;
using Vorel.Configurations;
using Vorel.Extensions;
using Vorel.Flow;
using Vorel.TouchInput;

namespace Velmora;

public partial class MainMenuView
{
    public const string CONFIG_CHARACTER_UPSELL_FREQUENCY = "CharacterUpsellFrequency";
    const float MaxAspectDifference = 10;

    static bool wasVisited;                                         // since the start
    CarouselZoomController? m_StoreZoomController;
    FlowParameters? m_StoreParameters;
    readonly List<string> m_UnlockedPacks = [];
    eCharacterId? horseBeforeUpsell;                                // shown again after an offer that the player did not ask for

    static MainMenuView() => Statics.OnReset(() => wasVisited = HasPendingReward = false);

    /// <summary>True if the day's first start could not begin with the daily reward. It then follows once everything else has been shown.</summary>
    public static bool HasPendingReward { get; set; }

    void Leave(string action)
    {
        StopPresentations();
        MenuDeepLinks.CancelPending();
        TouchManager.Instance.SuspendWhile(this, () => IsOnTop && m_TransitionFlowAction == action);
        FlowManager.Current?.PreloadAction(action);
        DisplayUI(false);
        m_MainMenuMarketing.HideHubButton();
        m_TransitionFlowAction = action;
    }

    void OnTreetopButtonFired()
    {
        Leave(GO_TO_TREETOP_ACTION);
        if (m_TrophyFtux) FairyGuide?.StopPulseHint();
        bool isFairyGone = FairyGuide == null;
        FairyGuide?.MoveOffscreen(() => isFairyGone = true);
        Run(FreezeForScreenshot(() => isFairyGone));
    }

    void OnTrophyButtonFired()
    {
        Leave(GO_TO_TROPHY_MENU_ACTION);
        Run(FreezeForScreenshot(() => true));
    }

    void OnSettingsButtonFired() => m_TransitionFlowAction = GO_TO_SETTINGS_ACTION;

    // Slows the horses down and fades the particles, for the screenshot that the transition uses.
    IEnumerator FreezeForScreenshot(Func<bool> isReady)
    {
        const float duration = UI_FADE_TIME + 0.07f;                // the UI has faded out by then
        const float timeout = 2;                                    // the fairy never arrives if something else calls her back
        var horses = m_ScrollItemController.Horses.Select(it => it.Behaviour).OfType<MainMenuCharacterBehaviour>().ToArray();
        for (float t = 0; t < duration;)
        {
            t += Time.Delta;
            float remaining = 1 - Math.Clamp(t / duration, 0, 1);
            foreach (var horse in horses) horse.SetAnimatorSpeed(remaining);
            SetParticleAlpha(remaining);
            yield return null;
        }
        for (float t = 0; !isReady() && t < timeout; t += Time.Delta) yield return null;
        TakeScreenshot();
    }

    protected override void OnScreenshotTaken(Texture? texture)
    {
        base.OnScreenshotTaken(texture);
        FlowParameters parameters = [];
        if (texture != null) parameters[VelMoraLoadingScreen.LOADING_SCREEN_SHOT] = texture;
        if (!FlowManager.Instance.TriggerAction(m_TransitionFlowAction, parameters)) CancelTransition();
    }

    // Called when a popup opened before the screenshot was taken: the horses move again.
    void CancelTransition()
    {
        m_TransitionFlowAction = "";
        foreach (var horse in m_ScrollItemController.Horses) (horse.Behaviour as MainMenuCharacterBehaviour)?.SetAnimatorSpeed(1);
        SetParticleAlpha(1);
        OnGainFocusMoveFairy();
        RestoreUI();
    }

    // Under a popup this waits for the focus to return.
    void RestoreUI()
    {
        RestartPresentations();
        if (!IsIdle) return;
        DisplayUI(true);
        m_MainMenuMarketing.ShowHubButton();
    }

    public void GoToStableScene(FlowParameters parameters)
    {
        MenuDeepLinks.CancelPending();
        StableZoom?.Zoom();
        ShowFairy(false);
        m_TransitionFlowAction = GO_TO_STABLE_ACTION;
        FlowManager.Instance.TriggerAction(GO_TO_STABLE_ACTION, parameters);
    }

    /// <summary>The zoom made for the aspect ratio closest to this window's.</summary>
    public CarouselZoomController? StoreZoomController
    {
        get
        {
            if (m_StoreZoomController != null) return m_StoreZoomController;
            float aspectRatio = Host.Width / (float)Host.Height, minDifference = MaxAspectDifference;
            foreach (var zoom in m_StoreZoomControllers)
            {
                float difference = MathF.Abs(zoom.IdealResolution - aspectRatio);
                if (difference < minDifference) (m_StoreZoomController, minDifference) = (zoom, difference);
            }
            return m_StoreZoomController;
        }
    }

    public void GoToStorePage(FlowParameters? storeParameters)
    {
        StopPresentations();
        m_StoreParameters = storeParameters;
        m_MainMenuMarketing.HideHubButton();
        DisplayUI(false);
        if (StoreZoomController is not { } zoom)
        {
            GoToStorePage();
            return;
        }
        NotifyObservers(EVENT_STOP_VOS);
        FairyGuide?.AdjustForStorePopup(m_TrophyFtux);
        zoom.Zoom(GoToStorePage, false);
        TouchManager.Instance.SuspendWhile(this, () => zoom.IsZooming);
    }

    void GoToStorePage()
    {
        if (!Node.ActiveInTree) return;                             // the player has gone elsewhere meanwhile
        LockedItems?.OnStorePopupOpened();
        if (IsIdle && FlowManager.Instance.TriggerAction(GO_TO_STORE_ACTION, m_StoreParameters ??= [])) return;
        ReturnFromStore(null);
        RestoreUI();
    }

    void ReturnFromStore(FlowParameters? parameters)
    {
        m_UnlockedPacks.Clear();
        switch (parameters?.GetValueOrDefault(UnlockedPacksKey))
        {
            case IEnumerable<string> ids: m_UnlockedPacks.AddRange(ids.Select(it => it.EnumToAssetName())); break;
            case IEnumerable<eCharacterId> ids: m_UnlockedPacks.AddRange(ids.Select(it => it.Value.EnumToAssetName())); break;
            case { } id: m_UnlockedPacks.Add(id.ToString()!.EnumToAssetName()); break;
        }
        LockedItems?.OnStorePopupClosing(m_UnlockedPacks);
        Run(ZoomOutOfStore());
        StoreExtensions.UpdateLockedItemCache();
    }

    IEnumerator ZoomOutOfStore()
    {
        TouchManager.Instance.SuspendWhile(this, () => m_WaitingForZoom);
        if (StoreZoomController is not { IsZoomed: true } zoom)
        {
            DisplayUI(true);
            OnStorePopupClosed();
            yield break;
        }
        yield return null;
        NotifyObservers(EVENT_ENABLE_VOS);
        zoom.Zoom(OnStorePopupClosed, false);
        yield return Wait.Seconds(zoom.ReverseZoomTime - UI_FADE_TIME);  // the UI is fully visible just when it starts to respond
        if (FlowManager.Instance.CurrentView == this) DisplayUI(true);  // a popup that opened meanwhile returns the focus later
    }

    // Shows the unlocking of a horse that was bought, now or in an earlier visit.
    IEnumerator ShowBoughtHorse(eCharacterId horse)
    {
        while (m_WaitingForZoom) yield return null;
        LockedItems?.OnStorePopupClosed([horse.Value.EnumToAssetName()]);
        while (PendingMoments.Contains(eMoment.Door, horse) || FairyGuide is { IsCelebrating: true }) yield return null;
        yield return WaitForRest();
    }

    // Until the horse has said its name, which begins a few frames after its timer has ended. The carousel may be on its way to an offer.
    IEnumerator WaitForRest()
    {
        for (float rest = 0; rest < 0.3f; rest += Time.Delta)
        {
            if (VoiceoverManager.Instance.IsPlaying || m_ScrollItemController is { IsScrolling: true } or { IsItemControllerMoved: true }
                || m_ScrollItemController.Horses.Any(it => it.IsNameTimerRunning)) rest = 0;
            yield return null;
        }
    }

    void OnStorePopupClosed()
    {
        LockedItems?.OnStorePopupClosed(null);
        OnGainFocusMoveFairy();
        if (Pending.Take(ref horseBeforeUpsell) is { } horse && m_UnlockedPacks.Count == 0) m_ScrollItemController.ScrollTo(horse);
    }

    /// <summary>Returns true when a locked horse may be offered, which happens now and then after a good ride. Whoever closed the window right after it
    /// gets the offer at the next start.</summary>
    public bool CanShowUpsell()
    {
        int frequency = ConfigurationManager.Instance.GetIntValue(CONFIG_CHARACTER_UPSELL_FREQUENCY, 0);
        if (frequency < 1 || CustomSaveManager.Instance.CharacterUpsellCount < frequency) return false;
        return !wasVisited || m_IsFromEndlessModePopup
            || (PayoffController.PayoffCharacter is { } horse && CustomAchievementManager.Instance.FindNextIncompleteAchievement(horse) is not null);
    }

    void ShowUpsell()
    {
        hasPendingUpsell = false;
        if (GetUpsellCharacter() is not { } horse) return;
        horseBeforeUpsell = Selected?.CharacterId;
        CustomSaveManager.Instance.CharacterUpsellCount = 0;
        GoToStore(horse);
    }

    /// <summary>Picks the locked horses in turn, cheapest first, but only those that the player can afford.</summary>
    public static eCharacterId? GetUpsellCharacter()
    {
        var horses = StoreExtensions.GetLockedCharacters().Where(it => StoreExtensions.GetEmberCost(it) <= EmberManager.Instance.CurrentEmbers)
            .OrderBy(StoreExtensions.GetEmberCost).ToList();
        if (horses.Count == 0) return null;
        int last = horses.FindIndex(it => it.Value == CustomSaveManager.Instance.CharacterUpsellLastChosen);
        var horse = horses[(last + 1) % horses.Count];
        CustomSaveManager.Instance.CharacterUpsellLastChosen = horse.Value;
        return horse;
    }

    /// <summary>Left and right turn the carousel, unless a button outside it has the focus.</summary>
    public override bool HandlesNavigation(System.Numerics.Vector2 direction, Vorel.TouchInput.Components.BaseTouchable? focused)
    {
        if (direction.X == 0 || focused != null && focused.Node.FindUp<CarouselScrollItemController>() == null) return false;
        if (direction.X > 0) m_ScrollItemController.ScrollToNext();
        else m_ScrollItemController.ScrollToPrevious();
        return true;
    }

    /// <summary>Scrolls to this horse, and opens its store page if it is locked.</summary>
    public void ShowHorse(eCharacterId horse)
    {
        if (StoreExtensions.IsItemLocked(horse)) GoToStore(horse);
        else if (Selected is { } item && item.CharacterId == horse)
        {
            item.Behaviour?.PlayChooseMe();
            item.ResetNamePlayed();                                 // a story that the link has cut short starts over
            item.StartNameTimer();
        }
        else m_ScrollItemController.ScrollTo(horse);
    }

    public void GoToTree() => OnTreetopButtonFired();

    IEnumerator GoToDailyReward()
    {
        yield return WaitForRest();
        if (!IsIdle) yield break;
        HasPendingReward = false;
        if (DailyRewardSchedule.IsReady) GoToTree();
    }

    /// <summary>Enters the stable of the centered horse, or of the first horse if that one is locked.</summary>
    public void GoToStable()
    {
        if (Selected is { } item && !StoreExtensions.IsItemLocked(item.CharacterId)) item.OnStartGameButtonFired();
        else ScrollTo(eCharacterId.LILY, menu => menu.GoToStable());
    }

    CarouselScrollDataItem? Selected => m_ScrollItemController.GetSelectedComponent() as CarouselScrollDataItem;

    void GoToStore(eCharacterId horse)
    {
        if (Selected?.CharacterId == horse) GoToStorePage(StoreParametersOf(horse));
        else ScrollTo(horse, menu => menu.GoToStore(horse));
    }

    // A page that opened meanwhile only delays what follows.
    void ScrollTo(eCharacterId horse, Action<MainMenuView> next) =>
        m_ScrollItemController.ScrollTo(horse, disableTouches: true, onComplete: () => MenuDeepLinks.Continue(this, next));

    bool m_WaitingForZoom => StoreZoomController is { IsZoomed: true } || StableZoom is { IsZoomed: true };

    /// <summary>False while the carousel turns or the menu zooms: a second zoom would be dropped, and its end never reported.</summary>
    public bool IsAtRest => IsIdle && !m_WaitingForZoom && !m_ScrollItemController.IsScrolling;

    static FlowParameters StoreParametersOf(eCharacterId horse)
    {
        FlowParameters parameters = new() { [LockableCarouselScrollDataItem.PARAM_CHARACTER] = horse };
        if (StoreExtensions.IsPurchasedWithEmbers(horse)) parameters[LockableCarouselScrollDataItem.PARAM_PRICE] = StoreExtensions.GetEmberCost(horse);
        return parameters;
    }
}
