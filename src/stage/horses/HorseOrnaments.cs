namespace Velmora.Stage;

/// <summary>Flowers and leaves that a horse wears.</summary>
sealed partial class HorseModel
{
    /// <summary>Adds a blossom on the builder's current bone. Its normals lean upward, as if light shone through the petals.</summary>
    public void Blossom(MeshBuilder mesh, Vector3 at, Vector3 ahead, float radius,
        int petals, Vector3 color, Vector3 edge, Vector3 heart, float cup = 0.35f, float broad = 0.42f, float turn = 0)
    {
        int first = mesh.Vertices.Count;
        mesh.Blossom(at, ahead, radius, petals, color, edge, heart, cup, broad, turn, isSmall: !Detail.IsNear)
            .ForEach((ref Vertex vertex) => vertex.Normal = Vector3.Normalize(vertex.Normal + 0.95f * Vector3.UnitY), first);
    }

    /// <summary>Adds a blossom where a ray hits the skin.</summary>
    public void Flower(int bone, Vector3 from, Vector3 to, float radius,
        int petals, Vector3 color, Vector3 edge, Vector3 heart, float cup = 0.35f, float broad = 0.42f, float off = 0.02f)
    {
        var (at, n) = Body.RayCast(from, to);
        (Face.Skin, Face.Gloss) = (bone, 0.15f);
        Blossom(Face, at + n * off, n + V(0, 0.15f, 0), radius, petals, color, edge, heart, cup, broad);
    }

    public void Sprig(int bone, Vector3 at, Vector3 to, float length, float width, Vector3 color, Vector3 tip)
    {
        (Face.Skin, Face.Gloss) = (bone, 0.15f);
        to = Vector3.Normalize(to);
        Face.Leaf([at, at + to * length * 0.5f + V(0, length * 0.12f, 0), at + to * length], Vector3.Cross(to, V(0.1f, 1, 0.3f)),
            t => width * MathF.Sin(MathF.PI * (0.06f + t * 0.92f)), t => Mix(color, tip, t), Detail.IsNear ? 4 : 3, 0.3f);
    }
}
