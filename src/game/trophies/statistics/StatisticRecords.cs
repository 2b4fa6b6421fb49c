using System.Collections;
using Velmora;
using Vorel.Json;

namespace TrophySystem;

/// <summary>Counters for a single horse. Their keys are part of the save format and must never change.</summary>
public abstract class SingularStatistic
{
    public abstract void Combine(SingularStatistic? other);
    public abstract void AddToSerialization(Hashtable table);
    public abstract void Deserialize(Hashtable table);

    public Hashtable Serialize()
    {
        JsonTable table = [];
        AddToSerialization(table);
        return table;
    }
}

public sealed class SimpleCounter : SingularStatistic
{
    public int Counter { get; set; }

    public void AddCountableEvent(int count) => Counter += count;

    public override void Combine(SingularStatistic? other)
    {
        if (other is SimpleCounter more) Counter += more.Counter;
    }

    public override void AddToSerialization(Hashtable table) => table["Stat_Counter"] = Counter;
    public override void Deserialize(Hashtable table) => Counter = DataParser.ToInt(table["Stat_Counter"]);
}

public sealed class ObstacleStatistic : SingularStatistic
{
    public int Jumped { get; set; }
    public int Hit { get; set; }
    public int Destroyed { get; set; }

    public void OnJumpEvent() => Jumped++;
    public void OnHitEvent() => Hit++;
    public void OnDestroyedEvent() => Destroyed++;

    public override void Combine(SingularStatistic? other)
    {
        if (other is not ObstacleStatistic more) return;
        Jumped += more.Jumped;
        Hit += more.Hit;
        Destroyed += more.Destroyed;
    }

    public override void AddToSerialization(Hashtable table)
    {
        table["Stat_Jumped"] = Jumped;
        table["Stat_Hit"] = Hit;
        table["Stat_Destroyed"] = Destroyed;
    }

    public override void Deserialize(Hashtable table)
    {
        Jumped = DataParser.ToInt(table["Stat_Jumped"]);
        Hit = DataParser.ToInt(table["Stat_Hit"]);
        Destroyed = DataParser.ToInt(table["Stat_Destroyed"]);
    }
}

public sealed class BiomeStatistic : SingularStatistic
{
    public int CompletedTotal { get; set; }
    public int CompletedNoHit { get; set; }

    public void OnCompletionEvent(bool hasHitObstacle)
    {
        CompletedTotal++;
        if (!hasHitObstacle) CompletedNoHit++;
    }

    public override void Combine(SingularStatistic? other)
    {
        if (other is not BiomeStatistic more) return;
        CompletedTotal += more.CompletedTotal;
        CompletedNoHit += more.CompletedNoHit;
    }

    public override void AddToSerialization(Hashtable table)
    {
        table["Stat_CompletedTotal"] = CompletedTotal;
        table["Stat_CompletedNoHit"] = CompletedNoHit;
    }

    public override void Deserialize(Hashtable table)
    {
        CompletedTotal = DataParser.ToInt(table["Stat_CompletedTotal"]);
        CompletedNoHit = DataParser.ToInt(table["Stat_CompletedNoHit"]);
    }
}

public sealed class RunStatistic : SingularStatistic
{
    public const string HIGH_SCORE_KEY = "Stat_HighScore";

    public int CompletedTotal { get; set; }
    public int CompletedSuccessful { get; set; }
    public int HighScore { get; set; }
    public int EndlessScoresBeaten { get; set; }

    public void AddRunCompleteStat(bool isSuccessful, bool isEndless, int score) =>
        AddRunCompleteStat(isSuccessful, isEndless, score, isEndless && score > HighScore);

    /// <summary>isNewEndlessHighScore: whether an endless ride beats the high score, which is saved elsewhere.</summary>
    public void AddRunCompleteStat(bool isSuccessful, bool isEndless, int score, bool isNewEndlessHighScore)
    {
        CompletedTotal++;
        if (isSuccessful || isEndless) CompletedSuccessful++;
        AddScore(score, isNewEndlessHighScore);
    }

    public void AddScore(int score, bool isNewEndlessHighScore)
    {
        HighScore = Math.Max(HighScore, score);
        if (isNewEndlessHighScore) EndlessScoresBeaten++;
    }

    public void AddRunCompleteStat(int completedCount, int score)
    {
        CompletedTotal = CompletedSuccessful = completedCount;
        HighScore = score;
    }

    public override void Combine(SingularStatistic? other)
    {
        if (other is not RunStatistic more) return;
        CompletedTotal += more.CompletedTotal;
        CompletedSuccessful += more.CompletedSuccessful;
        EndlessScoresBeaten += more.EndlessScoresBeaten;
        HighScore = Math.Max(HighScore, more.HighScore);
    }

    public override void AddToSerialization(Hashtable table)
    {
        table["Stat_CompletedTotal"] = CompletedTotal;
        table["Stat_CompletedSuccessful"] = CompletedSuccessful;
        table[HIGH_SCORE_KEY] = HighScore;
        table["Stat_EndlessScoresBeaten"] = EndlessScoresBeaten;
    }

    public override void Deserialize(Hashtable table)
    {
        CompletedTotal = DataParser.ToInt(table["Stat_CompletedTotal"]);
        CompletedSuccessful = DataParser.ToInt(table["Stat_CompletedSuccessful"]);
        HighScore = DataParser.ToInt(table[HIGH_SCORE_KEY]);
        EndlessScoresBeaten = DataParser.ToInt(table["Stat_EndlessScoresBeaten"]);
    }
}
