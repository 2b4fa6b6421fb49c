namespace Velmora.Tests.Game;

/// Tries every way through a course that leaves a child enough time between two moves, at thirty steps per second.
sealed class CourseSolver
{
    const float Step = 1 / 30f, Gravity = 30, LowJump = 8, HighJump = 11;
    const float HalfLength = 0.65f, HalfWidth = 0.3f, Height = 1.25f, Reach = 0.6f, ItemCentre = 0.5f;
    const float ClearsObstacle = 0.7f, StepsUp = 1.2f, FallsIntoGap = -1.2f, LaneHalf = 1.35f;
    const int ChangeSteps = 12;                                     // to change lanes
    const float Approach = 3 * Course.Row;

    /// From, To: lanes, which differ during a lane change. Change: steps since it began. Air: steps since take-off, -1 on the ground. Pause: steps until the next move.
    readonly record struct Pose(int From, int To, int Change, int Air, int Pause)
    {
        public int Code => (((From * 3 + To) * ChangeSteps + Change) * 256 + Air + 1) * 64 + Pause;
        public bool IsCalm => From == To && Air < 0 && Pause == 0;
    }

    enum Move { None, Left, Right, Jump }

    sealed class TimeStep(float z)
    {
        public readonly float Z = z;
        public readonly List<Pose> Poses = [];
        public readonly Dictionary<int, int> Index = [];
        public readonly List<(int from, int to)> Links = [];        // to states of the next time step
    }

    readonly Course course;
    readonly float speed, slideSpeed, lift;
    readonly int minPause;
    // everything between this time step and the next
    readonly List<Course.Box> boxes = [];
    readonly List<Course.Gap> gaps = [];
    readonly Dictionary<(int lane, int row), bool> calm = [];       // for a rider without a move in progress

    public readonly List<int> BlockedLanes = [];
    public readonly HashSet<Course.Item> Reached = [];

    public CourseSolver(Course course, float maxSpeed, float ratio, float slideFactor, float pauseSeconds)
    {
        this.course = course;
        speed = maxSpeed * ratio;
        slideSpeed = speed * slideFactor;
        lift = LowJump + (HighJump - LowJump) * ratio;
        minPause = Math.Max(ChangeSteps, (int)MathF.Round(pauseSeconds / Step));
        SearchBackward(SearchForward());
    }

    /// Returns the first position from which an idle rider cannot get through, although no obstacle is in sight yet.
    public (int lane, int row)? FindDeadEnd()
    {
        float sight = MathF.Max(1.2f * speed, 12);
        foreach (var ((lane, row), isOpen) in calm.OrderBy(place => place.Key.row))
        {
            float z = row * Course.Row, x = (lane - 1) * Course.Lane;
            if (isOpen || course.Boxes.Exists(box => box.Far > z && box.Near < z + sight && box.Left < x && box.Right > x)) continue;
            if (!course.Gaps.Exists(gap => gap.Lane == lane && gap.Near + Course.Row > z && gap.Near + Course.Row < z + sight)) return (lane, row);
        }
        return null;
    }

