namespace Velmora.Tests.Game;

/// Everything in a segment that concerns the rider, in units along and across the road.
sealed class Course
{
    public const float RowLength = 3, LaneWidth = PathMeshGenerator.LANE_TO_LANE_DISTANCE;
    const float LowHalfDepth = 0.45f, TallHalfDepth = 0.6f, HalfWidth = 1.05f, GapDepth = -3;

    public readonly record struct Box(float Near, float Far, float Left, float Right, bool CanBeJumped);
    public readonly record struct Gap(int Lane, float Near, float Far);
    public readonly record struct Item(string Kind, int Row, float Lane, float Height);

    public readonly Segment Segment;
    public readonly List<Box> Boxes = [];
    public readonly List<Gap> Gaps = [];
    public readonly List<Item> Items = [];
    public readonly int FirstObstacle = int.MaxValue, LastObstacle = -1;          // rows of the obstacles that require a move
    public readonly (float Near, float Far) SideView;
    readonly float[][] laneHeights;
    readonly float[] elevationChanges;

    public Course(Segment segment)
    {
        Segment = segment;
        laneHeights = [.. Enumerable.Range(0, segment.Length).Select(row => segment.GetLaneHeights(row).LaneHeights)];
        elevationChanges = [.. Enumerable.Range(0, segment.Length).Select(segment.GetWorldElevationOffset)];
        SideView = (float.MaxValue, float.MaxValue);
        for (int row = 0; row < segment.Length; row++)
        {
            foreach (ObstacleAnchorCache anchor in segment.GetRowObstacleAnchors(row))
            {
                ObstacleData obstacle = ObstacleManager.Instance.GetObstacle(anchor.ObstacleId)!;
                if (anchor.ObstacleId == "SIDE_START") SideView.Near = row * RowLength;
                if (anchor.ObstacleId == "SIDE_END") SideView.Far = row * RowLength;
                if (obstacle.LaneActions.All(cells => cells.All(cell => cell.Action == ObstacleData.eAction.FREE))) continue;
                int firstRow = row - (obstacle.NbRows - 1) / 2;
                FirstObstacle = Math.Min(FirstObstacle, firstRow);
                LastObstacle = Math.Max(LastObstacle, firstRow + obstacle.NbRows - 1);
                if (anchor.ObstacleId != "CHASM") AddBoxes(obstacle, firstRow, anchor.LaneIndex - (obstacle.NbLanes - 1) / 2f);
            }
            AddItems("petal", row, segment.GetRowPetalCells(row));
            AddItems("ember", row, segment.GetRowEmberCells(row));
            AddItems("heart", row, segment.GetRowHearts(row));
            AddItems("power-up", row, segment.GetRowPowerups(row));
        }
        for (int lane = 0; lane < Segment.LaneCount; lane++)
            for (int row = 1; row < segment.Length; row++)
                if (laneHeights[row - 1][lane] - laneHeights[row][lane] >= -GapDepth) Gaps.Add(new(lane, (row - 1) * RowLength, EndOfGap(row, lane) * RowLength));
    }

    void AddBoxes(ObstacleData obstacle, int firstRow, float firstLane)
    {
        for (int row = 0; row < obstacle.NbRows; row++)
            for (int lane = 0; lane < obstacle.NbLanes; lane++)
            {
                ObstacleData.eAction action = obstacle.GetCellAction(row, lane)!.Value.Action;
                if (action is ObstacleData.eAction.FREE or ObstacleData.eAction.DUCK) continue;
                float z = (firstRow + row) * RowLength, x = (firstLane + lane - 1) * LaneWidth;
                bool isLow = action == ObstacleData.eAction.JUMP;
                float halfDepth = isLow ? LowHalfDepth : TallHalfDepth;
                Boxes.Add(new(z - halfDepth, z + halfDepth, x - HalfWidth, x + HalfWidth, isLow));
            }
    }

    /// Over a gap the rider continues at the height of the road, far above the ground that item heights refer to.
    void AddItems(string kind, int row, IReadOnlyList<ItemCellCache> items)
    {
        foreach (ItemCellCache item in items)
        {
            float ground = laneHeights[row][item.LaneIndexFloored];
            Items.Add(new(kind, row, item.LaneIndex, item.HeightOffset + (ground <= GapDepth ? ground : 0)));
        }
    }

    int EndOfGap(int row, int lane)
    {
        while (row < laneHeights.Length && laneHeights[row][lane] <= GapDepth) row++;
        return row;
    }

    public float End => laneHeights.Length * RowLength;
    public bool HasGapAcross => Gaps.Exists(gap => Gaps.Count(other => other.Near == gap.Near) == Segment.LaneCount);
    public bool IsSliding(float z) => ElevationChange(z) is < 0 and > GapDepth;
    public bool HasJustSlid(float z) => Enumerable.Range(0, 11).Any(rows => IsSliding(z - rows * RowLength));
    public bool IsFalling(float z) => Enumerable.Range(0, 5).Any(rows => ElevationChange(z - rows * RowLength) <= GapDepth);

    public float Ground(int lane, float z)
    {
        if (z < 0 || z >= End - RowLength) return 0;
        int row = (int)(z / RowLength);
        float from = laneHeights[row][lane], to = laneHeights[row + 1][lane];
        return from <= GapDepth || to <= GapDepth ? 0 : from + (to - from) * (z / RowLength - row);
    }

    /// Returns the distance from which the camera, behind and above the horse, sees it over the hills.
    public float VisibleDistance(Box box)
    {
        const float Behind = 6, Above = 3.6f, Ahead = 13, Far = 80;
        float top = Elevation(box.Near) + (box.CanBeJumped ? 0.5f : 1.6f);
        for (float distance = 3 * RowLength; distance < Far; distance++)
        {
            float z = box.Near - distance, eye = Elevation(z) - (Elevation(z + Ahead) - Elevation(z)) * Behind / Ahead + Above;
            for (float t = 0.02f; t < 1; t += 0.02f)
                if (Elevation(z - Behind + (distance + Behind) * t) > eye + (top - eye) * t) return distance - 1;
        }
        return Far;
    }

    float Elevation(float z)
    {
        float row = Math.Clamp(z / RowLength, 0, elevationChanges.Length), height = 0;
        for (int i = 0; i < row; i++) height += elevationChanges[i] * MathF.Min(1, row - i);
        return height;
    }

    float ElevationChange(float z) => z >= 0 && z < End ? elevationChanges[(int)(z / RowLength)] : 0;
}
