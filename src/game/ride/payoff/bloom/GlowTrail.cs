using Vorel.Flow;

namespace Velmora;

/// <summary>The light in a vine. It reaches the last open flower and runs on to the next one.</summary>
public class GlowTrail : View
{
    const float VINE_FILL_TIME = 1;
    static readonly Property cutoff = "_Cutoff";

    [Stored] public Renderer? m_VineRenderer;
    [Stored] public List<float> m_VineRatios = [];                       // fill ratio for one flower, two, ...

    Action? m_OnTrailComplete;
    float m_StartRatio, m_CurrentRatio, m_TargetRatio;

    public float Ratio => m_CurrentRatio;
    public bool IsRunning => m_CurrentRatio < m_TargetRatio;

    public void Initialize(int completedCount)
    {
        m_CurrentRatio = m_TargetRatio = RatioOf(completedCount);
        SetVineCutoff(m_CurrentRatio);
    }

    float RatioOf(int items) => items >= 1 && items <= m_VineRatios.Count ? m_VineRatios[items - 1] : 0;

    public void StartNextTrail(int completedCount, Action? onComplete)
    {
        if (completedCount < 1 || completedCount > m_VineRatios.Count)
        {
            onComplete?.Invoke();
            return;
        }
        m_OnTrailComplete = onComplete;
        m_StartRatio = m_CurrentRatio = RatioOf(completedCount - 1);
        m_TargetRatio = RatioOf(completedCount);
    }

    public void UpdateVine()
    {
        if (!IsRunning) return;
        m_CurrentRatio = MathF.Min(m_CurrentRatio + (m_TargetRatio - m_StartRatio) * Time.Delta / VINE_FILL_TIME, m_TargetRatio);
        SetVineCutoff(m_CurrentRatio);
        if (IsRunning) return;
        Pending.Take(ref m_OnTrailComplete)?.Invoke();
    }

    public void SetVineCutoff(float ratio) => m_VineRenderer?.Material.Set(cutoff, m_CurrentRatio);
}
