using SkiaSharp;
using Vorel.VorelNetwork;
using static Velmora.Stage.Brush;

namespace Velmora.Stage;

/// <summary>The other games as the catalogue names them: an icon and a large picture each, the makers' banner, and the shapes of buttons.</summary>
sealed class PromotionPictures : StageModule
{
    const int Icon = 256, Wide = 1024, High = 768, Shape = 128;

    static readonly (string code, string sign, int sky, int ground)[] games =
    [
        ("LNT", "moon", 0x5A78D8, 0x2E4A8C), ("PBL", "flag", 0xF5C3A0, 0xD98A5E), ("MSS", "leaf", 0xBFE3B4, 0x7DB86A), ("KTE", "airplane", 0xA9D6F2, 0x6CB2E0), ("DRM", "star", 0xDCC6F0, 0xA985D6)
    ];

    public override void Register(Catalogue catalogue)
    {
        foreach (var (code, sign, sky, ground) in games)
        {
            Add(catalogue, $"{code}_Ico_256", Icon, Icon, canvas => Sign(canvas, sign, sky, ground));
            Add(catalogue, $"{code}_Img_1024", Wide, High, canvas => Scene(canvas, sign, sky, ground));
        }
        foreach (string language in (string[])["EN", "FR", "ES", "DE"]) Add(catalogue, "MoreVorelMagic_" + language, 420, 50, Banner);
        Add(catalogue, "button_mask_128", Shape, Shape, canvas => Disc(canvas, 0xFFFFFF, 52));
        Add(catalogue, "button_outline_128", Shape, Shape, Ring);
        Add(catalogue, "tray_mask_128", Shape, Shape, canvas =>
        {
            using var white = Plain(0xFFFFFF);
            canvas.DrawRoundRect(0, 0, Shape, Shape, 30, 30, white);
        });
        Add(catalogue, "AdGround", 64, 32, canvas =>
        {
            using var ground = Plain(0xDCCFB4);
            canvas.DrawRoundRect(0, 0, 64, 32, 14, 14, ground);
        });
        Add(catalogue, "Bubble", 192, 108, Bubble);
    }

    static void Add(Catalogue catalogue, string name, int width, int height, Action<SKCanvas> paint) => catalogue.Picture(HouseNetwork.PicturePath + name, width, height, paint);

    static void Sign(SKCanvas canvas, string sign, int sky, int ground)
    {
        using var air = Down(0, Icon, (0, Ink(Tone(sky, 0.25f))), (1, Ink(ground)));
        canvas.DrawRect(0, 0, Icon, Icon, air);
        Icons.Draw(canvas, sign, Icon / 2f, Icon / 2f, 74, 0xFFFFFF, shade: 0.25f);
    }

    static void Scene(SKCanvas canvas, string sign, int sky, int ground)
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
        Icons.Draw(canvas, sign, Wide / 2f, 340, 190, 0xFFFFFF, Tone(sky, 0.7f), 0.3f);
        for (int i = 0; i < 9; i++) Icons.Draw(canvas, "flower", 70 + i * 112, 660 + i % 3 * 34, 20 + i % 2 * 6, 0xFFFFFF, Tone(sky, 0.5f), 0.2f);
    }

    static void Banner(SKCanvas canvas)
    {
        string[] signs = ["leaf", "star", "heart", "sun", "cloud"];
        for (int i = 0; i < signs.Length; i++) Icons.Draw(canvas, signs[i], 210 + (i - 2) * 62, 25, 17, 0xCDB994, shade: 0);
    }

    static void Disc(SKCanvas canvas, int ink, float radius)
    {
        using var disc = Plain(ink);
        canvas.DrawCircle(Shape / 2f, Shape / 2f, radius, disc);
    }

    // Brown and gold, like everything that is for grown-ups.
    static void Ring(SKCanvas canvas)
    {
        using var gold = Line(0xC9A05A, 9);
        using var edge = Line(0x8A5A34, 3);
        canvas.DrawCircle(Shape / 2f, Shape / 2f, 54, gold);
        canvas.DrawCircle(Shape / 2f, Shape / 2f, 59, edge);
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
