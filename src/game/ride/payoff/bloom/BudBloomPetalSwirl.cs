using Vorel.Curves;

namespace Velmora;

/// <summary>The ride's petals flow into the bud.</summary>
public class BudBloomPetalSwirl : Component
{
    const float BEZIER_RATIO = 0.05f, PETAL_SPEED = 600, PETAL_STOP_DELAY = 1.5f;

    [Stored] public Particles m_PetalParticle = null!;

    public Action? OnDone;
    BezierPath? m_Bezier;

    public void Initialize(Vector3 position) => m_PetalParticle.Node.Position = position;

    public void MovePetalsToPosition(Vector3 position, Action? onDone)
    {
        OnDone = onDone;
        m_Bezier ??= Node.GetOrAdd<BezierPath>();
        Node petals = m_PetalParticle.Node;
        GenericFunctions.GenerateFourPointBezier(m_Bezier, [petals.Position, position], 0, Space.World);
        m_Bezier.PreCalculatePoints();
        int steps = (int)MathF.Round(1 / BEZIER_RATIO);
        var points = new Vector3[steps + 1];
        for (int i = 0; i <= steps; i++) points[i] = m_Bezier.GetPointOnPath(i * BEZIER_RATIO, Space.World);
        Tween.FollowPath(petals, points, Vector3.Distance(points[0], points[^1]) / PETAL_SPEED).With(Ease.InOutQuad).OnComplete(OnArrived);
    }

    void OnArrived()
    {
        if (Node.ActiveInTree) Run(GenericFunctions.DelayedCallback(PETAL_STOP_DELAY, () => m_PetalParticle.Stop()));
        else m_PetalParticle.Stop();                                      // the page was closed meanwhile
        Pending.Take(ref OnDone)?.Invoke();
    }

    protected override void OnDestroyed()
    {
        if (m_PetalParticle is { } petals) Tween.KillAll(petals.Node);
    }
}
