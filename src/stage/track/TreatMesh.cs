namespace Velmora.Stage;

static class TreatMesh
{
    /// <summary>Gifts use their vertex colors as such, because no generator writes heights into them.</summary>
    public static Mesh ToTreatMesh(this MeshBuilder shape, string name)
    {
        var mesh = shape.ToMesh();
        mesh.Name = name;
        return mesh;
    }
}
