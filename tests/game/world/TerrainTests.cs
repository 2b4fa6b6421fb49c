using System.Numerics;

namespace Velmora.Tests.Game.World;

public class TerrainTests
{
    [Fact]
    public void The_ground_follows_by_whole_units_and_keeps_its_hills()
    {
        using var fixture = new TerrainFixture(hills: 10);
        var terrain = fixture.Terrain;
        Assert.Equal((51, 101, 4f), (terrain.NbCols, terrain.NbRows, terrain.MeshUnitLength));
        float Height(float x, float z) => terrain.GetMeshVertexHeight(new(x, 0, z));
        var positions = Enumerable.Range(0, 12).Select(i => new Vector3(i % 2 == 0 ? -70 : 66, 0, 120 + i * 8)).ToArray();
        float[] before = [.. positions.Select(p => Height(p.X, p.Z))];
        for (int i = 0; i < 100; i++) fixture.Ride();
        Assert.True(terrain.Node.Position.Z >= 20);
        Assert.Equal(0, terrain.Node.Position.Z % 4, 3);
        for (int i = 0; i < positions.Length; i++) Assert.Equal(before[i], Height(positions[i].X, positions[i].Z), 2);
    }

    [Fact]
    public void The_road_lies_in_a_bed_at_its_own_height()
    {
        using var fixture = new TerrainFixture(hills: 12);
        for (int i = 0; i < 300; i++) fixture.Ride();
        var terrain = fixture.Terrain;
        for (float ahead = 5; ahead < 200; ahead += 9)
        {
            var road = FrameUpdateVariables.FindPathPointAtDepth(FrameUpdateVariables.CenteredPosition.Z + ahead);
            foreach (float side in (float[])[-6, 0, 6]) Assert.Equal(road.Y, terrain.GetMeshVertexHeight(road + new Vector3(side, 0, 0)), 0.35f);
        }
    }

    [Fact]
    public void Hills_rise_softly_beside_the_road()
    {
        using var fixture = new TerrainFixture(hills: 12);
        for (int i = 0; i < 300; i++) fixture.Ride();
        int hills = 0;
        for (float ahead = 4; ahead < 200; ahead += 4)
            foreach (int side in (int[])[-1, 1])
            {
                var road = FrameUpdateVariables.FindPathPointAtDepth(FrameUpdateVariables.CenteredPosition.Z + ahead);
                float Rise(float aside) => fixture.Terrain.GetMeshVertexHeight(road + new Vector3(side * aside, 0, 0)) - road.Y;
                if (MathF.Abs(Rise(32)) < 4) continue;
                hills++;
                Assert.InRange(MathF.Abs(Rise(20)), 0, 0.75f * MathF.Abs(Rise(32)));
            }
        Assert.True(hills > 10);
    }

    /// The shader paints grass above rims and roots below them.
    [Theory]
    [InlineData(1, 0, 0, 1)]
    [InlineData(0, 1, 1, 0)]
    [InlineData(0, -9, 0, -6)]            // a gap that continues
    public void A_bank_is_measured_from_its_rim(float left, float others, float atLeft, float atMiddle)
    {
        using var fixture = new TerrainFixture();
        foreach (var row in fixture.Rows.ToArray()) FrameUpdateVariables.AddPathModifiers(row, [left, others, others], null, 0);
        FrameUpdateVariables.ConsolidatePathModifiers();
        fixture.Terrain.RecenterTerrain(true);
        var road = fixture.Sculptor.PathMesh!;
        int edge = 40 * PathMeshGenerator.NB_COLS + 2;
        Assert.Equal((atLeft, atMiddle), (road.m_UVs2[edge].X, road.m_UVs2[edge + 2].X));
        Assert.Equal((atLeft == 0 ? 1 : 0, atMiddle == 0 ? 1 : 0), ((int)road.m_UVs[edge].Y, (int)road.m_UVs[edge + 2].Y));
        Assert.Equal(0, road.m_UVs[edge + 3].Y);                  // the other two lanes are level
    }

    [Fact]
    public void A_drop_in_world_elevation_is_a_step_not_a_slope()
    {
        using var fixture = new TerrainFixture();
        var points = fixture.Rows.ToArray();
        for (int i = 0; i < points.Length; i++) FrameUpdateVariables.AddPathModifiers(points[i], [0, 0, 0], null, i == 30 ? -8 : 0);
        FrameUpdateVariables.ConsolidatePathModifiers();
        fixture.Terrain.RecenterTerrain(true);
        float[] heights = Enumerable.Range(0, fixture.Terrain.NbRows).Select(row => fixture.Terrain.m_Vertices[row * fixture.Terrain.NbCols + 2].Y).ToArray();
        int steps = heights.Zip(heights.Skip(1)).Count(pair => MathF.Abs(pair.First - pair.Second) > 0.5f);
        Assert.InRange(steps, 1, 3);
    }

