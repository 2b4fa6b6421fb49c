using SkiaSharp;
using Vorel.CrossPromo;
using Vorel.VorelNetwork;

namespace Velmora.Stage;

/// The door to the game: the place before the stables, a horse that waits, and one button.
sealed class LandingPage : StageModule
{
    const string Emblem = HouseNetwork.PicturePath + "Emblem";
    const int Size = 360;

    public override void Register(Catalogue catalogue)
    {
        catalogue.Picture(Emblem, Size, Size, Paint);
        catalogue.Scene("LandingPage", Build);
    }

    static void Build()
    {
        var root = new Node("LandingPage");
        var view = root.Add<CrossPromoView>();
        Place(root);

        var page = new Node("Page", root);
        var emblem = new Node("Emblem", page) { LocalPosition = V(0, 200, 0), LocalScale = V(Size * 0.8f, Size * 0.8f, 1) }.Add<MeshRenderer>();
        (emblem.Mesh, emblem.SharedMaterial) = (Mesh.Quad, new Material(Shader.Find("sprite")!));
        emblem.SharedMaterial.Set("_MainTex", Resources.Load<Texture>(Emblem));
        emblem.Node.Add<LeaningEmblem>();
        Ui.Label(page, "Name", "Velmora", 0, 46, 420, 80, 46, 0xFFF6E0, z: -1);

        Ui.Picture(page, "Halo", "Halo", 190, -128, 0.5f).Node.LocalScale = V(2.1f, 2.1f, 1);
        Ui.Way(page, "PlayButton", "Play", CrossPromoView.NEXT_SCENE, 190, -128, -1, size: 192);

        var white = view.m_WhiteScreenRenderer = new Node("White", page) { LocalPosition = V(0, 0, -30), LocalScale = V(4000, 2000, 1) }.Add<MeshRenderer>();
        (white.Mesh, white.SharedMaterial) = (Mesh.Quad, new Material(Shader.Find("sprite")!));
        white.SharedMaterial.Set("_Color", new Color(1, 1, 1, 0));
        Ui.Finish(page);
    }

    static void Place(Node root)
    {
        var place = new Node("Place", root);
        var camera = MenuCamera.Make(place, V(0, 2.2f, -9.2f), V(0, 2.15f, 0), 34.4f);
        MenuCamera.Light(camera, 0xFFF2D8, 1.18f, 0x8078C4, 0.66f, 0xE4EEF6, 0.012f);
        for (int i = -3; i <= 3; i++)
        {
            var (left, right) = Glade.Build(new Node("Piece", place) { LocalPosition = V(i * Glade.Step, 0, 0) }, Herd.All[(i + 10) % 10], i + 10);
            for (int k = 0; k < left.Count; k++) (left[k].Active, right[k].Active) = (k == (i & 3), k == (i + 1 & 3));
        }
        Waiting(place);
    }

    /// She waits before her own door.
    static void Waiting(Node place)
    {
        if (Resources.Load<Node>("Prefabs/Characters/MainMenu/LilyMainMenu") is not { } lily) return;
        var horse = EngineObject.Copy(lily, place);
        (horse.LocalPosition, horse.LocalAngles) = (V(-1.15f, 0, -1.7f), V(0, 150, 0));
    }

    /// A wreath round a flower.
    static void Paint(SKCanvas canvas)
    {
        const float middle = Size / 2f, radius = 118;
        using var sky = Brush.Down(middle - radius, middle + radius, (0, Brush.Ink(0x9FD4F6)), (1, Brush.Ink(0xFFF3E2)));
        canvas.DrawCircle(middle, middle, radius, sky);
        Icons.Draw(canvas, "horse", middle, middle + 4, 82, 0xFFFFFF, 0xFFB8D4, 0.25f);
        using var gold = Brush.Line(0xE9A93C, 12);
        canvas.DrawCircle(middle, middle, radius, gold);
        int[] inks = [0xFF9EC4, 0xFFD66B, 0xB9A2F2, 0x9EDCF2, 0xFFB08A];
        for (int i = 0; i < 12; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / 12);
            float x = middle + sin * radius, y = middle - cos * radius;
            Frames.Leaf(canvas, x, y, i * 30 - 60, 34, Brush.Leaf);
            Icons.Draw(canvas, "flower", x, y, 19, 0xFFFFFF, inks[i % inks.Length], 0.25f);
        }
    }
}

/// Leans with the wind.
sealed class LeaningEmblem : Component
{
    protected override void OnFrame() => Node.LocalAngles = V(0, 0, 2.2f * MathF.Sin(Time.Now * 0.9f));
}
