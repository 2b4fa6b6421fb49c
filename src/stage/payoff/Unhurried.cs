using Vorel.Achievements;
using Vorel.Flow;
using Vorel.Patterns.States;
using Vorel.Platforms;
using Vorel.UI.Components;

namespace Velmora.Stage;

/// <summary>Small fingers touch all that is lovely. So a tap hurries the show only once its best moment has been seen. Who has seen it often presses the sign
/// in the corner, or Escape, as in a film. Neither leads past the great tree when something happens there that comes but once.</summary>
sealed class Unhurried : Component
{
    const float BestMoment = 4.5f, SignAfter = 1.2f;

    [Stored] public StoryModeSuccessPayoffContext m_Payoff = null!;
    [Stored] public UIButton m_Skip = null!, m_Sign = null!;

    State? step;
    float age;
    bool isNew, isRare;
    IButton? backButton;

    protected override void OnCreated() => m_Sign.ButtonFiredResponse += m_Payoff.Skip;

    protected override void OnEnabled()
    {
        backButton = FlowManager.Current?.BackButton;
        backButton?.Pressed += OnBack;
    }

    protected override void OnDisabled() => backButton?.Pressed -= OnBack;

    protected override void OnFrame()
    {
        if (!ReferenceEquals(step, m_Payoff.CurrentState)) Begin();
        var view = FlowManager.Current?.CurrentView;
        age += Time.Delta;
        m_Skip.IsEnabled = step switch
        {
            StoryModeSuccessPayoffRideEndState => age > BestMoment,
            StoryModeSuccessPayoffBudBloomState => view is BudBloomView { Branch.HasBloomed: true } && !isRare,
            HorseProgressState => false,
            _ => true,
        };
        m_Sign.Node.Active = age > SignAfter && !isNew && step switch
        {
            StoryModeSuccessPayoffRideEndState => view is RideEndView,
            StoryModeSuccessPayoffBudBloomState => m_Skip.IsEnabled,                 // whoever presses it sees the flower open first
            _ => false,                                                    // the menu's own buttons lead on
        };
    }

    void Begin()
    {
        (step, age) = (m_Payoff.CurrentState, 0);
        isNew = CustomAchievementManager.Instance.GetProgressionState() == 0;
        isRare = isNew || Owed.Is(eMoment.Feast, m_Payoff.CharacterId);
    }

    void OnBack()
    {
        if (m_Sign.Node.Active && FlowManager.Current?.CurrentView is { IsInFront: true }) m_Payoff.Skip();
    }
}
