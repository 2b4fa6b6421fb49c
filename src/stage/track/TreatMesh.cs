namespace Velmora.Stage;

static class TreatMesh
{
    /// <summary>Gifts keep their inks in their colours: nobody writes heights into them.</summary>
    public static Mesh ToTreatMesh(this Shape shape, string name)
    {
        var mesh = shape.ToMesh();
        mesh.Name = name;
        return mesh;
    }
}
