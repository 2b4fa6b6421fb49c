namespace Velmora;

/// <summary>Spins and drifts around its original position.</summary>
public class PetalLeaf : Component
{
    protected const float ROTATION_SPEED = 300, INITIAL_ROTATION_CHANGE_THRESHOLD = 60;
    const float MOVE_SPEED = 0.7f, MIN_SQR_DISTANCE_FOR_RESET = 0.0025f;
    static readonly Vector3 MOVE_THRESHOLD = new(0.5f, 0.5f, 0);

    // stored, as a copy may be made of a leaf that has drifted away
    [Stored] public Vector3 m_InitialPosition;
    [Stored] public bool m_HasInitialPosition;

    Vector3 m_TargetPosition;
    bool m_IsInitialized;

    public Vector3 InitialPosition => m_InitialPosition;

    protected override void OnCreated() => Initialize();

    public void Initialize()
    {
        if (m_IsInitialized) return;
        m_IsInitialized = true;
        Spin(Rng.Range(-INITIAL_ROTATION_CHANGE_THRESHOLD, INITIAL_ROTATION_CHANGE_THRESHOLD));
        if (!m_HasInitialPosition) (m_HasInitialPosition, m_InitialPosition) = (true, Node.LocalPosition);
        SetTargetPosition();
    }

    protected void Spin(float degrees) => Node.Angles += new Vector3(0, degrees, 0);

    public void SetTargetPosition() => m_TargetPosition = m_InitialPosition
        + new Vector3(Rng.Range(-MOVE_THRESHOLD.X, MOVE_THRESHOLD.X), Rng.Range(-MOVE_THRESHOLD.Y, MOVE_THRESHOLD.Y), 0);

    public virtual void IdleUpdate()
    {
        Spin(Time.Delta * ROTATION_SPEED);
        if (Vector3.DistanceSquared(Node.LocalPosition, m_TargetPosition) < MIN_SQR_DISTANCE_FOR_RESET) SetTargetPosition();
        Node.LocalPosition += (m_TargetPosition - Node.LocalPosition).Normalized() * (MOVE_SPEED * Time.Delta);
    }
}

/// <summary>A leaf in a group: stays in place and only spins.</summary>
public class PetalGroupLeaf : PetalLeaf
{
    protected override void OnCreated() => Spin(Rng.Range(-INITIAL_ROTATION_CHANGE_THRESHOLD, INITIAL_ROTATION_CHANGE_THRESHOLD));
    public override void IdleUpdate() => Spin(Time.Delta * ROTATION_SPEED);
}
