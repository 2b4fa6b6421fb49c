using Velmora;
using Vorel.Types;

namespace TrophySystem;

/// <summary>What is collected in a ride: each kind, and the totals of petals and embers.</summary>
public sealed class eCollectibleId : TypeSafeEnum
{
    public static readonly eCollectibleId NONE = new();
    public static readonly eCollectibleId PETALS_TOTAL = new();
    public static readonly eCollectibleId PETAL_SMALL = new();
    public static readonly eCollectibleId PETAL_LARGE = new();
    public static readonly eCollectibleId PETAL_SUPER = new();
    public static readonly eCollectibleId EMBERS_TOTAL = new();
    public static readonly eCollectibleId EMBER_SMALL = new();
    public static readonly eCollectibleId EMBER_LARGE = new();
    public static readonly eCollectibleId HEART = new();
    public static readonly eCollectibleId POWERUP = new();

    public static readonly IReadOnlyList<eCollectibleId> ALL =
        [PETALS_TOTAL, PETAL_SMALL, PETAL_LARGE, PETAL_SUPER, EMBERS_TOTAL, EMBER_SMALL, EMBER_LARGE, HEART, POWERUP];

    public static readonly IReadOnlyDictionary<SegmentLaneCell.eType, eCollectibleId> TYPE_CONVERSION = new Dictionary<SegmentLaneCell.eType, eCollectibleId>
    {
        [SegmentLaneCell.eType.PETAL_INDIVIDUAL] = PETAL_SMALL,
        [SegmentLaneCell.eType.PETAL_GROUP] = PETAL_LARGE,
        [SegmentLaneCell.eType.PETAL_SUPER] = PETAL_SUPER,
        [SegmentLaneCell.eType.EMBER] = EMBER_SMALL,
        [SegmentLaneCell.eType.EMBER_LARGE] = EMBER_LARGE,
    };

    static eCollectibleId() { }

    public static eCollectibleId GetId(SegmentLaneCell.eType cellType) => TYPE_CONVERSION.GetValueOrDefault(cellType, NONE);

    public static implicit operator eCollectibleId(string value) => CastedImplicitOperator<eCollectibleId>(value);
}
