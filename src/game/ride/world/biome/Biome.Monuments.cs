using Vorel.Utilities;

namespace Velmora;

/// <summary>The biome's events: a tunnel of different scenery, and monuments beside the road. They never run at the same time.</summary>
public partial class Biome
{
    const float ROW_DEPTH = 3.0f;
    const float FORCED_MONUMENT_PATH_RATIO = 0.8f;

    bool m_ForceSideScrollingMonument;
    float m_ForceMonumentDistance;
    readonly Timer m_TunnelSceneryTimer = new(0, false), m_SideMonumentTimer = new(0, false);
    int m_TunnelMonumentCounter, m_SideMonumentCounter;
    bool m_IsTunnelMonumentActive, m_IsSideMonumentActive;

    public bool IsTunnelMonumentActive => m_IsTunnelMonumentActive;

    void StartSceneryEvents(int encounterCount)
    {
        m_IsTunnelMonumentActive = m_IsSideMonumentActive = false;
        if (m_Special.Count > 0 && IsDue(m_Data.TunnelMonument, encounterCount))
        {
            m_TunnelSceneryTimer.OnDone = OnTunnelMonumentDone;
            StartEventTimer(m_TunnelSceneryTimer, m_Data.TunnelMonument.Frequency_Off);
        }
        if (m_LeftMonuments.m_Monuments.Count + m_RightMonuments.m_Monuments.Count > 0 && IsDue(m_Data.SideMonument, encounterCount))
        {
            m_SideMonumentTimer.OnDone = OnSideMonumentDone;
            m_SideMonumentTimer.Start(0);                                  // fires in the first frame, once there is ground to stand on
        }
    }

    internal static bool IsDue(MonumentFrequency frequency, int encounterCount)
    {
        int since = encounterCount - frequency.FirstEncounter;
        if (since < 0) return false;
        return frequency.EncounterFreq switch { -1 => true, 0 => since == 0, var every => since % every == 0 };
    }

    static readonly OrderedDictionary<string, FrequencyCalculator> options = [];

    public static string ChooseNextSceneryEvent(MonumentFrequency? monumentFreq)
    {
        if (monumentFreq == null) return OFF;
        (options[OFF], options[ON]) = (monumentFreq.Frequency_Off.Probability, monumentFreq.Frequency_On.Probability);
        return FrequencyCalculator.ChooseNext(options);
    }

    public static void StartEventTimer(Timer timer, WeatherFrequency monumentFreq) =>
        timer.Start(Rng.Range(monumentFreq.DurationRange.X, monumentFreq.DurationRange.Y));

    void OnTunnelMonumentDone()
    {
        var frequency = m_Data.TunnelMonument;
        m_IsTunnelMonumentActive = (m_IsSideMonumentActive ? OFF : ChooseNextSceneryEvent(frequency)) == ON;
        RestartEventTimer(m_IsTunnelMonumentActive, frequency, m_TunnelSceneryTimer, ref m_TunnelMonumentCounter);
    }

    void OnSideMonumentDone()
    {
        var frequency = m_Data.SideMonument;
        m_IsSideMonumentActive = (m_IsTunnelMonumentActive ? OFF : ChooseNextSceneryEvent(frequency)) == ON;
        if (m_IsSideMonumentActive) ChooseSide(out _).SpawnMonument();
        RestartEventTimer(m_IsSideMonumentActive, frequency, m_SideMonumentTimer, ref m_SideMonumentCounter);
    }

    // After the last repetition the event stays on for the rest of the visit.
    static void RestartEventTimer(bool isOn, MonumentFrequency frequency, Timer timer, ref int counter)
    {
        if (!isOn)
        {
            StartEventTimer(timer, frequency.Frequency_Off);
            return;
        }
        if (frequency.MaxRepetition < 0 || counter <= frequency.MaxRepetition) StartEventTimer(timer, frequency.Frequency_On);
        counter++;
    }

    SideMonumentController ChooseSide(out int direction)
    {
        bool hasLeft = m_LeftMonuments.m_Monuments.Count > 0, hasRight = m_RightMonuments.m_Monuments.Count > 0;
        bool isLeft = hasLeft && (!hasRight || Rng.Value > 0.5f);
        direction = isLeft ? -1 : 1;
        return isLeft ? m_LeftMonuments : m_RightMonuments;
    }

    public void ForceTunnelMonument() => m_IsTunnelMonumentActive = !m_IsTunnelMonumentActive;

    public void ForceSideMonument() => SpawnSideMonument(ChooseSide(out int direction), direction);

    public void SpawnSideMonument(SideMonumentController controller, int offsetDirection)
    {
        if (m_SpawnOnBuffer)
        {
            controller.SpawnMonument();
            return;
        }
        if (m_Terrain == null) return;
        var points = FrameUpdateVariables.PathPoints;
        var coord = m_Terrain.GetClosestTerrainCoordinate(points[(int)MathF.Floor(points.Count * FORCED_MONUMENT_PATH_RATIO)], true);
        coord.x = Math.Clamp(coord.x + offsetDirection * PATH_SPAWN_OFFSET_RANGE.GetRandomValue(), 0, m_Terrain.MeshWidth);
        controller.SpawnMonument(m_Terrain.GetMeshVertexPosition(coord), m_InitialScale);
    }

    /// <summary>Gives a side-scrolling segment its own road surface, and possibly a monument in the background.</summary>
    public void OnSegmentGenerationStarted(bool willHaveExtraGuardians, Segment segment, float startPos, float endPos)
    {
        if (!segment.ContainsAtLeastOneObstacle(Segment.SIDE_SCROLLING_OBSTACLE)) return;
        PathMesh?.OnSegmentGenerationStarted(segment, startPos, endPos);
        if (willHaveExtraGuardians && Rng.Value >= m_SideScrollingChance) return;
        int row = segment.GetFirstRowIndexOfObstacle(Segment.SIDE_SCROLLING_OBSTACLE[0]);
        if (row < 0) return;
        m_ForceSideScrollingMonument = true;
        m_ForceMonumentDistance = Rng.Range(row * ROW_DEPTH, endPos - startPos);
    }

    void UpdateSideScrollingMonument()
    {
        if (!m_ForceSideScrollingMonument) return;
        m_ForceMonumentDistance -= FrameUpdateVariables.DeltaMovement.Z;
        if (m_ForceMonumentDistance > 0) return;
        m_ForceSideScrollingMonument = false;
        m_LeftMonuments.SpawnMonument();
    }
}
