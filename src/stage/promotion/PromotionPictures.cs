using SkiaSharp;
using Vorel.VorelNetwork;
using static Velmora.Stage.Brush;

namespace Velmora.Stage;

/// <summary>Horses and places to visit: an icon and a card each, the shelf's banner, and the shapes of buttons.</summary>
sealed class PromotionPictures : StageModule
{
    const int Small = 256, Wide = 1024, High = 768, Cover = 128;
    public const int BannerWidth = 620;

    static readonly (string code, int sky, int ground)[] campaigns =
        [("MINT", 0xF5C3A0, 0xD98A5E), ("TREE", 0xA9D6F2, 0x7DB86A), ("CRIMSON", 0x8C9CE8, 0x6A78C0), ("ROOM", 0xF6D8A8, 0x8CBF6A),
            ("ROSE", 0xBFE3B4, 0x7DB86A), ("STARFLOWER", 0xDCC6F0, 0xA985D6)];

    public override void Register(Catalogue catalogue)
    {
        foreach (var (code, sky, ground) in campaigns)
        {
            Add(catalogue, $"{code}_Ico_256", Small, Small, canvas => Icon(canvas, code, sky, ground));
            Add(catalogue, $"{code}_Img_1024", Wide, High, canvas => Scene(canvas, code, sky, ground));
        }
        foreach (string language in (string[])["EN", "FR", "ES", "DE"]) Add(catalogue, "MoreVorelMagic_" + language, BannerWidth, 50, Banner);
        Add(catalogue, "button_mask_128", Cover, Cover, canvas => Disc(canvas, 0xFFFFFF, 52));
        Add(catalogue, "button_outline_128", Cover, Cover, Ring);
        Add(catalogue, "tray_mask_128", Cover, Cover, canvas =>
        {
            using var white = Plain(0xFFFFFF);
            canvas.DrawRoundRect(0, 0, Cover, Cover, 30, 30, white);
        });
        Add(catalogue, "AdGround", 64, 32, canvas =>
        {
            using var ground = Plain(0xDCCFB4);
            canvas.DrawRoundRect(0, 0, 64, 32, 14, 14, ground);
        });
        Add(catalogue, "Bubble", 192, 108, Bubble);
    }

    static void Add(Catalogue catalogue, string name, int width, int height, Action<SKCanvas> paint) =>
        catalogue.Picture(HouseNetwork.PicturePath + name, width, height, paint);

    static Breed? HorseOf(string code) => Array.Find(Herd.All, it => it.Id.Replace("_", "") == code);

    static void Icon(SKCanvas canvas, string code, int sky, int ground)
    {
        using var window = Brush.Shape(it => it.AddRoundRect(new SKRect(0, 0, Small, Small), 56, 56));
        canvas.ClipPath(window, SKClipOperation.Intersect, true);
        canvas.Translate(Small / 2f, Small / 2f);
        using var air = Round(0, -30, 190, (0, Ink(Tone(sky, 0.75f))), (1, Ink(sky)));
        canvas.DrawRect(-Small, -Small, 2 * Small, 2 * Small, air);
        using var hill = Plain(ground);
        canvas.DrawOval(0, 150, 190, 80, hill);
        Subject(canvas, code, 1);
    }

    // What it is about, some 230 high around the middle.
    static void Subject(SKCanvas canvas, string code, float size)
    {
        canvas.Save();
        canvas.Scale(size);
        if (HorseOf(code) is { } horse) HorseThings.Face(canvas, horse, 150, 0.95f);
        else if (code == "TREE")
            Portrait.Draw(canvas, Enumerable.Range(0, 10).Aggregate(new Shape().Join(IntroTree.MakeWood()).Join(IntroTree.MakeCrown()), (tree, i) =>
            tree.Join(IntroTree.Flowers(i), Matrix4x4.CreateTranslation(Bend(IntroTree.Branch(i).path, 0.7f)))), 0, 40, 16);
        else Portrait.Draw(canvas, StableFront.Make(Herd.All[0], 0), 0, 100, 44);
        canvas.Restore();
    }

    static void Scene(SKCanvas canvas, string code, int sky, int ground)
    {
        using var air = Down(0, High, (0, Ink(Tone(sky, -0.08f))), (0.7f, Ink(Tone(sky, 0.55f))));
        canvas.DrawRect(0, 0, Wide, High, air);
        using var glow = Round(Wide / 2f, 340, 330, (0.3f, Ink(0xFFFFFF, 0.6f)), (1, Ink(0xFFFFFF, 0)));
        canvas.DrawCircle(Wide / 2f, 340, 330, glow);
        for (int i = 0; i < 3; i++)
        {
            float top = 500 + i * 80, phase = i * 2.3f;
            using var hill = Brush.Shape(it =>
            {
                it.MoveTo(0, High);
                for (int x = 0; x <= Wide; x += 16) it.LineTo(x, top + 34 * MathF.Sin(x * 0.006f + phase));
                it.LineTo(Wide, High);
            });
            using var grass = Down(top - 34, High, (0, Ink(Tone(ground, 0.3f - i * 0.2f))), (1, Ink(Tone(ground, -0.1f - i * 0.1f))));
            canvas.DrawPath(hill, grass);
        }
        canvas.Translate(Wide / 2f, 380);
        Subject(canvas, code, 2.2f);
        canvas.Translate(-Wide / 2f, -380);
        for (int i = 0; i < 9; i++) Icons.Draw(canvas, "flower", 70 + i * 112, 660 + i % 3 * 34, 20 + i % 2 * 6, 0xFFFFFF, Tone(sky, 0.5f), 0.2f);
    }

    // Flowers on both sides of the title.
    static void Banner(SKCanvas canvas)
    {
        int[] inks = [0xFF9EC4, 0xFFD66B, 0xB9A2F2, 0x9EDCF2];
        for (int i = 0; i < 6; i++)
            Icons.Draw(canvas, "flower", BannerWidth / 2f + (i < 3 ? i - 7.5f : i + 2.5f) * 38, i % 3 == 1 ? 21 : 29, 15, 0xFFFFFF, inks[i % 4], 0.2f);
    }

    static void Disc(SKCanvas canvas, int ink, float radius)
    {
        using var disc = Plain(ink);
        canvas.DrawCircle(Cover / 2f, Cover / 2f, radius, disc);
    }

    // Brown and gold, like everything that is for grown-ups.
    static void Ring(SKCanvas canvas)
    {
        using var gold = Line(0xC9A05A, 9);
        using var edge = Line(0x8A5A34, 3);
        canvas.DrawCircle(Cover / 2f, Cover / 2f, 54, gold);
        canvas.DrawCircle(Cover / 2f, Cover / 2f, 59, edge);
    }

    static void Bubble(SKCanvas canvas)
    {
        using var shape = Brush.Shape(it =>
        {
            it.AddRoundRect(new SKRect(8, 8, 184, 82), 30, 30);
            it.MoveTo(40, 76);
            it.LineTo(24, 102);
            it.LineTo(74, 78);
            it.Close();
        });
        using var paper = Plain(Frames.Sheet);
        canvas.DrawPath(shape, paper);
        for (int i = -1; i <= 1; i++) Icons.Draw(canvas, i == 0 ? "star" : "heart", 96 + i * 46, 45, 15, 0xA8744A, shade: 0);
    }
}
