using Vorel.AgeGates;
using Vorel.Flow;
using Vorel.Saving;
using Vorel.UI.Views.Dialogs;
using static Vorel.Advertising.Configurations.AdvertisementAdConfig;

namespace Vorel.Advertising.Views;

/// <summary>Shows the ad warning or an age gate, as configured.</summary>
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
        var dialog = new DialogBuilder { IsLocalized = true, MessageText = m_DialogMessageKey, ConfirmButtonText = "CONFIRM_BUTTON_MSG",
            TextSizeOverride = TextSize };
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
            ChallengeType = type, FlowAction = AdvertisementHelper.GetFlowAction(),
            FullScreenCloseButtonEnabled = AdvertisementHelper.FullScreenCloseButtonEnabled(),
            MaxAttempts = 1, SaveBirthYear = true, ShowResultMessage = false, ShowLeavingAgeGate = false,
            ShowTitle = type != AgeGateChallengeType.Age || !AdvertisementHelper.GetWarningViewAction().ToString()
            .Contains("MESSAGE_BOX", StringComparison.Ordinal),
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
        if (AdvertisementHelper.ShouldShowMessageBoxAfterAgeGate() && (AdvertisementHelper.IsUnderage() || !HasBirthYear))
            ShowAdvertisementMessageBox(eWarningViewAction.MESSAGE_BOX);
        else TriggerNextSceneFlowAction();
    }

    void OnAgeGateClosed(AgeGateChallengeResult result)
    {
        bool isPassed = result == AgeGateChallengeResult.Success;
        if (result != AgeGateChallengeResult.Cancelled) SaveManager.Instance.Save(PASSED_AGEGATE_KEY, isPassed);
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
