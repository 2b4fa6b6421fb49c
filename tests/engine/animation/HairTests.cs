namespace Velmora.Tests.Engine;

// A strip of hair on one bone: hangs, swings and stays close to its skin.
public sealed class HairTests : IDisposable
{
    readonly Headless game = Headless.Start();
    readonly Node bone = new("bone") { Position = new(0, 5, 0) };
    readonly Hair hair;

    public HairTests()
    {
        var mesh = new Mesh { Positions = [.. Enumerable.Range(0, 10).Select(i => new Vector3(i % 2 * 0.2f, 0, i / 2 * 0.5f))] };
        mesh.Indices = [.. Enumerable.Range(0, 4).SelectMany(i => new[] { i * 2, i * 2 + 2, i * 2 + 1, i * 2 + 1, i * 2 + 2, i * 2 + 3 })];
        mesh.Normals = [.. Enumerable.Repeat(Vector3.UnitY, 10)];
        mesh.Skin = [.. Enumerable.Repeat((new Vector4(0, 0, 0, 0), new Vector4(1, 0, 0, 0)), 10)];
        mesh.InverseBindPoses = [Matrix4x4.Identity];
        mesh.MarkDirty(MeshAttributes.All);
        var node = new Node("mane", bone);
        var skin = node.Add<SkinRenderer>();
        skin.Mesh = mesh;
        skin.Bones = [bone];
        skin.RootBone = bone;
        hair = node.Add<Hair>();
        hair.Coefficients = [.. Enumerable.Range(0, 10).Select(i => (i / 2 * 0.5f, 100f))];
    }

    public void Dispose() => game.Dispose();

    /// Hair that nobody looks at is not simulated.
    void Simulate(float seconds)
    {
        for (double end = Time.Clock + seconds; Time.Clock < end; game.Frame()) _ = hair.Points;
    }

    [Fact]
    public void It_hangs_from_fixed_roots_and_keeps_its_length()
    {
        Simulate(3);
        Assert.Equal(10, hair.Count);
        Assert.True(Vector3.Distance(hair.Points[0], default) < 1e-3f, "the root moved");
        Assert.InRange(hair.Points[9].Y, -2.01f, -0.8f);
        Assert.InRange(Vector3.Distance(hair.Points[6], hair.Points[8]), 0.4f, 0.6f);
        var rest = hair.Points[9];
        game.Frame();
        Assert.True(Vector3.Distance(rest, hair.Points[9]) < 0.02f, "it still moves");
    }

    [Fact]
    public void It_lags_behind_a_moving_head_and_survives_teleports_and_invalid_wind()
    {
        Simulate(3);
        var rest = hair.Points[9];
        for (int i = 0; i < 10; i++)
        {
            bone.Position += new Vector3(0.1f, 0, 0);
            game.Frame();
        }
        Assert.True(hair.Points[9].X < rest.X - 0.02f, $"{hair.Points[9]} after {rest}");
        bone.Position = new(1000, 0, 0);
        game.Frame();
        Assert.True(hair.Points[9].Length() < 3);
        hair.Wind = new(float.NaN);
        game.Frame();
        hair.Wind = default;
        Simulate(1);
        Assert.True(float.IsFinite(hair.Points[9].Length()));
    }

    [Fact]
    public void It_allocates_nothing_and_stops_while_invisible()
    {
        Simulate(3);
        bone.Position += Vector3.UnitX;
        long before = GC.GetAllocatedBytesForCurrentThread();
        Simulate(1);
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
        game.Seconds(2);
        var last = hair.SimulatedMesh!.Positions[9];
        bone.Position += Vector3.UnitX;
        game.Frame(5);
        Assert.Equal(last, hair.SimulatedMesh.Positions[9]);
        _ = hair.Points;
        game.Frame(2);
        Assert.NotEqual(last, hair.SimulatedMesh.Positions[9]);
    }

    [Fact]
    public void Capsules_push_it_aside_and_make_no_contacts()
    {
        var capsule = new Node("neck", bone) { LocalPosition = new(0, -0.6f, 1.5f) }.Add<CapsuleCollider>();
        capsule.Radius = 0.4f;
        capsule.Height = 3;
        capsule.Axis = 0;
        hair.Capsules = [capsule];
        Simulate(3);
        foreach (var point in hair.Points)
            Assert.True(new Vector2(point.Y + 0.6f, point.Z - 1.5f).Length() > 0.37f, $"{point} is inside");
        var hits = new List<Hit>();
        CollisionWorld.RayCast(new(new(0, 20, 1.5f), -Vector3.UnitY), -1, hits);
        Assert.Empty(hits);
    }
}
