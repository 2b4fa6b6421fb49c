using System.Globalization;
using System.Text;
using SkiaSharp;

namespace Velmora.Stage;

/// <summary>Icons of the interface: each is one outline in a square from -10 to 10, y down, readable at 40 pixels.</summary>
static class Icons
{
    /// <summary>Colored by a vertical gradient; without a bottomColor, by topColor alone.</summary>
    public static void Draw(SKCanvas canvas, string id, float x, float y, float size, int topColor = Paints.Cream, int bottomColor = 0, float shadowOpacity = 0.35f)
    {
        using var path = SKPath.ParseSvgPathData(Outline(id));
        path.FillType = SKPathFillType.Winding;
        canvas.Save();
        canvas.Translate(x, y);
        canvas.Scale(size / 10);

        using var shadow = new SKPaint
            { IsAntialias = true, Color = Paints.FromRgb(0x30183A, shadowOpacity), MaskFilter = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 0.9f) };
        canvas.Translate(0, 1.1f);
        canvas.DrawPath(path, shadow);
        canvas.Translate(0, -1.1f);

        using var face = Paints.VerticalGradient(-9, 9, (0, Paints.FromRgb(topColor)), (1, Paints.FromRgb(bottomColor == 0 ? topColor : bottomColor)));
        (face.StrokeWidth, face.StrokeJoin) = (1.1f, SKStrokeJoin.Round);
        foreach (var style in (SKPaintStyle[])[SKPaintStyle.Fill, SKPaintStyle.Stroke])          // both at once leave a gap around discs
        {
            face.Style = style;
            canvas.DrawPath(path, face);
        }
        if (id is "petal" or "flower" or "PETAL_BURST") Dot(Paints.FromRgb(Paints.Gold), 2.7f);
        if (id == "horse")
        {
            using var eye = new SKPaint { IsAntialias = true, Color = Paints.FromRgb(0x3A1838, 0.9f) };
            canvas.DrawOval(3.5f, -2.4f, 0.9f, 1.2f, eye);
        }
        canvas.Restore();

