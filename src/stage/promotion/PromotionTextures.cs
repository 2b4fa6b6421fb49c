using SkiaSharp;
using Vorel.VorelNetwork;
using static Velmora.Stage.Paints;

namespace Velmora.Stage;

/// <summary>An icon and a card for each horse and place to visit, the banner of the shelf, and the shapes of buttons.</summary>
sealed class PromotionTextures : StageModule
{
    const int IconSize = 256, ImageWidth = 1024, ImageHeight = 768, MaskSize = 128;
    public const int BannerWidth = 620;

    static readonly (string code, int sky, int ground)[] campaigns =
        [("MINT", 0xF5C3A0, 0xD98A5E), ("TREE", 0xA9D6F2, 0x7DB86A), ("CRIMSON", 0x8C9CE8, 0x6A78C0), ("ROOM", 0xF6D8A8, 0x8CBF6A),
            ("ROSE", 0xBFE3B4, 0x7DB86A), ("STARFLOWER", 0xDCC6F0, 0xA985D6)];

    public override void Register(AssetRegistry registry)
    {
        foreach (var (code, sky, ground) in campaigns)
        {
            Add(registry, $"{code}_Ico_256", IconSize, IconSize, canvas => Icon(canvas, code, sky, ground));
            Add(registry, $"{code}_Img_1024", ImageWidth, ImageHeight, canvas => Scene(canvas, code, sky, ground));
        }
        foreach (string language in (string[])["EN", "FR", "ES", "DE"]) Add(registry, "MoreVorelMagic_" + language, BannerWidth, 50, Banner);
        Add(registry, "button_mask_128", MaskSize, MaskSize, canvas => Disc(canvas, 0xFFFFFF, 52));
        Add(registry, "button_outline_128", MaskSize, MaskSize, Ring);
        Add(registry, "tray_mask_128", MaskSize, MaskSize, canvas =>
        {
            using var white = FillPaint(0xFFFFFF);
            canvas.DrawRoundRect(0, 0, MaskSize, MaskSize, 30, 30, white);
        });
        Add(registry, "AdGround", 64, 32, canvas =>
        {
            using var ground = FillPaint(0xDCCFB4);
            canvas.DrawRoundRect(0, 0, 64, 32, 14, 14, ground);
        });
        Add(registry, "Bubble", 192, 108, Bubble);
    }

    static void Add(AssetRegistry registry, string name, int width, int height, Action<SKCanvas> paint) =>
        registry.AddTexture(HouseNetwork.TexturePath + name, width, height, paint);

    static Breed? HorseOf(string code) => Array.Find(Herd.All, it => it.Id.Replace("_", "") == code);

    static void Icon(SKCanvas canvas, string code, int sky, int ground)
    {
        using var window = Paints.MakePath(it => it.AddRoundRect(new SKRect(0, 0, IconSize, IconSize), 56, 56));
        canvas.ClipPath(window, SKClipOperation.Intersect, true);
        canvas.Translate(IconSize / 2f, IconSize / 2f);
        using var air = RadialGradient(0, -30, 190, (0, FromRgb(Lighten(sky, 0.75f))), (1, FromRgb(sky)));
        canvas.DrawRect(-IconSize, -IconSize, 2 * IconSize, 2 * IconSize, air);
        using var hill = FillPaint(ground);
        canvas.DrawOval(0, 150, 190, 80, hill);
        Subject(canvas, code, 1);
    }

    // The subject of a card, about 230 high and centered.
    static void Subject(SKCanvas canvas, string code, float size)
    {
        canvas.Save();
        canvas.Scale(size);
        if (HorseOf(code) is { } horse) HorseAtlases.Face(canvas, horse, 150, 0.95f);
        else if (code == "TREE")
            Portrait.Draw(canvas, Enumerable.Range(0, 10).Aggregate(new MeshBuilder().Merge(GreatTree.MakeWood()).Merge(GreatTree.MakeCrown()), (tree, i) =>
            tree.Merge(GreatTree.MakeFlowers(i), Matrix4x4.CreateTranslation(CatmullRom(GreatTree.Branch(i).path, 0.7f)))), 0, 40, 16);
        else Portrait.Draw(canvas, StableFront.Make(Herd.All[0], 0), 0, 100, 44);
        canvas.Restore();
    }

