using SkiaSharp;
using Vorel.CrossPromo;
using Vorel.TouchInput;

namespace Velmora.Stage;

/// <summary>The door to the game, composed like the cover of a picture book: LILY among flowers, the name over her, the great tree far behind, and one
/// button.</summary>
sealed class LandingPage : StageModule
{
    const string Gleam = "Textures/StartUp/Gleam", Way = "Shapes/Glade/Way";
    const int NameWidth = 1400, NameHeight = 500;
    static readonly FileInfo typeface = new(Path.Combine(Host.ContentFolder, "Fonts/VelmoraRound-Bold.ttf"));
    static readonly string Name = TitleCard.MadeFrom(typeface, "Textures/StartUp/Name");

    public override void Register(Catalogue catalogue)
    {
        catalogue.Picture(Name, NameWidth, NameHeight, PaintName);
        catalogue.Picture(Gleam, 64, 8, canvas =>
        {
            using var light = Brush.Across(0, 64, Brush.Light((0, 0), (0.35f, 0.55f), (0.6f, 0.2f), (0.75f, 0.4f), (1, 0)));
            canvas.DrawRect(0, 0, 64, 8, light);
        });
        catalogue.Shape(Way, () => MakeWay().ToSceneryMesh());
        catalogue.Scene("LandingPage", Build);
    }

    static void Build()
    {
        if (CrossPromoView.ShouldSkipLandingPage)
        {
            Launch.Title("LandingPage").Add<CrossPromoView>();       // nobody is to see a door that closes again at once
            return;
        }
        var root = new Node("LandingPage");
        var view = root.Add<FrontDoorView>();
        var place = Place(root);

        var page = new Node("Page", root);
        PayoffPieces.PetalRain(page, 3, playsAtStart: true, z: 20);
        Petting.Make(page, V(-230, -90, 0), 340, 520, TouchPriority.Low2, keepsFinger: true).m_Stand = place;
        FingerStars.Make(page, TouchPriority.Lowest);
        PayoffPieces.Halo(new("Glow", page) { LocalPosition = V(270, -190, 0), LocalScale = V(2.1f, 2.1f, 0.5f) });
        Ui.Way(page, "PlayButton", "Play", CrossPromoView.NEXT_SCENE, 270, -190, -1, size: 192);

        if (FTUXTransitionView.HasStartedBefore)                                        // no film was played: the title card was seen last
        {
            var card = new Node("Card", page);
            TitleCard.Show(card, -30);
            card.Add<MeltsAway>();
        }
        else
        {
            var white = view.m_WhiteScreenRenderer = Ui.Quad(new("White", page) { LocalPosition = V(0, 0, -30), LocalScale = V(4000, 2000, 1) });
            white.SharedMaterial!.Tint = Ink(Hex(VideoScreen.Paper));           // as the film ended
        }
        Ui.Finish(page);
    }

    public static Node Show(Node parent, string picture, int width, int height)
    {
        var it = Ui.Quad(new("Sign", parent) { LocalPosition = V(0, 0, -2), LocalScale = V(width, height, 1) }, "sprite", picture);
        return it.Node;
    }

    /// <summary>All of the picture but the button.</summary>
    public static Node Place(Node root)
    {
        var place = new Node("Place", root);
        var camera = MenuCamera.Make(place, V(0, 1.55f, -7.6f), V(0, 2.15f, 0), 34.4f);
        MenuCamera.Light(camera, 0xFFF2D8, 1.28f, 0x8078C4, 0.66f, 0xE4EEF6, 0.012f).m_Sun = V(-0.35f, 0.6f, -0.9f);
        camera.Sky!.Set("_Top", Ink(Hex(0x6FA8F0)));
        camera.Sky!.Set("_Middle", Ink(Hex(0xF4C8E0)));
        camera.Sky!.Set("_Horizon", Ink(Hex(0xFFE6C0)));
        for (int i = -3; i <= 3; i++)
        {
            var piece = new Node("Piece", place) { LocalPosition = V(i * Glade.Step, 0, 0) };
            if (i == 0) Glade.Meadow(piece);                        // the way to the great tree is free
            else
            {
                var (left, right) = Glade.Build(piece, Herd.All[(i + 10) % 10], i + 10, hasTrees: false);
                for (int k = 0; k < left.Count; k++) (left[k].Active, right[k].Active) = (k == (i & 3), k == (i + 1 & 3));
            }
            int kind = ((int[])[3, 0, 1, 3, 1, 2, 0])[i + 3];       // right before the eye, toadstools at the edges
            Glade.Put(place, "Corner" + kind, V(i * 0.52f, 0.92f - 0.03f * (i & 1) + 0.012f * i * i, -5.5f), 0.5f, isStill: false);
        }
        Glade.Distance(place);
        Glade.Put(place, "Way", default);
        var (tree, _, _) = IntroTree.Plant(place);
        (tree.LocalPosition, tree.LocalScale) = (V(4.6f, 4.9f, 38), new(0.62f));
        var sun = Ui.Quad(new("Morning", place) { LocalPosition = V(4.6f, 6, 45), LocalScale = new(26) });
        sun.SharedMaterial = Ripples.Light("Textures/Sparks/Puff");
        sun.SharedMaterial.Tint = Ink(Hex(0xFFE0A0), 0.45f);
        if (Resources.Need<Node>("Prefabs/Characters/MainMenu/LilyMainMenu") is { } lily)
        {
            var horse = EngineObject.Copy(lily, place);
            (horse.LocalPosition, horse.LocalAngles) = (V(-0.98f, 0, -3.05f), V(0, 155, 0));
        }
        Hang(camera);
        return place;
    }

