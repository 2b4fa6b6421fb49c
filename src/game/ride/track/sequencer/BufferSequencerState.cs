namespace Velmora;

/// <summary>Empty rows before the first segment. The first buffer of a ride is long enough to present the horse's enhancements and its speed burst.</summary>
public sealed class BufferSequencerState : SequencerState
{
    const float MAGIC_NUMBER_MIN = 3.5f, MAGIC_NUMBER_MAX = 5.5f, ARMOR_DISTANCE = 4, SPEED_BURST_DISTANCE = 9;
    const int DEFAULT_MIN = 10;

    [Stored] public int m_BufferLength = 50;          // in rows
    bool m_IsInitialBuffer = true;

    public override Segment GetNextSegment(Segment? previousSegment, string forcedTag)
    {
        int rows = m_BufferLength;
        if (m_IsInitialBuffer && CustomSaveManager.Instance.HasCompletedNewFtux)
        {
            CharacterData horse = m_SegmentSequencerContext.CharacterData;
            rows = LengthFor(horse.Happiness, RideIntroContext.CountPresentations(horse.Enhancements));
            m_IsInitialBuffer = false;
        }
        return SegmentManager.Instance.GenerateEmptySegment(rows, null);
    }

    internal static int LengthFor(float happiness, int enhancements)
    {
        float factor = Maths.Lerp(MAGIC_NUMBER_MIN, MAGIC_NUMBER_MAX, happiness);
        float rows = factor * (ARMOR_DISTANCE * enhancements) + (happiness >= 1 ? factor * SPEED_BURST_DISTANCE : 0);
        return (int)Math.Max(rows, DEFAULT_MIN);
    }

    public override bool IsStateDone()
    {
        ForceNextState();
        return true;
    }

    public override string GetNextStateId() => m_SegmentSequencerContext.GetNextStateId();
}
