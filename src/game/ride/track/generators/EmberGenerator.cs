using Vorel.Patterns.GameEvents;
using eType = Velmora.SegmentLaneCell.eType;

namespace Velmora;

/// <summary>Places embers: those in segments, those hidden behind obstacles, and rows of large ones for a power-up.</summary>
public class EmberGenerator : PathItemGenerator
{
    public const string EMBER_PATH = "Ember", LARGE_EMBER_PATH = "EmberLarge";
    public static readonly IReadOnlyList<eType> INDIVIDUAL_EMBER_TYPES =
        [eType.EMBER, eType.EMBER_PATH_ARC, eType.EMBER_PATH_BOUNDS, eType.EMBER_PATH_SEPARATOR];

    public List<string> AllEmberPaths => [EMBER_PATH, LARGE_EMBER_PATH];

    protected override void OnFirstFrame()
    {
        base.OnFirstFrame();
        GameEvents.Register(CustomGameEvent.GenerateHiddenEmber, this);
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        GameEvents.Unregister(CustomGameEvent.GenerateHiddenEmber, this);
    }

    public void Initialize() => PrePool(AllEmberPaths, 1);

    public static eType GetEmberType(eType cellType) => INDIVIDUAL_EMBER_TYPES.Contains(cellType) ? eType.EMBER : cellType;
    public static eType GetEmberType(EmberCellCache cellCache) => GetEmberType(cellCache.Cell.CellType);

    public void SpawnEmber(Vector3 position, Vector3 direction, IReadOnlyList<EmberCellCache> embers, float[] laneHeightOffsets)
    {
        for (int i = 0; i < embers.Count; i++)
            FetchEmber(GetEmberType(embers[i]))?.Reposition(position, direction, GetItemOffset(embers[i].LaneIndex, embers[i].HeightOffset, laneHeightOffsets));
    }

    public void SpawnEmberRow(Vector3 position, float[] laneHeights, eType emberType)
    {
        for (int lane = 0; lane < Segment.LaneCount; lane++)
        {
            if (FetchEmber(GetEmberType(emberType)) is not { } ember) continue;
            ember.Reposition(position, Vector3.Zero, GetItemOffset(lane, 0, laneHeights));
            ember.PlayVFX();
        }
    }

    public void GenerateHiddenEmber(object sender, object[] args)
    {
        if (args is [Vector3 position, Vector3 direction, ..]) FetchEmber(eType.EMBER)?.Reposition(position, direction);
    }

    Ember? FetchEmber(eType type)
    {
        if (FetchPathItem(type == eType.EMBER ? EMBER_PATH : LARGE_EMBER_PATH) is not Ember ember) return null;
        ember.Initialize(type);
        return ember;
    }
}
