namespace Vorel.Platforms.Desktop;

/// <summary>A ring of animated dots above everything else, optionally on a dimmed background.</summary>
public class DesktopSpinner : INativeSpinner
{
    const int DotCount = 8;
    const float Radius = 40, DotSize = 12;

    Node? node;
    bool isOverlayVisible;

    public event Action? Shown, Hidden;

    public bool IsOverlayVisible
    {
        set
        {
            isOverlayVisible = value;
            if (node?.FindChild("Overlay") is { } overlay) overlay.Active = value;
        }
    }

    public void Show()
    {
        if (node == null) node = CreateSpinner();
        Shown?.Invoke();
    }

    public void Hide()
    {
        EngineObject.Destroy(node);
        node = null;
        Hidden?.Invoke();
    }

    Node CreateSpinner()
    {
        int layer = Layers.IndexOf("Spinner");
        var root = new Node("Spinner");
        var camera = new Node("Camera", root) { LocalPosition = new(0, 0, -10) }.Add<Camera>();
        camera.IsOrthographic = true;
        camera.Size = 384;
        camera.Near = 1;
        camera.Far = 20;
        camera.Depth = 1000;
        (camera.ClearMode, camera.Mask) = (ClearMode.Depth, Layers.Mask("Spinner"));
        CreateQuad(root, "Overlay", default, new(4000, 4000, 1), new(0, 0, 0, 0.5f)).Active = isOverlayVisible;
        var ring = new Node("Ring", root);
        for (int i = 0; i < DotCount; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / DotCount);
            CreateQuad(ring, "Dot", new(cos * Radius, sin * Radius, -1), new(DotSize, DotSize, 1), new(1, 1, 1, (i + 1f) / DotCount)).LocalAngles =
                new(0, 0, i * 360f / DotCount);
        }
        ring.Add<Rotator>();
        root.SetLayer(layer, includeChildren: true);
        root.Persist();
        return root;
    }

    static Node CreateQuad(Node parent, string name, Vector3 position, Vector3 size, Color color)
    {
        var quad = new Node(name, parent) { LocalPosition = position, LocalScale = size };
        var renderer = quad.Add<MeshRenderer>();
        renderer.Mesh = Mesh.Quad;
        renderer.SharedMaterial = new(Shader.Find("sprite")!);
        renderer.SharedMaterial.Tint = color;
        return quad;
    }

    sealed class Rotator : Component
    {
        protected override void OnFrame() => Node.Rotate(new(0, 0, -360 * Time.RealDelta));
    }
}
