using Vorel.Curves;
using Vorel.Utilities;

namespace Velmora;

/// <summary>A light trail that flies along one of several paths, again and again.</summary>
public class TrailFX : Component
{
    [Stored] public Trail m_TrailRenderer = null!;
    [Stored] public Particles? m_Particles;
    [Stored] public List<BezierPath> m_Paths = [];
    [Stored] public float m_Speed = 1, m_StartDelay, m_AfterCompleteDelay;                 // m_Speed is the duration of one flight
    [Stored] public bool m_Loop = true;
    readonly Timer m_Timer = new();
    bool m_IsInitialized;

    public void StartSequence()
    {
        if (m_Paths.Count == 0) return;
        Initialize();
        if (m_StartDelay > 0) m_Timer.Start(m_StartDelay);
        else Fly();
    }

    void Initialize()
    {
        if (m_IsInitialized) return;
        m_IsInitialized = true;
        m_Timer.OnDone = Fly;
        foreach (var path in m_Paths) path.PreCalculatePoints();
    }

    void Fly()
    {
        m_Particles?.Play();
        var points = m_Paths[Rng.Range(0, m_Paths.Count)].PathWorldPoints;                 // of this moment: the tree may have grown
        Tween.KillAll(m_TrailRenderer.Node);
        m_TrailRenderer.Node.Position = points[0];
        m_TrailRenderer.Clear();
        Tween.FollowPath(m_TrailRenderer.Node, points, m_Speed).With(Ease.InQuad).OnComplete(OnArrived);
    }

    void OnArrived()
    {
        m_Particles?.Stop();
        if (m_Loop) m_Timer.Start(m_AfterCompleteDelay);
    }

    public void PauseParticles() => m_Particles?.Pause();

    [Pausable] protected override void OnFrame() => m_Timer.Update();
}
