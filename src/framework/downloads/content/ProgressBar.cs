namespace Vorel.Downloads.Debug;

/// <summary>A black bar that fills with blue, for developers.</summary>
public static class ProgressBar
{
    public const float PaddingModifier = 0.96875f;
    const float HeightDivisor = 25;

    public sealed record Style(Texture? Background, bool IsCentred = false, int FontSize = 0);

    static Style? s_backStyle, s_fillStyle, s_textStyle;
    static Texture? s_backgroundTexture, s_fillTexture;
    static ProgressBar() => Statics.OnReset(() =>
    {
        s_backStyle = s_fillStyle = s_textStyle = null;
        s_backgroundTexture = s_fillTexture = null;
    });

    public static Style BackStyle => s_backStyle ??= new(BackgroundTexture);
    public static Style FillStyle => s_fillStyle ??= new(FillTexture, IsCentred: true);
    public static Style TextStyle => s_textStyle ??= new(null, IsCentred: true, FontSize: 16);
    public static Texture BackgroundTexture => s_backgroundTexture ??= CreatePixel(new(0, 0, 0));
    public static Texture FillTexture => s_fillTexture ??= CreatePixel(new(0, 0, 1));

    static Texture CreatePixel(Color color)
    {
        Texture texture = new(1, 1);
        texture.Pixels[0] = color;
        texture.MarkDirty();
        return texture;
    }

    internal static Rect GetFillRect(float ratio, float screenWidth, float screenHeight) =>
        new(0, Host.Height - screenHeight / HeightDivisor, screenWidth * PaddingModifier * Math.Clamp(ratio, 0, 1), screenHeight / HeightDivisor);

    /// <summary>Draws at the top of the screen. Call it every frame.</summary>
    public static void Draw(float ratio, string text, float screenWidth, float screenHeight)
    {
        var fill = GetFillRect(ratio, screenWidth, screenHeight);
        var bar = fill with { Width = screenWidth };
        DebugGui.Box(bar, BackStyle.Background!.Pixels[0]);
        if (fill.Width > 0) DebugGui.Box(fill, FillStyle.Background!.Pixels[0]);
        DebugGui.Caption(text, bar);
    }
}
