using Vorel.Patterns.GameEvents;
using Vorel.Patterns.States;

namespace Velmora;

/// <summary>Decides which segment comes next on the endless road. Its states first choose segments along a simulated stretch
/// of path, which takes the shape they require; the path then requests the rows of those segments one by one.</summary>
public sealed partial class SegmentSequencerContext : Context
{
    const string DYNAMIC_SEGMENT_PERCENTAGE_CONFIG = "DynamicSegmentPercentage";
    const float DefaultDynamicSegmentPercentage = 0.1f;

    RideDefinition m_CurrentRide = null!;
    PathGenerator m_Path = null!;
    PlayerContext m_Player = null!;
    BiomeSegmentManager m_BiomeSegments = null!;
    eSegmentSequencerStateId m_FirstStateId = eSegmentSequencerStateId.BUFFER_STATE;
    bool m_IsInitialized;

    // States that have begun, oldest first, each with the chosen segments whose rows are still to be placed.
    readonly List<(SequencerState state, List<Segment> segments)> m_SequencedStates = [];
    SequencerState? m_GenerationState;
    List<Segment> m_SegmentsToGenerate = [];
    Segment? lastPlacedSegment;

    /// <summary>Whether sequenced rows count toward the biome's distance.</summary>
    [Stored] public bool m_UpdateDistance = true;

    public bool IsUpdatingDistance { get => m_UpdateDistance; set => m_UpdateDistance = value; }
    public float CurrentDistanceCovered { get; private set; }
    public float MaxDistanceToCover { get; private set; }
    public bool EndOfBiomeReached => CurrentDistanceCovered >= MaxDistanceToCover;
    public string CurrentBiome { get; private set; } = "";
    public float DynamicSegmentPercentage { get; private set; }

    public PlayerContext Player => m_Player;
    public BiomeSegmentManager BiomeSegments => m_BiomeSegments;
    public eCharacterId CharacterId => m_CurrentRide.CharacterId;
    public CharacterData CharacterData => m_CurrentRide.CharacterData;
    public bool IsEndless => m_CurrentRide.IsEndless;
    public IReadOnlyList<Segment>? LoopingSegments => m_CurrentRide.LoopingSegments;
    public Segment? LastSequencedSegment => (m_SequencedStates.Count > 0 ? m_SequencedStates[^1].segments : m_SegmentsToGenerate).LastOrDefault();

    public bool CanForcePortalState() => CurrentState?.StateId is "BIOME_STATE" or "LOOPING_STATE";
    public bool CurrentStateIsBuffer() => PreviousStateId == eSegmentSequencerStateId.BUFFER_STATE;
    public eSegmentSequencerStateId GetNextStateId() => LoopingSegments is null ? eSegmentSequencerStateId.BIOME_STATE : eSegmentSequencerStateId.LOOPING_STATE;
    public void ResetDistanceCovered() => CurrentDistanceCovered = 0;

    /// <summary>Called for every biome, before its first stretch of path.</summary>
    public void Initialize(RideDefinition currentRide, PathGenerator path, PlayerContext player, BiomeSegmentManager segmentManager,
        eBiomeId currentBiomeId, float distanceToCover)
    {
        ClearAllStateItems();
        CurrentBiome = currentBiomeId;
        MaxDistanceToCover = distanceToCover;
        m_FirstStateId = eSegmentSequencerStateId.BUFFER_STATE;
        if (!m_IsInitialized) Bind(currentRide, path, player, segmentManager);

        CurrentDistanceCovered = 0;
        m_SequencedStates.Clear();
        m_GenerationState = null;
        m_SegmentsToGenerate = [];
        lastPlacedSegment = null;
        SideScrollingInitialization(currentBiomeId);
        ResetDynamicSegment();
        CurrentState = null;
        foreach (State state in States) (state as SequencerState)?.Initialize(AddStateToSequence, OnSegmentGenerated);
    }

