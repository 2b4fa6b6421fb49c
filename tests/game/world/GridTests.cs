using System.Numerics;
using Engine;

namespace Velmora.Tests.Game.World;

public class GridTests
{
    [Fact]
    public void Coordinates_wrap_around_and_are_truncated()
    {
        Assert.Equal((4, 2), (Coord2.Modulo(-1, 5), Coord2.Modulo(7, 5)));
        Assert.Equal(new Coord2(2, -1), new Coord2(5, -3) * 0.5f);
        Assert.Equal(-2, Coord2.ToInt(-2.7f));
        Assert.Equal(90, Coord2.Angle(new(3, 0), new(0, -2)), 3);
        Assert.Equal(new Coord2(1, 1), Coord2.ClampMagnitude(new(4, 4), 2));
        Assert.NotEqual(new Coord2(0, 3), new Coord2(0, 4));
    }

    [Fact]
    public void Grid_triangles_are_clockwise_and_its_vertices_can_be_looked_up()
    {
        using var game = Headless.Start();
        var grid = new Node("Grid") { Position = new(10, 2, 0), LocalScale = new(2, 1, 2) }.Add<MeshGenerator>();
        grid.CreateMesh(3, 2, true);
        grid.RefreshScaleFactor();
        Assert.Equal([0, 4, 1, 0, 3, 4, 1, 5, 2, 1, 4, 5], grid.m_Triangles);
        Assert.Equal(new Vector3(14, 2, 2), grid.GetMeshVertexPosition(new(2, 1)));
        Assert.Equal(new Vector3(2, 0, 1), grid.VertexMeshPosition(new(14, 2, 2)));
        Assert.Equal(5, grid.ToIndex(new(-1, -1), true));
        Assert.ThrowsAny<IndexOutOfRangeException>(() => grid.ToIndex(new(3, 0)));
        grid.m_Vertices[4].Y = 4;
        Assert.Equal(2 + 2, grid.GetMeshVertexHeight(new(12, 0, 1)), 4);
    }

    [Theory]
    [InlineData(1, 190, 127, 158)]
    [InlineData(-10, 0, 127, 0)]
    [InlineData(0, 127, 127, 127)]
    public void Heights_are_encoded_as_vertex_colors(float height, byte r, byte g, byte b) =>
        Assert.Equal(new Color32(r, g, b), MeshGenerator.GetVertexColor(new(2, 0, 4), height));
}
