namespace Velmora.Stage;

/// <summary>Slanted light that falls between the trees. Each shaft keeps its place along the way while the row of them follows the rider.</summary>
sealed class Shafts : Component, ITieredOptimization
{
    const float Apart = 34;

    public static void Hang(Node biome, int ink) =>
        GlowOfHours.Hang("Shafts", biome, Hex(ink), 0.62f, 0.55f, 0.55f, 0.24f, 0.36f).Add<Shafts>();

    public static Mesh Row()
    {
        var shape = new Shape();
        for (int k = 1; k <= 4; k++)
            for (int i = 0; i < 2; i++)
            {
                float x = i * 5.2f, wide = 2.7f - i * 1.2f;
                Vector3 n = -Vector3.UnitZ, foot = V(x, 0, k * Apart + i * 3), top = V(x * 0.7f, 30, k * Apart + i * 3);
                shape.Uv = new(-1, 0);
                int a = shape.Add(foot - V(wide, 0, 0), n, Vector3.One), b = shape.Add(top - V(wide * 0.6f, 0, 0), n, Vector3.One);
                shape.Uv = new(1, 0);
                int c = shape.Add(top + V(wide * 0.6f, 0, 0), n, Vector3.One), d = shape.Add(foot + V(wide, 0, 0), n, Vector3.One);
                shape.Quad(a, b, c, d);
            }
        return shape.ToMesh();
    }

    protected override void OnCreated() => TieredOptimizationHelper.Optimize(this);

    protected override void OnLateFrame()
    {
        var here = FrameUpdateVariables.CenteredPosition;
        Node.Position = here with { Y = FrameUpdateVariables.CenteredWorldElevation, Z = MathF.Floor(here.Z / Apart) * Apart };
    }

    /// <summary>So much light costs weak machines too much.</summary>
    public void LowEndOptimization() => Destroy(Node);
    public void LowEndAndroidOptimization() => LowEndOptimization();
    public void MidEndOptimization() { }
    public void HighEndOptimization() { }
}
