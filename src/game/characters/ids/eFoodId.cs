using Vorel.Types;

namespace Velmora;

public sealed class eFoodId : TypeSafeEnum
{
    public static readonly eFoodId APPLE = new();
    public static readonly eFoodId CARROT = new();
    public static readonly eFoodId CORN_COB = new();
    public static readonly eFoodId BANANA = new();
    public static readonly eFoodId WATERMELON = new();
    public static readonly eFoodId GOLDEN_APPLE = new();

    public static readonly List<eFoodId> ALL = [APPLE, CARROT, CORN_COB, BANANA, WATERMELON, GOLDEN_APPLE];

    /// <summary>Chewed without crunching.</summary>
    public static readonly List<eFoodId> SOFTFOOD = [BANANA, WATERMELON];

    static eFoodId() { }

    public static implicit operator eFoodId(string value) => CastedImplicitOperator<eFoodId>(value);
}
