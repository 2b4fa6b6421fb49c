namespace Velmora;

/// <summary>Rides by itself, by swipes alone and by what lies on the lanes: for tests and for developers who want to look.</summary>
[Order(-90)]
public sealed class Jockey : Component
{
    const float Sight = 46, LaneTime = 0.45f, TakeOffTime = 0.19f, TakeOffRoom = 1.3f, Row = 3, Deep = 1.2f;
    const int Lanes = 3;

    static readonly object up = SwipeDetector.eSwipeDirection.UP, left = SwipeDetector.eSwipeDirection.LEFT, right = SwipeDetector.eSwipeDirection.RIGHT;

    readonly record struct Block(float From, float To, bool IsLow);

    readonly List<Block>[] blocks = [[], [], []];
    readonly float[] treats = new float[Lanes];
    GameSceneView? view;
    ObstacleGenerator? obstacles;
    PathItemGenerator? petals, embers;

    /// <summary>How much it cares for petals and embers; 0 only dodges.</summary>
    public float Greed { get; set; } = 1;

    /// <summary>Takes the reins of the ride that is on.</summary>
    public static Jockey Mount(GameSceneView ride) => ride.Node.GetOrAdd<Jockey>();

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
        Look();
        float here = FrameUpdateVariables.CenteredPosition.Z, speed = FrameUpdateVariables.Speed;
        int lane = rider.TargetLaneIndex;
        // on its way already
        if (rider.LanePositionOffset / PathMeshGenerator.LANE_TO_LANE_DISTANCE + 1 is var aimed && MathF.Abs(aimed - lane) > 0.1f) return;

        if (!rider.IsAirborne && IsDue(lane, here, speed)) rider.OnNotify(rider.SwipeDetector, up);
        else if (Better(lane, here, speed) is var way && way != 0)
            rider.OnNotify(rider.SwipeDetector, way > 0 ? right : left);
    }

    void Look()
    {
        float here = FrameUpdateVariables.CenteredPosition.Z;
        for (int i = 0; i < Lanes; i++)
        {
            blocks[i].Clear();
            treats[i] = 0;
        }
        foreach (var items in obstacles!.ItemsInUse.Values)
            foreach (var item in items)
                if (item is LethalObstacle { IsColliderEnabled: true } obstacle && obstacle.Node.Position.Z - here is > -Row and < Sight) See(obstacle);
        Count(petals, here);
        Count(embers, here);
    }

    void Count(PathItemGenerator? treasure, float here)
    {
        if (treasure == null) return;
        foreach (var items in treasure.ItemsInUse.Values)
            foreach (var item in items)
                if (item.IsColliderEnabled && item.Node.Position.Z - here is > 6 and < 34) treats[LaneOf(item.LaneOffset)]++;
    }

    static int LaneOf(float offset) => Math.Clamp(PathItemGenerator.GetLane(offset), 0, Lanes - 1);

    void See(LethalObstacle obstacle)
    {
        ObstacleData data = obstacle.Data;
        float first = obstacle.LaneOffset / PathMeshGenerator.LANE_TO_LANE_DISTANCE + 1 - (data.NbLanes - 1) / 2f;
        for (int row = 0; row < data.NbRows; row++)
            for (int i = 0; i < data.NbLanes; i++)
            {
                var action = data.LaneActions[row][i].Action;
                int lane = (int)MathF.Round(first + i);
                if (action == ObstacleData.eAction.FREE || lane < 0 || lane >= Lanes) continue;
                float z = obstacle.Node.Position.Z + row * Row;
                blocks[lane].Add(new(z - Deep, z + Deep, action == ObstacleData.eAction.JUMP));
            }
    }

    bool IsDue(int lane, float here, float speed)
    {
        foreach (var it in blocks[lane])
            if (it.IsLow && it.To > here && it.From - here < speed * TakeOffTime + TakeOffRoom) return true;
        return false;
    }

    // Free road first, treats second; the next lane must be free while the horse crosses over.
    int Better(int lane, float here, float speed)
    {
        int best = 0;
        float most = Worth(lane, here) + 3;
        for (int way = -1; way <= 1; way += 2)
        {
            int other = lane + way;
            if (other < 0 || other >= Lanes || !IsOpen(other, here, speed) || Worth(other, here) is var worth && worth <= most) continue;
            (best, most) = (way, Worth(other, here));
        }
        return best;
    }

    bool IsOpen(int lane, float here, float speed)
    {
        foreach (var it in blocks[lane])
            if (it.To > here - 1 && it.From < here + speed * LaneTime + 3) return false;
        return true;
    }

    float Worth(int lane, float here)
    {
        float free = Sight;
        foreach (var it in blocks[lane])
            if (!it.IsLow && it.To > here) free = MathF.Min(free, it.From - here);
        // the middle leaves both ways open
        return free * 2 + Greed * treats[lane] * 2 + (lane == 1 ? 1 : 0);
    }
}
