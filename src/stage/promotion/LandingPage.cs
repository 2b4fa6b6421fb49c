using SkiaSharp;
using Vorel.CrossPromo;
using Vorel.TouchInput;

namespace Velmora.Stage;

/// <summary>The entrance to the game, composed like the cover of a picture book: LILY among flowers, the name above her,
/// the great tree in the distance, and one button.</summary>
sealed class LandingPage : StageModule
{
    const string SheenTexture = "Textures/StartUp/Gleam", FootpathMesh = "Shapes/Glade/Way";
    const int NameWidth = 1400, NameHeight = 500;
    static readonly FileInfo fontFile = new(Path.Combine(Host.ContentFolder, "Fonts/VelmoraRound-Bold.ttf"));
    static readonly string NameTexture = TitleCard.VersionedPath(fontFile, "Textures/StartUp/Name");

    public override void Register(AssetRegistry registry)
    {
        registry.AddTexture(NameTexture, NameWidth, NameHeight, PaintName);
        registry.AddTexture(SheenTexture, 64, 8, canvas =>
        {
            using var light = Paints.HorizontalGradient(0, 64, Paints.WhiteStops((0, 0), (0.35f, 0.55f), (0.6f, 0.2f), (0.75f, 0.4f), (1, 0)));
            canvas.DrawRect(0, 0, 64, 8, light);
        });
        registry.AddMesh(FootpathMesh, () => MakeFootpath().ToSceneryMesh());
        registry.AddScene("LandingPage", Build);
    }

    static void Build()
    {
        if (CrossPromoView.ShouldSkipLandingPage)
        {
            Launch.MakeTitleScene("LandingPage").Add<CrossPromoView>();  // no scenery: this page closes again at once
            return;
        }
        var root = new Node("LandingPage");
        var view = root.Add<LandingPageView>();
        var node = BuildBackdrop(root);

        var page = new Node("Page", root);
        PayoffUi.PetalRain(page, 3, playsAtStart: true, z: 20);
        Petting.Make(page, V(-230, -90, 0), 340, 520, TouchPriority.Low2, swallowsTouches: true).HorseRoot = node;
        TouchSparkles.Make(page, TouchPriority.Lowest);
        PayoffUi.Halo(new("Glow", page) { LocalPosition = V(270, -190, 0), LocalScale = V(2.1f, 2.1f, 0.5f) });
        Ui.ActionButton(page, "PlayButton", "Play", CrossPromoView.NEXT_SCENE, 270, -190, -1, size: 192);

        if (FTUXTransitionView.HasStartedBefore)                                        // no intro video was played, so the title card was seen last
        {
            var card = new Node("Card", page);
            TitleCard.Show(card, -30);
            card.Add<FadeOutAndDestroy>();
        }
        else
        {
            var white = view.m_WhiteScreenRenderer = Ui.Quad(new("White", page) { LocalPosition = V(0, 0, -30), LocalScale = V(4000, 2000, 1) });
            white.SharedMaterial!.Tint = ToColor(Hex(VideoScreen.PaperColor));  // the color on which the intro video ended
        }
        Ui.Finish(page);
    }

    public static Node AddPicture(Node parent, string texturePath, int width, int height)
    {
        var it = Ui.Quad(new("Sign", parent) { LocalPosition = V(0, 0, -2), LocalScale = V(width, height, 1) }, "sprite", texturePath);
        return it.Node;
    }

    /// <summary>Everything in the scene except the button.</summary>
    public static Node BuildBackdrop(Node root)
    {
        var node = new Node("Place", root);
        var camera = MenuCamera.Make(node, V(0, 1.55f, -7.6f), V(0, 2.15f, 0), 34.4f);
        MenuCamera.AddLighting(camera, 0xFFF2D8, 1.28f, 0x8078C4, 0.66f, 0xE4EEF6, 0.012f).SunDirection = V(-0.35f, 0.6f, -0.9f);
        camera.Sky!.Set("_Top", ToColor(Hex(0x6FA8F0)));
        camera.Sky!.Set("_Middle", ToColor(Hex(0xF4C8E0)));
        camera.Sky!.Set("_Horizon", ToColor(Hex(0xFFE6C0)));
        for (int i = -3; i <= 3; i++)
        {
            var piece = new Node("Piece", node) { LocalPosition = V(i * Glade.Spacing, 0, 0) };
            if (i == 0) Glade.AddMeadow(piece);                     // keeps the path to the great tree clear
            else
            {
                var (left, right) = Glade.Build(piece, Herd.All[(i + 10) % 10], i + 10, hasTrees: false);
                for (int k = 0; k < left.Count; k++) (left[k].Active, right[k].Active) = (k == (i & 3), k == (i + 1 & 3));
            }
            int kind = ((int[])[3, 0, 1, 3, 1, 2, 0])[i + 3];       // right in front of the camera, toadstools at the edges
            Glade.AddMesh(node, "Corner" + kind, V(i * 0.52f, 0.92f - 0.03f * (i & 1) + 0.012f * i * i, -5.5f), 0.5f, isStatic: false);
        }
        Glade.AddBackground(node);
        Glade.AddMesh(node, "Way", default);
        var (tree, _, _) = GreatTree.Build(node);
        (tree.LocalPosition, tree.LocalScale) = (V(4.6f, 4.9f, 38), new(0.62f));
        var sun = Ui.Quad(new("Morning", node) { LocalPosition = V(4.6f, 6, 45), LocalScale = new(26) });
        sun.SharedMaterial = Ripples.GlowMaterial("Textures/Sparks/Puff");
        sun.SharedMaterial.Tint = ToColor(Hex(0xFFE0A0), 0.45f);
        if (Resources.LoadRequired<Node>("Prefabs/Characters/MainMenu/LilyMainMenu") is { } lily)
        {
            var horse = EngineObject.Copy(lily, node);
            (horse.LocalPosition, horse.LocalAngles) = (V(-0.98f, 0, -3.05f), V(0, 155, 0));
        }
        AddTitle(camera);
        return node;
    }

