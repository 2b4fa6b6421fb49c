using System.Collections;
using Vorel.AgeGates;
using Vorel.AgeGates.Legacy.Views;
using Vorel.Configurations;
using Vorel.Flow;
using Vorel.Patterns.Observer;
using Vorel.Pausing;
using Vorel.Saving;
using Vorel.UI.Components;
using Vorel.UI.Views.Dialogs;
using Vorel.Utilities;
using Vorel.VorelNetwork;
using static Vorel.Advertising.Configurations.AdvertisementAdConfig;

namespace Vorel.Advertising.Views;

/// Waits a moment for an advertisement on the way into the game, and goes on in any case.
public class AdvertisementIntroView : View
{
    [Stored] public string m_ActionKey = "";
    readonly Timer m_TimeoutTimer = new();
    bool isLeaving;

    protected override void OnViewOpened()
    {
        base.OnViewOpened();
        const string place = AdvertisementLocationName.IntroVideo;
        if (!AdvertisementHelper.CanShowAdvertisement(place, false))
        {
            GoToNextScene();
            return;
        }
        AdvertisementStatusHandler.RegisterAdvertisementCallbacks(OnAdstatusReceived);
        AdvertisementHelper.OnPreloadResult += PreloadResult;
        m_TimeoutTimer.OnDone = GoToNextScene;
        m_TimeoutTimer.Start(AdvertisementHelper.IntroAdvertisementTimeOutTime());
        AdvertisementHelper.PreloadAdvertisement(place, false);
    }

    protected override void OnFrame()
    {
        base.OnFrame();
        if (!PauseManager.Instance.IsPaused) m_TimeoutTimer.Update();
    }

    public void PreloadResult(bool success, string location)
    {
        if (success) AdvertisementHelper.ShowAdvertisement(AdvertisementLocationName.IntroVideo, 0, "", false);
        else GoToNextSceneError(location);
    }

    public void GoToNextSceneError(string location)
    {
        if (location.Contains(AdvertisementLocationName.IntroVideo, StringComparison.Ordinal)) GoToNextScene();
    }

    public void OnAdstatusReceived(AdStatusListener listener)
    {
        if (listener.Status == AdvertisementServiceStatus.AdDisplayed) StopTimer();
        else if (listener.Status is AdvertisementServiceStatus.AdClosedByUser or AdvertisementServiceStatus.AdDismissed) GoToNextScene();
        else if (listener.Status == AdvertisementServiceStatus.AdDisplayFailed) GoToNextSceneError(AdvertisementHelper.LocationBeingShown);
        else if (listener.Status == AdvertisementServiceStatus.AdPaused) OnInterstitialClick();
    }

    public virtual void OnInterstitialClick() => StopTimer();
    public void StopTimer() => m_TimeoutTimer.Stop();
    public void GoToNextSceneClose() => GoToNextScene();

    public virtual void GoToNextScene()
    {
        StopTimer();
        AdvertisementHelper.OnPreloadResult -= PreloadResult;
        if (isLeaving) return;
        isLeaving = true;
        Run(Leave());
    }

    IEnumerator Leave()
    {
        while (FlowManager.Instance.IsBusy) yield return null;
        AdvertisementStatusHandler.UnRegisterAdvertisementCallbacks(OnAdstatusReceived);
        FlowManager.Instance.TriggerAction(m_ActionKey);
    }

    protected override void OnDestroyed()
    {
        AdvertisementHelper.OnPreloadResult -= PreloadResult;
        AdvertisementStatusHandler.UnRegisterAdvertisementCallbacks(OnAdstatusReceived);
        StopRoutines();
        base.OnDestroyed();
    }
}

/// Asks a grown-up, where the settings want it.
public class AdvertisementWarningView : View
{
    public const string PASSED_AGEGATE_KEY = "PASSED_ADVERTISEMENT_AGEGATE", BIRTHYEAR_SAVE_KEY = "BIRTHYEAR";
    const int TextSize = 32;

    static Action? s_didPass;
    static AdvertisementWarningView() => Statics.OnReset(() => s_didPass = null);
    public static event Action OnDidPassAdWarningView { add => s_didPass = s_didPass - value + value; remove => s_didPass -= value; }

    [Stored] public string m_NextSceneActionKey = "GO_TO_MAIN_MENU", m_DialogMessageKey = "AGEGATE_DISABLE_ADS";
    [Stored] public LoadingMode m_SceneLoadingMode = LoadingMode.Additive;

    static bool HasBirthYear => SaveManager.Instance.ContainsKey(BIRTHYEAR_SAVE_KEY);

    protected override void OnViewOpened()
    {
        base.OnViewOpened();
        if (!AdvertisementHelper.ShouldShowAdvertisementWarning())
        {
            TriggerNextSceneFlowAction();
            return;
        }
        var action = AdvertisementHelper.GetWarningViewAction();
        if (action is eWarningViewAction.MESSAGE_BOX or eWarningViewAction.MESSAGE_BOX_AGE_GATE) ShowAdvertisementMessageBox(action);
        else if (action == eWarningViewAction.NONE) TriggerNextSceneFlowAction();
        else if (AdvertisementHelper.IsAdvertisementMixedAudienceGateEnabledByCountry() && !HasBirthYear) ShowAdvertisementAgeGate();
        else if (AdvertisementHelper.IsUnderage()) ShowAdvertisementMessageBox(eWarningViewAction.MESSAGE_BOX);
        else TriggerNextSceneFlowAction();
    }

