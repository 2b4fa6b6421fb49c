using SkiaSharp;

namespace Velmora.Stage;

/// <summary>The very first picture: a still of the landing page, so that nothing has to be built for it. It was captured in the scene
/// of the same name, at 1792 x 768, and is kept as a file.</summary>
sealed class TitleCard : StageModule
{
    public const int Width = 1792, Height = 768, MinWidth = 1024;
    static readonly FileInfo imageFile = new(Path.Combine(Host.ContentFolder, "Pictures/TitleCard.jpg"));

    public static readonly string TexturePath = VersionedPath(imageFile, "Textures/StartUp/Card");

    /// <summary>Adds the file's length to the name, so that the baked texture of an older file is not used for a new one.</summary>
    public static string VersionedPath(FileInfo file, string name) => name + (file.Exists ? file.Length : 0);

    public override void Register(AssetRegistry registry)
    {
        registry.AddTexture(TexturePath, Width, Height, PaintCard, isBackdrop: true);
        registry.AddScene("TitleCard", () => LandingPage.BuildBackdrop(new("TitleCard")));
    }

    public static void Show(Node root, float z)
    {
        Resources.LoadRequired<Texture>(TexturePath)?.Preload();
        LandingPage.AddPicture(root, TexturePath, Width, Height).LocalPosition = V(0, 0, z);
    }

    // Baked like all other textures, because the player waits for this card.
    static void PaintCard(SKCanvas canvas)
    {
        using var card = SKImage.FromEncodedData(imageFile.FullName);
        if (card != null) canvas.DrawImage(card, new SKRect(0, 0, Width, Height), new SKSamplingOptions(SKFilterMode.Linear));
        else canvas.Clear(Paints.FromRgb(0xBFE4F8));
    }
}
