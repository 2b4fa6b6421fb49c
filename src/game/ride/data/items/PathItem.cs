using Vorel.Patterns.Observer;

namespace Velmora;

/// <summary>Anything that a segment places on the lanes. Returns to its pool once the ride has passed it.</summary>
public partial class PathItem : Subject
{
    public const string EVENT_TRIGGER_REPOOL = "RepoolPathItem";
    public const float FADE_OUT_TIME = 0.1f;

    static PathItem() => Statics.OnReset(() =>
    {
        RepoolingLimit = null;
        materialPool.Clear();
    });

    [Stored] public Node m_Item = null!;                                  // the visible part
    [Stored] public PathItemCollision? m_PathItemCollision;
    [Stored] public bool m_RemoveParticlesFromRendererList = true;
    [Stored] public float m_LeaningAngleModifier;                         // share of the road's pitch by which it leans

    protected Vector3 m_OriginalPosition, m_OriginalPositionWithOffset;
    protected Quaternion m_OriginalRotation = Quaternion.Identity;
    protected LocalTransformVariation? m_LocalVariation;
    protected eCharacterId m_CharacterId = eCharacterId.LILY;             // the horse that jumped it
    protected bool m_IsJumped, m_IsHit;

    /// <summary>Items behind this node go back to their pools.</summary>
    public static Node? RepoolingLimit { get; set; }

    /// <summary>True if an item in use may serve as the template for another.</summary>
    public virtual bool CanBeCloned => true;
    public virtual float FadeOutTime => FADE_OUT_TIME;

    public float LaneOffset => m_Item.LocalPosition.X;
    public Node ItemTransform => m_Item;
    public Vector3 OriginalOffsetPosition => m_OriginalPositionWithOffset;
    public bool IsColliderEnabled => m_PathItemCollision?.IsEnabled ?? false;
    public void EnableCollider(bool enable) => m_PathItemCollision?.EnableColliders(enable);

    /// <summary>Starts a copy of a live item in the authored pose, without the random variation of its source.</summary>
    public virtual void Initialize(PathItem? sourcePathItem)
    {
        if (sourcePathItem != null)
        {
            m_Item.LocalPosition = sourcePathItem.m_OriginalPosition;
            m_Item.LocalRotation = sourcePathItem.m_OriginalRotation;
        }
        Initialize();
    }

    public virtual void Initialize()
    {
        m_OriginalPosition = m_Item.LocalPosition;
        m_OriginalRotation = m_Item.LocalRotation;
        m_LocalVariation = Node.Get<LocalTransformVariation>();
        m_LocalVariation?.ApplyRandomChanges(m_Item, true);
        GatherRenderers();
        m_IsJumped = m_IsHit = false;
    }

    public void Reposition(Vector3 worldPosition, Vector3 direction) => Reposition(worldPosition, direction, Vector3.Zero);

    public virtual void Reposition(Vector3 worldPosition, Vector3 direction, Vector3 laneOffset)
    {
        worldPosition.Y += Node.Parent?.Position.Y ?? 0;
        Node.Position = worldPosition;
        float pitch = 0, yaw = 0;
        if (direction.Z > 0)
        {
            pitch = float.RadiansToDegrees(MathF.Atan2(direction.Y, direction.Z));
            yaw = float.RadiansToDegrees(MathF.Atan2(direction.X, direction.Z));
        }
        Node.LocalAngles = new(-(pitch * m_LeaningAngleModifier), yaw, 0);

        m_Item.LocalPosition = m_OriginalPositionWithOffset = m_OriginalPosition + laneOffset;
        m_Item.LocalRotation = m_OriginalRotation;
        m_LocalVariation?.ApplyRandomChanges(m_Item, true);
        ResetRenderer();
    }

    public virtual void OnJumped(eCharacterId characterId)
    {
        m_CharacterId = characterId;
        m_IsJumped = true;
    }

    public virtual void OnHit(bool gameOver)
    {
        m_IsHit = true;
        EnableCollider(false);
        StartRendererFade(0, true);
    }

    /// <summary>Reports what counts about the item. Called when the ride ends, and when the item leaves the road.</summary>
    protected internal virtual void FireDespawnEvents() { }

    public virtual void OnDespawnEvent()
    {
        FireDespawnEvents();
        m_IsJumped = m_IsHit = false;
        InterruptFading();
    }

    public virtual void Clean() { }

    public void VerifyRepoolingLimit()
    {
        if (RepoolingLimit is { Exists: true } && Node.Position.Z < RepoolingLimit.Position.Z) NotifyObservers(EVENT_TRIGGER_REPOOL);
    }
}
