using Engine;
using static Velmora.NonLethalObstacleAnchorCache;

namespace Velmora.Tests.Game;

/// What the ride reads from each row of a segment.
public sealed class SegmentRowTests : IDisposable
{
    readonly Headless game = Headless.Start();
    public SegmentRowTests() => TestSegments.UseObstacles();
    public void Dispose() => game.Dispose();

    [Theory]
    [InlineData(".4 ^6 .5", new[] { 0, 1.5f, 3, 4.5f, 6, 4.8f, 3.6f, 2.4f, 1.2f, 0 })]
    [InlineData(".2 ^2 .2 ^2 .2", new[] { 0, 1, 2, 2, 2, 2, 1, 0f })]
    [InlineData("^0,^3 ^3 .", new[] { 3, 3, 0f })]
    [InlineData("^2,^3 ^3 .", new[] { 2, 3, 0f })]
    public void Lanes_ramp_between_the_heights_they_specify(string lane, float[] heights)
    {
        Segment segment = TestSegments.Segment(".", lane, ".");
        Assert.Equal(heights, segment.Heights(1));
        Assert.All(segment.Heights(0), height => Assert.Equal(0, height));
        Assert.Equal(0, segment.GetLaneHeights(99).GetTotalHeight(1));
    }

    [Fact]
    public void A_segment_with_fewer_lanes_than_the_road_can_have_heights() => Assert.Equal([0, 2, 4, 2, 0], TestSegments.Segment(".2 ^4 .2").Heights(0));

    [Theory]
    [InlineData(".4 ^6 ^0 .4", 2)]
    [InlineData(".4 ^3 ^0 .4", 2)]
    [InlineData("^3 ^0 .4", 0)]
    [InlineData(".4 ^2.9 ^0 .4", -1)]
    [InlineData(".4 ^0 ^6 ^6 .10", -1)]
    public void A_steep_fall_is_a_chasm_with_its_warnings(string lane, int warningRow)
    {
        Segment segment = TestSegments.Segment(".", lane, lane);
        Assert.Equal(warningRow >= 0, segment.HasChasms);
        Assert.Equal(warningRow < 0 ? [] : [(warningRow, "CHASM_WARNING_LEFT", 0f, 0f), (warningRow, "CHASM_WARNING_RIGHT", 2f, 0f)], segment.Anchors());
    }

    [Fact]
    public void Only_one_elevation_change_per_row_is_allowed()
    {
        Segment segment = TestSegments.Segment("-2 -5 +0", ".", "+1 . .");
        Assert.Equal([-2, -5, 0f], Enumerable.Range(0, 3).Select(segment.GetWorldElevationOffset));
        Assert.True(segment.HasDropoffs && segment.HasHillslides);
        Assert.Equal(["Multiple elevation changes defined in row 0 of TEST"], segment.ValidationInfo.ErrorMessages);
        Assert.False(TestSegments.Segment("+0").HasDropoffs);
    }

    [Theory]
    [InlineData("e,@", 3)]
    [InlineData("#,@", 0)]
    [InlineData("TALL,@", 3)]
    [InlineData("LOG,@", 0)]
    public void A_heart_stands_on_what_lies_below_it(string lane, float height)
    {
        Segment segment = TestSegments.Segment(lane);
        Assert.Equal(height, Assert.Single(segment.GetRowHearts(0)).HeightOffset);
        Assert.Empty(segment.GetRowPowerups(0));
    }

    [Fact]
    public void A_line_of_petals_runs_across_lanes_and_bends()
    {
        Assert.Equal([(0, 0, 0), (1, 0.5f, 0), (2, 1, 0), (3, 1.5f, 0), (4, 2, 0)], TestSegments.Segment("p1 .4", ".5", ".4 p1").Petals());
        Assert.Equal([(0, 0, 0), (1, 0.5f, 0), (2, 1, 0), (3, 1.5f, 0), (4, 2, 0)], TestSegments.Segment("p1 .4", ".2 pp1 .2", ".4 p1").Petals());
        Assert.Equal([(0, 0, 0), (0, 0, 3f)], TestSegments.Segment("p,p").Petals());
    }

    [Fact]
    public void A_line_of_any_length_has_an_item_in_each_row() => Assert.All(Enumerable.Range(2, 60), length =>
    {
        Segment segment = TestSegments.Segment($"p1 .{length - 1} p1");
        Assert.Equal(Enumerable.Range(0, length + 1), segment.Petals().Select(it => it.row));
        Assert.Empty(segment.ValidationInfo.Messages());
    });

    [Fact]
    public void An_arc_follows_a_jump()
    {
        Segment segment = TestSegments.Segment(".", "p-a1 .5 p-a1", ".");
        Assert.Equal([1.92f, 2.52f, 2.88f, 3, 2.88f, 2.52f, 1.92f], segment.Petals().Select(p => p.height));
        Assert.Empty(segment.ValidationInfo.Messages());
    }

    [Fact]
    public void An_arc_continues_over_sinking_ground_and_skips_a_drop()
    {
        Segment sinking = TestSegments.Segment("-1 .6", "p-a1 -1 .4 p-a1", ".");
        Assert.Equal([1.92f, 3.52f, 3.88f, 4, 3.88f, 3.52f, 2.92f], sinking.Petals().Select(p => p.height));
        Assert.Equal([0, 1, 3, 4, 5, 6], TestSegments.Segment(".2 -4 .4", "p-a1 .5 p-a1", ".").Petals().Select(p => p.row));
    }

