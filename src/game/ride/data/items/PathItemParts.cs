namespace Velmora;

/// <summary>The part of an item that can be touched. Its tag tells the rider's sensors what they hit.</summary>
public sealed class PathItemCollision : Component
{
    public const string Tag = "PathItem";

    [Stored] public PathItem? m_PathItem;

    readonly List<Collider> m_Colliders = [];
    bool m_IsInitialized;

    public bool IsEnabled { get; private set; } = true;
    public PathItem? PathItem => m_PathItem;
    public void SetPathItem(PathItem pathItem) => m_PathItem = pathItem;

    protected override void OnCreated() => Initialize();
    protected override void OnEnabled() => Initialize();

    public void Initialize()
    {
        if (m_IsInitialized) return;
        m_IsInitialized = true;
        Node.Tag = Tag;
        foreach (Component component in Node.Components)
            if (component is Collider collider) m_Colliders.Add(collider);
    }

    public void EnableColliders(bool enable)
    {
        Initialize();
        foreach (Collider collider in m_Colliders) collider.Enabled = enable;
        IsEnabled = enable;
    }
}

/// <summary>Turns a mesh by half a turn about random axes, so that repeated items do not look alike.</summary>
public sealed class PathItemMesh : Component
{
    public const float MIRROR_CHANCE = 0.5f, HALF_ROTATION = 180;

    [Stored] public bool m_Randomize_X, m_Randomize_Y, m_Randomize_Z;

    protected override void OnCreated() => Node.LocalAngles = GetScaleModifiers(Node.LocalAngles);

    public Vector3 GetScaleModifiers(Vector3 originalRotation) =>
        originalRotation + new Vector3(RandomHalfTurn(m_Randomize_X), RandomHalfTurn(m_Randomize_Y), RandomHalfTurn(m_Randomize_Z));

    public static bool RandomOffset() => Rng.Value >= MIRROR_CHANCE;
    static float RandomHalfTurn(bool isRandom) => isRandom && RandomOffset() ? HALF_ROTATION : 0;
}
