using System.Collections;
using System.Globalization;
using Velmora.Analytics;
using Vorel.Audio.Voiceovers;
using Vorel.Flow;
using Vorel.Pausing;
using Vorel.Sprites;
using Vorel.UI.Components;
using Vorel.Utilities;

namespace Velmora;

/// <summary>Offers twice the ride's embers for an ad, if an adult agrees. The game is paused behind it.</summary>
public sealed partial class DoubleEmbersPopupView : View
{
    public const string PARAMETER_CLOSE_ON_DONE = "ParameterCloseOnDone", PARAMETER_EMBER_UI = "ParameterEmberTransform",
    PARAMETER_PETAL_UI = "ParameterPetalUIPanel",
        CONFIG_KEY_DOUBLE_EMBERS_FREQUENCY = "DoubleEmbersFrequency", CONFIG_KEY_DOUBLE_EMBERS_MAX_VALUE = "DoubleEmbersMaxValue",
        DOUBLE_EMBERS_LOCATION = "DOUBLE_EMBERS";

    [Stored] public UIPanel? m_Panel;
    [Stored] public Pulse m_Pulse = null!;
    [Stored] public VorelSprite m_EmberSprite = null!;
    [Stored] public WorldText m_EmberNumberText = null!, m_MultiplierText = null!;
    [Stored] public Node m_MultiplierTextAnchor = null!, m_GodRayRoot = null!;
    [Stored] public float m_SpaceBetweenTexts = 30, m_ScaleTime = 0.4f, m_FadeTime = 0.4f;
    [Stored] public System.Numerics.Vector3 m_EndScale = new(3, 3, 1);
    [Stored] public Particles? m_ExplosionParticles;
    [Stored] public UIButton m_WatchAdButton = null!, m_CloseButton = null!;
    [Stored] public UIButton? m_CloseBackgroundButton;
    [Stored] public Pulse? m_WatchAdButtonPulse;
    [Stored] public RenderTextureBanner m_Banner = null!;
    [Stored] public Sound? m_PayoffVideoX2;
    [Stored] public int m_StartEmberAmount;

    readonly Timer m_Timer = new();
    readonly RewardedAd rewardedAd = new(DOUBLE_EMBERS_LOCATION);
    readonly ExitAction exitAction;
    int m_TargetEmberAmount;
    InGameEmberUI? m_EmberUI;
    PetalMeter? m_PetalUI;
    bool m_CloseOnDone, m_StartedClosingPopup, isClosed;

    public DoubleEmbersPopupView() => exitAction = new(this);

    public override void OnViewLoaded(FlowParameters? parameters)
    {
        base.OnViewLoaded(parameters);
        if (RewardedAd.IsAvailable(DOUBLE_EMBERS_LOCATION)) Vorel.Advertising.AdvertisementHelper.PreloadAdvertisement(DOUBLE_EMBERS_LOCATION, false);
        m_WatchAdButton.ButtonFiredResponse += OnWatchAdButtonPressed;
        m_CloseButton.ButtonFiredResponse += StartClosingPopUp;
        if (m_CloseBackgroundButton != null) m_CloseBackgroundButton.ButtonFiredResponse += StartClosingPopUp;
        PauseManager.Instance.Pause();
        m_CloseOnDone = parameters?.GetValueOrDefault(PARAMETER_CLOSE_ON_DONE) is true;
        m_EmberUI = parameters?.GetValueOrDefault(PARAMETER_EMBER_UI) as InGameEmberUI;
        if (m_EmberUI != null) m_Banner.EmberUI = m_EmberUI;
        m_PetalUI = parameters?.GetValueOrDefault(PARAMETER_PETAL_UI) as PetalMeter;
        Run(LayOutRow());
        if (m_Panel != null) m_Panel.PanelAnimationComplete += OnPanelAnimationComplete;
        m_GodRayRoot.LocalScale = default;
    }

    // Centers ember, number and multiplier as one row. The width of the number is known one frame later.
    IEnumerator LayOutRow()
    {
        if (PayoffController.IsInPayoff) m_StartEmberAmount = PayoffController.EmbersCollected;
        rewardedAd.ReportOffer(m_StartEmberAmount);
        m_TargetEmberAmount = 2 * m_StartEmberAmount;
        ShowNumber(m_StartEmberAmount);
        yield return null;
        float currentLeft = m_EmberSprite.MeshRenderer.Bounds.Min.X, width = m_EmberNumberText.Bounds.Max.X - currentLeft;
        float left = -(width + m_SpaceBetweenTexts + m_MultiplierText.Bounds.Size.X) / 2;
        Node ember = m_EmberSprite.Node;
        ember.Position = ember.Position with { X = ember.Position.X + left - currentLeft };
        m_MultiplierTextAnchor.Position = m_MultiplierTextAnchor.Position with { X = left + width + m_SpaceBetweenTexts };
    }

    void ShowNumber(int number) => m_EmberNumberText.Text = number.ToString(CultureInfo.InvariantCulture);

    protected override void OnViewOpened()
    {
        base.OnViewOpened();
        if (m_Panel != null) m_Panel.Show(true, false, false);
        StartTimeout();
    }

    protected override void OnFrame()
    {
        m_Timer.Update();
        exitAction.Update();
    }

    void StartClosingPopUp()
    {
        if (m_StartedClosingPopup || rewardedAd.IsWaiting) return;       // the ad's result comes first
        m_StartedClosingPopup = true;
        rewardedAd.Cancel();
        VoiceoverManager.Current?.Stop();                               // no more questions after a "no"
        m_Timer.Stop();
        if (m_EmberUI != null) m_EmberUI.Hide(null, false);
        if (m_PetalUI != null) m_PetalUI.Hide();
        Telemetry.PayoffScene_SuccessRunTriggered(IsRewarded ? "True" : "False");
        if (m_Panel != null) m_Panel.Hide(true, false, false);
        else ClosePopup();
    }

    void OnPanelAnimationComplete(bool isHidden)
    {
        if (isHidden && m_StartedClosingPopup) ClosePopup();
    }

    void ClosePopup()
    {
        if (isClosed) return;
        isClosed = true;
        RemoveResponses();
        PauseManager.Instance.Resume();
        if (m_CloseOnDone) exitAction.TryRequest("CLOSE");
        else PayoffController.ResumePayoff();
    }

    void RemoveResponses()
    {
        m_WatchAdButton.ButtonFiredResponse -= OnWatchAdButtonPressed;
        m_CloseButton.ButtonFiredResponse -= StartClosingPopUp;
        if (m_CloseBackgroundButton != null) m_CloseBackgroundButton.ButtonFiredResponse -= StartClosingPopUp;
    }

    protected override void OnViewClosed()
    {
        rewardedAd.Cancel();
        base.OnViewClosed();
    }
}
