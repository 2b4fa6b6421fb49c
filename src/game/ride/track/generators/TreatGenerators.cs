using System.Numerics;
using Engine;

namespace Velmora;

public class EmberGenerator : PathItemGenerator
{
    public void Initialize() { }
    public void SpawnEmber(Vector3 position, Vector3 lookAt, IReadOnlyList<EmberCellCache> embers, float[] laneHeightOffsets) { }
    public void SpawnEmberRow(Vector3 position, float[] laneHeights, SegmentLaneCell.eType emberType) { }
    public void GenerateHiddenEmber(object sender, object[] args) { }
}

public class PetalGenerator : PathItemGenerator
{
    [Stored] public DictionaryOfTypeToPaths m_PetalTypeToPath = [];
    [Stored] public SegmentLaneCell.eType m_DefaultPetalPathType = SegmentLaneCell.eType.PETAL_INDIVIDUAL;
    public void Initialize() { }
    public void SpawnPetal(Vector3 position, Vector3 lookAt, IReadOnlyList<PetalCellCache> petals, float[] laneHeightOffsets) { }
    public void SpawnPetal(Vector3 position, SegmentLaneCell.eType petalType) { }
    public void SpawnPetalRow(Vector3 position, float[] laneHeights, SegmentLaneCell.eType petalType) { }
    public void SpawnReplacePetal(LethalObstacle obstacle, SegmentLaneCell.eType petalType) { }
}

public class HeartGenerator : PathItemGenerator
{
    public bool IsAlwaysSpawningHearts { get; set; }
    public void Initialize(PlayerContext playerContext) { }
    public void SpawnLife(Vector3 position, Vector3 lookAt, IReadOnlyList<ItemCellCache> laneCells, bool isEndlessMode, float[] laneHeightOffsets) { }
}

public class PowerupItemGenerator : PathItemGenerator
{
    public bool SpawnAllItem { get; set; }
    public void Initialize(PlayerContext playerContext, eCharacterId characterId) { }
    public void SpawnPowerupItem(Vector3 position, Vector3 lookAt, IReadOnlyList<ItemCellCache> laneCells, float[] laneHeightOffsets) { }
}

public class PortalGenerator : PathItemGenerator
{
    public void Initialize() { }
    public void SpawnPortal(Vector3 position, Vector3 deltaPosition, Dictionary<(int lane, int height), SegmentLaneCell> laneCellInfo) { }
}

public class SegmentTitleItemGenerator : PathItemGenerator
{
    public void Initialize() { }
    public void SpawnSegmentTitle(Vector3 position, Vector3 deltaPosition, Segment segment) { }
}
