using Vorel.Achievements;
using Vorel.Flow;
using Vorel.Patterns.States;
using Vorel.UI.Components;

namespace Velmora.Stage;

/// <summary>Small fingers touch all that is lovely. So a tap hurries the show only once its best moment has been seen,
/// and never past the great tree when something happens there that comes but once.</summary>
sealed class Unhurried : Component
{
    const float BestMoment = 4.5f;

    [Stored] public StoryModeSuccessPayoffContext m_Payoff = null!;
    [Stored] public UIButton m_Skip = null!;

    State? step;
    float age;
    bool isRare;

    protected override void OnFrame()
    {
        if (!ReferenceEquals(step, m_Payoff.CurrentState)) (step, age, isRare) = (m_Payoff.CurrentState, 0, IsRare);
        age += Time.Delta;
        m_Skip.IsEnabled = step switch
        {
            StoryModeSuccessPayoffRideEndState => age > BestMoment,
            StoryModeSuccessPayoffBudBloomState => FlowManager.Current?.CurrentView is BudBloomView { Branch.HasBloomed: true } && !isRare,
            HorseProgressState => false,
            _ => true,
        };
    }

    bool IsRare => CustomAchievementManager.Instance.GetProgressionState() == 0 || Owed.Is(eMoment.Feast, m_Payoff.CharacterId);
}
