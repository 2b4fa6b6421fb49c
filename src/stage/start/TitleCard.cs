using SkiaSharp;

namespace Velmora.Stage;

/// <summary>The first picture of all: the front door, before it comes alive. Nothing has to be built for it: it was photographed in the scene of the
/// same name, 1792 x 768, and kept as a file.</summary>
sealed class TitleCard : StageModule
{
    public const int Width = 1792, Height = 768, Narrowest = 1024;
    static readonly FileInfo photograph = new(Path.Combine(Host.ContentFolder, "Pictures/TitleCard.jpg"));

    public static readonly string Picture = MadeFrom(photograph, "Textures/StartUp/Card");

    /// <summary>With the file's length: what is made from a new one must not be taken for the old picture that was baked.</summary>
    public static string MadeFrom(FileInfo file, string name) => name + (file.Exists ? file.Length : 0);

    public override void Register(Catalogue catalogue)
    {
        catalogue.Picture(Picture, Width, Height, PaintCard, isBackdrop: true);
        catalogue.Scene("TitleCard", () => LandingPage.Place(new("TitleCard")));
    }

    public static void Show(Node root, float z)
    {
        Resources.Need<Texture>(Picture)?.Begin();
        LandingPage.Show(root, Picture, Width, Height).LocalPosition = V(0, 0, z);
    }

    // Baked like all others: the player waits for this card.
    static void PaintCard(SKCanvas canvas)
    {
        using var card = SKImage.FromEncodedData(photograph.FullName);
        if (card != null) canvas.DrawImage(card, new SKRect(0, 0, Width, Height), new SKSamplingOptions(SKFilterMode.Linear));
        else canvas.Clear(Brush.Ink(0xBFE4F8));
    }
}
