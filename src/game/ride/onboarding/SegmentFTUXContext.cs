using Vorel.Patterns.States;

namespace Velmora;

/// Teaches the first ride.
public partial class SegmentFTUXContext : Context
{
    public void Initialize() { }
    public Segment? GetNextSegment() => null;
}

/// Holds the ride until the wanted swipe comes.
public partial class SegmentFTUXWaitForInputState : State;
