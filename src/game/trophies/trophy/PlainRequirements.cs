using System.Collections;
using Velmora;

namespace TrophySystem;

// Requirements on counters shared by all horses.

public sealed class SegmentRequirement(Hashtable? table = null) : BaseTrophyRequirement(table)
{
    public const string SAVE_KEY_SEGMENT_IDS = "SegmentIds";

    List<string> segmentIds = [];

    public override string TargetLabel => "Nb of segments to finish";
    protected override int CountTotals() => Count(segmentIds, GameStatistics.Instance.SegmentsCompleted_Total, count => count);
    protected override int CountRun() => Count(segmentIds, GameStatistics.Instance.SegmentsCompleted_Run, count => count);

    public override void Deserialize(Hashtable table)
    {
        base.Deserialize(table);
        segmentIds = [.. DataParser.ReadStrings(table[SAVE_KEY_SEGMENT_IDS])];
    }

    public override void AddToSerialization(Hashtable table)
    {
        base.AddToSerialization(table);
        table[SAVE_KEY_SEGMENT_IDS] = ToStringList(segmentIds);
    }
}

public sealed class SpeedBurstRequirement(Hashtable? table = null) : BaseTrophyRequirement(table)
{
    public const string SAVE_KEY_BRUSH_IDS = "BrushIds";

    List<eBrushId> brushIds = [];

    public override string TargetLabel => "Nb speed bursts";
    protected override int CountTotals() => Count(brushIds, GameStatistics.Instance.SpeedBursts_Total, count => count);
    protected override int CountRun() => Count(brushIds, GameStatistics.Instance.SpeedBursts_Run, count => count);

    public override void Deserialize(Hashtable table)
    {
        base.Deserialize(table);
        brushIds = ReadIds<eBrushId>(table, SAVE_KEY_BRUSH_IDS);
    }

    public override void AddToSerialization(Hashtable table)
    {
        base.AddToSerialization(table);
        table[SAVE_KEY_BRUSH_IDS] = ToStringList(brushIds);
    }
}