    static void Scene(SKCanvas canvas, string code, int sky, int ground)
    {
        using var air = VerticalGradient(0, ImageHeight, (0, FromRgb(Lighten(sky, -0.08f))), (0.7f, FromRgb(Lighten(sky, 0.55f))));
        canvas.DrawRect(0, 0, ImageWidth, ImageHeight, air);
        using var glow = RadialGradient(ImageWidth / 2f, 340, 330, (0.3f, FromRgb(0xFFFFFF, 0.6f)), (1, FromRgb(0xFFFFFF, 0)));
        canvas.DrawCircle(ImageWidth / 2f, 340, 330, glow);
        for (int i = 0; i < 3; i++)
        {
            float top = 500 + i * 80, phase = i * 2.3f;
            using var hill = Paints.MakePath(it =>
            {
                it.MoveTo(0, ImageHeight);
                for (int x = 0; x <= ImageWidth; x += 16) it.LineTo(x, top + 34 * MathF.Sin(x * 0.006f + phase));
                it.LineTo(ImageWidth, ImageHeight);
            });
            using var grass = VerticalGradient(top - 34, ImageHeight, (0, FromRgb(Lighten(ground, 0.3f - i * 0.2f))),
                (1, FromRgb(Lighten(ground, -0.1f - i * 0.1f))));
            canvas.DrawPath(hill, grass);
        }
        canvas.Translate(ImageWidth / 2f, 380);
        Subject(canvas, code, 2.2f);
        canvas.Translate(-ImageWidth / 2f, -380);
        for (int i = 0; i < 9; i++) Icons.Draw(canvas, "flower", 70 + i * 112, 660 + i % 3 * 34, 20 + i % 2 * 6, 0xFFFFFF, Lighten(sky, 0.5f), 0.2f);
    }

    // Flowers on both sides of the title.
    static void Banner(SKCanvas canvas)
    {
        int[] colors = [0xFF9EC4, 0xFFD66B, 0xB9A2F2, 0x9EDCF2];
        for (int i = 0; i < 6; i++)
            Icons.Draw(canvas, "flower", BannerWidth / 2f + (i < 3 ? i - 7.5f : i + 2.5f) * 38, i % 3 == 1 ? 21 : 29, 15, 0xFFFFFF, colors[i % 4], 0.2f);
    }

    static void Disc(SKCanvas canvas, int color, float radius)
    {
        using var disc = FillPaint(color);
        canvas.DrawCircle(MaskSize / 2f, MaskSize / 2f, radius, disc);
    }

    // Brown and gold, like everything meant for adults.
    static void Ring(SKCanvas canvas)
    {
        using var gold = StrokePaint(0xC9A05A, 9);
        using var edge = StrokePaint(0x8A5A34, 3);
        canvas.DrawCircle(MaskSize / 2f, MaskSize / 2f, 54, gold);
        canvas.DrawCircle(MaskSize / 2f, MaskSize / 2f, 59, edge);
    }

    static void Bubble(SKCanvas canvas)
    {
        using var path = Paints.MakePath(it =>
        {
            it.AddRoundRect(new SKRect(8, 8, 184, 82), 30, 30);
            it.MoveTo(40, 76);
            it.LineTo(24, 102);
            it.LineTo(74, 78);
            it.Close();
        });
        using var paper = FillPaint(Panels.PaperColor);
        canvas.DrawPath(path, paper);
        for (int i = -1; i <= 1; i++) Icons.Draw(canvas, i == 0 ? "star" : "heart", 96 + i * 46, 45, 15, 0xA8744A, shadowOpacity: 0);
    }
}
