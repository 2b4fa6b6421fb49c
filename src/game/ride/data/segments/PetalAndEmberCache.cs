using static Velmora.SegmentLaneCell;

namespace Velmora;

public sealed class PetalCache(Segment segment) : ItemCache<PetalCellCache>(segment)
{
    protected override string MissingBoundError => "Missing petal bound (%) for petal separator (%%)";
    protected override float CellHeight => PetalCellCache.PETAL_CELL_HEIGHT;
    protected override bool IsPathOfType(SegmentLaneCell cell) => cell.IsPetal();
    protected override bool IsIndividual(eType cellType) => cellType is eType.PETAL_INDIVIDUAL or eType.PETAL_GROUP or eType.PETAL_SUPER;
    protected override bool IsPathBounds(eType cellType) => cellType is eType.PETAL_PATH_BOUNDS or eType.PETAL_PATH_ARC;
    protected override bool IsPathSeparator(eType cellType) => cellType == eType.PETAL_PATH_SEPARATOR;
    protected override bool IsArc(eType cellType) => cellType == eType.PETAL_PATH_ARC;
    protected override string GetPathId(SegmentLaneCell cell) => cell.GetPetalPathId();
    protected override string GetArcId(SegmentLaneCell cell) => cell.GetPetalArcId();
    protected override PetalCellCache CreateItem(SegmentLaneCell cell, float laneIndex, float heightOffset) => new(cell, laneIndex, heightOffset);

    public IReadOnlyList<PetalCellCache> GetRowPetalCells(int rowIndex) => GetRowCells(rowIndex);
}

public sealed class EmberCache(Segment segment) : ItemCache<EmberCellCache>(segment)
{
    protected override string MissingBoundError => "Missing ember bound (?) for ember separator (??)";
    protected override float CellHeight => EmberCellCache.EMBER_CELL_HEIGHT;
    protected override bool IsPathOfType(SegmentLaneCell cell) => cell.IsEmber();
    protected override bool IsIndividual(eType cellType) => cellType is eType.EMBER or eType.EMBER_LARGE;
    protected override bool IsPathBounds(eType cellType) => cellType is eType.EMBER_PATH_BOUNDS or eType.EMBER_PATH_ARC;
    protected override bool IsPathSeparator(eType cellType) => cellType == eType.EMBER_PATH_SEPARATOR;
    protected override bool IsArc(eType cellType) => cellType == eType.EMBER_PATH_ARC;
    protected override string GetPathId(SegmentLaneCell cell) => cell.GetEmberPathId();
    protected override string GetArcId(SegmentLaneCell cell) => cell.GetEmberArcId();
    protected override EmberCellCache CreateItem(SegmentLaneCell cell, float laneIndex, float heightOffset) => new(cell, laneIndex, heightOffset);

    public IReadOnlyList<EmberCellCache> GetRowEmberCells(int rowIndex) => GetRowCells(rowIndex);
}
