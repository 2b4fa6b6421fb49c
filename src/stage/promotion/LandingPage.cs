using SkiaSharp;
using Vorel.CrossPromo;
using Vorel.TouchInput;
using Vorel.VorelNetwork;

namespace Velmora.Stage;

/// <summary>The door to the game: the place before the stables, a horse that waits, and one button.</summary>
sealed class LandingPage : StageModule
{
    const string Emblem = HouseNetwork.PicturePath + "Emblem", Gleam = HouseNetwork.PicturePath + "Gleam", Glass = HouseNetwork.PicturePath + "Glass";
    const int Size = 360, Window = 226;

    public override void Register(Catalogue catalogue)
    {
        catalogue.Picture(Emblem, Size, Size, canvas => Wreathe(canvas, Size / 2, Size / 2));
        catalogue.Picture(Gleam, 64, 8, canvas =>
        {
            using var light = Brush.Across(0, 64, Brush.Light((0, 0), (0.35f, 0.55f), (0.6f, 0.2f), (0.75f, 0.4f), (1, 0)));
            canvas.DrawRect(0, 0, 64, 8, light);
        });
        catalogue.Picture(Glass, Window, Window, canvas =>
        {
            using var glass = Brush.Plain(0xFFFFFF);
            canvas.DrawCircle(Window / 2f, Window / 2f, Window / 2f - 1, glass);
        });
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
        var horse = Place(root);

        var page = new Node("Page", root);
        var emblem = new Node("Emblem", page) { LocalPosition = V(0, 196, 0) };
        emblem.Add<LeaningEmblem>();
        HorsePortrait.Make(emblem, 0, 0, Size * 0.315f);
        Polish(emblem);
        Show(emblem, Emblem, Size, Size);
        Signs.Rimmed(Ui.Label(page, "Name", "Velmora", 0, 26, 560, 110, 66, 0xFFF6E0, z: -3).Node, 0x6A2A5A, 0.13f);

        Petting.Make(page, V(-398, -170, 0), 200, 430, TouchPriority.Low2, keepsFinger: true).m_Stand = horse;
        FingerStars.Make(page, TouchPriority.Lowest);
        PayoffPieces.Halo(new("Glow", page) { LocalPosition = V(190, -128, 0), LocalScale = V(2.1f, 2.1f, 0.5f) });
        Ui.Way(page, "PlayButton", "Play", CrossPromoView.NEXT_SCENE, 190, -128, -1, size: 192);

        if (FTUXTransitionView.HasStartedBefore)                                        // no film was played: the title card was seen last
        {
            var card = new Node("Card", page);
            TitleCard.Show(card, -30);
            card.Add<MeltsAway>();
        }
        else
        {
            var white = view.m_WhiteScreenRenderer = Ui.Quad(new("White", page) { LocalPosition = V(0, 0, -30), LocalScale = V(4000, 2000, 1) });
            white.SharedMaterial!.Set("_Color", Ink(Hex(VideoScreen.Paper)));           // as the film ended
        }
        Ui.Finish(page);
    }

    // Now and then light runs over the glass.
    static void Polish(Node emblem)
    {
        var sheen = new Node("Sheen", emblem) { LocalPosition = V(0, 0, -1.6f) }.Add<SheenAnimation>();
        var strip = Show(sheen.Node, Gleam, 110, 300);
        (strip.LocalPosition, strip.LocalAngles) = (default, V(0, 0, -24));
        (sheen.m_Mesh, sheen.m_ParentTransform) = (strip.Get<MeshRenderer>(), emblem);
        var mask = emblem.Add<WorldSpaceMask>();
        (mask.m_Renderer, mask.m_MaskAnchor, mask.m_MaskTexture) = (strip.Get<MeshRenderer>(), emblem, Resources.Need<Texture>(Glass));
    }

    public static Node Show(Node parent, string picture, int width, int height)
    {
        var it = Ui.Quad(new("Sign", parent) { LocalPosition = V(0, 0, -2), LocalScale = V(width, height, 1) }, "sprite", picture);
        return it.Node;
    }

    static Node Place(Node root)
    {
        var place = new Node("Place", root);
        var camera = MenuCamera.Make(place, V(0, 2.2f, -9.2f), V(0, 2.15f, 0), 34.4f);
        MenuCamera.Light(camera, 0xFFF2D8, 1.18f, 0x8078C4, 0.66f, 0xE4EEF6, 0.012f);
        for (int i = -3; i <= 3; i++)
        {
            var (left, right) = Glade.Build(new Node("Piece", place) { LocalPosition = V(i * Glade.Step, 0, 0) }, Herd.All[(i + 10) % 10], i + 10);
            for (int k = 0; k < left.Count; k++) (left[k].Active, right[k].Active) = (k == (i & 3), k == (i + 1 & 3));
        }
        Glade.Distance(place);
        Waiting(place);
        return place;
    }

    // Beside the name, not before it.
    static void Waiting(Node place)
    {
        if (Resources.Need<Node>("Prefabs/Characters/MainMenu/LilyMainMenu") is not { } lily) return;
        var horse = EngineObject.Copy(lily, place);
        (horse.LocalPosition, horse.LocalAngles) = (V(-2.55f, 0, -1.7f), V(0, 150, 0));
    }

    /// <summary>Twelve flowers on a golden ring.</summary>
    public static void Wreathe(SKCanvas canvas, float x, float y, float size = 1)
    {
        const float radius = 118;
        canvas.Save();
        canvas.Translate(x, y);
        canvas.Scale(size);
        using var gold = Brush.Line(0xE9A93C, 12);
        canvas.DrawCircle(0, 0, radius, gold);
        int[] inks = [0xFF9EC4, 0xFFD66B, 0xB9A2F2, 0x9EDCF2, 0xFFB08A];
        for (int i = 0; i < 12; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / 12);
            Frames.Leaf(canvas, sin * radius, -cos * radius, i * 30 - 60, 34, Brush.Leaf);
            Icons.Draw(canvas, "flower", sin * radius, -cos * radius, 19, 0xFFFFFF, inks[i % inks.Length], 0.25f);
        }
        canvas.Restore();
    }
}

/// <summary>Leans with the wind.</summary>
sealed class LeaningEmblem : Component
{
    protected override void OnFrame() => Node.LocalAngles = V(0, 0, 2.2f * MathF.Sin(Time.Now * 0.9f));
}
