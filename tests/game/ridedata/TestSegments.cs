using Engine;
using Vorel.Json;

namespace Velmora.Tests.Game;

/// An empty world, for rules that need frames but no scene.
sealed class EmptyStage : StageModule
{
    public static Headless Start() => Headless.Start(options => options.Stage = [new EmptyStage()]);
    public override void Register(AssetRegistry registry) => registry.AddScene("Initialization", () => { });
}

static class TestSegments
{
    const string Obstacles = """
        {
          "LOG": { "lanes": [["JUMP"]] }, "TALL": { "lanes": [["JUMP,3"]] }, "WALL": { "lanes": [["JUMP", "JUMP", "JUMP"]] },
          "TREE": { "lanes": [["AVOID"], ["AVOID"]] }, "TOWER": { "lanes": [["AVOID"], ["AVOID"], ["AVOID"]] },
          "GATE": { "lanes": [["FREE"]], "isEvent": true },
          "CACTUS": { "lanes": [["AVOID"]], "biomes": ["DESERT"] },
          "MACAWS": { "lanes": [["FREE"]], "biomes": ["JUNGLE"], "type": "DYNAMIC", "weather": ["RAIN", "STORM"] },
          "SIDE_START": { "lanes": [["FREE", "FREE", "FREE"]], "type": "SIDE_SCROLLING" },
          "NON_LETHAL": { "lanes": [["FREE"]] }, "CHASM_WARNING_LEFT": { "lanes": [["FREE"]] }, "CHASM_WARNING_RIGHT": { "lanes": [["FREE"]] }
        }
        """;

    public static void UseObstacles(string json = Obstacles) => ObstacleManager.Instance.Initialize(json.HashtableFromJson());

    public static Segment Segment(params string[] lanes) => Named("TEST", lanes);

    public static Segment Named(string id, params string[] lanes) =>
        new(id, new JsonTable { ["lanes"] = new System.Collections.ArrayList(lanes) }, true);

    public static IEnumerable<string> Messages(this ValidationInfo report) => [.. report.ErrorMessages, .. report.WarningMessages];

    /// Row, lane and height of every petal or ember.
    public static IEnumerable<(int row, float lane, float height)> Petals(this Segment segment) => Items(segment, segment.GetRowPetalCells);
    public static IEnumerable<(int row, float lane, float height)> Embers(this Segment segment) => Items(segment, segment.GetRowEmberCells);

    static IEnumerable<(int, float, float)> Items(Segment segment, Func<int, IReadOnlyList<ItemCellCache>> rows) =>
        from row in Enumerable.Range(0, segment.Length) from item in rows(row) select (row, item.LaneIndex, MathF.Round(item.HeightOffset, 3));

    public static float[] Heights(this Segment segment, int lane) =>
        [.. Enumerable.Range(0, segment.Length).Select(row => MathF.Round(segment.GetLaneHeights(row).GetTotalHeight(lane), 3))];

    public static IEnumerable<(int row, string id, float lane, float height)> Anchors(this Segment segment) =>
        Enumerable.Range(0, segment.Length)
            .SelectMany(row => segment.GetRowObstacleAnchors(row).Select(a => (row, a.ObstacleId, a.LaneIndex, a.HeightOffset)).ToArray());
}
