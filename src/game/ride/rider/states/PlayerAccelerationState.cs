using System.Collections;
using System.Globalization;
using Vorel.Configurations;

namespace Velmora;

/// <summary>Accelerates along a series of curves. A happy horse has better ones.</summary>
public sealed class PlayerAccelerationState : PlayerState
{
    public const string CONFIG_KEY_SPEED_CURVES = "EnergyBasedPlayerSpeedCurves", ENERGY_KEY_PREFIX = "EnergyThreshold_";
    const float HoldTime = 1;                             // seconds at constant speed after the start and after each collision

    List<SpeedCurve>? m_SpeedCurves;
    int m_CurrentCurveIndex;
    readonly InterpolateValue m_SpeedInterpolation = new();

    public void ResetCurveIndex() => m_CurrentCurveIndex = 0;

    public override void OnBegin()
    {
        base.OnBegin();
        m_PlayerContext.StopTopSpeedEffects(false);
        m_SpeedCurves ??= LoadSpeedCurves();
        ResetCurveIndex();
        CustomAudioManager.Instance.PlayInGameMusic();
    }

    public override void UpdateState()
    {
        base.UpdateState();
        if (m_PlayerContext.CurrentSpeedRatio >= m_PlayerContext.RatioForTopSpeed)
        {
            m_PlayerContext.CurrentSpeedRatio = m_PlayerContext.RatioForTopSpeed;
            IsDone = true;
            return;
        }
        IncreaseSpeed();
        FrameUpdateVariables.SetSpeed(m_PlayerContext.CurrentSpeedRatio);
        if (m_PlayerContext.CurrentSpeedRatio >= m_PlayerContext.RatioForTopSpeed) IsDone = true;
    }

    void IncreaseSpeed()
    {
        if (m_PlayerContext.CurrentTime <= HoldTime) return;
        if (!m_SpeedInterpolation.IsInterpolating) StartCurve(m_PlayerContext.CurrentSpeedRatio);
        m_PlayerContext.CurrentSpeedRatio = m_SpeedInterpolation.GetValue();
        if (!m_SpeedInterpolation.IsInterpolating) NextCurve();
    }

    void StartCurve(float ratio)
    {
        while (m_CurrentCurveIndex < m_SpeedCurves!.Count - 1 && ratio >= m_SpeedCurves[m_CurrentCurveIndex].m_EndingRatio) m_CurrentCurveIndex++;
        SpeedCurve curve = m_SpeedCurves[m_CurrentCurveIndex];
        float start = m_CurrentCurveIndex > 0 ? m_SpeedCurves[m_CurrentCurveIndex - 1].m_EndingRatio : 0;
        m_SpeedInterpolation.StartSpeedInterpolation(start, curve.m_EndingRatio, curve.m_SpeedOfIncrease, curve.m_Easetype);
        if (ratio != 0) m_SpeedInterpolation.SetCurrentInterpolationValue(ratio);
    }

    void NextCurve() => m_CurrentCurveIndex = Math.Min(m_CurrentCurveIndex + 1, m_SpeedCurves!.Count - 1);

    public override void OnEnd()
    {
        base.OnEnd();
        m_SpeedInterpolation.StopInterpolation();
    }

    public override string GetNextStateId() => ePlayerStateId.TOP_SPEED_STATE;

    List<SpeedCurve> LoadSpeedCurves()
    {
        var curves = CurvesFor((int)MathF.Round(m_PlayerContext.RideDefinition.CharacterData.Happiness * 100));
        m_PlayerContext.RatioForTopSpeed = curves[^1].m_EndingRatio;
        return curves;
    }

    internal static List<SpeedCurve> CurvesFor(int energy)
    {
        List<SpeedCurve> curves = [];
        if (ConfigurationManager.Instance.GetValue<IDictionary?>(CONFIG_KEY_SPEED_CURVES, null) is { } table)
        {
            int threshold = 0;
            foreach (object key in table.Keys)
                if (int.TryParse(key.ToString()!.Replace(ENERGY_KEY_PREFIX, ""),
                    NumberStyles.Integer, CultureInfo.InvariantCulture, out int percent) && percent < energy)
                    threshold = Math.Max(threshold, percent);
            if (table[ENERGY_KEY_PREFIX + threshold.ToString(CultureInfo.InvariantCulture)] is ArrayList entries)
                foreach (object? entry in entries) curves.Add(new(entry as ArrayList));
        }
        // a curve without speed, or one that ends beyond the top, would never finish
        curves.RemoveAll(curve => !(curve.m_SpeedOfIncrease > 0) || !(curve.m_EndingRatio is > 0 and <= 1));
        if (curves.Count == 0)
        {
            curves.Add(new() { m_EndingRatio = 0.7f, m_SpeedOfIncrease = 0.2f });
            curves.Add(new() { m_EndingRatio = 1, m_SpeedOfIncrease = 0.02f, m_Easetype = InterpolateValue.EaseType.QuadIn });
        }
        curves.Sort((a, b) => a.m_EndingRatio.CompareTo(b.m_EndingRatio));
        return curves;
    }
}
