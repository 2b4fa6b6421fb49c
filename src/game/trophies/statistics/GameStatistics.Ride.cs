using Velmora;
using Vorel.Achievements;

namespace TrophySystem;

/// <summary>GameEvents calls these methods by name.</summary>
public sealed partial class GameStatistics
{
    public void OnSpeedBurstTriggered(object sender, object[] args)
    {
        if (args is [eBrushId brush, ..]) SpeedBursts_Run[brush] = SpeedBursts_Run.GetValueOrDefault(brush) + 1;
        OnEventRegistered?.Invoke();
    }

    public void OnItemCollected(object sender, object[] args)
    {
        if (args is [eCollectibleId id, eCharacterId horse, ..])
            GetOrAdd(Collectibles_Run, id, horse).AddCountableEvent(args.Length > 2 && args[2] is int amount ? amount : 1);
        OnEventRegistered?.Invoke();
    }

    public void OnObstacleJumped(object sender, object[] args)
    {
        GetObstacleStatistic(args)?.OnJumpEvent();
        OnEventRegistered?.Invoke();
    }

    public void OnObstacleHit(object sender, object[] args)
    {
        if (GetObstacleStatistic(args) is { } obstacle)
        {
            obstacle.OnHitEvent();
            m_CurrentBiomeObstacleHit++;
        }
        OnEventRegistered?.Invoke();
    }

    public void OnChasmHit(object sender, object[] args) => OnObstacleHit(sender, args);

    public void OnObstacleDestroyed(object sender, object[] args)
    {
        GetObstacleStatistic(args)?.OnDestroyedEvent();
        OnEventRegistered?.Invoke();
    }

    public void OnSegmentCompleted(object sender, object[] args)
    {
        if (args is [string segment, ..]) SegmentsCompleted_Run[segment] = SegmentsCompleted_Run.GetValueOrDefault(segment) + 1;
        OnEventRegistered?.Invoke();
    }

    public void OnBiomeCompleted(object sender, object[] args)
    {
        if (args is [eBiomeId biome, eCharacterId horse, ..])
        {
            GetOrAdd(BiomeStats_Run, biome, horse).OnCompletionEvent(m_CurrentBiomeObstacleHit > 0);
            m_CurrentBiomeObstacleHit = 0;
        }
        OnEventRegistered?.Invoke();
    }

    public void OnRunCompleted(object sender, object[] args)
    {
        if (args is [eCharacterId horse, bool isSuccessful, bool isEndless, int score, ..])
            GetOrAdd(RunStats_Total, horse).AddRunCompleteStat(isSuccessful, isEndless, score, IsNewEndlessHighScore(horse, isEndless, score));
        OnEventRegistered?.Invoke();
    }

    /// <summary>An abandoned ride does not count, but its petals do, as the scoreboard shows them too.</summary>
    public void OnRunLeft(eCharacterId horse, bool isEndless, int score) =>
        GetOrAdd(RunStats_Total, horse).AddScore(score, IsNewEndlessHighScore(horse, isEndless, score));

    // The high score that the player sees; it is saved after the ride.
    static bool IsNewEndlessHighScore(eCharacterId horse, bool isEndless, int score) => isEndless && score > CustomAchievementManager.Instance.GetHighScore(horse);

    string GetObstacleId(object obstacle, object biome) =>
        obstacleIds.TryGetValue((obstacle, biome), out string? id) ? id : obstacleIds[(obstacle, biome)] = string.Format(OBSTACLE_ID_FORMAT, obstacle, biome);

    readonly Dictionary<(object, object), string> obstacleIds = [];

    ObstacleStatistic? GetObstacleStatistic(object[] args) =>
        args is [var obstacle, var biome, eCharacterId horse, ..] ? GetOrAdd(ObstacleStats_Run, GetObstacleId(obstacle, biome), horse) : null;
}
