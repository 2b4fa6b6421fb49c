using SkiaSharp;
using static Velmora.Stage.Paints;

namespace Velmora.Stage;

/// <summary>Sprites that canvas screens are built from. White ones take their color from the style.</summary>
sealed class CanvasAtlas : StageModule
{
    public const string Path = "Atlases/Canvas";
    public const int SwitchWidth = 64, SwitchHeight = 36;
    const int Corner = 22, ShadowMargin = 30;

    static readonly string[] icons =
        ["note", "sound", "voice", "flag", "info", "heart", "again", "grown", "check", "lock", "star", "games", "screen", "moon", "play", "home"];

    public override void Register(AssetRegistry registry) => AtlasMaker.Register(registry, Path, atlas =>
    {
        atlas.Add("Round", 64, 64, canvas => Fill(canvas, 64, 64, Corner), 28);
        atlas.Add("Pill", SwitchWidth, SwitchHeight, canvas => Fill(canvas, SwitchWidth, SwitchHeight, SwitchHeight / 2), 18);
        atlas.Add("Line", 24, 12, canvas => Fill(canvas, 24, 12, 6), 6);
        atlas.Add("Paper", 120 + 2 * ShadowMargin, 120 + 2 * ShadowMargin, canvas => Panels.Paper(canvas, -60, -60, 120, 120), 44 + ShadowMargin);
        atlas.Add("Framed", 160 + 2 * ShadowMargin, 160 + 2 * ShadowMargin, canvas => Panels.Panel(canvas, -80, -80, 160, 160), 60 + ShadowMargin);
        atlas.Add("Field", 64, 64, canvas =>
        {
            Fill(canvas, 64, 64, 14);
            using var line = StrokePaint(Panels.PaperLineColor, 2);
            canvas.DrawRoundRect(-31, -31, 62, 62, 13, 13, line);
        }, 24);
        atlas.Add("Knob", 44, 44, canvas =>
        {
            using var outline = Circle(0, 0, 14);
            Paints.Shadow(canvas, outline, 2.5f, 1.5f, 0.3f);
            using var white = FillPaint(0xFFFFFF);
            canvas.DrawPath(outline, white);
        });
        atlas.Add("Chosen", 96, 96, canvas =>
        {
            using var dark = StrokePaint(0x4A2450, 11);
            using var light = StrokePaint(0xFFFBEA, 6);
            canvas.DrawRoundRect(-40, -40, 80, 80, 32, 32, dark);
            canvas.DrawRoundRect(-40, -40, 80, 80, 32, 32, light);
        }, 40);
        atlas.Add("Closed", 32, 32, canvas => Icons.Draw(canvas, "play", 0, 0, 11, 0xFFFFFF, shadowOpacity: 0));
        atlas.Add("Open", 32, 32, canvas =>
        {
            canvas.RotateDegrees(90);
            Icons.Draw(canvas, "play", 0, 0, 11, 0xFFFFFF, shadowOpacity: 0);
        });
        foreach (string icon in icons) atlas.Add("Icon-" + icon, 48, 48, canvas => Icons.Draw(canvas, icon, 0, 0, 17, 0xFFFFFF, shadowOpacity: 0));
    });

    static void Fill(SKCanvas canvas, float w, float h, float r)
    {
        using var white = FillPaint(0xFFFFFF);
        canvas.DrawRoundRect(-w / 2, -h / 2, w, h, r, r, white);
    }
}