        void Dot(SKColor color, float radius)
        {
            using var dot = new SKPaint { IsAntialias = true, Color = color };
            canvas.DrawCircle(0, 0, radius, dot);
        }
    }

    static string Disc(float x, float y, float r) =>
        FormattableString.Invariant($"M{x - r},{y}a{r},{r} 0 1 0 {2 * r},0a{r},{r} 0 1 0 {-2 * r},0Z");

    static string Flame(float x, float y, float r) => FormattableString.Invariant(
        $"M{x},{y - 2 * r}C{x + 0.3f * r},{y - 1.2f * r} {x + r},{y - 0.8f * r} {x + r},{y}A{r},{r} 0 0 1 {x - r},{y}C{x - r},{y - 0.8f * r} {x - 0.3f * r},{y - 1.2f * r} {x},{y - 2 * r}Z");

    static string Star(int points, float outer, float inner, float turn = 0)
    {
        StringBuilder path = new();
        for (int i = 0; i < points * 2; i++)
        {
            float angle = i * MathF.PI / points + turn, r = i % 2 == 0 ? outer : inner;
            path.Append(CultureInfo.InvariantCulture, $"{(i == 0 ? 'M' : 'L')}{r * MathF.Sin(angle):F2},{-r * MathF.Cos(angle):F2}");
        }
        return path.Append('Z').ToString();
    }

    static string Petals(int count, float r)
    {
        StringBuilder path = new();
        for (int i = 0; i < count; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / count);
            path.Append(Disc(sin * r * 0.58f, -cos * r * 0.58f, r * 0.44f));
        }
        return path.ToString();
    }

    static string Outline(string id) => id switch
    {
        "play" => "M-5,-7Q-5,-9.4 -2.8,-8.2L7.4,-1.6Q9,0 7.4,1.6L-2.8,8.2Q-5,9.4 -5,7Z",
        "next" => "M-8.6,-6.4Q-8.6,-8.6 -6.8,-7.4L.4,-1.5Q1.8,0 .4,1.5L-6.8,7.4Q-8.6,8.6 -8.6,6.4ZM1.2,-6.4Q1.2,-8.6 3,-7.4L9,-1.5Q10.4,0 9,1.5L3,7.4Q1.2,8.6 1.2,6.4Z",
        "pause" => "M-6.5,-7.5h4.6v15h-4.6ZM1.9,-7.5h4.6v15h-4.6Z",
        "home" or "house" => "M-9.4,.6L0,-8.4L9.4,.6L6.6,.6L6.6,8.4L2.2,8.4L2.2,2.6L-2.2,2.6L-2.2,8.4L-6.6,8.4L-6.6,.6Z",
        "tree" => Disc(0, -4.4f, 4.9f) + Disc(-4.6f, -0.6f, 4f) + Disc(4.6f, -0.6f, 4f) + "M-1.7,9.4L-1.3,1L1.3,1L1.7,9.4Z",
        "trophy" =>
            "M-5,-8.6L5,-8.6L5,-3Q5,2.8 0,3.6Q-5,2.8 -5,-3ZM-1.1,3L1.1,3L1.1,6.2L4.4,6.2L4.4,8.8L-4.4,8.8L-4.4,6.2L-1.1,6.2ZM-5,-7L-8.6,-7Q-8.8,-.8 -4,0L-4,-2Q-6.8,-2.6 -6.8,-5.2L-5,-5.2ZM5,-7L8.6,-7Q8.8,-.8 4,0L4,-2Q6.8,-2.6 6.8,-5.2L5,-5.2Z",
        "apple" =>
            "M0,-3C3,-6 8.6,-4 8,1.5C7.5,7 3.5,9.6 0,7.9C-3.5,9.6 -7.5,7 -8,1.5C-8.6,-4 -3,-6 0,-3ZM.2,-4.4C.2,-7.6 2.6,-9.4 5.6,-9.2C5.6,-6.2 3.4,-4.2 .2,-4.4Z",
        "brush" =>
            "M-8.6,-1.2Q-8.8,-6.4 -3.6,-6.4L3.6,-6.4Q8.8,-6.4 8.6,-1.2ZM-7.8,.4h2.4l-.3,6.6h-1.8ZM-4,.4h2.4l-.1,7.4h-2.2ZM-.2,.4h2.4l.2,7.4h-2.4ZM3.6,.4h2.4l.6,6.6h-2.4Z",
        "shield" or "SHIELD" => "M0,-9L7.8,-6.2Q8.6,3.6 0,9.4Q-8.6,3.6 -7.8,-6.2Z",
        "flower" or "petal" or "PETAL_BURST" => Petals(5, 9.4f),
        "close" => "M-7.4,-5L-5,-7.4L0,-2.4L5,-7.4L7.4,-5L2.4,0L7.4,5L5,7.4L0,2.4L-5,7.4L-7.4,5L-2.4,0Z",
        "check" => "M-8.4,.4L-5.6,-2.4L-2,1.4L6,-7L8.6,-4.2L-2,7Z",
        "lock" => "M-6.4,-1h12.8v9.4h-12.8ZM-4.8,-1L-4.8,-3.6C-4.8,-10 4.8,-10 4.8,-3.6L4.8,-1L2.4,-1L2.4,-3.6C2.4,-6.8 -2.4,-6.8 -2.4,-3.6L-2.4,-1Z",
        "heart" => "M0,8.6C-12,.6 -9.6,-8 -4.6,-8C-2,-8 -.6,-6.4 0,-4.8C.6,-6.4 2,-8 4.6,-8C9.6,-8 12,.6 0,8.6Z",
        "star" or "STARFALL" => Star(5, 9.8f, 4.6f),
        "EMBER_BURST" => Flame(0, -2.6f, 3.4f) + Flame(-5.4f, 5.6f, 3.4f) + Flame(5.4f, 5.6f, 3.4f),
        "ember" or "FIRE" =>
            "M0,-9.6C1.4,-5.6 7.4,-3 7.4,2.4C7.4,6.6 4.2,9.2 0,9.2C-4.2,9.2 -7.4,6.6 -7.4,2.4C-7.4,-.4 -5.4,-2 -4.6,-4.2C-2.8,-3.6 -2.4,-2.4 -2.2,-1.4C-.6,-3.4 -.4,-6.4 0,-9.6Z",
        "CHARGE" => "M2.4,-9.6L-6.4,1.4L-1,1.4L-2.8,9.6L6.6,-2.2L1,-2.2Z",
        "FREEZE" => Star(6, 9.6f, 2.4f) + Star(6, 5.4f, 2.6f, 0.52f),
        "MAGNET" => "M-7.6,-8L-3,-8L-3,.6C-3,4.8 3,4.8 3,.6L3,-8L7.6,-8L7.6,.6C7.6,11.4 -7.6,11.4 -7.6,.6Z",
        "TRANSFORM" =>
            "M-9.2,7L-7,9.2L2.2,0L0,-2.2ZM4.4,-9.6L5.8,-5.8L9.8,-4.4L5.8,-3L4.4,1L3,-3L-1,-4.4L3,-5.8Z" + Disc(-4.6f, -5.4f, 1.5f) + Disc(6.4f, 5.6f, 1.5f),
        "WINGS" =>
            "M0,5.6C-1,-2.4 -5,-6.4 -9.8,-7C-9.6,-3 -8.8,-.6 -7,.6C-7,3 -5.2,4.4 -3.6,4.4C-3,6.4 -1.2,7 0,5.6ZM0,5.6C1,-2.4 5,-6.4 9.8,-7C9.6,-3 8.8,-.6 7,.6C7,3 5.2,4.4 3.6,4.4C3,6.4 1.2,7 0,5.6Z",
        "again" =>
            "M8.6,0.0L8.1,2.9L6.6,5.5L4.3,7.4L1.5,8.5L-1.5,8.5L-4.3,7.4L-6.6,5.5L-8.1,2.9L-8.6,0.0L-8.1,-2.9L-6.6,-5.5L-4.3,-7.4L-1.5,-8.5L1.5,-8.5L0.9,-4.9L-0.9,-4.9L-2.5,-4.3L-3.8,-3.2L-4.7,-1.7L-5.0,0.0L-4.7,1.7L-3.8,3.2L-2.5,4.3L-0.9,4.9L0.9,4.9L2.5,4.3L3.8,3.2L4.7,1.7L5.0,0.0ZM2.5,-11.5L8.7,-5.1L0.4,-1.8Z",
        "arrow" => "M-8.8,-2.6L-.4,-2.6L-.4,-8L9.4,0L-.4,8L-.4,2.6L-8.8,2.6Z",
        "gift" => "M-8.6,-3.6h17.2v3.8h-17.2ZM-7.4,1.4h14.8v7.6h-14.8Z" + Disc(-3.2f, -6.4f, 2.2f) + Disc(3.2f, -6.4f, 2.2f),
        "bin" => "M-7.4,-5.4h14.8v2.2h-14.8ZM-2.4,-8.4h4.8v2.4h-4.8ZM-6,-1.6h12l-1.2,10.6h-9.6Z",
        "moon" => "M2.6,-9.2A9.4,9.4 0 1 0 9.4,3.4A8.2,8.2 0 0 1 2.6,-9.2Z",
        "screen" => "M-9.4,-7.4h6.6v2.6h-4v4h-2.6ZM2.8,-7.4h6.6v6.6h-2.6v-4h-4ZM-9.4,.8h2.6v4h4v2.6h-6.6ZM6.8,.8h2.6v6.6h-6.6v-2.6h4Z",
        "games" => "M-8.4,-8.4h7v7h-7ZM1.4,-8.4h7v7h-7ZM-8.4,1.4h7v7h-7ZM1.4,1.4h7v7h-7Z",
        "film" => "M-9,-6.6h18v13.2h-18Z",
        "info" => Disc(0, -6.4f, 2) + "M-1.8,-2.4h3.6v10.4h-3.6Z",
        "note" => Disc(-5.2f, 6, 2.9f) + Disc(5.4f, 4, 2.9f) + "M-4.5,6L-4.5,-6.6L8.2,-9L8.2,4L6.1,4L6.1,-4.4L-2.4,-2.8L-2.4,6Z",
        "sound" => "M-9,-3.2L-5,-3.2L.6,-8L.6,8L-5,3.2L-9,3.2ZM3.2,-4.2Q6.6,0 3.2,4.2L4.8,5.6Q9.6,0 4.8,-5.6Z",
        "voice" => "M-9,-7.6h18v11.4h-8.6l-4.6,5v-5h-4.8Z",
        "flag" => "M-7.6,-9h2.2v18.4h-2.2ZM-4.4,-8.2Q-1,-10.2 2.4,-8.2T9,-8.2V1.4Q5.6,3.4 2.4,1.4T-4.4,1.4Z",
        "grown" => Disc(-3.4f, -6.6f, 2.5f) + "M-6.8,9.2L-6.6,-.4Q-3.4,-5 -.2,-.4L0,9.2Z" + Disc(5.2f, -0.4f, 2) + "M2.6,9.2L2.9,3.8Q5.2,.8 7.5,3.8L7.8,9.2Z",
        "triangle" => "M0,-8.6L9,7.6L-9,7.6Z",
        "square" => "M-7.6,-7.6h15.2v15.2h-15.2Z",
        "circle" => Disc(0, 0, 8.6f),
        "shirt" => "M-3.4,-8.4Q0,-5.2 3.4,-8.4L9.6,-4.8L7.6,.4L5.2,-.6L5.2,8.8L-5.2,8.8L-5.2,-.6L-7.6,.4L-9.6,-4.8Z",
        "cloud" => Disc(-4.6f, 1.6f, 3.9f) + Disc(0.6f, -2, 5) + Disc(5.6f, 1.8f, 3.6f) + "M-4.6,1v4.5h10v-4.5Z",
        "sun" => Star(10, 9.8f, 6.8f),
        "leaf" => "M-7,7C-10,-3.6 -.6,-9.6 8.6,-8.6C9.6,1.4 3,9.6 -4.4,6.8L-7.4,9.8L-9,8.4Z",
        "airplane" =>
            "M9.4,-9Q10,-6.8 8,-4.8L4.6,-1.6L6.8,7L5,8.6L1,1.8L-3,5.4L-2.6,8L-4.4,9.4L-6,6L-9.4,4.4L-8,2.6L-5.4,3L-1.8,-1L-8.6,-5L-7,-6.8L1.6,-4.6L4.8,-8Q7,-9.8 9.4,-9Z",
        "horse" =>
            "M1.8,9.4C.9,6.8 1.3,4.6 2.7,3.2C3.9,3.5 5,4.3 6,5.1C7.4,6.2 9.8,5.4 9.8,3.2C9.8,1.8 8.9,.9 8.2,-.2L5.2,-4.6C4.7,-5.6 4.1,-6.2 3.4,-6.6L3.5,-9.9Q1.2,-9.4 .6,-7.3C-1.6,-8.4 -4.2,-7.4 -4.7,-5.1C-7,-5.2 -8.4,-3 -7.6,-1C-9.6,-.1 -10.1,2.4 -8.7,3.9C-10.1,5.4 -10,8 -8.6,9.4Z",
        "log" => "M-8.8,-3.4Q-6.6,-5 -4.4,-3.4L7.2,-3.4Q10,-3 10,0T7.2,3.4L-7.2,3.4Q-10,3 -10,0Q-10,-2.4 -8.8,-3.4Z",
        _ => throw new ArgumentException($"There is no icon \"{id}\"")
    };
}