    [Fact]
    public void A_gap_in_the_middle_lane_leaves_the_meadow_whole()
    {
        using var fixture = new TerrainFixture();
        var rows = fixture.Rows.ToArray();
        for (int i = 0; i < rows.Length; i++) FrameUpdateVariables.AddPathModifiers(rows[i], [0, i % 12 is 5 or 6 ? -9 : 0, 0], null, 0);
        FrameUpdateVariables.ConsolidatePathModifiers();
        fixture.Terrain.RecenterTerrain(true);
        var (ground, triangles) = (fixture.Terrain.m_Vertices, fixture.Terrain.m_Triangles);
        int holes = 0;
        for (int i = 0; i < triangles.Length; i += 3)
        {
            Vector3[] corners = [.. triangles[i..(i + 3)].Select(corner => ground[corner] * fixture.Terrain.MeshUnitLength + fixture.Terrain.Node.Position)];
            if (corners.Min(it => it.Y) > -3) continue;
            holes++;
            Assert.All(corners, it => Assert.InRange(it.X - FrameUpdateVariables.FindPathPointAtDepth(it.Z).X, -4.5f, 4.5f));
        }
        Assert.True(holes > 20);
    }

    /// A tree in a creek would stick out like a bush. Where the whole world steps down, trees stay.
    [Fact]
    public void A_creek_is_distinguished_from_a_step_in_elevation()
    {
        using var fixture = new TerrainFixture();
        var rows = fixture.Rows.ToArray();
        for (int i = 0; i < rows.Length; i++)
            FrameUpdateVariables.AddPathModifiers(rows[i], i is 20 or 21 ? [-9, -9, -9] : [0, 0, 0], null, i == 30 ? -8 : 0);
        FrameUpdateVariables.ConsolidatePathModifiers();
        fixture.Terrain.RecenterTerrain(true);
        Assert.Contains(rows, row => fixture.Terrain.IsCreek(row));
        Assert.All(rows.Where((_, i) => i is < 19 or > 22), row => Assert.False(fixture.Terrain.IsCreek(row)));
    }

    [Fact]
    public void A_valley_goes_down_with_its_road()
    {
        using var fixture = new TerrainFixture(isValley: true);
        fixture.Path.OnItemGenerationPointReached += row => FrameUpdateVariables.AddPathModifiers(row, [0, 0, 0], null, -0.5f);
        for (int i = 0; i < 600; i++) fixture.Ride();
        Assert.True(FrameUpdateVariables.AccumulatedWorldElevation < -40);
        for (float ahead = 5; ahead < 150; ahead += 9)
        {
            var road = FrameUpdateVariables.FindPathPointAtDepth(FrameUpdateVariables.CenteredPosition.Z + ahead);
            Assert.InRange(fixture.Terrain.GetMeshVertexHeight(road + new Vector3(55, 0, 0)) - road.Y, 5, 25);
            Assert.InRange(fixture.Terrain.GetMeshVertexHeight(road + new Vector3(70, 0, 0)) - road.Y, -15, 15);      // behind its slopes
        }
    }

    [Theory]
    [InlineData(-1, 0, 2, -1, 2)]        // the middle lane is lowest and takes three columns
    [InlineData(0, 0, 0, 0, 1)]
    [InlineData(-2, 0, 0, 1, 1)]         // the left lane is lowest, and the middle takes none
    [InlineData(0, 0, -2, 0, 0)]
    public void Lower_lanes_take_more_terrain_columns(float first, float center, float last, int from, int to)
    {
        if (first == -1) (first, center, last) = (0, -3, 0);
        Assert.Equal((from, to), TerrainSculptor.GetMiddleLaneColumns(first, center, last));
    }

    [Fact]
    public void Trees_darken_the_ground_where_they_stand_also_after_it_moved()
    {
        using var fixture = new TerrainFixture();
        var tree = new Vector3(-40, 0, 200);
        fixture.Terrain.AddShadow(tree, 8);
        fixture.Terrain.RecenterTerrain(true);
        byte Light() => fixture.Terrain.m_Colours[fixture.Terrain.ToIndex(fixture.Terrain.GetClosestTerrainCoordinate(tree, true))].A;
        Assert.InRange(Light(), (byte)0, (byte)110);
        for (int i = 0; i < 200; i++) fixture.Ride();
        Assert.InRange(Light(), (byte)0, (byte)110);
    }

    [Fact]
    public void Positions_of_tree_trunks_stay_known_while_the_ground_moves()
    {
        using var fixture = new TerrainFixture();
        Vector3 tree = new(-41.5f, 0, 201), other = new(-36, 0, 201);
        fixture.Terrain.AddShadow(tree, 8);
        fixture.Terrain.AddShadow(other, 8);
        for (int i = 0; i < 2; i++)
        {
            Assert.All([tree, other], trunk => Assert.True(fixture.Terrain.HasTrunk(trunk + new Vector3(1, 3, -1), 1.9f)));
            Assert.All([-46f, -38.8f, -33f], x => Assert.False(fixture.Terrain.HasTrunk(new(x, 0, 201), 1.9f)));
            for (int k = 0; k < 100; k++) fixture.Ride();
        }
    }
}
