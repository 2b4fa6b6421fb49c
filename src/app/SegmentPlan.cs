using static Velmora.SegmentLaneCell;

namespace Velmora.App;

/// <summary>Prints a road segment from above, as the rider sees it: the start is at the bottom.</summary>
static class SegmentPlan
{
    const int LaneWidth = 20;

    public static int Print(string id)
    {
        using var game = Headless.Start();
        ObstacleManager.Instance.Initialize();
        if (SegmentManager.LoadImmediate(true, id.ToUpperInvariant()).FirstOrDefault() is not { } segment)
        {
            Console.Error.WriteLine(game.Errors is [var first, ..] ? first
                : $"There is no segment {id}. Available: {string.Join(" ", SegmentManager.LoadIdsImmediate(""))}");
            return 1;
        }
        Console.WriteLine(Draw(segment));
        ValidationInfo report = ValidationInfo.Combine([ObstacleManager.Instance.ValidationInfo, segment.ValidationInfo]);
        foreach (string message in report.ErrorMessages.Concat(report.WarningMessages)) Console.WriteLine(message);
        return report.ErrorMessages.Count > 0 ? 1 : 0;
    }

    public static string Draw(Segment segment)
    {
        List<string> lines = [$"{segment.SegmentId}   {string.Join(" ", segment.Tags)}   {segment.Length} rows",
            FormatLine("row", "world", ["left", "middle", "right"])];
        for (int row = segment.Length - 1; row >= 0; row--)
        {
            float elevation = segment.GetWorldElevationOffset(row);
            lines.Add(FormatLine(row.ToString(), elevation == 0 ? "" : elevation.ToString("+0.##;-0.##"),
                [.. Enumerable.Range(0, Segment.LaneCount).Select(lane => DescribeCell(segment, row, lane))]));
        }
        return string.Join('\n', lines);
    }

    static string FormatLine(string row, string elevation, string[] lanes) =>
        $"{row,3} {elevation,5}  {string.Concat(lanes.Select(lane => lane.PadRight(LaneWidth)))}".TrimEnd();

    static string DescribeCell(Segment segment, int row, int lane)
    {
        List<string> symbols = [];
        float height = segment.GetLaneHeights(row).GetTotalHeight(lane);
        if (height != 0) symbols.Add($"^{height:0.#}");
        if (lane < segment.Lanes.Count)
            symbols.AddRange(segment.Lanes[lane].Cells[row].Where(cell => cell.CellType is eType.LETHAL_OBSTACLE or eType.NON_LETHAL_OBSTACLE or eType.PORTAL)
                .Select(cell => cell.CellType switch { eType.LETHAL_OBSTACLE => cell.GetObstacleId(), eType.PORTAL => "~", _ => "#" }));
        // warnings before a chasm are in no cell
        symbols.AddRange(segment.GetRowObstacleAnchors(row)
            .Where(anchor => anchor.LaneIndexFloored == lane && anchor.ObstacleId.StartsWith("CHASM_WARNING")).Select(_ => "!"));
        IEnumerable<ItemCellCache> items =
            [.. segment.GetRowPetalCells(row), .. segment.GetRowEmberCells(row), .. segment.GetRowHearts(row), .. segment.GetRowPowerups(row)];
        symbols.AddRange(items.Where(item => (int)MathF.Round(item.LaneIndex) == lane).Select(DescribeItem));
        return symbols.Count > 0 ? string.Join(" ", symbols) : ".";
    }

    // Adds the item's height, and an arrow if it is between two lanes.
    static string DescribeItem(ItemCellCache item)
    {
        string symbol = item.Cell.CellType switch
        {
            eType.PETAL_GROUP => "P",
            eType.PETAL_SUPER => "ppp",
            eType.EMBER_LARGE => "E",
            eType.HEART => "@",
            eType.POWERUP => "&",
            _ => item.Cell.IsPetal() ? "p" : "e",
        };
        float laneOffset = item.LaneIndex - MathF.Round(item.LaneIndex);
        return (laneOffset < 0 ? "<" : "") + symbol + (item.HeightOffset > 0 ? item.HeightOffset.ToString("0.#") : "") + (laneOffset > 0 ? ">" : "");
    }
}