    // Behind her ears. Now and then light runs over it.
    static void Hang(Camera camera)
    {
        const float size = 0.0031f;                                 // of a point, in metres
        var name = new Node("Name", camera.Node) { LocalPosition = V(0, 1.18f, 6), LocalScale = new(size) };
        Show(name, Name, NameWidth, NameHeight);
        var sheen = new Node("Sheen", name) { LocalPosition = V(0, 0, -4) }.Add<SheenAnimation>();
        var strip = Show(sheen.Node, Gleam, 150, 700);
        (strip.LocalPosition, strip.LocalAngles) = (default, V(0, 0, -24));
        (sheen.m_Mesh, sheen.m_ParentTransform, sheen.m_Speed) = (strip.Get<MeshRenderer>(), name, 2.5f * size);
        var mask = name.Add<WorldSpaceMask>();
        (mask.m_Renderer, mask.m_MaskAnchor, mask.m_MaskTexture) = (strip.Get<MeshRenderer>(), name, Resources.Need<Texture>(Name));
    }

    // From the flowers to the great tree, in two bends.
    static Shape MakeWay()
    {
        var it = new Shape { Gloss = 0 };
        const int rows = 28;
        Vector3 earth = Hex(0xE8CC98), grass = Hex(0x8CC458);
        for (int i = 0; i <= rows; i++)
        {
            float t = i / (float)rows, z = -1.2f + 38 * t * t, middle = (z + 7.6f) * (0.015f + 0.075f * t + 0.035f * MathF.Sin(t * 7.5f));
            foreach (float side in (float[])[-1, -0.72f, 0.72f, 1])
                it.Add(V(middle + side * (0.42f + 0.45f * t), Glade.Height(z) + 0.02f + 0.004f * MathF.Max(0, z), z), Vector3.UnitY,
                    MathF.Abs(side) == 1 ? grass : earth);
            for (int k = 0; i > 0 && k < 3; k++) it.Quad((i - 1) * 4 + k, i * 4 + k, i * 4 + k + 1, (i - 1) * 4 + k + 1);
        }
        return it;
    }

    // Letters on a gentle bow, thick as icing, with blossoms about them.
    static void PaintName(SKCanvas canvas)
    {
        const string name = "Velmora";
        const float radius = 2100, foot = 300, closer = 6;
        using var face = SKTypeface.FromFile(typeface.FullName);
        using var font = new SKFont(face ?? SKTypeface.Default, 300);
        ushort[] glyphs = font.GetGlyphs(name);
        float[] widths = font.GetGlyphWidths(name);
        float at = (closer * (name.Length - 1) - widths.Sum()) / 2;
        SKPoint heart = default;                                    // of the round letter
        using var built = new SKPathBuilder();
        for (int i = 0; i < name.Length; i++)
        {
            float angle = (at + widths[i] / 2) / radius;
            var bend = SKMatrix.CreateRotation(angle, 0, radius).PostConcat(SKMatrix.CreateTranslation(NameWidth / 2, foot));
            using var letter = font.GetGlyphPath(glyphs[i]);
            letter.Transform(SKMatrix.CreateTranslation(-widths[i] / 2, 0).PostConcat(bend));
            built.AddPath(letter);
            if (name[i] == 'o') heart = bend.MapPoint(0, -76);
            at += widths[i] - closer;
        }
        using var letters = built.Detach();
        Brush.Shadow(canvas, letters, 16, 18, 0.45f);
        foreach (var (ink, width, down) in ((int, float, float)[])[(0x4A1C4A, 74, 10), (0x7A2E6A, 70, 0), (0xFFD873, 40, 0), (0xC2477E, 26, 0)])
        {
            using var rim = Brush.Line(ink, width);
            rim.StrokeJoin = SKStrokeJoin.Round;
            canvas.Translate(0, down);
            canvas.DrawPath(letters, rim);
            canvas.Translate(0, -down);
        }
        using var body = Brush.Down(90, 320, (0, Brush.Ink(0xFFFFFF)), (0.45f, Brush.Ink(0xFFF6E0)), (1, Brush.Ink(0xFFC4DC)));
        canvas.DrawPath(letters, body);
        Blossom(heart.X, heart.Y, 38, 0xFFD66B);
        Posy(108, 128, -1);
        Posy(NameWidth - 92, 392, 1);

        void Posy(float x, float y, int side)
        {
            foreach (int angle in (int[])[-150, -95, -25, 30, 95, 150]) Frames.Leaf(canvas, x, y, angle + 8 * side, 82, Brush.Leaf);
            Blossom(x - side * 34, y - 30, 36, 0xFFD66B);
            Blossom(x + side * 30, y + 34, 34, 0xB9A2F2);
            Blossom(x, y, 52, 0xFF8CBC);
        }

        void Blossom(float x, float y, float size, int ink) => Icons.Draw(canvas, "flower", x, y, size, 0xFFFFFF, ink, 0.3f);
    }
}
