using Vorel.Types;

namespace Velmora;

/// <summary>The parts of a horse that get dirty and wear armor.</summary>
public sealed class eBodyPartId : TypeSafeEnum
{
    public static readonly eBodyPartId HEAD = new();
    public static readonly eBodyPartId BODY = new();
    public static readonly eBodyPartId LEGS = new();

    public static readonly List<eBodyPartId> DIRT_PARTS = [HEAD, BODY, LEGS];

    static eBodyPartId() { }

    public static implicit operator eBodyPartId(string value) => CastedImplicitOperator<eBodyPartId>(value);
}
