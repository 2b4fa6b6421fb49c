using SkiaSharp;

namespace Velmora.Stage;

/// <summary>Drawing helpers for rugs and pictures: soft shapes, each lighter at the top. y points down.</summary>
static class SkCanvasExtensions
{
    public const string MapleLeaf =
        "M0 10L.5 4.5L5 5.4L4 2.8L9 0L7.6 -1.4L8.4 -5L5.2 -4.2L4.6 -5.8L2.4 -2.8L3.4 -7.6L1.6 -6.8L0 -10" +
        "L-1.6 -6.8L-3.4 -7.6L-2.4 -2.8L-4.6 -5.8L-5.2 -4.2L-8.4 -5L-7.6 -1.4L-9 0L-4 2.8L-5 5.4L-.5 4.5Z";

    public const string Leaf = "M0 0C6 -3 6 -8 0 -14C-6 -8 -6 -3 0 0Z", Drop = "M0 -9C2 -4 6 -1 6 3A6 6 0 0 1 -6 3C-6 -1 -2 -4 0 -9Z";
    public const string Heart = "M0 8C-13 -1 -7 -11 0 -4C7 -11 13 -1 0 8Z",
        Star = "M0 -10L2.6 -3.4L9.5 -3L4.2 1.5L5.9 8.2L0 4.4L-5.9 8.2L-4.2 1.5L-9.5 -3L-2.6 -3.4Z";

    /// <summary>An outline given by its radius at each angle: 0 is up, then clockwise.</summary>
    public static SKPath PolarPath(Func<float, float> radiusAt) => Paints.MakePath(path =>
    {
        const int steps = 180;
        for (int i = 0; i < steps; i++)
        {
            float angle = i * MathF.Tau / steps, radius = radiusAt(angle);
            var (sin, cos) = MathF.SinCos(angle);
            if (i == 0) path.MoveTo(sin * radius, -cos * radius);
            else path.LineTo(sin * radius, -cos * radius);
        }
        path.Close();
    });

    public static void Fill(this SKCanvas canvas, SKPath path, int color, float contrast = 0.14f)
    {
        var bounds = path.Bounds;
        using var paint = Paints.VerticalGradient(bounds.Top, bounds.Bottom, (0, Paints.FromRgb(Paints.Lighten(color, contrast))),
            (1, Paints.FromRgb(Paints.Lighten(color, -contrast))));
        canvas.DrawPath(path, paint);
    }

    public static void FillEllipse(this SKCanvas canvas, float x, float y, float radiusX, float radiusY, int color, float contrast = 0.14f)
    {
        using var path = Paints.MakePath(it => it.AddOval(new SKRect(x - radiusX, y - radiusY, x + radiusX, y + radiusY)));
        canvas.Fill(path, color, contrast);
    }

    /// <summary>Fills an outline drawn in its own small square, about 10 units in each direction.</summary>
    public static void FillOutline(this SKCanvas canvas, string outline, float x, float y, float size, int color, float angle = 0, float contrast = 0.14f)
    {
        using var path = SKPath.ParseSvgPathData(outline);
        canvas.Save();
        canvas.Translate(x, y);
        canvas.RotateDegrees(angle);
        canvas.Scale(size / 10);
        canvas.Fill(path, color, contrast);
        canvas.Restore();
    }

    public static void StrokePath(this SKCanvas canvas, string pathData, int color, float width, float alpha = 1)
    {
        using var path = SKPath.ParseSvgPathData(pathData);
        using var paint = Paints.StrokePaint(color, width, alpha);
        paint.StrokeJoin = SKStrokeJoin.Round;
        canvas.DrawPath(path, paint);
    }

    public static void Petals(this SKCanvas canvas, float x, float y, float radius, int count, int color, int centerColor, float petalWidth = 0.32f)
    {
        for (int i = 0; i < count; i++)
        {
            canvas.Save();
            canvas.Translate(x, y);
            canvas.RotateDegrees(i * 360f / count);
            canvas.FillEllipse(0, -radius * 0.58f, radius * petalWidth, radius * 0.46f, color);
            canvas.Restore();
        }
        canvas.FillEllipse(x, y, radius * 0.24f, radius * 0.24f, centerColor);
    }
}
