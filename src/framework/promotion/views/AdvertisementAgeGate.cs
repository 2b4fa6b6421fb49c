using Vorel.AgeGates.Legacy.Views;
using Vorel.Configurations;
using Vorel.Flow;
using Vorel.Patterns.Observer;
using Vorel.Saving;
using Vorel.UI.Components;

namespace Vorel.Advertising.Views;

/// <summary>Older version of <see cref="AdvertisementWarningView"/>, with its own age gate.</summary>
public class AdvertisementAgeGate : BirthYearAgeGateView
{
    public const string USE_MESSAGE_BOX_KEY = "UseMessageBox", PASSED_ADVERTISEMENT_AGEGATE_KEY = "PASSED_ADVERTISEMENT_AGEGATE",
    EXIT_ON_FAIL_KEY = "ExitOnAdvertisementAgeGateFail",
        DEFAULT_NEXT_VIEW_KEY = "GO_TO_MAIN_MENU";

    [Stored] public bool m_UseMessageBox = true;
    [Stored] public Node? m_AgeGateObject, m_MessageBox;
    bool m_SkipAdCheck, isLeaving;

    public virtual string NextViewKey => DEFAULT_NEXT_VIEW_KEY;

    static bool GetSetting(string key, bool otherwise) => ConfigurationManager.Instance.GetBoolValue(key, otherwise);
    static void SavePassed(bool isPassed) => SaveManager.Instance.Save(PASSED_ADVERTISEMENT_AGEGATE_KEY, isPassed);

    protected override void OnCreated()
    {
        base.OnCreated();
        m_SkipAdCheck = !AdvertisementHelper.ShouldShowAdvertisementWarning() || AdStoreInfo.IsPaidUser();
        m_UseMessageBox = GetSetting(USE_MESSAGE_BOX_KEY, true);
        m_MessageBox?.Active = !m_SkipAdCheck && m_UseMessageBox;
        m_AgeGateObject?.Active = !m_SkipAdCheck && !m_UseMessageBox;
    }

    protected override void OnLateFrame()
    {
        if (!m_SkipAdCheck || isLeaving || FlowManager.Instance.IsBusy) return;
        SavePassed(true);
        Continue();
    }

    public override void OnNotify(ISubject subject, object args)
    {
        if (subject is not UIButton { ActionKey: "CLOSE" }) return;
        SavePassed(false);
        if (GetSetting(EXIT_ON_FAIL_KEY, false)) Host.Quit();
    }

    protected override void OnSuccess()
    {
        SavePassed(true);
        Continue();
    }

    protected override void OnFailed()
    {
        SavePassed(false);
        if (GetSetting(EXIT_ON_FAIL_KEY, true)) Host.Quit();
        else Continue();
    }

    void Continue()
    {
        if (isLeaving) return;
        isLeaving = true;
        FlowManager.Instance.TriggerAction(NextViewKey);
    }
}
