using VelMora.Extensions;

namespace Velmora.Stage;

/// <summary>The ridden horse's face in a round window. It is rendered once, on the road, before the meter slides in.</summary>
sealed class HorseFaceSnapshot : Component
{
    const int TextureSize = 160, WaitFrames = 4;            // frames, until the horse has found its stride

    [Stored] public MeshRenderer Quad = null!;
    [Stored] public PlayerController Player = null!;

    Texture? texture;
    int waitedFrames;

    protected override void OnLateFrame()
    {
        if (texture != null || Player.Behaviour is not { } horse || ++waitedFrames < WaitFrames) return;
        if (Resources.IsWarmingUp) return;                  // behind a loading screen, objects whose textures are missing are left out
        if (horse.Node.FindTransform("Bip001 Head") is not { } head) return;
        var camera = new Node("FaceEye").Add<Camera>();
        Vector3 face = head.Position + V(0.05f, 0.06f, 0.12f);
        camera.Node.Position = face + V(-2.5f, 0.25f, 3.6f);
        camera.Node.LookAt(face);
        camera.FieldOfView = 12.5f;
        camera.Near = 0.5f;
        camera.Far = 8;
        camera.Aspect = 1;
        camera.Enabled = false;
        (camera.Mask, camera.ClearMode, camera.ClearColor) = (~Layers.Mask("GUI", "UI", "Render", "StartUp"), ClearMode.Color, ToColor(Hex(0xBFE8C8)));
        texture = PortraitStudio.Capture(camera, TextureSize);
        Destroy(camera.Node);
        Quad.Material.Texture = texture;
    }

    protected override void OnDestroyed() => Destroy(texture);
}

/// <summary>Streaks from the edges of the screen toward the end of the road, while the horse gathers itself and shoots off.</summary>
sealed class SpeedLines : Component
{
    const float ChangeInterval = 0.07f;

    [Stored] public SpeedBurstContext Burst = null!;
    [Stored] public MeshRenderer Lines = null!;

    float alpha, timeSinceChange;
    int variant;

    protected override void OnFirstFrame() => Lines.Enabled = false;

    protected override void OnFrame()
    {
        float targetAlpha = Burst.CurrentState is SpeedBurstSonicBoomState ? 0.8f : 0;
        if (alpha == 0 && targetAlpha == 0) return;
        alpha = targetAlpha > alpha ? MathF.Min(targetAlpha, alpha + Time.RealDelta * 2.4f) : MathF.Max(targetAlpha, alpha - Time.RealDelta * 1.2f);
        Lines.Enabled = alpha > 0;
        Lines.SharedMaterial!.Tint = new(1, 1, 1, alpha);
        timeSinceChange += Time.RealDelta;
        if (timeSinceChange < ChangeInterval) return;
        timeSinceChange = 0;
        Lines.Node.LocalAngles = V(0, 0, ++variant * 137.5f % 360);             // never the same streaks twice in a row
        Lines.Node.LocalScale = new(1 + 0.12f * (variant % 3), 1 + 0.12f * (variant % 3), 1);
    }

    /// <summary>Thin wedges of random length around an open center.</summary>
    public static Mesh MakeMesh()
    {
        const int count = 46;
        var it = new Mesh { Positions = new Vector3[count * 3], Colors = new Color32[count * 3], Indices = new int[count * 3] };
        for (int i = 0; i < count; i++)
        {
            float angle = (i + 0.7f * Hash(i)) * MathF.Tau / count, halfAngle = 0.006f + 0.014f * Hash(i + 50), innerRadius = 300 + 260 * Hash(i + 100);
            it.Positions[i * 3] = V(MathF.Sin(angle), MathF.Cos(angle), 0) * innerRadius;
            it.Positions[i * 3 + 1] = V(MathF.Sin(angle - halfAngle), MathF.Cos(angle - halfAngle), 0) * 1200;
            it.Positions[i * 3 + 2] = V(MathF.Sin(angle + halfAngle), MathF.Cos(angle + halfAngle), 0) * 1200;
            for (int k = 0; k < 3; k++) (it.Colors[i * 3 + k], it.Indices[i * 3 + k]) = (new(255, 255, 255, (byte)(k == 0 ? 90 : 255)), i * 3 + k);
        }
        it.SetUv(0, new Vector2[count * 3]);
        it.MarkDirty(MeshAttributes.All);
        return it;
    }

    public static void Make(Node ui, SpeedBurstContext burst)
    {
        var node = new Node("SpeedLines", ui) { LocalPosition = V(0, 20, 90) };
        var it = node.Add<SpeedLines>();
        it.Burst = burst;
        it.Lines = new Node("Streaks", node).Add<MeshRenderer>();
        (it.Lines.Mesh, it.Lines.SharedMaterial) =
            (Resources.LoadRequired<Mesh>("Shapes/Ride/Streaks"), new Material(Shader.Find("Vorel Works/Unlit Transparent")!) { Name = "Streaks" });
        it.Lines.SharedMaterial.Tint = new(1, 1, 1, 0);
    }
}
