namespace Velmora.Tests.Engine;

public class MeshTests
{
    [Fact]
    public void Merging_flips_mirrored_parts_and_collapses_unused_triangles()
    {
        using var game = Headless.Start();
        var merged = new Mesh();
        Matrix4x4 right = Matrix4x4.CreateTranslation(2, 0, 0), mirrored = Matrix4x4.CreateScale(-1, 1, 1);
        merged.Merge([(Mesh.Quad, right, default), (Mesh.Quad, mirrored, default)]);

        int capacity = merged.Positions.Length;
        Assert.InRange(capacity, 8, 16);
        for (int i = 0; i < merged.Submeshes![0].count; i += 3) Assert.True(FaceNormal(merged, i).Z < 0);
        Assert.Equal(new Bounds(new(1, 0, 0), new(3, 1, 0)), merged.Bounds);

        merged.Merge([(Mesh.Quad, right, default)]);
        Assert.Equal(capacity, merged.Positions.Length);
        Assert.Equal(new Bounds(new(2, 0, 0), new(1, 1, 0)), merged.Bounds);
        Assert.All(merged.Indices[6..], index => Assert.Equal(0, index));
    }

    static Vector3 FaceNormal(Mesh mesh, int i)
    {
        Vector3 a = mesh.Positions[mesh.Indices[i]], b = mesh.Positions[mesh.Indices[i + 1]], c = mesh.Positions[mesh.Indices[i + 2]];
        return Vector3.Cross(b - a, c - a);
    }

    [Fact]
    public void Skinned_bounds_follow_the_bones()
    {
        using var game = Headless.Start();
        Node low = new("Low"), high = new("High");
        high.Position = new(0, 1, 0);
        var mesh = new Mesh
        {
            Positions = [default, new(0, 1, 0), new(0, 2, 0)], Indices = [0, 1, 2],
            Skin = [(default, new(1, 0, 0, 0)), (new(1, 0, 0, 0), new(1, 0, 0, 0)), (new(1, 0, 0, 0), new(1, 0, 0, 0))],
            InverseBindPoses = [Matrix4x4.Identity, Matrix4x4.CreateTranslation(0, -1, 0)],
        };
        mesh.MarkDirty(MeshAttributes.All);
        var skin = new Node("Skin").Add<SkinRenderer>();
        skin.Mesh = mesh;
        skin.Bones = [low, high];

        Assert.Equal(new Vector3(0, 2, 0), skin.Bounds.Max);
        high.Angles = new(0, 0, -90);
        Assert.True(Vector3.Distance(new(1, 1, 0), skin.Bounds.Max) < 1e-4f);
    }
}
