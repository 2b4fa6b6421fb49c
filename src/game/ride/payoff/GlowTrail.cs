using Engine;
using Vorel.Flow;

namespace Velmora;

/// Light that fills a vine, flower by flower.
public class GlowTrail : View
{
    public const string SHADER_CUTOFF_PROPERTY = "_Cutoff";
    public const float VINE_FILL_TIME = 1;                                                 // from one flower to the next

    [Stored] public Renderer m_VineRenderer = null!;
    [Stored] public List<float> m_VineRatios = [];                                         // where each flower sits, ascending
    Action? m_OnTrailComplete;
    float m_StartRatio, m_CurrentRatio, m_TargetRatio;

    float RatioOf(int item) => item >= 1 && item <= m_VineRatios.Count ? m_VineRatios[item - 1] : 0;

    public void Initialize(int nbItemsComplete)
    {
        m_CurrentRatio = m_TargetRatio = RatioOf(nbItemsComplete);
        SetVineCutoff(m_CurrentRatio);
    }

    public void StartNextTrail(int nbItemsComplete, Action? onComplete)
    {
        if (nbItemsComplete < 1 || nbItemsComplete > m_VineRatios.Count)
        {
            onComplete?.Invoke();
            return;
        }
        m_OnTrailComplete = onComplete;
        m_StartRatio = m_CurrentRatio = RatioOf(nbItemsComplete - 1);
        m_TargetRatio = RatioOf(nbItemsComplete);
    }

    public void UpdateVine()
    {
        if (m_CurrentRatio >= m_TargetRatio) return;
        m_CurrentRatio = MathF.Min(m_TargetRatio, m_CurrentRatio + (m_TargetRatio - m_StartRatio) * Time.Delta / VINE_FILL_TIME);
        SetVineCutoff(m_CurrentRatio);
        if (m_CurrentRatio < m_TargetRatio) return;
        var done = m_OnTrailComplete;
        m_OnTrailComplete = null;
        done?.Invoke();
    }

    public void SetVineCutoff(float ratio) => m_VineRenderer.Material.Set(SHADER_CUTOFF_PROPERTY, m_CurrentRatio);
}
