using Vorel.Utilities;

namespace Velmora;

/// <summary>Scales a node to a given size, always starting from its original scale.</summary>
public class Scaler : Component
{
    [Stored] public float m_TargetXScale = 1, m_TargetYScale = 1, m_TargetZScale = 1, m_ScaleTime = 1;

    readonly Timer m_Timer = new();
    Vector3 m_StartingScale;

    public void SetXTarget(float target) => m_TargetXScale = target;
    public void SetYTarget(float target) => m_TargetYScale = target;
    public void SetZTarget(float target) => m_TargetZScale = target;

    public void StartScale() => StartScale(m_ScaleTime);
    public void StartScale(float timeToTarget) => m_Timer.Start(timeToTarget);

    protected override void OnCreated()
    {
        m_StartingScale = Node.LocalScale;
        m_Timer.OnUpdate += UpdateScale;
        m_Timer.OnDone += UpdateScale;
    }

    protected override void OnFrame() => m_Timer.Update();

    void UpdateScale() => Node.LocalScale = Vector3.Lerp(m_StartingScale, new(m_TargetXScale, m_TargetYScale, m_TargetZScale), m_Timer.Ratio);

    protected override void OnDestroyed()
    {
        m_Timer.OnUpdate -= UpdateScale;
        m_Timer.OnDone -= UpdateScale;
    }
}
