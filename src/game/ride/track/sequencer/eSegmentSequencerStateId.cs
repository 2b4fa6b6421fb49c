using Vorel.Types;

namespace Velmora;

/// <summary>The states of the segment sequencer. A ride with fixed segments has LOOPING_STATE in place of BIOME_STATE.</summary>
public sealed class eSegmentSequencerStateId : TypeSafeEnum
{
    public static readonly eSegmentSequencerStateId INTRO_FTUX_STATE = new();
    public static readonly eSegmentSequencerStateId BUFFER_STATE = new();
    public static readonly eSegmentSequencerStateId LOOPING_STATE = new();
    public static readonly eSegmentSequencerStateId BIOME_STATE = new();
    public static readonly eSegmentSequencerStateId PORTAL_STATE = new();

    static eSegmentSequencerStateId() { }

    public static implicit operator eSegmentSequencerStateId(string value) => CastedImplicitOperator<eSegmentSequencerStateId>(value);
}
