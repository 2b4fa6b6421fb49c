namespace Velmora.Tests.Engine;

// Directions, rotations and positions: a wrong sign here would show in every frame.
public sealed class TransformTests : IDisposable
{
    readonly Headless game = Headless.Start();
    public void Dispose() => game.Dispose();

    static void Near(Vector3 expected, Vector3 actual, float tolerance = 1e-4f) =>
        Assert.True(Vector3.Distance(expected, actual) <= tolerance, $"expected {expected}, found {actual}");

    [Fact]
    public void Quarter_turns_go_the_right_way()
    {
        Near(Vector3.UnitX, Vector3.Transform(Vector3.UnitZ, Maths.FromEuler(0, 90, 0)));
        Near(-Vector3.UnitY, Vector3.Transform(Vector3.UnitZ, Maths.FromEuler(90, 0, 0)));
        Near(Vector3.UnitY, Vector3.Transform(Vector3.UnitX, Maths.FromEuler(0, 0, 90)));
        Near(new(3, 0, 4), Vector3.Transform(new(0, 0, 5), Maths.LookTo(new(3, 0, 4))));
        Near(Vector3.UnitY, Vector3.Transform(Vector3.UnitZ, Maths.LookTo(Vector3.UnitY)));
    }

    [Theory]
    [InlineData(10, 20, 30)]
    [InlineData(350, 190, 5)]
    [InlineData(90, 40, 0)]
    [InlineData(270, 120, 0)]
    public void Angles_survive_the_conversion_to_a_rotation_and_back(float x, float y, float z) =>
        Near(new(x, y, z), Maths.ToEuler(Maths.FromEuler(x, y, z)), 0.1f);

    [Fact]
    public void A_child_keeps_its_world_position_when_its_parent_changes()
    {
        var parent = new Node("parent") { Position = new(5, 0, 0), LocalScale = new(2, 2, 2), LocalAngles = new(0, 90, 0) };
        var child = new Node("child", parent) { LocalPosition = new(0, 0, 1) };
        Near(new(7, 0, 0), child.Position);
        parent.LocalPosition = new(6, 0, 0);
        Near(new(8, 0, 0), child.Position);
        child.SetParent(null);
        Near(new(8, 0, 0), child.Position);
        Near(new(2, 2, 2), child.LocalScale);
        Near(Vector3.UnitX, child.Forward);
        child.SetParent(parent);
        Near(new(0, 0, 1), child.LocalPosition);
        Near(Vector3.One, child.LocalScale);
        child.LocalAngles = new(-30, 400, 0);
        Assert.Equal(new Vector3(330, 40, 0), child.LocalAngles);
        Near(new(1, 2, 3), child.ToLocal(child.ToWorld(new(1, 2, 3))));
        parent.LocalScale = new(0, 1, 1);
        Assert.True(float.IsFinite(child.ToLocal(Vector3.One).Length()));
    }

    [Fact]
    public void Math_helpers_handle_their_edge_cases()
    {
        Assert.Equal((256, 512, 1), (Maths.NearestPowerOfTwo(300), Maths.NearestPowerOfTwo(400), Maths.NearestPowerOfTwo(0)));
        Assert.Equal(350, Maths.WrapAngle(Maths.TowardsAngle(10, 340, 20)));
        Assert.Equal(new Color32(255, 128, 0, 2), (Color32)new Color(2, 0.5f, -1, 0.0098f));
        Assert.Equal(default, default(Vector3).Normalized());
        float position = 0, speed = 0;
        for (int i = 0; i < 240; i++) position = Maths.SmoothDamp(position, 10, ref speed, 0.5f, 1 / 60f);
        Assert.InRange(position, 9.99f, 10);
        ulong state = Rng.State;
        int[] rolls = Enumerable.Range(0, 1000).Select(_ => Rng.Range(3, 6)).ToArray();
        Assert.Equal([3, 4, 5], rolls.Distinct().Order());
        Rng.State = state;
        Assert.Equal(rolls[0], Rng.Range(3, 6));
        Assert.Equal(4, Rng.Range(4, 2));
        var curve = new Curve((0, 0), (0.5f, 1), (1, 0));
        Assert.Equal((0, 1, 0), (curve.Evaluate(-1), curve.Evaluate(0.5f), curve.Evaluate(2)));
        Assert.InRange(curve.Evaluate(0.45f), 0.9f, 1);
    }
}
