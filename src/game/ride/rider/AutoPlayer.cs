namespace Velmora;

/// <summary>Plays a ride by itself, using only swipes and what lies on the lanes. For tests and development.</summary>
[Order(-90)]
public sealed class AutoPlayer : Component
{
    const float LookAhead = 46, LaneChangeTime = 0.45f, JumpLeadTime = 0.19f, JumpLeadDistance = 1.3f, RowLength = 3, ObstacleHalfDepth = 1.2f;
    const int LaneCount = 3;

    static readonly object up = SwipeDetector.eSwipeDirection.UP, left = SwipeDetector.eSwipeDirection.LEFT, right = SwipeDetector.eSwipeDirection.RIGHT;

    readonly record struct Block(float StartZ, float EndZ, bool IsLow);

    readonly List<Block>[] blocks = [[], [], []];
    readonly float[] pickupCounts = new float[LaneCount];
    GameSceneView? view;
    ObstacleGenerator? obstacles;
    PathItemGenerator? petals, embers;

    /// <summary>Weight of petals and embers; at 0 it only dodges.</summary>
    public float PickupWeight { get; set; } = 1;

    /// <summary>Takes control of the current ride.</summary>
    public static AutoPlayer AddTo(GameSceneView ride) => ride.Node.GetOrAdd<AutoPlayer>();

    protected override void OnFirstFrame()
    {
        view = Node.Get<GameSceneView>();
        obstacles = Node.Find<ObstacleGenerator>();
        petals = Node.Find<PetalGenerator>();
        embers = Node.Find<EmberGenerator>();
    }

    [Pausable] protected override void OnFrame()
    {
        if (view == null || view.Biome == null || obstacles == null) return;
        var rider = view.Player;
        if (rider.InputDisabled || rider.IsRespawning || rider.Context.IsEndOfRunState) return;
        ScanRoad();
        float riderZ = FrameUpdateVariables.CenteredPosition.Z, speed = FrameUpdateVariables.Speed;
        int lane = rider.TargetLaneIndex;
        // already changing lanes
        if (rider.LanePositionOffset / PathMeshGenerator.LANE_TO_LANE_DISTANCE + 1 is var requestedLane && MathF.Abs(requestedLane - lane) > 0.1f) return;

        if (!rider.IsAirborne && ShouldJump(lane, riderZ, speed)) rider.OnNotify(rider.SwipeDetector, up);
        else if (ChooseLaneChange(lane, riderZ, speed) is var direction && direction != 0)
            rider.OnNotify(rider.SwipeDetector, direction > 0 ? right : left);
    }

    void ScanRoad()
    {
        float riderZ = FrameUpdateVariables.CenteredPosition.Z;
        for (int i = 0; i < LaneCount; i++)
        {
            blocks[i].Clear();
            pickupCounts[i] = 0;
        }
        foreach (var items in obstacles!.ItemsInUse.Values)
            foreach (var item in items)
                if (item is LethalObstacle { IsColliderEnabled: true } obstacle && obstacle.Node.Position.Z - riderZ is > -RowLength and < LookAhead)
                    AddObstacle(obstacle);
        CountPickups(petals, riderZ);
        CountPickups(embers, riderZ);
    }

    void CountPickups(PathItemGenerator? generator, float riderZ)
    {
        if (generator == null) return;
        foreach (var items in generator.ItemsInUse.Values)
            foreach (var item in items)
                if (item.IsColliderEnabled && item.Node.Position.Z - riderZ is > 6 and < 34) pickupCounts[LaneOf(item.LaneOffset)]++;
    }

    static int LaneOf(float offset) => Math.Clamp(PathItemGenerator.GetLane(offset), 0, LaneCount - 1);

    void AddObstacle(LethalObstacle obstacle)
    {
        ObstacleData data = obstacle.Data;
        float firstLane = obstacle.LaneOffset / PathMeshGenerator.LANE_TO_LANE_DISTANCE + 1 - (data.NbLanes - 1) / 2f;
        for (int row = 0; row < data.NbRows; row++)
            for (int i = 0; i < data.NbLanes; i++)
            {
                var action = data.LaneActions[row][i].Action;
                int lane = (int)MathF.Round(firstLane + i);
                if (action == ObstacleData.eAction.FREE || lane < 0 || lane >= LaneCount) continue;
                float z = obstacle.Node.Position.Z + row * RowLength;
                blocks[lane].Add(new(z - ObstacleHalfDepth, z + ObstacleHalfDepth, action == ObstacleData.eAction.JUMP));
            }
    }

    bool ShouldJump(int lane, float riderZ, float speed)
    {
        foreach (var it in blocks[lane])
            if (it.IsLow && it.EndZ > riderZ && it.StartZ - riderZ < speed * JumpLeadTime + JumpLeadDistance) return true;
        return false;
    }

    // Prefers free road to pickups. The other lane must be free while the horse crosses over.
    int ChooseLaneChange(int lane, float riderZ, float speed)
    {
        int bestDirection = 0;
        float bestScore = ScoreLane(lane, riderZ) + 3;
        for (int direction = -1; direction <= 1; direction += 2)
        {
            int other = lane + direction;
            if (other < 0 || other >= LaneCount || !IsFree(other, riderZ, speed) || ScoreLane(other, riderZ) is var score && score <= bestScore) continue;
            (bestDirection, bestScore) = (direction, ScoreLane(other, riderZ));
        }
        return bestDirection;
    }

    bool IsFree(int lane, float riderZ, float speed)
    {
        foreach (var it in blocks[lane])
            if (it.EndZ > riderZ - 1 && it.StartZ < riderZ + speed * LaneChangeTime + 3) return false;
        return true;
    }

    float ScoreLane(int lane, float riderZ)
    {
        float freeDistance = LookAhead;
        foreach (var it in blocks[lane])
            if (!it.IsLow && it.EndZ > riderZ) freeDistance = MathF.Min(freeDistance, it.StartZ - riderZ);
        // the middle lane leaves both ways open
        return freeDistance * 2 + PickupWeight * pickupCounts[lane] * 2 + (lane == 1 ? 1 : 0);
    }
}
