using Vorel.Types;

namespace Velmora;

/// <summary>The brushes; DEFAULT is what a horse uses when none is selected.</summary>
public sealed class eBrushId : TypeSafeEnum
{
    public static readonly eBrushId DEFAULT = new();
    public static readonly eBrushId PINK = new();
    public static readonly eBrushId YELLOW = new();
    public static readonly eBrushId BLUE = new();
    public static readonly eBrushId RED = new();
    public static readonly eBrushId GREEN = new();
    public static readonly eBrushId ORANGE = new();
    public static readonly eBrushId WHITE = new();
    public static readonly eBrushId STAR = new();
    public static readonly eBrushId SOAPY = new();
    public static readonly eBrushId FLOWER = new();
    public static readonly eBrushId RAINBOW = new();
    public static readonly eBrushId SNOWFLAKE = new();
    public static readonly eBrushId FLAME = new();
    public static readonly eBrushId MUSIC = new();
    public static readonly eBrushId HEART = new();
    public static readonly eBrushId GOLD = new();
    public static readonly eBrushId CONFETTI = new();
    public static readonly eBrushId WING = new();
    public static readonly eBrushId CANDY = new();

    public static readonly List<eBrushId> ALL =
    [
        DEFAULT, PINK, YELLOW, BLUE, RED, GREEN, ORANGE, WHITE, STAR, SOAPY,
        FLOWER, RAINBOW, SNOWFLAKE, FLAME, MUSIC, HEART, GOLD, CONFETTI, WING, CANDY,
    ];

    /// <summary>These share one trail, tinted for each brush.</summary>
    public static readonly List<eBrushId> COLOURED_VARIANTS = [PINK, YELLOW, BLUE, RED, GREEN, ORANGE, WHITE];

    static eBrushId() { }

    public static implicit operator eBrushId(string value) => CastedImplicitOperator<eBrushId>(value);
}
