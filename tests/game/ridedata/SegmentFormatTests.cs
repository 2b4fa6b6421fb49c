using Engine;
using static Velmora.SegmentLaneCell;

namespace Velmora.Tests.Game;

public sealed class SegmentFormatTests : IDisposable
{
    readonly Headless game = Headless.Start();
    public SegmentFormatTests() => TestSegments.UseObstacles();
    public void Dispose() => game.Dispose();

    [Theory]
    [InlineData("p", eType.PETAL_INDIVIDUAL, "")]
    [InlineData("P", eType.PETAL_GROUP, "")]
    [InlineData("ppp", eType.PETAL_SUPER, "")]
    [InlineData("pz", eType.PETAL_PATH_BOUNDS, "PATH_z")]
    [InlineData("pp1", eType.PETAL_PATH_SEPARATOR, "PATH_1")]
    [InlineData("p-a1", eType.PETAL_PATH_ARC, "ARCPATH_1")]
    [InlineData("E", eType.EMBER_LARGE, "")]
    [InlineData("ee1", eType.EMBER_PATH_SEPARATOR, "PATH_1")]
    [InlineData("e-a1", eType.EMBER_PATH_ARC, "ARCPATH_1")]
    [InlineData("log", eType.LETHAL_OBSTACLE, "LOG")]
    [InlineData("3", eType.LETHAL_OBSTACLE, "3")]
    [InlineData("#", eType.NON_LETHAL_OBSTACLE, "NON_LETHAL")]
    [InlineData("@", eType.HEART, "")]
    [InlineData("&", eType.POWERUP, "")]
    [InlineData("~", eType.PORTAL, "")]
    [InlineData(".x", eType.EMPTY, "")]
    public void Every_token_has_its_meaning(string token, eType type, string id)
    {
        SegmentLaneCell cell = new(token, 0);
        Assert.Equal((type, id, false), (cell.CellType, cell.GetPetalPathId() + cell.GetEmberPathId() + cell.GetObstacleId(), cell.HasMessages));
    }

    [Theory]
    [InlineData("-3", -3f)]
    [InlineData("+2.5", 2.5f)]
    [InlineData("^1.5", 1.5f)]
    [InlineData("^", 0f)]
    [InlineData("^NaN", 0f)]
    [InlineData("+1e30", 0f)]
    public void Heights_are_finite_whatever_is_written(string token, float height) => Assert.Equal(height, new SegmentLaneCell(token, 0).GetElevation());

    [Theory]
    [InlineData("Pz", eType.LETHAL_OBSTACLE, "Pz is not a recognized Petal type.")]
    [InlineData("Ez", eType.LETHAL_OBSTACLE, "Ez is not a recognized Ember type.")]
    [InlineData("?", eType.EMPTY, "Segments: Unknown type of cell: ?")]
    public void Invalid_tokens_are_reported(string token, eType type, string message)
    {
        SegmentLaneCell cell = new(token, 0);
        Assert.Equal(type, cell.CellType);
        Assert.Equal([message], cell.ValidationInfo.WarningMessages);
    }

    [Fact]
    public void Items_in_one_cell_are_stacked()
    {
        SegmentLane lane = new("^3,e,e #,p LOG,p");
        Assert.Equal([[0, 0, 1], [0, 0], [0, 1]], lane.Cells.Select(row => row.Select(cell => cell.HeightIndex)));
    }

    [Theory]
    [InlineData(".3", 3)]
    [InlineData(". .0 .1", 3)]
    [InlineData(".4,p", 4)]
    [InlineData("p,.3", 4)]
    [InlineData("  p   p ", 2)]
    public void Runs_of_empty_rows(string lane, int rows) => Assert.Equal(rows, new SegmentLane(lane).Cells.Count);

    [Fact]
    public void Shorter_lanes_are_padded()
    {
        Segment segment = TestSegments.Segment("p p p", "e");
        Assert.Equal(3, segment.Length);
        Assert.All(segment.Lanes, lane => Assert.Equal(3, lane.Cells.Count));
    }

    [Fact]
    public void Obstacle_names_do_not_depend_on_the_language_of_the_system()
    {
        var before = System.Globalization.CultureInfo.CurrentCulture;
        System.Globalization.CultureInfo.CurrentCulture = new("tr-TR");
        try { Assert.Equal("SIDE_START", new SegmentLaneCell("side_start", 0).GetObstacleId()); }
        finally { System.Globalization.CultureInfo.CurrentCulture = before; }
    }

    [Fact]
    public void Which_obstacles_a_segment_needs()
    {
        Segment segment = TestSegments.Segment("LOG", "#", ".");
        Assert.True(segment.ContainsAllObstacles(["LOG", "NON_LETHAL"]));
        Assert.False(segment.ContainsAllObstacles(["LOG"]));
        Assert.True(segment.ContainsAtLeastOneObstacle(["X", "LOG"]));
        Assert.False(segment.ContainsAtLeastOneObstacle([]));
        Assert.True(TestSegments.Segment(".").ContainsAllObstacles([]));
    }

    [Fact]
    public void Generated_segments_have_as_many_lanes_as_the_previous_one()
    {
        Segment empty = SegmentManager.Instance.GenerateEmptySegment(5, TestSegments.Segment(".", "."));
        Assert.Equal(("Empty_2", 5, 2), (empty.SegmentId, empty.Length, empty.Lanes.Count));

        Segment portal = SegmentManager.Instance.GeneratePortalSegment(2, 3, null);
        Assert.Equal(("Portal_3", 6), (portal.SegmentId, portal.Length));
        Assert.Equal([(0, 0), (1, 0), (2, 0)], portal.GetRowItemsByLaneIndex(2, eType.PORTAL).Keys);
        Assert.Empty(portal.GetRowItemsByLaneIndex(1, eType.PORTAL));
        Assert.Single(TestSegments.Segment("~,~").GetRowItemsByLaneIndex(0, eType.PORTAL));
    }
}
