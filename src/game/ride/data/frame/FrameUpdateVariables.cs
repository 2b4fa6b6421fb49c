namespace Velmora;

/// <summary>Position and speed of the ride in this frame, read by everything that moves with the rider.</summary>
public static partial class FrameUpdateVariables
{
    const float MinMovementSquared = 1e-10f;

    public static readonly IReadOnlyList<float[]> EMPTY_READONLY_LIST = Array.AsReadOnly(Array.Empty<float[]>());

    static IReadOnlyList<Vector3> m_PathPoints = [];
    static float m_PathLength;
    static readonly WorldModifiers m_WorldModifiers = new();
    static eBiomeId m_CurrentBiomeId = eBiomeId.DESERT;
    static bool m_IsSideScrolling;
    static float m_StartSpeed;

    // Double-buffered: the array that was read last frame is not written in this one.
    static float[] m_CenteredPositionLaneHeights = WorldModifiers.DEFAULT_LANE_HEIGHTS;
    static float[] m_TempLaneHeights = new float[3], laneHeightsBackBuffer = new float[3];

    static FrameUpdateVariables() => Statics.OnReset(() =>
    {
        Initialize();
        Clear();
        UpdatePathPoints([], 0);
        InitializeSpeeds(0, 0);
        m_CurrentBiomeId = eBiomeId.DESERT;
        m_IsSideScrolling = IgnoreHeightOnDisplacement = false;
        FirstTimeInitialize();
    });

    public static IReadOnlyList<Vector3> PathPoints => m_PathPoints;
    public static float CurrentPathRatio { get; set; }
    public static IReadOnlyList<float> WorldElevations { get; private set; } = [];
    public static IReadOnlyList<float[]> PathLaneHeights { get; private set; } = EMPTY_READONLY_LIST;
    public static IReadOnlyList<float[]> TotalLaneHeights { get; private set; } = EMPTY_READONLY_LIST;
    public static IReadOnlyList<Vector3[]> PathLaneOffsets { get; private set; } = [];
    public static float AccumulatedWorldElevation => m_WorldModifiers.AccumulatedWorldElevation;

    public static Vector3 CenteredPosition { get; internal set; }
    public static Vector3 DeltaMovement { get; internal set; }
    public static Vector3 TransversalMovement { get; internal set; }
    public static float CenteredWorldElevation { get; private set; }
    public static float[] CenteredPositionLaneHeights => m_CenteredPositionLaneHeights;
    public static float CurrentDistanceTraveled { get; private set; }

    /// <summary>Whole mesh units by which the terrain moved in this frame. Written by the terrain.</summary>
    public static int m_HorizontalUnitMovement, m_ForwardUnitMovement;

    public static event Action<Vector3>? OnMovementUpdated;
    public static event Action<bool>? OnSideScrollingChanged;

    public static float MaxSpeed { get; private set; }
    public static float Speed { get; private set; }
    public static bool IsMaxSpeed => MaxSpeed == Speed;
    public static float Displacement => Speed * Time.Delta;
    public static bool IsDisplacing => Displacement > 0;

    /// <summary>While true, slopes do not count as distance, because the rider is in the air.</summary>
    public static bool IgnoreHeightOnDisplacement { get; set; }

    public static int CurrentBiomeIndex { get; private set; }
    public static eBiomeId CurrentBiomeId
    {
        get => m_CurrentBiomeId;
        set { m_CurrentBiomeId = value; CurrentBiomeIndex++; }
    }

    public static bool IsSideScrolling
    {
        get => m_IsSideScrolling;
        set
        {
            if (m_IsSideScrolling == value) return;
            m_IsSideScrolling = value;
            OnSideScrollingChanged?.Invoke(value);
        }
    }

    public static void Initialize()
    {
        CenteredPosition = Vector3.Zero;
        m_CenteredPositionLaneHeights = WorldModifiers.DEFAULT_LANE_HEIGHTS;
        CenteredWorldElevation = CurrentPathRatio = 0;
        FrameClear();
        m_WorldModifiers.Reset();
        PathLaneHeights = TotalLaneHeights = EMPTY_READONLY_LIST;
        PathLaneOffsets = [];
    }

    public static void FirstTimeInitialize()
    {
        CurrentBiomeIndex = 0;
        CurrentDistanceTraveled = 0;
        IsSideScrolling = false;                                          // the last ride may have ended in side view
    }

    public static void FrameClear()
    {
        DeltaMovement = TransversalMovement = Vector3.Zero;
        m_HorizontalUnitMovement = m_ForwardUnitMovement = 0;
    }

    public static void Clear()
    {
        FrameClear();
        OnMovementUpdated = null;
        OnSideScrollingChanged = null;
    }

    public static void InitializeSpeeds(float maxSpeed, float startSpeed)
    {
        MaxSpeed = maxSpeed;
        m_StartSpeed = Speed = startSpeed;
    }

    public static void UpdateMaxSpeed(float maxSpeed) => MaxSpeed = maxSpeed;
    public static void SpeedUp(float increment) => Speed = Math.Min(Math.Max(Speed + increment, 0), MaxSpeed);
    public static void SpeedDown(float decrement) => SpeedUp(-decrement);
    public static void SetSpeed(float ratio) => Speed = m_StartSpeed + Math.Clamp(ratio, 0, 1) * (MaxSpeed - m_StartSpeed);

    public static void UpdatePathPoints(IReadOnlyList<Vector3> pathPoints, float pathLength)
    {
        m_PathPoints = pathPoints;
        m_PathLength = pathLength;
    }

    public static void AddPathModifiers(Vector3 worldPosition, float[]? laneHeights, float[]? additionalHeights, float elevationOffset) =>
        m_WorldModifiers.AddModifiers(worldPosition, laneHeights, additionalHeights, elevationOffset);

    public static void ConsolidatePathModifiers()
    {
        m_WorldModifiers.Consolidate(m_PathPoints);
        WorldElevations = m_WorldModifiers.WorldPointElevations;
        PathLaneHeights = m_WorldModifiers.PathLaneHeights;
        PathLaneOffsets = m_WorldModifiers.PathLaneOffsets;

        List<float[]> totals = m_WorldModifiers.AdditionalHeights;
        for (int i = 0; i < totals.Count; i++)
            for (int lane = 0; lane < totals[i].Length; lane++)
                totals[i][lane] += PathLaneHeights[i][lane];
        TotalLaneHeights = totals;
    }

    public static void UpdateMovementListeners()
    {
        if (OnMovementUpdated is not null && TransversalMovement.LengthSquared() >= MinMovementSquared) OnMovementUpdated(TransversalMovement);
    }
}
