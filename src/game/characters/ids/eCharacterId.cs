using Vorel.Types;

namespace Velmora;

/// <summary>The ten horses.</summary>
public sealed class eCharacterId : TypeSafeEnum
{
    public static readonly eCharacterId CRIMSON = new();
    public static readonly eCharacterId LILY = new();
    public static readonly eCharacterId MAPLE = new();
    public static readonly eCharacterId MINT = new();
    public static readonly eCharacterId OAKHEART = new();
    public static readonly eCharacterId ORCHID = new();
    public static readonly eCharacterId ROSE = new();
    public static readonly eCharacterId STAR_FLOWER = new();
    public static readonly eCharacterId THORN = new();
    public static readonly eCharacterId VIOLET = new();

    /// <summary>The first one that is unlocked is selected by default. The order on the carousel is configured separately.</summary>
    public static readonly List<eCharacterId> ALL = [LILY, CRIMSON, MAPLE, OAKHEART, ROSE, STAR_FLOWER, THORN, VIOLET, MINT, ORCHID];

    static eCharacterId() { }

    public static implicit operator eCharacterId(string value) => CastedImplicitOperator<eCharacterId>(value);
}