    void Bind(RideDefinition ride, PathGenerator path, PlayerContext player, BiomeSegmentManager segments)
    {
        m_IsInitialized = true;
        m_CurrentRide = ride;
        m_Path = path;
        m_Player = player;
        m_BiomeSegments = segments;
        player.OnSegmentStarted += OnPlayerStartedSegment;
        path.OnPathReadyForExtension += LookAhead;
        path.OnItemGenerationPointReached += GenerateAtPosition;
        path.OnPathItemGenerationDone += OnPathItemGenerationDone;
        LoadSideScrollingConfigs();
        DynamicSegmentPercentage = Math.Clamp(DataParser.GetSetting(DYNAMIC_SEGMENT_PERCENTAGE_CONFIG, DefaultDynamicSegmentPercentage), 0, 1);
        if (ride.IsFTUX) m_FirstStateId = eSegmentSequencerStateId.INTRO_FTUX_STATE;
    }

    public void ClearAllStateItems()
    {
        foreach (State state in States) (state as SequencerState)?.ClearAllItems();
    }

    public void Clean()
    {
        foreach (State state in States) (state as SequencerState)?.Clean();
        if (m_Path == null) return;
        m_Path.OnPathReadyForExtension -= LookAhead;
        m_Path.OnItemGenerationPointReached -= GenerateAtPosition;
        m_Path.OnPathItemGenerationDone -= OnPathItemGenerationDone;
    }

    public override void SetCurrentState(string stateId)
    {
        float depth = m_ExpectedPath == null ? FrameUpdateVariables.CenteredPosition.Z : ExpectedPoint.Z;    // a new state lays out its road at once
        base.SetCurrentState(stateId);
        if (stateId != eSegmentSequencerStateId.PORTAL_STATE) return;
        isEndOfBiomeInitiated = true;
        GameEvents.Fire(CustomGameEvent.OnEndOfBiomeInitiated, this, depth);
    }

    public void AddStateToSequence(State state)
    {
        if (state is SequencerState sequencer) m_SequencedStates.Add((sequencer, []));
    }

    /// <summary>Called when a state has chosen a segment.</summary>
    public void OnSegmentGenerated(SequencerState state, Segment segment)
    {
        if (state != CurrentState) Log.Error("Only the CurrentState can generate segments!");
        else if (m_SequencedStates.Count > 0 && m_SequencedStates[^1].state == state) m_SequencedStates[^1].segments.Add(segment);
        else if (m_GenerationState == state) m_SegmentsToGenerate.Add(segment);
        else if (m_GenerationState != null) Log.Error("The current state is not the last sequenced state!");
        else
        {
            m_GenerationState = state;
            m_SegmentsToGenerate = [segment];
            Log.Warning("GenerationState was null; re-assigning to next sequenced segment's state: " + state.GetType().Name);
        }
    }

    /// <summary>Places the next row of the oldest segment.</summary>
    public void GenerateAtPosition(Vector3 worldPosition)
    {
        if (m_SegmentsToGenerate.Count == 0 && m_SequencedStates.Count == 0) SequenceNext();
        if ((m_GenerationState == null || m_SegmentsToGenerate.Count == 0) && !GetNextGenerationState())
        {
            Log.Error("No state nor segments defined for generation!");
            return;
        }
        if (m_GenerationState!.GenerateAtPosition(m_SegmentsToGenerate[0], worldPosition)) return;
        lastPlacedSegment = m_SegmentsToGenerate[0];
        m_SegmentsToGenerate.RemoveAt(0);
        m_GenerationState.OnSegmentDone();
    }

    // Slopes make the real path slightly longer than the simulated one: if a segment ended right there, the last rows have none yet.
    void SequenceNext()
    {
        m_SequencingRatio = 1;                        // only chooses: the path already has its shape
        (CurrentState as SequencerState)?.SequenceNext(lastPlacedSegment);
        m_SequencingRatio = 0;
    }

    bool GetNextGenerationState()
    {
        if (m_SequencedStates.Count > 0)
        {
            (m_GenerationState, m_SegmentsToGenerate) = m_SequencedStates[0];
            m_SequencedStates.RemoveAt(0);
            if (m_SegmentsToGenerate.Count > 0) return true;
            Log.Error("List of segments to generate is empty!");
        }
        if (m_GenerationState != null) Log.Warning("Nulling the current generation state.");
        m_GenerationState = null;
        m_SegmentsToGenerate = [];
        return false;
    }

    void OnPathItemGenerationDone()
    {
        foreach (State state in States) (state as SequencerState)?.OnPathItemGenerationDone();
    }

    public override string ToString() => $"Current Sequencer State: {CurrentState?.StateId ?? "NONE"}\n{CurrentState}";
}
