namespace Velmora;

/// <summary>Scales a node through a series of bounces to its final size.</summary>
public class BouncyScale : Component
{
    [Record]
    public sealed class BounceValue
    {
        [Stored] public Vector3 Scale;
        [Stored] public float TimeToBounce;
        [Stored] public Ease EaseType = Ease.InQuad;
    }

    [Stored] public Node? m_ItemToScale;
    [Stored] public Vector3 m_StartScale, m_EndScale;
    [Stored] public List<BounceValue> m_BounceValues = [];
    [Stored] public float m_TimeBounceToEnd;
    [Stored] public Ease m_EndEaseType;
    [Stored] public bool m_Is2D = true;

    Action? m_OnBounceDone, onBounce, onEnd;
    int m_CurrentBounceIndex;

    public Node? ItemToScale => m_ItemToScale;
    public Vector3 StartScale => m_StartScale;

    public void Initialize(bool initializeScale)
    {
        if (m_Is2D)
        {
            m_StartScale.Z = m_EndScale.Z = 1;
            foreach (var bounce in m_BounceValues) bounce.Scale.Z = 1;
        }
        if (initializeScale && m_ItemToScale != null) m_ItemToScale.LocalScale = m_StartScale;
    }

    public void StartBounce(Action? onBounceDone)
    {
        m_CurrentBounceIndex = 0;
        m_OnBounceDone = onBounceDone;
        if (m_ItemToScale == null) return;
        m_ItemToScale.LocalScale = m_StartScale;
        NextBounce();
    }

    void NextBounce()
    {
        if (m_ItemToScale == null) return;
        if (m_CurrentBounceIndex >= m_BounceValues.Count)
        {
            Tween.ScalePooled(m_ItemToScale, m_EndScale, m_TimeBounceToEnd).With(m_EndEaseType).OnComplete(onEnd ??= End);
            return;
        }
        var bounce = m_BounceValues[m_CurrentBounceIndex];
        Tween.ScalePooled(m_ItemToScale, bounce.Scale, bounce.TimeToBounce).With(bounce.EaseType).OnComplete(onBounce ??= OnBounce);
    }

    void OnBounce()
    {
        if (m_CurrentBounceIndex < m_BounceValues.Count) m_ItemToScale!.LocalScale = m_BounceValues[m_CurrentBounceIndex].Scale;
        m_CurrentBounceIndex++;
        NextBounce();
    }

    void End()
    {
        m_ItemToScale!.LocalScale = m_EndScale;
        Pending.Take(ref m_OnBounceDone)?.Invoke();
    }

    protected override void OnDestroyed()
    {
        if (m_ItemToScale is { } item) Tween.KillAll(item);
    }
}