    List<TimeStep> SearchForward()
    {
        List<TimeStep> moments = [new(-Approach)];
        for (int lane = 0; lane < 3; lane++) Add(moments[0], new(lane, lane, 0, -1, 0));
        while (moments[^1].Z < course.End + Approach && moments[^1].Poses.Count > 0)
        {
            TimeStep now = moments[^1], next = new(now.Z + (course.HasJustSlid(now.Z) ? slideSpeed : speed) * Step);
            bool isSide = now.Z >= course.SideView.Near && now.Z < course.SideView.Far, isFalling = course.IsFalling(now.Z);
            SelectNearby(now.Z, next.Z);
            for (int i = 0; i < now.Poses.Count; i++)
                for (Move move = Move.None; move <= Move.Jump; move++)
                    if (Advance(now.Poses[i], move, now.Z, isSide, isFalling) is { } pose) now.Links.Add((i, Add(next, pose)));
            moments.Add(next);
        }
        return moments;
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

    static int Add(TimeStep moment, Pose pose)
    {
        if (moment.Index.TryGetValue(pose.Code, out int index)) return index;
        moment.Poses.Add(pose);
        return moment.Index[pose.Code] = moment.Poses.Count - 1;
    }

    Pose? Advance(Pose pose, Move move, float z, bool isSide, bool isFalling)
    {
        var (from, to, change, air, rest) = pose;
        if (isSide) (from, to, change) = (1, 1, 0);
        if (move == Move.None) rest = Math.Max(rest - 1, 0);
        else
        {
            if (rest > 0 || isFalling) return null;
            rest = minPause;
            if (move == Move.Jump)
            {
                if (air >= 0 || course.IsSliding(z)) return null;
                air = 0;
            }
            else
            {
                int lane = to + (move == Move.Left ? -1 : 1);
                if (isSide || from != to || lane is < 0 or > 2 || course.Ground(lane, z) - course.Ground(to, z) - JumpHeight(pose.Air) > StepsUp) return null;
                to = lane;
            }
        }
        if (from != to && ++change == ChangeSteps) (from, change) = (to, 0);
        if (air >= 0 && JumpHeight(++air) <= 0 && air > 2 && !IsOverGap(to)) air = -1;
        Pose after = new(from, to, change, air, rest);
        return Hits(after) ? null : after;
    }

    float JumpHeight(int air) => air < 0 ? 0 : -0.1f + lift * air * Step - Gravity / 2 * air * Step * air * Step;

    static float LateralPosition(Pose pose)
    {
        float distance = (float)pose.Change / ChangeSteps;
        return (pose.From - 1 + (pose.To - pose.From) * distance * (2 - distance)) * Course.Lane;
    }

    bool IsOverGap(int lane)
    {
        foreach (Course.Gap gap in gaps)
            if (gap.Lane == lane) return true;
        return false;
    }

    bool Hits(Pose pose)
    {
        float x = LateralPosition(pose), above = JumpHeight(pose.Air);
        foreach (Course.Box box in boxes)
            if (x + HalfWidth >= box.Left && x - HalfWidth <= box.Right && (!box.CanBeJumped || above < ClearsObstacle)) return true;
        if (pose.Air >= 0 && above >= FallsIntoGap) return false;
        foreach (Course.Gap gap in gaps)
            if (MathF.Abs(x - (gap.Lane - 1) * Course.Lane) < LaneHalf) return true;
        return false;
    }

    /// Goes back from the end: finds the states that lead there, and the items that they touch on the way.
    void SearchBackward(List<TimeStep> moments)
    {
        bool[] gets = [.. moments[^1].Poses.Select(_ => true)];
        for (int i = moments.Count - 2; i >= 0; i--)
        {
            TimeStep moment = moments[i];
            bool[] getsFromHere = new bool[moment.Poses.Count];
            foreach (var (from, to) in moment.Links) getsFromHere[from] |= gets[to];
            for (int k = 0; k < getsFromHere.Length; k++)
            {
                Pose pose = moment.Poses[k];
                if (getsFromHere[k]) CollectItems(pose, moment.Z);
                if (moment.Z < 0 || !pose.IsCalm) continue;
                var place = (pose.To, (int)(moment.Z / Course.Row));
                calm[place] = getsFromHere[k] || calm.GetValueOrDefault(place);
            }
            gets = getsFromHere;
        }
        BlockedLanes.AddRange(Enumerable.Range(0, 3).Where(lane => !gets[lane]));
    }

    void CollectItems(Pose pose, float z)
    {
        float x = LateralPosition(pose), above = JumpHeight(pose.Air);
        foreach (Course.Item item in course.Items)
        {
            float height = item.Height + ItemCentre;
            if (MathF.Abs(item.Row * Course.Row - z) < HalfLength + Reach && MathF.Abs((item.Lane - 1) * Course.Lane - x) < HalfWidth + Reach
                && height + Reach > above && height - Reach < above + Height) Reached.Add(item);
        }
    }
}
