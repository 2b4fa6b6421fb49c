using Velmora.Analytics;
using VelMora.Extensions;
using Vorel.Audio;
using Vorel.Audio.Voiceovers;

namespace Velmora;

/// <summary>From the ad to the counter: the number doubles, the panel burns away, and its sparks fly to the counter.</summary>
public sealed partial class DoubleEmbersPopupView
{
    const string TELEMETRY_DOUBLE_EMBER = "DoubleEmber";
    const float EMBER_TALLY_TIME = 1, END_TIME = 1, REWARD_DELAY = 2, GOD_RAY_TIME = 0.5f,
        TIMEOUT = 8, PULSE_SPEED = 15, POST_BURN_DELAY = 1.5f, EMBER_UI_FILL_DELAY = 1, EMBER_UI_FILL_TIME = 1.5f;

    public bool IsRewarded { get; private set; }

    void OnWatchAdButtonPressed()
    {
        if (rewardedAd.IsWaiting || IsRewarded || m_StartedClosingPopup) return;
        m_Timer.Pause();
        rewardedAd.Request(0, () => m_Pulse.Speed = PULSE_SPEED, StartClosingPopUp, _ => HandleAdRewardSuccess(), OnAdFailure);
    }

    void OnAdFailure()
    {
        PopupExtensions.ShowNoWifiPopup(null);
        StartTimeout();
    }

    // Closes the popup after a while, as a child who cannot read may not answer. While the question is still being spoken, the time does not run out.
    void StartTimeout() => StartTimer(TIMEOUT, StartClosingPopUp, () =>
    {
        if (VoiceoverManager.Current is { IsPlaying: true }) m_Timer.TimeLeft = Math.Max(m_Timer.TimeLeft, TIMEOUT / 2);
    });

    void HandleAdRewardSuccess()
    {
        IsRewarded = true;
        PayoffController.DoubleEmbers();                                                // the rest is animation
        AudioManager.Instance.PlayUISFX(m_PayoffVideoX2);
        m_WatchAdButton.SetEnabled(false);
        if (m_WatchAdButtonPulse != null) m_WatchAdButtonPulse.IsEnabled = false;
        StartTimer(REWARD_DELAY, OnRewardDelayDone);
        Telemetry.IncentivizedAdFunnel(TELEMETRY_DOUBLE_EMBER);
        Tween.Scale(m_GodRayRoot, System.Numerics.Vector3.One, GOD_RAY_TIME).With(Ease.InQuad);
    }

    void StartTimer(float seconds, Action onDone, Action? onUpdate = null)
    {
        (m_Timer.OnUpdate, m_Timer.OnDone) = (onUpdate, onDone);
        m_Timer.Start(seconds);
    }

    void OnRewardDelayDone()
    {
        StartTimer(EMBER_TALLY_TIME, OnEmberTallyDone, OnEmberTallyUpdate);
        ExplodeMultiplier();
    }

    void ExplodeMultiplier()
    {
        m_Pulse.IsEnabled = false;
        Tween.Scale(m_Pulse.Node, m_EndScale, m_ScaleTime);
        Run(FadeExtensions.FadeTextMeshPro(m_MultiplierText, m_FadeTime, 0));
        if (m_ExplosionParticles != null) m_ExplosionParticles.Play();
        Tween.Scale(m_GodRayRoot, default, GOD_RAY_TIME).With(Ease.InBack);
    }

    void OnEmberTallyUpdate() => ShowNumber((int)(m_StartEmberAmount + (m_TargetEmberAmount - m_StartEmberAmount) * m_Timer.Ratio));

    void OnEmberTallyDone()
    {
        ShowNumber(m_TargetEmberAmount);
        StartTimer(END_TIME, BurnPopup);
    }

    void BurnPopup()
    {
        if (m_EmberUI == null || m_Panel == null)
        {
            StartClosingPopUp();
            return;
        }
        m_Banner.Initialize(m_Panel.Node, null);
        m_Banner.BurnOut(() => StartTimer(POST_BURN_DELAY, StartClosingPopUp));
        StartTimer(EMBER_UI_FILL_DELAY, TallyEmbers);
    }

    void TallyEmbers()
    {
        AudioManager.Instance.IsPausedLoopingSFX = false;                               // the counting is heard while the ride stays silent
        m_EmberUI?.UpdateEmberCounter(2 * m_EmberUI.EmberCount, EMBER_UI_FILL_TIME, true);
        AudioManager.Instance.IsPausedLoopingSFX = true;
    }
}
