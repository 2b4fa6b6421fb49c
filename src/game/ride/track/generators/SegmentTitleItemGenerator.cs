namespace Velmora;

/// <summary>Places the markers by which the ride recognizes its segments.</summary>
public class SegmentTitleItemGenerator : PathItemGenerator
{
    public const string SEGMENT_TITLE_PATH = "SegmentTitle";

    /// <summary>Shows the segment titles on the road, for developers.</summary>
    public bool ToggleSegmentTitles { get; set; }

    public void Initialize() => PrePool(SEGMENT_TITLE_PATH, 1);

    public void SpawnSegmentTitle(Vector3 position, Vector3 direction, Segment segment)
    {
        if (FetchPathItem(SEGMENT_TITLE_PATH) is not SegmentTitle title) return;
        title.Reposition(position, direction, segment);
        title.SetVisible(ToggleSegmentTitles);
    }
}
