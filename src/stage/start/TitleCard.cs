using SkiaSharp;

namespace Velmora.Stage;

/// <summary>The first picture of all: LILY looks out of the great tree, the game's name below her. No horse has to be built for it: tree and horse
/// were photographed in the scene of the same name, 1792 x 768, and kept as a file.</summary>
sealed class TitleCard : StageModule
{
    public const string Picture = "Textures/StartUp/Card";
    public const int Width = 1792, Height = 768, NameWidth = 540;
    const string Sign = "Textures/StartUp/Sign";
    const int SignWidth = 560, SignHeight = 540;
    const float Middle = 100, Radius = 160;                             // of the window through which she looks

    public override void Register(Catalogue catalogue)
    {
        catalogue.Picture(Picture, Width, Height, PaintCard, isBackdrop: true);
        catalogue.Picture(Sign, SignWidth, SignHeight, PaintSign, isBackdrop: true);
        catalogue.Scene("TitleCard", Build);
    }

    public static void Show(Node root, float z)
    {
        foreach (string picture in (string[])[Picture, Sign]) Resources.Need<Texture>(picture)?.Begin();
        LandingPage.Show(root, Picture, Width, Height).LocalPosition = V(0, 0, z);
        LandingPage.Show(root, Sign, SignWidth, SignHeight).LocalPosition = V(0, Middle - SignHeight / 2 + Radius + 40, z - 2);
    }

    // Baked like all others, and no sign is larger than it must be: the player waits for this card.
    static void PaintCard(SKCanvas canvas)
    {
        using var photograph = SKImage.FromEncodedData(Path.Combine(Host.ContentFolder, "Pictures/TitleCard.jpg"));
        if (photograph != null) canvas.DrawImage(photograph, new SKRect(0, 0, Width, Height), new SKSamplingOptions(SKFilterMode.Linear));
        else canvas.Clear(Brush.Ink(0xBFE4F8));
    }

    static void PaintSign(SKCanvas canvas)
    {
        LandingPage.Wreathe(canvas, SignWidth / 2, Radius + 40, Radius / 118);
        using var letters = SKTypeface.FromFile(Path.Combine(AppContext.BaseDirectory, "content/Fonts/VelmoraRound-Bold.ttf"));
        using var font = new SKFont(letters ?? SKTypeface.Default, 118);
        using var rim = Brush.Line(0x6A2A5A, 26);
        using var face = Brush.Plain(0xFFF6E0);
        rim.StrokeJoin = SKStrokeJoin.Round;
        foreach (var ink in (SKPaint[])[rim, face]) canvas.DrawText("Velmora", SignWidth / 2, 464, SKTextAlign.Center, font, ink);
    }

    static void Build()
    {
        var root = new Node("TitleCard");
        var place = new Node("Place", root);
        IntroTree.Plant(place);
        var camera = MenuCamera.Make(place, V(0, 1.6f, -15), V(0, 1.9f, 0), 36);
        MenuCamera.Light(camera, 0xFFF2D8, 1.18f, 0x8078C4, 0.66f, 0xE4EEF6, 0.004f);
        var window = new Node("Window", root);
        HorsePortrait.Make(window, 0, Middle, Radius).m_Ground = Ink(Hex(0x9AD6F4));
        Ui.Finish(window);
    }
}
