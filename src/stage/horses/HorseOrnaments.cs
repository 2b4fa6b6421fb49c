namespace Velmora.Stage;

/// <summary>Flowers and leaves that a horse wears.</summary>
sealed partial class HorseModel
{
    /// <summary>Adds a blossom on the builder's current bone. Its normals lean upward, as if light shone through the petals.</summary>
    public void Blossom(MeshBuilder mesh, Vector3 at, Vector3 forward, float radius,
        int petals, Vector3 color, Vector3 edgeColor, Vector3 centerColor, float cup = 0.35f, float widthRatio = 0.42f, float turn = 0)
    {
        int first = mesh.Vertices.Count;
        mesh.Blossom(at, forward, radius, petals, color, edgeColor, centerColor, cup, widthRatio, turn, isLowPoly: !Detail.IsNear)
            .ForEach((ref Vertex vertex) => vertex.Normal = Vector3.Normalize(vertex.Normal + 0.95f * Vector3.UnitY), first);
    }

    /// <summary>Adds a blossom where a ray hits the skin.</summary>
    public void Flower(int bone, Vector3 origin, Vector3 direction, float radius,
        int petals, Vector3 color, Vector3 edgeColor, Vector3 centerColor, float cup = 0.35f, float widthRatio = 0.42f, float offset = 0.02f)
    {
        var (at, n) = Body.RayCast(origin, direction);
        (SmallParts.Skin, SmallParts.Gloss) = (bone, 0.15f);
        Blossom(SmallParts, at + n * offset, n + V(0, 0.15f, 0), radius, petals, color, edgeColor, centerColor, cup, widthRatio);
    }

    public void Leaf(int bone, Vector3 at, Vector3 direction, float length, float width, Vector3 color, Vector3 tip)
    {
        (SmallParts.Skin, SmallParts.Gloss) = (bone, 0.15f);
        direction = Vector3.Normalize(direction);
        SmallParts.Leaf([at, at + direction * length * 0.5f + V(0, length * 0.12f, 0), at + direction * length], Vector3.Cross(direction, V(0.1f, 1, 0.3f)),
            t => width * MathF.Sin(MathF.PI * (0.06f + t * 0.92f)), t => Mix(color, tip, t), Detail.IsNear ? 4 : 3, 0.3f);
    }
}
