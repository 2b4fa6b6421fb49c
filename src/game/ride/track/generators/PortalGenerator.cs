namespace Velmora;

/// <summary>Places the portal to the next biome; only one exists at a time.</summary>
public class PortalGenerator : PathItemGenerator
{
    public const string PORTAL_OBJECT_NAME = "Portal";

    public void Initialize() => PrePool(PORTAL_OBJECT_NAME, 1);

    public void SpawnPortal(Vector3 position, Vector3 direction, Dictionary<(int lane, int height), SegmentLaneCell> laneCellInfo)
    {
        if (CountInUse(PORTAL_OBJECT_NAME) > 0) return;
        foreach (SegmentLaneCell cell in laneCellInfo.Values)
        {
            if (cell.CellType != SegmentLaneCell.eType.PORTAL) continue;
            (FetchPathItem(PORTAL_OBJECT_NAME) as Portal)?.Reposition(position, direction);
            return;
        }
    }
}
