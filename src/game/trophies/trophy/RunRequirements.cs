using System.Collections;

namespace TrophySystem;

/// <summary>Rides are added to the totals when they end, so there is no current ride to add.</summary>
public abstract class RunStatisticRequirement(Hashtable? table) : CharacterStatisticRequirement<RunStatistic>(table)
{
    public override bool AllowSingleRun => false;
    public override string TargetLabel => "Nb runs to complete";
    protected override int CountTotals() => SumOverHorses(GameStatistics.Instance.RunStats_Total);
    protected override int CountRun() => 0;

    public override void UpdateCurrentTotal() => CurrentTotal = CountTotals();
    public override void UpdateCompletionRatio() => CompletionRatio = (float)CountTotals() / RequirementTarget;
}

public sealed class RunCompletionRequirement(Hashtable? table = null) : RunStatisticRequirement(table)
{
    public const string SAVE_KEY_ONLY_SUCCESSES = "OnlySuccesses";

    bool m_OnlySuccesses;

    protected override int GetCurrentCount(RunStatistic record) => m_OnlySuccesses ? record.CompletedSuccessful : record.CompletedTotal;

    public override void Deserialize(Hashtable table)
    {
        base.Deserialize(table);
        m_OnlySuccesses = ReadBool(table, SAVE_KEY_ONLY_SUCCESSES, false);
    }

    public override void AddToSerialization(Hashtable table)
    {
        base.AddToSerialization(table);
        table[SAVE_KEY_ONLY_SUCCESSES] = m_OnlySuccesses.ToString();
    }
}

public sealed class RunHighScoreRequirement(Hashtable? table = null) : RunStatisticRequirement(table)
{
    public override bool AllowSingleRun => true;
    public override string TargetLabel => "Highscore to beat";
    protected override int GetCurrentCount(RunStatistic record) => record.HighScore >= RequirementTarget ? record.HighScore : 0;
}

public sealed class RunHighScoresBeatenRequirement(Hashtable? table = null) : RunStatisticRequirement(table)
{
    public override string TargetLabel => "Nb high scores to beat (in endless mode)";
    protected override int GetCurrentCount(RunStatistic record) => record.EndlessScoresBeaten;
}
