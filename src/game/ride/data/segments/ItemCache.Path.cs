namespace Velmora;

/// <summary>Places a line of items between two cells. The line rises over anything in its way.</summary>
public abstract partial class ItemCache<T>
{
    const int HEIGHT_BUMP_RADIUS = 5, INDEX_OF_ARC_APEX = 3;

    // Buffers, used by one placement at a time.
    static readonly Dictionary<(int row, float lane), float> itemHeightByPosition = [];
    static readonly List<float> heightModifiers = [];

    /// <summary>A straight line of items. Item k is placed at Row(k), Lane(k).</summary>
    readonly record struct ItemLine(int FromRow, int FromLane, int ToRow, int ToLane, int Distance)
    {
        float Ratio(int item) => Distance == 0 ? 0 : Math.Clamp((float)item / Distance, 0, 1);
        // Multiplies before it divides: a rounded ratio would put two items into one row of a long line.
        public int Row(int item) => Distance == 0 ? FromRow : FromRow + (int)Math.Floor((ToRow - FromRow) * item / (double)Distance);
        public float Lane(int item) => FromLane + (ToLane - FromLane) * Ratio(item);
        public int NearestLane(int item) => (int)MathF.Round(Lane(item));
    }

    /// <summary>The ground under an arc: the height at its apex, and the items to skip where the world has a step.</summary>
    struct Ground
    {
        public float ApexBase;
        public int LastBeforeSkipped = -2, LastSkipped = -2;
        public Ground() { }
        public readonly bool IsSkipped(int item) => item > LastBeforeSkipped && item <= LastSkipped;
    }

    public bool AddItemPath(int fromRowIndex, int fromLaneIndex, int toRowIndex, int toLaneIndex, SegmentLaneCell cell, bool includeEndItem, bool createArc)
    {
        int distance = (int)Vector2.Distance(new(fromRowIndex, fromLaneIndex), new(toRowIndex, toLaneIndex));
        ItemLine line = new(fromRowIndex, fromLaneIndex, toRowIndex, toLaneIndex, distance);
        int count = includeEndItem ? distance + 1 : distance;
        Ground ground = createArc ? MeasureGround(line, count) : new();

        bool areAllAdded = true;
        for (int item = 0; item < count; item++)
        {
            if (ground.IsSkipped(item)) continue;
            float contentsHeight = ContentsHeight(line, item);
            if (createArc && HasLane(line, item))
            {
                float ratio = 1 - MathF.Abs(item - INDEX_OF_ARC_APEX) / HEIGHT_BUMP_RADIUS;
                AddItemHeightOffset(line, item, Math.Max(0, contentsHeight + ground.ApexBase + Bump(CellHeight, ratio) + heightModifiers[item]));
            }
            if (contentsHeight > 0) AddBumpOver(line, item, count, contentsHeight);
            areAllAdded &= AddItem(line.Row(item), line.Lane(item), contentsHeight, cell);
        }
        SetFinalHeights();
        return areAllAdded;
    }

    Ground MeasureGround(ItemLine line, int count)
    {
        Ground ground = new();
        float start = 0, elevation = 0;
        for (int item = 0; item < count; item++)
        {
            heightModifiers.Add(0);
            if (!HasLane(line, item)) continue;
            int row = line.Row(item);
            float height = m_Segment.GetLaneHeights(row).GetTotalHeight(line.NearestLane(item));
            if (item == 0) start = height;
            else
            {
                float change = m_Segment.GetWorldElevationOffset(row);
                elevation += change;
                if (MathF.Abs(change) >= WorldElevationCache.MAX_ELEVATION_PER_CELL)
                {
                    if (ground.LastBeforeSkipped < -1) ground.LastBeforeSkipped = item - 1;
                    ground.LastSkipped = item + (int)(MathF.Abs(change) / WorldElevationCache.MAX_ELEVATION_PER_CELL) - 1;
                    continue;
                }
                if (item - ground.LastSkipped + ground.LastBeforeSkipped == INDEX_OF_ARC_APEX)
                    ground.ApexBase = Math.Max(height - start, 0) + ContentsHeight(line, item);
            }
            heightModifiers[item] = -Math.Min(elevation + height - start, 0);
        }
        return ground;
    }

    void AddBumpOver(ItemLine line, int item, int count, float height)
    {
        AddItemHeightOffset(line, item, height);
        for (int i = 1; i <= HEIGHT_BUMP_RADIUS; i++)
        {
            float bump = Bump(height, 1 - (float)i / HEIGHT_BUMP_RADIUS);
            if (item + i < count) AddItemHeightOffset(line, item + i, bump);
            if (item - i >= 0) AddItemHeightOffset(line, item - i, bump);
        }
    }

    static float Bump(float height, float ratio) => height * ratio * (2 - ratio);

    // Keeps the greatest height requested for a position.
    static void AddItemHeightOffset(ItemLine line, int item, float height)
    {
        var position = (line.Row(item), line.Lane(item));
        if (!itemHeightByPosition.TryGetValue(position, out float known) || height > known) itemHeightByPosition[position] = height;
    }

    void SetFinalHeights()
    {
        foreach (var ((row, lane), height) in itemHeightByPosition)
        {
            if (!m_RowItems.TryGetValue(row, out List<T>? items)) continue;
            if (items.Find(i => i.LaneIndex == lane) is { } item) item.HeightOffset = height;
        }
        itemHeightByPosition.Clear();
        heightModifiers.Clear();
    }

    bool HasLane(ItemLine line, int item) => line.NearestLane(item) < m_Segment.Lanes.Count;

    // Height of everything else in the cell under an item.
    float ContentsHeight(ItemLine line, int item)
    {
        if (!HasLane(line, item)) return 0;
        int row = line.Row(item), lane = line.NearestLane(item);
        float height = 0;
        foreach (SegmentLaneCell cell in m_Segment.CellsAt(row, lane))
            if (!IsPathOfType(cell)) height += m_Segment.GetCellItemHeight(row, lane, cell);
        return height;
    }
}
