namespace Velmora.Stage;

/// <summary>Turns a shape into a mesh for things beside the road. They are joined by the dozen, and only one texture place survives that: so its whole
/// numbers carry how much a corner glows and sways and how leafy it is, its fraction where the painted leaves lie.</summary>
static class SceneryMesh
{
    const float Leaves = 0.30f;      // leaf pictures a unit

    /// <summary>isWhole: without simpler forms. What is joined cannot use them, and what never comes nearer needs none.</summary>
    public static Mesh ToSceneryMesh(this Shape shape, bool isWhole = false)
    {
        shape.FaceOutward();
        int count = shape.Corners.Count;
        var mesh = new Mesh { Points = new Vector3[count], Normals = new Vector3[count], Colors = new Color32[count], Triangles = [.. shape.Triangles] };
        var made = new Vector2[count];
        for (int i = 0; i < count; i++)
        {
            var c = shape.Corners[i];
            mesh.Points[i] = c.Place;
            mesh.Normals[i] = c.Normal;
            mesh.Colors[i] = Ink32(c.Ink, c.Open);
            int code = Step(c.Glow, 15) + 16 * Step(c.Sway, 15) + 256 * Step(c.Leaf, 3);
            made[i] = new(code * 16 + Math.Clamp((c.Place.X + c.Place.Z * 0.5f) * Leaves, -7.9f, 7.9f), (c.Place.Y + c.Place.Z * 0.3f) * Leaves);
        }
        mesh.SetUv(0, made);
        mesh.Changed(MeshPart.All);
        if (isWhole) return mesh;
        mesh.Gather();
        shape.Triangles.Clear();
        shape.Triangles.AddRange(mesh.Triangles);                      // the simpler forms keep this order
        mesh.Simpler = shape.Simpler();
        return mesh;
    }

    static int Step(float part, int most) => (int)(Math.Clamp(part, 0, 1) * most + 0.5f);
}