    public virtual void ShowAdvertisementMessageBox(eWarningViewAction action)
    {
        var dialog = new DialogBuilder { IsLocalized = true, MessageText = m_DialogMessageKey, ConfirmButtonText = "CONFIRM_BUTTON_MSG", TextSizeOverride = TextSize };
        dialog.Confirmed += TriggerCloseFlowAction;
        dialog.Closed += () =>
        {
            if (action == eWarningViewAction.MESSAGE_BOX_AGE_GATE && !HasBirthYear) ShowAdvertisementAgeGate();
            else TriggerNextSceneFlowAction();
        };
        dialog.ShowDialog();
    }

    public void ShowAdvertisementAgeGate()
    {
        var type = AdvertisementHelper.GetChallengeType();
        var gate = new AgeGateBuilder
        {
            ChallengeType = type, FlowAction = AdvertisementHelper.GetFlowAction(), FullScreenCloseButtonEnabled = AdvertisementHelper.FullScreenCloseButtonEnabled(),
            MaxAttempts = 1, SaveBirthYear = true, ShowResultMessage = false, ShowLeavingAgeGate = false,
            ShowTitle = type != AgeGateChallengeType.Age || !AdvertisementHelper.GetWarningViewAction().ToString().Contains("MESSAGE_BOX", StringComparison.Ordinal),
        };
        bool isPassed = false;
        gate.Succeeded += () => isPassed = true;
        gate.Closed += result =>
        {
            OnAgeGateClosed(result);
            if (isPassed) AgeGateSucceeded();
        };
        gate.ShowAgeGate();
    }

    void AgeGateSucceeded()
    {
        if (AdvertisementHelper.ShouldShowMessageBoxAfterAgeGate() && (AdvertisementHelper.IsUnderage() || !HasBirthYear)) ShowAdvertisementMessageBox(eWarningViewAction.MESSAGE_BOX);
        else TriggerNextSceneFlowAction();
    }

    /// Passing is also the agreement to ask the network's hosts.
    void OnAgeGateClosed(AgeGateChallengeResult result)
    {
        bool isPassed = result == AgeGateChallengeResult.Success;
        if (result != AgeGateChallengeResult.Cancelled) SaveManager.Instance.Save(PASSED_AGEGATE_KEY, HouseNetwork.IsAgreed = isPassed);
        if (isPassed) return;
        if (AdvertisementHelper.ShouldExitOnAgeGateFailure()) Host.Quit();
        else TriggerNextSceneFlowAction();
    }

    public void TriggerCloseFlowAction() => FlowManager.Instance.TriggerAction("CLOSE");

    public virtual void TriggerNextSceneFlowAction()
    {
        s_didPass?.Invoke();
        FlowManager.Instance.TriggerAction(m_NextSceneActionKey, loadingMode: m_SceneLoadingMode);
    }
}

/// The older form of the question, on a screen of its own.
public class AdvertisementAgeGate : BirthYearAgeGateView
{
    public const string USE_MESSAGE_BOX_KEY = "UseMessageBox", PASSED_ADVERTISEMENT_AGEGATE_KEY = "PASSED_ADVERTISEMENT_AGEGATE", EXIT_ON_FAIL_KEY = "ExitOnAdvertisementAgeGateFail",
        DEFAULT_NEXT_VIEW_KEY = "GO_TO_MAIN_MENU";

    [Stored] public bool m_UseMessageBox = true;
    [Stored] public Node? m_AgeGateObject, m_MessageBox;
    bool m_SkipAdCheck, isLeaving;

    public virtual string NextViewKey => DEFAULT_NEXT_VIEW_KEY;

    static bool Setting(string key, bool otherwise) => ConfigurationManager.Instance.GetBoolValue(key, otherwise);
    static void Remember(bool isPassed) => SaveManager.Instance.Save(PASSED_ADVERTISEMENT_AGEGATE_KEY, isPassed);

    protected override void OnCreated()
    {
        base.OnCreated();
        m_SkipAdCheck = !AdvertisementHelper.ShouldShowAdvertisementWarning() || AdStoreInfo.IsPaidUser();
        m_UseMessageBox = Setting(USE_MESSAGE_BOX_KEY, true);
        m_MessageBox.Alive()?.Active = !m_SkipAdCheck && m_UseMessageBox;
        m_AgeGateObject.Alive()?.Active = !m_SkipAdCheck && !m_UseMessageBox;
    }

    protected override void OnLateFrame()
    {
        base.OnLateFrame();
        if (!m_SkipAdCheck || isLeaving || FlowManager.Instance.IsBusy) return;
        Remember(true);
        GoOn();
    }

    public override void OnNotify(ISubject subject, object args)
    {
        base.OnNotify(subject, args);
        if (subject is not UIButton { ActionKey: "CLOSE" }) return;
        Remember(false);
        if (Setting(EXIT_ON_FAIL_KEY, false)) Host.Quit();
    }

    protected override void OnSuccess()
    {
        Remember(HouseNetwork.IsAgreed = true);
        GoOn();
    }

    protected override void OnFailed()
    {
        Remember(false);
        if (Setting(EXIT_ON_FAIL_KEY, true)) Host.Quit();
        else GoOn();
    }

    void GoOn()
    {
        if (isLeaving) return;
        isLeaving = true;
        FlowManager.Instance.TriggerAction(NextViewKey);
    }
}
