namespace Velmora.Stage;

/// <summary>Creates meshes for the road. The generators write heights into the vertex colors of obstacles, so the colors are stored as UVs.</summary>
static class TrackMesh
{
    public static Mesh ToTrackMesh(this MeshBuilder shape, string name)
    {
        var mesh = shape.Simplify(0.006f).ToMesh();
        ObstacleGenerator.SetVertexColours(null, mesh);
        mesh.SetUv(1, [.. shape.Vertices.Select(vertex => new Vector2(vertex.Color.X, vertex.Color.Y))]);
        mesh.SetUv(2, [.. shape.Vertices.Select(vertex => new Vector2(vertex.Color.Z, vertex.Occlusion))]);
        mesh.SetUv(3, [.. shape.Vertices.Select(vertex => new Vector2(vertex.Glow, vertex.Gloss))]);
        mesh.SetUv(4, [.. shape.Vertices.Select(vertex => new Vector2(vertex.Sway, 0))]);
        mesh.MarkDirty(MeshAttributes.All);
        mesh.Name = name;
        return mesh;
    }

    /// <summary>A round shadow on the ground, with a soft edge.</summary>
    public static Mesh ShadowMesh(float width, float depth)
    {
        float y = PathMeshGenerator.DEFAULT_POSITION_OFFSET.Y + 0.04f;             // the road is drawn above its own path
        var mesh = new Mesh
        {
            Positions = [new(-width, y, -depth), new(width, y, -depth), new(width, y, depth), new(-width, y, depth)],
            Normals = [Vector3.UnitY, Vector3.UnitY, Vector3.UnitY, Vector3.UnitY], Indices = [0, 2, 1, 0, 3, 2], Name = "Shade"
        };
        mesh.SetUv(0, [new(-1, -1), new(1, -1), new(1, 1), new(-1, 1)]);
        mesh.MarkDirty(MeshAttributes.All);
        return mesh;
    }
}