    [Fact]
    public void A_line_of_embers_rises_over_an_obstacle()
    {
        Segment segment = TestSegments.Segment(".", "e1 .4 TALL .4 e1", ".");
        Assert.Equal([0, 1.08f, 1.92f, 2.52f, 2.88f, 3, 2.88f, 2.52f, 1.92f, 1.08f, 0], segment.Embers().Select(e => e.height));
    }

    [Theory]
    [InlineData("pp1 .2", "PetalCache: Missing petal bound (%) for petal separator (%%) (row=0, lane=0, for segment TEST)")]
    [InlineData("ee1 .2", "EmberCache: Missing ember bound (?) for ember separator (??) (row=0, lane=0, for segment TEST)")]
    [InlineData("p1 .2", "PetalCache: Some of the paths don't have end bounds for segment TEST")]
    [InlineData("p1 p-a1 p1 . p-a1", "PetalCache: Can't have bounds or separators intersecting an arc (row=2, lane=0, for segment TEST)")]
    [InlineData("p1 p,p1", "PetalCache: Can't have 2 items on the same row-lane-itemIndex (row=1, lane=0, for segment TEST)")]
    public void Broken_lines_are_reported(string lane, string message) => Assert.Equal([message], TestSegments.Segment(lane).ValidationInfo.Messages());

    [Fact]
    public void Obstacles_are_gathered_from_their_cells()
    {
        Segment segment = TestSegments.Segment("TREE TREE . TOWER TOWER TOWER WALL .", "p,LOG . . . . . WALL .", ". . . . . . WALL GATE");
        Assert.Equal([(0, "LOG", 1, 3), (0, "TREE", 0, 0), (4, "TOWER", 0, 0), (6, "WALL", 1, 0), (7, "GATE", 2, 0f)], segment.Anchors());
        Assert.Equal(ObstacleData.eAction.JUMP, segment.GetObstacleCellAction("WALL", 6, 2)?.Action);
        Assert.Equal(ObstacleData.eAction.AVOID, segment.GetObstacleCellAction("TOWER", 5, 0)?.Action);
        Assert.Null(segment.GetObstacleCellAction("TOWER", 6, 0));
        Assert.Null(segment.GetObstacleCellAction("WALL", 6, 3));
        Assert.Equal((6, -1), (segment.GetFirstRowIndexOfObstacle("WALL"), segment.GetFirstRowIndexOfObstacle("SIDE_START")));
    }

    [Theory]
    [InlineData("WALL", "WALL", ".", "Obstacle Cache: The obstacle 'WALL' isn't valid at row 0 and lane 0 for segment TEST")]
    [InlineData("LOG,TALL", ".", ".", "Obstacle Cache: Cannot have two obstacles on same row 0 and lane 0 for segment TEST")]
    [InlineData("HOUSE", ".", ".", "Obstacle Cache: Obstacle 'HOUSE' isn't defined (row=0, lane=0) in segment TEST")]
    public void Broken_obstacles_are_reported_and_left_out(string left, string middle, string right, string message)
    {
        Segment segment = TestSegments.Segment(left, middle, right);
        Assert.Equal([message], segment.ValidationInfo.Messages());
        Assert.True(segment.Anchors().Count() <= 1);
    }

    [Fact]
    public void An_obstacle_never_reaches_beyond_the_road()
    {
        Segment segment = TestSegments.Segment(".", ".", ".");
        segment.AddObstacle("WALL", 0, 1, 0);
        Assert.Empty(segment.Anchors());
        Assert.Single(segment.ValidationInfo.ErrorMessages);
    }

    [Theory]
    [InlineData("# # . #", new[] { eNonLethalMergeType.BOTTOM, eNonLethalMergeType.TOP, eNonLethalMergeType.SINGLE })]
    [InlineData("# # #", new[] { eNonLethalMergeType.BOTTOM, eNonLethalMergeType.MIDDLE, eNonLethalMergeType.TOP })]
    [InlineData("#,p #", new[] { eNonLethalMergeType.SINGLE, eNonLethalMergeType.SINGLE })]
    public void Consecutive_bushes_in_a_lane_are_merged(string lane, eNonLethalMergeType[] mergeTypes)
    {
        Segment segment = TestSegments.Segment(lane);
        Assert.Equal(mergeTypes, Enumerable.Range(0, segment.Length).SelectMany(segment.GetNonLethalRowObstacleAnchors).Select(a => a.NonLethalMergeType));
    }

    [Fact]
    public void A_segment_without_rows_is_reported() => Assert.Equal(["Segment is empty!"], TestSegments.Segment().ValidationInfo.Messages());

    [Fact]
    public void The_ride_reads_its_rows_without_allocating()
    {
        Segment segment = TestSegments.Segment("p1 . p1 LOG @ ^2 .3", "e # # & GATE .4", "-1 .8");
        Read(segment);
        long before = GC.GetAllocatedBytesForCurrentThread();
        for (int i = 0; i < 100; i++) Read(segment);
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
    }

    static float Read(Segment segment)
    {
        float sum = 0;
        for (int row = 0; row <= segment.Length; row++)
        {
            sum += segment.GetLaneHeights(row).GetTotalHeight(1) + segment.GetWorldElevationOffset(row);
            sum += segment.GetRowObstacleAnchors(row).Count + segment.GetNonLethalRowObstacleAnchors(row).Count
                + segment.GetRowHearts(row).Count + segment.GetRowPowerups(row).Count;
            IReadOnlyList<PetalCellCache> petals = segment.GetRowPetalCells(row);
            for (int i = 0; i < petals.Count; i++) sum += petals[i].LaneIndex;
            sum += segment.GetRowEmberCells(row).Count;
        }
        return sum + segment.GetFirstRowIndexOfObstacle("NONE");
    }
}
