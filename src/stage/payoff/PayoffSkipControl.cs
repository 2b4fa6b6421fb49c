using Vorel.Achievements;
using Vorel.Flow;
using Vorel.Patterns.States;
using Vorel.Platforms;
using Vorel.UI.Components;

namespace Velmora.Stage;

/// <summary>Lets players skip the scenes after a ride. Children tap everything, so a tap only works once the best moment has been seen.
/// Players who know the scenes use the button in the corner, or Escape. Neither skips the great tree during a one-time event.</summary>
sealed class PayoffSkipControl : Component
{
    const float TapSkipDelay = 4.5f, SkipButtonDelay = 1.2f;

    [Stored] public StoryModeSuccessPayoffContext Payoff = null!;
    [Stored] public UIButton TapArea = null!, SkipButton = null!;

    State? state;
    float timeInState;
    bool isNew, isUnskippable;
    IButton? backButton;

    protected override void OnCreated() => SkipButton.ButtonFiredResponse += Payoff.Skip;

    protected override void OnEnabled()
    {
        backButton = FlowManager.Current?.BackButton;
        backButton?.Pressed += OnBack;
    }

    protected override void OnDisabled() => backButton?.Pressed -= OnBack;

    protected override void OnFrame()
    {
        if (!ReferenceEquals(state, Payoff.CurrentState)) OnStateChanged();
        var view = FlowManager.Current?.CurrentView;
        timeInState += Time.Delta;
        TapArea.IsEnabled = state switch
        {
            StoryModeSuccessPayoffRideEndState => timeInState > TapSkipDelay,
            StoryModeSuccessPayoffBudBloomState => view is BudBloomView { Branch.HasBloomed: true } && !isUnskippable,
            HorseProgressState => false,
            _ => true,
        };
        SkipButton.Node.Active = timeInState > SkipButtonDelay && !isNew && state switch
        {
            StoryModeSuccessPayoffRideEndState => view is RideEndView,
            StoryModeSuccessPayoffBudBloomState => TapArea.IsEnabled,                // not before the flower has opened
            _ => false,                                                    // the menu has its own buttons to continue
        };
    }

    void OnStateChanged()
    {
        (state, timeInState) = (Payoff.CurrentState, 0);
        isNew = CustomAchievementManager.Instance.GetProgressionState() == 0;
        isUnskippable = isNew || PendingMoments.Contains(eMoment.Feast, Payoff.CharacterId);
    }

    void OnBack()
    {
        if (SkipButton.Node.Active && FlowManager.Current?.CurrentView is { IsOnTop: true }) Payoff.Skip();
    }
}
