using VelMora.Extensions;

namespace Velmora.Stage;

/// <summary>The ridden horse's own face in a round window. It is filmed once, on the road, when the meter comes in.</summary>
sealed class RiderFace : Component
{
    const int Pixels = 160, Wait = 4;                       // frames, until the horse has found its stride

    [Stored] public MeshRenderer m_Window = null!;
    [Stored] public PlayerController m_Player = null!;

    Texture? picture;
    int frames;

    protected override void OnLateFrame()
    {
        if (picture != null || m_Player.Behaviour is not { } horse || ++frames < Wait) return;
        if (Resources.IsRehearsing) return;                 // behind a cover, what still waits for its colours is left out
        if (horse.Node.FindTransform("Bip001 Head") is not { } head) return;
        var eye = new Node("FaceEye").Add<Camera>();
        Vector3 face = head.Position + V(0.05f, 0.06f, 0.12f);
        eye.Node.Position = face + V(-2.5f, 0.25f, 3.6f);
        eye.Node.LookAt(face);
        eye.FieldOfView = 12.5f;
        eye.Near = 0.5f;
        eye.Far = 8;
        eye.Aspect = 1;
        eye.Enabled = false;
        (eye.Mask, eye.Backdrop, eye.Background) = (~Layers.Mask("GUI", "UI", "Render", "StartUp"), Backdrop.Color, Ink(Hex(0xBFE8C8)));
        picture = Studio.Take(eye, Pixels);
        Destroy(eye.Node);
        m_Window.Material.Picture = picture;
    }

    protected override void OnDestroyed() => Destroy(picture);
}

/// <summary>Streaks from the edges of the picture toward the road's end, while the horse gathers itself and shoots off.</summary>
sealed class SpeedLines : Component
{
    const float Beat = 0.07f;

    [Stored] public SpeedBurstContext m_Burst = null!;
    [Stored] public MeshRenderer m_Lines = null!;

    float alpha, since;
    int turn;

    protected override void OnFirstFrame() => m_Lines.Enabled = false;

    protected override void OnFrame()
    {
        float wanted = m_Burst.CurrentState is SpeedBurstSonicBoomState ? 0.8f : 0;
        if (alpha == 0 && wanted == 0) return;
        alpha = wanted > alpha ? MathF.Min(wanted, alpha + Time.RealDelta * 2.4f) : MathF.Max(wanted, alpha - Time.RealDelta * 1.2f);
        m_Lines.Enabled = alpha > 0;
        m_Lines.SharedMaterial!.Tint = new(1, 1, 1, alpha);
        since += Time.RealDelta;
        if (since < Beat) return;
        since = 0;
        m_Lines.Node.LocalAngles = V(0, 0, ++turn * 137.5f % 360);              // never the same streaks twice in a row
        m_Lines.Node.LocalScale = new(1 + 0.12f * (turn % 3), 1 + 0.12f * (turn % 3), 1);
    }

    /// <summary>Thin wedges round an open middle, each as long as chance wants.</summary>
    public static Mesh Streaks()
    {
        const int count = 46;
        var it = new Mesh { Points = new Vector3[count * 3], Colors = new Color32[count * 3], Triangles = new int[count * 3] };
        for (int i = 0; i < count; i++)
        {
            float angle = (i + 0.7f * Hash(i)) * MathF.Tau / count, half = 0.006f + 0.014f * Hash(i + 50), from = 300 + 260 * Hash(i + 100);
            it.Points[i * 3] = V(MathF.Sin(angle), MathF.Cos(angle), 0) * from;
            it.Points[i * 3 + 1] = V(MathF.Sin(angle - half), MathF.Cos(angle - half), 0) * 1200;
            it.Points[i * 3 + 2] = V(MathF.Sin(angle + half), MathF.Cos(angle + half), 0) * 1200;
            for (int k = 0; k < 3; k++) (it.Colors[i * 3 + k], it.Triangles[i * 3 + k]) = (new(255, 255, 255, (byte)(k == 0 ? 90 : 255)), i * 3 + k);
        }
        it.SetUv(0, new Vector2[count * 3]);
        it.Changed(MeshPart.All);
        return it;
    }

    public static void Make(Node signs, SpeedBurstContext burst)
    {
        var node = new Node("SpeedLines", signs) { LocalPosition = V(0, 20, 90) };
        var it = node.Add<SpeedLines>();
        it.m_Burst = burst;
        it.m_Lines = new Node("Streaks", node).Add<MeshRenderer>();
        (it.m_Lines.Mesh, it.m_Lines.SharedMaterial) =
            (Resources.Need<Mesh>("Shapes/Ride/Streaks"), new Material(Shader.Find("Vorel Works/Unlit Transparent")!) { Name = "Streaks" });
        it.m_Lines.SharedMaterial.Tint = new(1, 1, 1, 0);
    }
}
