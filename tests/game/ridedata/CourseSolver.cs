namespace Velmora.Tests.Game;

/// Tries every way through a course that leaves a child enough time between two moves, at thirty steps per second.
sealed class CourseSolver
{
    const float StepSeconds = 1 / 30f, Gravity = 30, MinTakeOffSpeed = 8, MaxTakeOffSpeed = 11;
    const float HalfLength = 0.65f, HalfWidth = 0.3f, Height = 1.25f, Reach = 0.6f, ItemCenterHeight = 0.5f;
    const float ObstacleClearance = 0.7f, MaxStepHeight = 1.2f, GapFallHeight = -1.2f, HalfGapWidth = 1.35f;
    const int ChangeSteps = 12;                                     // to change lanes
    const float Approach = 3 * Course.RowLength;

    /// From, To: lanes, which differ during a lane change. Change: steps since it began. Air: steps since take-off, -1 on the ground. Pause: steps until the next move.
    readonly record struct RiderState(int From, int To, int Change, int Air, int Pause)
    {
        public int Code => (((From * 3 + To) * ChangeSteps + Change) * 256 + Air + 1) * 64 + Pause;
        public bool IsIdle => From == To && Air < 0 && Pause == 0;
    }

    enum Move { None, Left, Right, Jump }

    sealed class TimeStep(float z)
    {
        public readonly float Z = z;
        public readonly List<RiderState> States = [];
        public readonly Dictionary<int, int> Index = [];
        public readonly List<(int from, int to)> Links = [];        // to states of the next time step
    }

    readonly Course course;
    readonly float speed, slideSpeed, takeOffSpeed;
    readonly int pauseSteps;
    // everything between this time step and the next
    readonly List<Course.Box> boxes = [];
    readonly List<Course.Gap> gaps = [];
    readonly Dictionary<(int lane, int row), bool> canFinishFrom = [];  // for a rider without a move in progress

    public readonly List<int> BlockedLanes = [];
    public readonly HashSet<Course.Item> Reached = [];

    public CourseSolver(Course course, float maxSpeed, float speedRatio, float slideFactor, float pauseSeconds)
    {
        this.course = course;
        speed = maxSpeed * speedRatio;
        slideSpeed = speed * slideFactor;
        takeOffSpeed = MinTakeOffSpeed + (MaxTakeOffSpeed - MinTakeOffSpeed) * speedRatio;
        pauseSteps = Math.Max(ChangeSteps, (int)MathF.Round(pauseSeconds / StepSeconds));
        SearchBackward(SearchForward());
    }

    /// Returns the first position from which an idle rider cannot get through, although no obstacle is in sight yet.
    public (int lane, int row)? FindDeadEnd()
    {
        float sight = MathF.Max(1.2f * speed, 12);
        foreach (var ((lane, row), canFinish) in canFinishFrom.OrderBy(place => place.Key.row))
        {
            float z = row * Course.RowLength, x = (lane - 1) * Course.LaneWidth;
            if (canFinish || course.Boxes.Exists(box => box.Far > z && box.Near < z + sight && box.Left < x && box.Right > x)) continue;
            if (!course.Gaps.Exists(gap => gap.Lane == lane && gap.Near + Course.RowLength > z && gap.Near + Course.RowLength < z + sight)) return (lane, row);
        }
        return null;
    }

    List<TimeStep> SearchForward()
    {
        List<TimeStep> timeSteps = [new(-Approach)];
        for (int lane = 0; lane < 3; lane++) Add(timeSteps[0], new(lane, lane, 0, -1, 0));
        while (timeSteps[^1].Z < course.End + Approach && timeSteps[^1].States.Count > 0)
        {
            TimeStep now = timeSteps[^1], next = new(now.Z + (course.HasJustSlid(now.Z) ? slideSpeed : speed) * StepSeconds);
            bool isSideView = now.Z >= course.SideView.Near && now.Z < course.SideView.Far, isFalling = course.IsFalling(now.Z);
            SelectNearby(now.Z, next.Z);
            for (int i = 0; i < now.States.Count; i++)
                for (Move move = Move.None; move <= Move.Jump; move++)
                    if (Advance(now.States[i], move, now.Z, isSideView, isFalling) is { } state) now.Links.Add((i, Add(next, state)));
            timeSteps.Add(next);
        }
        return timeSteps;
    }

