namespace Vorel.Platforms.Desktop;

/// <summary>Dots that run in a ring over everything, on a dimmed picture if wanted.</summary>
public class DesktopSpinner : INativeSpinner
{
    const int Dots = 8;
    const float Radius = 40, Dot = 12;

    Node? node;
    bool isOverlayVisible;

    public event Action? Shown, Hidden;

    public bool IsOverlayVisible
    {
        set
        {
            isOverlayVisible = value;
            if (node?.Child("Overlay") is { } overlay) overlay.Active = value;
        }
    }

    public void Show()
    {
        if (node == null) node = Make();
        Shown?.Invoke();
    }

    public void Hide()
    {
        EngineObject.Destroy(node);
        node = null;
        Hidden?.Invoke();
    }

    Node Make()
    {
        int layer = Layers.Named("Spinner");
        var root = new Node("Spinner");
        var camera = new Node("Camera", root) { LocalPosition = new(0, 0, -10) }.Add<Camera>();
        camera.IsFlat = true;
        camera.Size = 384;
        camera.Near = 1;
        camera.Far = 20;
        camera.Depth = 1000;
        (camera.Backdrop, camera.Mask) = (Backdrop.Depth, Layers.Mask("Spinner"));
        Quad(root, "Overlay", default, new(4000, 4000, 1), new(0, 0, 0, 0.5f)).Active = isOverlayVisible;
        var ring = new Node("Ring", root);
        for (int i = 0; i < Dots; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / Dots);
            Quad(ring, "Dot", new(cos * Radius, sin * Radius, -1), new(Dot, Dot, 1), new(1, 1, 1, (i + 1f) / Dots)).LocalAngles = new(0, 0, i * 360f / Dots);
        }
        ring.Add<Turning>();
        root.SetLayer(layer, below: true);
        root.Persist();
        return root;
    }

    static Node Quad(Node parent, string name, Vector3 place, Vector3 size, Color color)
    {
        var it = new Node(name, parent) { LocalPosition = place, LocalScale = size };
        var renderer = it.Add<MeshRenderer>();
        renderer.Mesh = Mesh.Quad;
        renderer.SharedMaterial = new(Shader.Find("sprite")!);
        renderer.SharedMaterial.Tint = color;
        return it;
    }

    sealed class Turning : Component
    {
        protected override void OnFrame() => Node.Turn(new(0, 0, -360 * Time.RealDelta));
    }
}
