namespace Velmora.Stage;

/// <summary>Turns a shape into a mesh for the road. The generators write heights into the colours of obstacles, so the inks travel as texture places.</summary>
static class TrackMesh
{
    public static Mesh ToTrackMesh(this Shape shape, string name)
    {
        var mesh = shape.Spare(0.006f).ToMesh();
        ObstacleGenerator.SetVertexColours(null, mesh);
        mesh.SetUv(1, [.. shape.Corners.Select(c => new Vector2(c.Ink.X, c.Ink.Y))]);
        mesh.SetUv(2, [.. shape.Corners.Select(c => new Vector2(c.Ink.Z, c.Open))]);
        mesh.SetUv(3, [.. shape.Corners.Select(c => new Vector2(c.Glow, c.Gloss))]);
        mesh.SetUv(4, [.. shape.Corners.Select(c => new Vector2(c.Sway, 0))]);
        mesh.Changed(MeshPart.All);
        mesh.Name = name;
        return mesh;
    }

    /// <summary>A disc on the ground whose edge is soft.</summary>
    public static Mesh Shade(float wide, float deep)
    {
        float high = PathMeshGenerator.DEFAULT_POSITION_OFFSET.Y + 0.04f;          // the road lies above its own path
        var mesh = new Mesh
        {
            Points = [new(-wide, high, -deep), new(wide, high, -deep), new(wide, high, deep), new(-wide, high, deep)],
            Normals = [Vector3.UnitY, Vector3.UnitY, Vector3.UnitY, Vector3.UnitY], Triangles = [0, 2, 1, 0, 3, 2], Name = "Shade"
        };
        mesh.SetUv(0, [new(-1, -1), new(1, -1), new(1, 1), new(-1, 1)]);
        mesh.Changed(MeshPart.All);
        return mesh;
    }
}
