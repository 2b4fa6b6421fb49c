using Vorel.Patterns.States;

namespace Velmora;

/// <summary>Chooses segments by its own rules and places their rows. It decides when it
/// is done; the next state then continues within the same stretch of path.</summary>
public class SequencerState : State
{
    public const int DEFAULT_NB_EMPTY_ROWS = 50;

    [Stored] public string m_SegmentSequencerStateId = "";
    [Stored] public SegmentTitleItemGenerator? m_SegmentTitleGenerator;

    protected int m_CurrentSegmentIndexForSequencing, m_CurrentSegmentIndexForGeneration;
    protected Vector3 m_PreviousGenerationPoint;
    Action<SequencerState, Segment>? m_OnSegmentGenerated;

    public override string StateId { get => m_SegmentSequencerStateId; set => m_SegmentSequencerStateId = value; }
    protected SegmentSequencerContext m_SegmentSequencerContext => (SegmentSequencerContext)CurrentContext;
    public virtual string FirstSegmentTag => "";

    /// <summary>Called for every biome.</summary>
    public virtual void Initialize(Action<State> onStateBegin, Action<SequencerState, Segment> onSegmentGenerated)
    {
        m_CurrentSegmentIndexForSequencing = m_CurrentSegmentIndexForGeneration = 0;
        m_PreviousGenerationPoint = Vector3.Zero;
        OnStateBegin = onStateBegin;
        m_OnSegmentGenerated = onSegmentGenerated;
    }

    public override void OnBegin()
    {
        base.OnBegin();
        m_CurrentSegmentIndexForSequencing = 0;
        LookAhead(FirstSegmentTag, false);
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        OnStateBegin = null;
        m_OnSegmentGenerated = null;
    }

    public void ForceNextState() => m_SegmentSequencerContext.SetCurrentState(GetNextStateId());

    /// <summary>Steps through segments row by row up to the end of the simulated path.</summary>
    public virtual void LookAhead(string forcedTagOfFirstSegment, bool isResuming)
    {
        Segment? segment = m_SegmentSequencerContext.LastSequencedSegment;
        if (segment is null)
        {
            segment = ChooseNext(null, forcedTagOfFirstSegment);
            if (segment is null) return;
            forcedTagOfFirstSegment = "";
        }
        if (isResuming)
        {
            m_CurrentSegmentIndexForSequencing = m_CurrentSegmentIndexForGeneration - 1;      // the row that no longer fitted
            HandleSequencedSegmentRow(segment);
            m_CurrentSegmentIndexForSequencing++;
        }
        while (!m_SegmentSequencerContext.IsSequencingDone && m_SegmentSequencerContext.CheckStepLimit())
        {
            if (m_CurrentSegmentIndexForSequencing < segment.Length)
            {
                HandleSequencedSegmentRow(segment);
                m_CurrentSegmentIndexForSequencing++;
                continue;
            }
            if (IsStateDone()) return;
            segment = ChooseNext(segment, forcedTagOfFirstSegment);
            if (segment is null) return;
            forcedTagOfFirstSegment = "";
            m_CurrentSegmentIndexForSequencing = 0;
        }
    }

    /// <summary>Chooses a segment for rows requested beyond the last one.</summary>
    public void SequenceNext(Segment? previous)
    {
        if (!IsStateDone()) ChooseNext(previous, "");
    }

    Segment? ChooseNext(Segment? previous, string tag)
    {
        Segment? segment = GetNextSegment(previous, tag);
        if (segment is null) OnNextSegmentNull();
        else if (segment.Length > 0) m_OnSegmentGenerated?.Invoke(this, segment);      // an empty one has nothing to place
        return segment;
    }

    public virtual void HandleSequencedSegmentRow(Segment currentSegment) => m_SegmentSequencerContext.IncrementGenerationPointRatio(0);

    /// <summary>Places a row; returns false if it was the segment's last.</summary>
    public virtual bool GenerateAtPosition(Segment? currentSegment, Vector3 worldPosition)
    {
        if (currentSegment is null) return false;
        if (m_CurrentSegmentIndexForGeneration == 0)
        {
            m_SegmentTitleGenerator?.SpawnSegmentTitle(worldPosition, worldPosition - m_PreviousGenerationPoint, currentSegment);
            Vector3 end = worldPosition + new Vector3(0, 0, currentSegment.Length * SegmentSequencerContext.PATH_ITEM_SEPARATION);
            m_SegmentSequencerContext.BiomeSegments.OnSegmentGenerated(currentSegment, worldPosition, end);
        }
        m_PreviousGenerationPoint = worldPosition;
        return ++m_CurrentSegmentIndexForGeneration < currentSegment.Length;
    }

    public virtual void OnSegmentDone() => m_CurrentSegmentIndexForGeneration = 0;

    public virtual void ClearAllItems() => m_SegmentTitleGenerator?.ClearAllItems();
    public virtual void Clean() => m_SegmentTitleGenerator?.Clean();
    public virtual void OnPathItemGenerationDone() => m_SegmentTitleGenerator?.OnPathItemGenerationDone();

    /// <summary>Called at the end of each segment. A state that is done has already switched to the next one.</summary>
    public virtual bool IsStateDone() => false;
    public virtual void OnNextSegmentNull() => Log.Error("Next segment is null!");
    public virtual Segment? GetNextSegment(Segment? previousSegment, string forcedTag) =>
        SegmentManager.Instance.GenerateEmptySegment(DEFAULT_NB_EMPTY_ROWS, previousSegment);

    public override string GetNextStateId() => "";

    public override string ToString() =>
        $"Current Segment: {m_SegmentSequencerContext.LastSequencedSegment?.ToString() ?? "NONE"}\nCurrent Row Index: {m_CurrentSegmentIndexForSequencing}";
}
