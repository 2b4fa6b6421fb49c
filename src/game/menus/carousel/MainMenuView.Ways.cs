// Out of the menu: to the tree, the trophies, the stable and the store, and back from the store.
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
    const float FarthestShape = 10;

    CarouselZoomController? m_StoreZoomController;
    FlowParameters? m_StoreParameters;
    readonly List<string> m_UnlockedPacks = [];
    eCharacterId? comesFrom;                                        // who did not ask for an offer finds the own horse again

    void Leave(string action)
    {
        Halt();
        HouseLinks.Forget();
        TouchManager.Instance.RestWhile(this, () => IsInFront && m_TransitionFlowAction == action);
        FlowManager.Current?.Expect(action);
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
        Run(ComeToRest(() => isFairyGone));
    }

    void OnTrophyButtonFired()
    {
        Leave(GO_TO_TROPHY_MENU_ACTION);
        Run(ComeToRest(() => true));
    }

    void OnSettingsButtonFired() => m_TransitionFlowAction = GO_TO_SETTINGS_ACTION;

    // The horses slow down and the air clears, for the picture that travels along.
    IEnumerator ComeToRest(Func<bool> isReady)
    {
        const float time = UI_FADE_TIME + 0.07f;                    // the signs are gone by then
        const float patience = 2;                                   // the fairy never arrives when something else calls her back
        var horses = m_ScrollItemController.Horses.Select(it => it.Behaviour).OfType<MainMenuCharacterBehaviour>().ToArray();
        for (float t = 0; t < time;)
        {
            t += Time.Delta;
            float rest = 1 - Math.Clamp(t / time, 0, 1);
            foreach (var horse in horses) horse.SetAnimatorSpeed(rest);
            SetParticleAlpha(rest);
            yield return null;
        }
        for (float t = 0; !isReady() && t < patience; t += Time.Delta) yield return null;
        TakeScreenshot();
    }

    protected override void OnScreenshotTaken(Texture? texture)
    {
        base.OnScreenshotTaken(texture);
        FlowParameters parameters = [];
        if (texture != null) parameters[VelMoraLoadingScreen.LOADING_SCREEN_SHOT] = texture;
        if (!FlowManager.Instance.TriggerAction(m_TransitionFlowAction, parameters)) Stay();
    }

    // A popup was quicker: the horses wake up again.
    void Stay()
    {
        m_TransitionFlowAction = "";
        foreach (var horse in m_ScrollItemController.Horses) (horse.Behaviour as MainMenuCharacterBehaviour)?.SetAnimatorSpeed(1);
        SetParticleAlpha(1);
        OnGainFocusMoveFairy();
        ShowWays();
    }

    // Under a popup this waits until the focus comes back.
    void ShowWays()
    {
        GoOn();
        if (!IsAtRest) return;
        DisplayUI(true);
        m_MainMenuMarketing.ShowHubButton();
    }

    public void GoToStableScene(FlowParameters parameters)
    {
        HouseLinks.Forget();
        StableZoom?.Zoom();
        ShowFairy(false);
        m_TransitionFlowAction = GO_TO_STABLE_ACTION;
        FlowManager.Instance.TriggerAction(GO_TO_STABLE_ACTION, parameters);
    }

    /// <summary>The one made for a window shaped most like this.</summary>
    public CarouselZoomController? StoreZoomController
    {
        get
        {
            if (m_StoreZoomController != null) return m_StoreZoomController;
            float shape = Host.Width / (float)Host.Height, nearest = FarthestShape;
            foreach (var zoom in m_StoreZoomControllers)
            {
                float away = MathF.Abs(zoom.IdealResolution - shape);
                if (away < nearest) (m_StoreZoomController, nearest) = (zoom, away);
            }
            return m_StoreZoomController;
        }
    }

    public void GoToStorePage(FlowParameters? storeParameters)
    {
        Halt();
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
    }

    void GoToStorePage()
    {
        if (!Node.ActiveInTree) return;                             // another way was quicker
        Locks?.OnStorePopupOpened();
        if (IsAtRest && FlowManager.Instance.TriggerAction(GO_TO_STORE_ACTION, m_StoreParameters ??= [])) return;
        ReturnFromStore(null);
        ShowWays();
    }

    void ReturnFromStore(FlowParameters? parameters)
    {
        m_WaitingForZoom = true;
        m_UnlockedPacks.Clear();
        switch (parameters?.GetValueOrDefault(Unlocked))
        {
            case IEnumerable<string> ids: m_UnlockedPacks.AddRange(ids.Select(it => it.EnumToAssetName())); break;
            case IEnumerable<eCharacterId> ids: m_UnlockedPacks.AddRange(ids.Select(it => it.Value.EnumToAssetName())); break;
            case { } id: m_UnlockedPacks.Add(id.ToString()!.EnumToAssetName()); break;
        }
        Locks?.OnStorePopupClosing(m_UnlockedPacks);
        Run(ZoomOutOfStore());
        StoreExtensions.UpdateLockedItemCache();
    }

    IEnumerator ZoomOutOfStore()
    {
        TouchManager.Instance.RestWhile(this, () => m_WaitingForZoom);
        if (StoreZoomController is not { } zoom)
        {
            DisplayUI(true);
            OnStorePopupClosed();
            yield break;
        }
        yield return null;
        NotifyObservers(EVENT_ENABLE_VOS);
        zoom.Zoom(OnStorePopupClosed, false);
        yield return Wait.Seconds(zoom.TimeBack - UI_FADE_TIME);    // the signs are whole when they answer, and no sooner
        DisplayUI(true);
    }

    // A horse that was bought, now or before somebody left.
    IEnumerator LetOut(eCharacterId horse)
    {
        while (m_WaitingForZoom) yield return null;
        Locks?.OnStorePopupClosed([horse.Value.EnumToAssetName()]);
        while (Owed.Is(eMoment.Door, horse) || FairyGuide is { IsCelebrating: true }) yield return null;
        do yield return null;                                       // until it has said its name
        while (VoiceoverManager.Instance.IsPlaying || m_ScrollItemController.Horses.Any(it => it.CharacterId == horse && it.IsGreeting));
    }

    void OnStorePopupClosed()
    {
        m_WaitingForZoom = false;
        Locks?.OnStorePopupClosed(null);
        OnGainFocusMoveFairy();
        if (Once.Take(ref comesFrom) is { } horse && m_UnlockedPacks.Count == 0) m_ScrollItemController.ScrollTo(horse);
    }

    /// <summary>Now and then, after a good ride, a horse that is still to win shows itself.</summary>
    public bool CanShowUpsell()
    {
        int frequency = ConfigurationManager.Instance.GetIntValue(CONFIG_CHARACTER_UPSELL_FREQUENCY, 0);
        if (frequency < 1 || CustomSaveManager.Instance.CharacterUpsellCount < frequency) return false;
        return m_IsFromEndlessModePopup
            || (PayoffController.PayoffCharacter is { } horse && CustomAchievementManager.Instance.FindNextIncompleteAchievement(horse) is not null);
    }

    void OfferHorse()
    {
        offersHorse = false;
        if (GetUpsellCharacter() is not { } horse) return;
        comesFrom = Selected?.CharacterId;
        CustomSaveManager.Instance.CharacterUpsellCount = 0;
        GoToStore(horse);
    }

    /// <summary>In turn, from the cheapest, but only such as the purse can pay.</summary>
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

    /// <summary>To the side the carousel turns, unless a button in a corner is chosen.</summary>
    public override bool TakesStep(System.Numerics.Vector2 way, Vorel.TouchInput.Components.BaseTouchable? chosen)
    {
        if (way.X == 0 || chosen != null && chosen.Node.FindUp<CarouselScrollItemController>() == null) return false;
        if (way.X > 0) m_ScrollItemController.ScrollToNext();
        else m_ScrollItemController.ScrollToPrevious();
        return true;
    }

    /// <summary>Turns to this horse, and to its page if it is still to win.</summary>
    public void Meet(eCharacterId horse)
    {
        if (StoreExtensions.IsItemLocked(horse)) GoToStore(horse);
        else if (Selected is { } item && item.CharacterId == horse) item.Behaviour?.PlayChooseMe();
        else m_ScrollItemController.ScrollTo(horse);
    }

    public void GoToTree() => OnTreetopButtonFired();

    /// <summary>That of the horse in the middle, or of the first one of all.</summary>
    public void VisitStable()
    {
        if (Selected is { } item && !StoreExtensions.IsItemLocked(item.CharacterId)) item.OnStartGameButtonFired();
        else TurnTo(eCharacterId.LILY, () => Selected?.OnStartGameButtonFired());
    }

    CarouselScrollDataItem? Selected => m_ScrollItemController.GetSelectedComponent() as CarouselScrollDataItem;

    void GoToStore(eCharacterId horse)
    {
        if (Selected?.CharacterId == horse) OnStoreScrollComplete(horse);
        else TurnTo(horse, () => OnStoreScrollComplete(horse));
    }

    void OnStoreScrollComplete(eCharacterId horse) => GoToStorePage(StoreParametersOf(horse));

    void TurnTo(eCharacterId horse, Action then) => m_ScrollItemController.ScrollTo(horse, disableTouches: true, onComplete: () => Run(WhenAtRest(then)));

    // A page that opened on the way only puts it off.
    IEnumerator WhenAtRest(Action then)
    {
        do yield return Wait.EndOfFrame;
        while (!IsAtRest);
        then();
    }

    static FlowParameters StoreParametersOf(eCharacterId horse)
    {
        FlowParameters parameters = new() { [LockableCarouselScrollDataItem.PARAM_CHARACTER] = horse };
        if (StoreExtensions.IsPurchasedWithEmbers(horse)) parameters[LockableCarouselScrollDataItem.PARAM_PRICE] = StoreExtensions.GetEmberCost(horse);
        return parameters;
    }
}
