using Vorel.Types;

namespace Velmora;

/// <summary>The biomes of a ride, in the order of the first journey. A new one needs a line here, its visuals and its data.</summary>
public sealed class eBiomeId : TypeSafeEnum
{
    public static readonly eBiomeId EVERBLOOM_WOODS = new();
    public static readonly eBiomeId FLOWER_FIELDS = new();
    public static readonly eBiomeId TUNDRA_FOREST = new();
    public static readonly eBiomeId DESERT = new();
    public static readonly eBiomeId JUNGLE = new();

    public static readonly IReadOnlyList<eBiomeId> ALL = [.. EVERBLOOM_WOODS.Values.Cast<eBiomeId>()];

    static eBiomeId() { }

    public static implicit operator eBiomeId(string value) => CastedImplicitOperator<eBiomeId>(value);
}

/// <summary>Kinds of weather that a biome can have.</summary>
public sealed class eWeatherId : TypeSafeEnum
{
    public static readonly eWeatherId NONE = new();
    public static readonly eWeatherId FINE = new();
    public static readonly eWeatherId MIST = new();
    public static readonly eWeatherId FOG = new();
    public static readonly eWeatherId LIGHT_RAIN = new();
    public static readonly eWeatherId RAIN = new();
    public static readonly eWeatherId STORM = new();
    public static readonly eWeatherId DRY_STORM = new();
    public static readonly eWeatherId SAND_STORM = new();
    public static readonly eWeatherId SNOW = new();

    static eWeatherId() { }

    public static implicit operator eWeatherId(string value) => CastedImplicitOperator<eWeatherId>(value);
}
