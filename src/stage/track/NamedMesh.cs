namespace Velmora.Stage;

static class NamedMesh
{
    /// <summary>For pickups and powers, which keep their vertex colors. Obstacles need ToTrackMesh, because their generator writes heights into the colors.</summary>
    public static Mesh ToNamedMesh(this MeshBuilder shape, string name)
    {
        var mesh = shape.ToMesh();
        mesh.Name = name;
        return mesh;
    }
}
