using Vorel.Curves;
using Vorel.Utilities;

namespace Velmora;

/// <summary>The ride's petals float in as a ribbon, dance in a circle and follow the fairy away.</summary>
public class RideEndPetalPath : Component
{
    const float PETAL_SPEED = 4.25f, FAIRY_GUIDE_SPEED = 6,                // seconds for the whole path; units per second
        PETAL_PULL = 0.7f;                                                 // on a petal of size 1
    static readonly Vector3 FAIRY_GUIDE_SCALE = Vector3.One;

    [Stored] public Particles m_PetalObject = null!;
    [Stored] public FairyGuideContext m_Fairy = null!;
    [Stored] public BezierPath m_StartPath = null!, m_FairyPath = null!;
    [Stored] public Node m_UpDownTransform = null!, m_CirclingTransform = null!;
    [Stored] public float m_Amplitude = 0.3f, m_Speed = 2, m_RotationSpeed = 90;

    readonly Timer m_Timer = new();
    float m_StartTime;
    bool m_UpdateMovingTransforms, m_MovePetalsToFairy, isFairyBehind;
    Vector3 m_StartPosition;

    public void Initialize()
    {
        m_Fairy.Node.SetLayer(Layers.IndexOf("Character"), includeChildren: true);
        m_StartPath.PreCalculatePoints();
        m_FairyPath.PreCalculatePoints();
        m_Fairy.ResizeFairyGuide(FAIRY_GUIDE_SCALE);
        m_Fairy.IdleAt(m_FairyPath.PathWorldPoints[0], true);
    }

    public void StartMoving(float delay)
    {
        if (delay > 0)
        {
            m_Timer.OnDone = () => StartMoving(0);
            m_Timer.Start(delay);
            return;
        }
        Node petals = m_PetalObject.Node;
        var path = m_StartPath.PathWorldPoints;
        petals.Position = path[0];
        m_PetalObject.Play();
        Tween.FollowPath(petals, path, PETAL_SPEED).With(Ease.Linear).OnComplete(StartHovering);
    }

    void StartHovering()
    {
        m_StartTime = Time.Now;
        m_StartPosition = m_UpDownTransform.Position;
        m_UpdateMovingTransforms = true;
    }

    protected override void OnFrame()
    {
        if (m_MovePetalsToFairy) FollowFairy();
        if (Time.IsPaused) return;
        if (m_UpdateMovingTransforms) Hover();
        m_Timer.Update();
    }

    // Starts as soon as she has passed the petals from left to right.
    void FollowFairy()
    {
        Node petals = m_PetalObject.Node;
        if (m_Fairy.FairyGuide is not { Node.Position: var fairyPosition }) return;
        isFairyBehind |= fairyPosition.X <= petals.Position.X;
        if (!isFairyBehind || fairyPosition.X <= petals.Position.X) return;
        m_UpdateMovingTransforms = false;
        petals.Position = Vector3.Lerp(petals.Position, fairyPosition, 0.5f);
        // small petals catch up first, so that they all stretch into a ribbon behind her
        foreach (ref var petal in m_PetalObject.Live) petal.Velocity = (fairyPosition - petal.Position) * (PETAL_PULL / petal.Size);
    }

    void Hover()
    {
        float lift = (MathF.Sin((Time.Now - m_StartTime) * m_Speed - MathF.PI / 2) + 1) / 2;
        m_UpDownTransform.Position = m_UpDownTransform.Position with { Y = m_StartPosition.Y + m_Amplitude * lift };
        m_UpDownTransform.Rotate(new(0, m_RotationSpeed * Time.Delta, 0));
        Vector3 offset = m_CirclingTransform.Position - m_PetalObject.Node.Position;
        m_PetalObject.Node.Position += offset;
        foreach (ref var petal in m_PetalObject.Live) petal.Position += offset;       // moves all petals together
    }

    public void MoveFairy()
    {
        m_MovePetalsToFairy = true;
        m_Fairy.FlightSpeed = FAIRY_GUIDE_SPEED;
        m_Fairy.FollowPath(m_FairyPath, eFairyGuideStateId.IDLE_STATE, null);
    }

    protected override void OnDestroyed()
    {
        if (m_PetalObject != null) Tween.KillAll(m_PetalObject.Node);
    }
}
