namespace Velmora.Stage;

/// <summary>The glade in front of the stables, without the menu.</summary>
sealed class GladeSheet : StageModule
{
    public override void Register(AssetRegistry registry) => registry.AddScene("GladeSheet", () =>
    {
        var root = new Node("GladeSheet");
        var camera = MenuCamera.Make(root, V(0, 2.2f, -9.2f), V(0, 2.15f, 0), 34.4f);
        camera.Node.Tag = "MainCamera";
        MenuCamera.AddLighting(camera, 0xFFF2D8, 1.18f, 0x8078C4, 0.66f, 0xE4EEF6, 0.012f);
        for (int i = -3; i <= 3; i++)
        {
            var (left, right) = Glade.Build(new Node("Piece", root) { LocalPosition = V(i * Glade.Spacing, 0, 0) }, Herd.All[(i + 10) % 10], i + 10);
            for (int k = 0; k < 4; k++) (left[k].Active, right[k].Active) = (k == (i & 3), k == (i + 1 & 3));
        }
    });
}
