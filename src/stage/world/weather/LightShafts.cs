namespace Velmora.Stage;

/// <summary>Slanted light that falls between the trees. Each shaft stays in its place while the row of them follows the rider.</summary>
sealed class LightShafts : Component, ITieredOptimization
{
    const float Spacing = 34;

    public static void AddTo(Node biome, int color) =>
        TimeOfDayGlow.AddTo("Shafts", biome, Hex(color), 0.62f, 0.55f, 0.55f, 0.24f, 0.36f).Add<LightShafts>();

    public static Mesh Row()
    {
        var mesh = new MeshBuilder();
        for (int k = 1; k <= 4; k++)
            for (int i = 0; i < 2; i++)
            {
                float x = i * 5.2f, width = 2.7f - i * 1.2f;
                Vector3 n = -Vector3.UnitZ, foot = V(x, 0, k * Spacing + i * 3), top = V(x * 0.7f, 30, k * Spacing + i * 3);
                mesh.Uv = new(-1, 0);
                int a = mesh.AddVertex(foot - V(width, 0, 0), n, Vector3.One), b = mesh.AddVertex(top - V(width * 0.6f, 0, 0), n, Vector3.One);
                mesh.Uv = new(1, 0);
                int c = mesh.AddVertex(top + V(width * 0.6f, 0, 0), n, Vector3.One), d = mesh.AddVertex(foot + V(width, 0, 0), n, Vector3.One);
                mesh.AddQuad(a, b, c, d);
            }
        return mesh.ToMesh();
    }

    protected override void OnCreated() => TieredOptimizationHelper.Optimize(this);

    protected override void OnLateFrame()
    {
        var here = FrameUpdateVariables.CenteredPosition;
        Node.Position = here with { Y = FrameUpdateVariables.CenteredWorldElevation, Z = MathF.Floor(here.Z / Spacing) * Spacing };
    }

    /// <summary>Too expensive for weak machines.</summary>
    public void LowEndOptimization() => Destroy(Node);
    public void LowEndAndroidOptimization() => LowEndOptimization();
    public void MidEndOptimization() { }
    public void HighEndOptimization() { }
}