    // Behind her ears. Now and then a sheen runs across it.
    static void AddTitle(Camera camera)
    {
        const float size = 0.0031f;                                 // meters per point
        var name = new Node("Name", camera.Node) { LocalPosition = V(0, 1.18f, 6), LocalScale = new(size) };
        AddPicture(name, NameTexture, NameWidth, NameHeight);
        var sheen = new Node("Sheen", name) { LocalPosition = V(0, 0, -4) }.Add<SheenAnimation>();
        var strip = AddPicture(sheen.Node, SheenTexture, 150, 700);
        (strip.LocalPosition, strip.LocalAngles) = (default, V(0, 0, -24));
        (sheen.m_Mesh, sheen.m_ParentTransform, sheen.m_Speed) = (strip.Get<MeshRenderer>(), name, 2.5f * size);
        var mask = name.Add<WorldSpaceMask>();
        (mask.m_Renderer, mask.m_MaskAnchor, mask.m_MaskTexture) = (strip.Get<MeshRenderer>(), name, Resources.LoadRequired<Texture>(NameTexture));
    }

    // From the flowers to the great tree, in two bends.
    static MeshBuilder MakeFootpath()
    {
        var it = new MeshBuilder { Gloss = 0 };
        const int rows = 28;
        Vector3 earth = Hex(0xE8CC98), grass = Hex(0x8CC458);
        for (int i = 0; i <= rows; i++)
        {
            float t = i / (float)rows, z = -1.2f + 38 * t * t, center = (z + 7.6f) * (0.015f + 0.075f * t + 0.035f * MathF.Sin(t * 7.5f));
            foreach (float side in (float[])[-1, -0.72f, 0.72f, 1])
                it.AddVertex(V(center + side * (0.42f + 0.45f * t), Glade.GroundHeight(z) + 0.02f + 0.004f * MathF.Max(0, z), z), Vector3.UnitY,
                    MathF.Abs(side) == 1 ? grass : earth);
            for (int k = 0; i > 0 && k < 3; k++) it.AddQuad((i - 1) * 4 + k, i * 4 + k, i * 4 + k + 1, (i - 1) * 4 + k + 1);
        }
        return it;
    }

    // Letters along a gentle arc, thick as icing, with blossoms around them.
    static void PaintName(SKCanvas canvas)
    {
        const string name = "Velmora";
        const float radius = 2100, baseline = 300, tightening = 6;
        using var typeface = SKTypeface.FromFile(fontFile.FullName);
        using var font = new SKFont(typeface ?? SKTypeface.Default, 300);
        ushort[] glyphs = font.GetGlyphs(name);
        float[] widths = font.GetGlyphWidths(name);
        float penX = (tightening * (name.Length - 1) - widths.Sum()) / 2;
        SKPoint letterCenter = default;                             // center of the round letter
        using var built = new SKPathBuilder();
        for (int i = 0; i < name.Length; i++)
        {
            float angle = (penX + widths[i] / 2) / radius;
            var transform = SKMatrix.CreateRotation(angle, 0, radius).PostConcat(SKMatrix.CreateTranslation(NameWidth / 2, baseline));
            using var letter = font.GetGlyphPath(glyphs[i]);
            letter.Transform(SKMatrix.CreateTranslation(-widths[i] / 2, 0).PostConcat(transform));
            built.AddPath(letter);
            if (name[i] == 'o') letterCenter = transform.MapPoint(0, -76);
            penX += widths[i] - tightening;
        }
        using var letters = built.Detach();
        Paints.Shadow(canvas, letters, 16, 18, 0.45f);
        foreach (var (color, width, offsetY) in ((int, float, float)[])[(0x4A1C4A, 74, 10), (0x7A2E6A, 70, 0), (0xFFD873, 40, 0), (0xC2477E, 26, 0)])
        {
            using var rim = Paints.StrokePaint(color, width);
            rim.StrokeJoin = SKStrokeJoin.Round;
            canvas.Translate(0, offsetY);
            canvas.DrawPath(letters, rim);
            canvas.Translate(0, -offsetY);
        }
        using var body = Paints.VerticalGradient(90, 320, (0, Paints.FromRgb(0xFFFFFF)), (0.45f, Paints.FromRgb(0xFFF6E0)), (1, Paints.FromRgb(0xFFC4DC)));
        canvas.DrawPath(letters, body);
        Blossom(letterCenter.X, letterCenter.Y, 38, 0xFFD66B);
        Posy(108, 128, -1);
        Posy(NameWidth - 92, 392, 1);

        void Posy(float x, float y, int side)
        {
            foreach (int angle in (int[])[-150, -95, -25, 30, 95, 150]) Panels.Leaf(canvas, x, y, angle + 8 * side, 82, Paints.Leaf);
            Blossom(x - side * 34, y - 30, 36, 0xFFD66B);
            Blossom(x + side * 30, y + 34, 34, 0xB9A2F2);
            Blossom(x, y, 52, 0xFF8CBC);
        }

        void Blossom(float x, float y, float size, int color) => Icons.Draw(canvas, "flower", x, y, size, 0xFFFFFF, color, 0.3f);
    }
}
