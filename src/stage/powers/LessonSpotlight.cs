using Vorel.Cameras;

namespace Velmora.Stage;

/// <summary>Dims the screen during a lesson, except for the horse and what lies ahead of it.</summary>
sealed class LessonSpotlight : Component
{
    const float Width = 2000, Height = 900, Bottom = -384, Margin = 60;

    [Stored] public SegmentFTUXContext Lessons = null!;
    [Stored] public Camera Camera = null!;
    [Stored] public MeshRenderer Overlay = null!;

    public static Renderer Make(Node root, SegmentFTUXContext lessons, Camera camera)
    {
        var node = new Node("Dusk", root) { LocalPosition = V(0, 0, 380), LocalScale = V(Width, Height, 1) };
        var it = node.Add<LessonSpotlight>();
        it.Lessons = lessons;
        it.Camera = camera;
        it.Overlay = Ui.Quad(node, "Velmora/Spotlight");
        it.Overlay.SharedMaterial!.Tint = new(0.16f, 0.08f, 0.30f);
        return it.Overlay;
    }

    protected override void OnLateFrame()
    {
        var window = default(Vector4);
        if (Lessons.Obstacle is { Exists: true } obstacle && CameraManager.Instance.GUICamera is { } guiCamera)
        {
            Bounds? bounds = null;
            foreach (var part in obstacle.FindAll<Renderer>())
            {
                var union = bounds ?? part.Bounds;
                union.Include(part.Bounds);
                bounds = union;
            }
            if (bounds is not { } box) return;
            Vector3 left = ToGui(box.Min), right = ToGui(box.Max with { Z = box.Min.Z });
            float x = (left.X + right.X) / 2, y = (right.Y + Bottom) / 2;
            window = new(0.5f + x / Width, 0.5f + y / Height, ((right.X - left.X) / 2 + Margin) * 1.25f / Width,
                ((right.Y - Bottom) / 2 + Margin) * 1.25f / Height);
            Vector3 ToGui(Vector3 position) => guiCamera.ScreenToWorld(Camera.WorldToScreen(position) with { Z = 0 });
        }
        Overlay.Material.Set("_Window", window);
    }
}