    void SelectNearby(float z, float next)
    {
        boxes.Clear();
        gaps.Clear();
        foreach (Course.Box box in course.Boxes)
            if (next + HalfLength >= box.Near && z - HalfLength <= box.Far) boxes.Add(box);
        foreach (Course.Gap gap in course.Gaps)
            if (next > gap.Near && next < gap.Far) gaps.Add(gap);
    }

    static int Add(TimeStep timeStep, RiderState state)
    {
        if (timeStep.Index.TryGetValue(state.Code, out int index)) return index;
        timeStep.States.Add(state);
        return timeStep.Index[state.Code] = timeStep.States.Count - 1;
    }

    RiderState? Advance(RiderState state, Move move, float z, bool isSideView, bool isFalling)
    {
        var (from, to, change, air, pause) = state;
        if (isSideView) (from, to, change) = (1, 1, 0);
        if (move == Move.None) pause = Math.Max(pause - 1, 0);
        else
        {
            if (pause > 0 || isFalling) return null;
            pause = pauseSteps;
            if (move == Move.Jump)
            {
                if (air >= 0 || course.IsSliding(z)) return null;
                air = 0;
            }
            else
            {
                int lane = to + (move == Move.Left ? -1 : 1);
                if (isSideView || from != to || lane is < 0 or > 2 || course.Ground(lane, z) - course.Ground(to, z) - JumpHeight(state.Air) > MaxStepHeight)
                    return null;
                to = lane;
            }
        }
        if (from != to && ++change == ChangeSteps) (from, change) = (to, 0);
        if (air >= 0 && JumpHeight(++air) <= 0 && air > 2 && !IsOverGap(to)) air = -1;
        RiderState after = new(from, to, change, air, pause);
        return Hits(after) ? null : after;
    }

    float JumpHeight(int air) => air < 0 ? 0 : -0.1f + takeOffSpeed * air * StepSeconds - Gravity / 2 * air * StepSeconds * air * StepSeconds;

    static float LateralPosition(RiderState state)
    {
        float progress = (float)state.Change / ChangeSteps;
        return (state.From - 1 + (state.To - state.From) * progress * (2 - progress)) * Course.LaneWidth;
    }

    bool IsOverGap(int lane)
    {
        foreach (Course.Gap gap in gaps)
            if (gap.Lane == lane) return true;
        return false;
    }

    bool Hits(RiderState state)
    {
        float x = LateralPosition(state), jumpHeight = JumpHeight(state.Air);
        foreach (Course.Box box in boxes)
            if (x + HalfWidth >= box.Left && x - HalfWidth <= box.Right && (!box.CanBeJumped || jumpHeight < ObstacleClearance)) return true;
        if (state.Air >= 0 && jumpHeight >= GapFallHeight) return false;
        foreach (Course.Gap gap in gaps)
            if (MathF.Abs(x - (gap.Lane - 1) * Course.LaneWidth) < HalfGapWidth) return true;
        return false;
    }

    /// Goes back from the end: finds the states that lead there, and the items that they touch on the way.
    void SearchBackward(List<TimeStep> timeSteps)
    {
        bool[] reachesEnd = [.. timeSteps[^1].States.Select(_ => true)];
        for (int i = timeSteps.Count - 2; i >= 0; i--)
        {
            TimeStep timeStep = timeSteps[i];
            bool[] reachesEndFromHere = new bool[timeStep.States.Count];
            foreach (var (from, to) in timeStep.Links) reachesEndFromHere[from] |= reachesEnd[to];
            for (int k = 0; k < reachesEndFromHere.Length; k++)
            {
                RiderState state = timeStep.States[k];
                if (reachesEndFromHere[k]) CollectItems(state, timeStep.Z);
                if (timeStep.Z < 0 || !state.IsIdle) continue;
                var place = (state.To, (int)(timeStep.Z / Course.RowLength));
                canFinishFrom[place] = reachesEndFromHere[k] || canFinishFrom.GetValueOrDefault(place);
            }
            reachesEnd = reachesEndFromHere;
        }
        BlockedLanes.AddRange(Enumerable.Range(0, 3).Where(lane => !reachesEnd[lane]));
    }

    void CollectItems(RiderState state, float z)
    {
        float x = LateralPosition(state), jumpHeight = JumpHeight(state.Air);
        foreach (Course.Item item in course.Items)
        {
            float height = item.Height + ItemCenterHeight;
            if (MathF.Abs(item.Row * Course.RowLength - z) < HalfLength + Reach && MathF.Abs((item.Lane - 1) * Course.LaneWidth - x) < HalfWidth + Reach
                && height + Reach > jumpHeight && height - Reach < jumpHeight + Height) Reached.Add(item);
        }
    }
}
