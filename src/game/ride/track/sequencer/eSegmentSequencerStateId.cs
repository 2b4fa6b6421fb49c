using Vorel.Types;

namespace Velmora;

/// <summary>The stages of a biome's road, in order.</summary>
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
