// Steps on the road and right after it: the gallop away, the offer to double the embers, and the ride end view.
using System.Collections;
using Vorel.Audio;
using Vorel.Configurations;
using Vorel.Flow;
using Vorel.Patterns.GameEvents;
using Vorel.Types.Coroutines;
using Step = Velmora.eStoryModeSuccessPayoffStateId;

namespace Velmora;

/// <summary>Slow motion while the horse leaves the camera behind. A horse that wins in mid-jump lands first, to be seen up close.</summary>
public sealed class StoryModeSuccessPayoffBreakAwayState : StoryModeSuccessPayoffState
{
    const float SLOWING_TIME = 0.15f, EASE_TIME = 0.5f, SLOW_MO_TIME_SCALE = 0.25f, END_DELAY = 0.5f;

    [Stored] public Sound? m_BreakawaySFX;

    bool isSpeedingUp, hasBegun;

    static bool IsInAir => CurrentView is GameSceneView { Player: { IsFlying: false, IsAirborne: true } };

    public override void OnBegin()
    {
        base.OnBegin();
        isSpeedingUp = hasBegun = false;
        if (FlowManager.IsInstanceNull) IsDone = true;
        else if (!IsInAir) BreakAway();
    }

    public override void UpdateState()
    {
        base.UpdateState();
        if (hasBegun || IsDone) return;
        if (IsInAir) ((GameSceneView)CurrentView!).Player.TryLeapOverGap();
        else BreakAway();
    }

    void BreakAway()
    {
        hasBegun = true;
        this.StartStoppableCoroutine(EaseTimeScale(1, SLOW_MO_TIME_SCALE, SLOWING_TIME), true);
        GameEvents.Fire(CustomGameEvent.OnBreakAwayInitiated, this);
        AudioManager.Instance.PlaySFX(m_BreakawaySFX);
    }

    void SetTimeScale(float scale)
    {
        Time.Slow(this, scale);
        CustomAudioManager.Instance.SetSFXPitch(scale);
    }

    /// <summary>May be called twice, as the ride also calls it when it regains the focus.</summary>
    public override void ResumeState()
    {
        if (isSpeedingUp || !hasBegun) return;
        isSpeedingUp = true;
        this.StartStoppableCoroutine(EndSlowMotion(), true);
    }

    IEnumerator EaseTimeScale(float from, float to, float seconds)
    {
        for (float t = 0; t < seconds;)
        {
            t = MathF.Min(t + Time.Delta / Time.Scale, seconds);
            SetTimeScale(Maths.Lerp(from, to, t / seconds));
            yield return null;
        }
    }

    IEnumerator EndSlowMotion()
    {
        for (var steps = EaseTimeScale(SLOW_MO_TIME_SCALE, 1, EASE_TIME); steps.MoveNext();) yield return null;  // inline, to stop during a pause
        yield return Wait.Seconds(END_DELAY);                    // the horse is gone, its flower stands in the sky
        IsDone = true;
    }

    public override string GetNextStateId() => Step.DOUBLE_EMBERS_STATE;
}

public sealed class StoryModeSuccessDoubleEmbersState : StoryModeSuccessPayoffState
{
    public override void OnBegin()
    {
        base.OnBegin();
        IsDone = PayoffController.IsFtuxPayoff || !DoubleEmbersOffer.IsPossible(m_PayoffContext) || !DoubleEmbersOffer.TryOpen(m_PayoffContext, false);
        if (IsDone) return;
        FrameUpdateVariables.SetSpeed(0);                                // the horse is gone: no fast drums during the offer
        CustomAudioManager.Instance.PlayInGameMusic();
    }

    public override void ResumeState() => IsDone = true;

    public override string GetNextStateId() => Step.LOAD_RIDE_END_STATE;
}

/// <summary>Decides when both payoffs offer to double the ride's embers: every few rides, never in the first ones, and only with an ad.</summary>
static class DoubleEmbersOffer
{
    const string GO_TO_DOUBLE_EMBERS_ACTION = "GO_TO_DOUBLE_EMBERS", DOUBLE_EMBERS_LOCATION = "DOUBLE_EMBERS",
        MinValueKey = "DoubleEmbersMinValue", MinRidesKey = "DoubleEmbersMinRides";

    public static bool IsPossible(PayoffContext payoff) =>
        RewardedAd.IsAvailable(DOUBLE_EMBERS_LOCATION)
        && CustomSaveManager.Instance.NumRunsCompleted >= ConfigurationManager.Instance.GetIntValue(MinRidesKey, 0)
        && payoff.EmbersCollected >= Math.Max(1, ConfigurationManager.Instance.GetIntValue(MinValueKey, 1))
        && payoff.EmbersCollected < ConfigurationManager.Instance.GetIntValue(DoubleEmbersPopupView.CONFIG_KEY_DOUBLE_EMBERS_MAX_VALUE, int.MaxValue);

    /// <summary>Counts the attempt in any case. Returns true if the popup was requested.</summary>
    public static bool TryOpen(PayoffContext payoff, bool closesItself)
    {
        int attempts = CustomSaveManager.Instance.DoubleEmbersAttempts++;
        int frequency = ConfigurationManager.Instance.GetIntValue(DoubleEmbersPopupView.CONFIG_KEY_DOUBLE_EMBERS_FREQUENCY, 0);
        if (frequency <= 0 || attempts % frequency != 0 || !RewardedAd.IsAvailable(DOUBLE_EMBERS_LOCATION)) return false;
        FlowParameters parameters = new()
        {
            [DoubleEmbersPopupView.PARAMETER_EMBER_UI] = payoff.EmberUI,
            [DoubleEmbersPopupView.PARAMETER_PETAL_UI] = payoff.PetalUI,
        };
        if (closesItself) parameters[DoubleEmbersPopupView.PARAMETER_CLOSE_ON_DONE] = true;
        return FlowManager.Instance.TriggerAction(GO_TO_DOUBLE_EMBERS_ACTION, parameters) || FlowManager.Instance.IsBusy;      // delayed, not refused
    }
}

public sealed class StoryModeSuccessPayoffLoadRideEndState : StoryModeSuccessPayoffState
{
    public override void OnBegin()
    {
        base.OnBegin();
        m_PayoffContext.FadeToWhite(() => FlowManager.Instance.TriggerAction("GO_TO_RIDE_END"));
    }

    public override void ResumeState()
    {
        if (IsDone) return;
        m_PayoffContext.FadeFromWhite(null);
        IsDone = true;
    }

    public override string GetNextStateId() => Step.RIDE_END_STATE;
}

public sealed class StoryModeSuccessPayoffRideEndState : StoryModeSuccessPayoffState
{
    public override void OnBegin()
    {
        base.OnBegin();
        (CurrentView as RideEndView)?.StartVictoryPoseSequence();
    }

    public override void ResumeState() => IsDone = true;
    public override void Skip() => SkipAndFinish();

    public override string GetNextStateId() => Step.LOAD_TREETOP_STATE;
}
