using Vorel.Extensions;
using Vorel.Patterns.GameEvents;

namespace Velmora;

/// <summary>Costs a heart, unless a power-up has given it a fragile coating.</summary>
public partial class LethalObstacle : Obstacle
{
    static readonly eBiomeId[] fallbackBiomes =
        [eBiomeId.DESERT, eBiomeId.FLOWER_FIELDS, eBiomeId.JUNGLE, eBiomeId.TUNDRA_FOREST, .. eBiomeId.ALL];

    protected LethalObstacleSkin? m_Skin;
    protected bool m_ShouldGenerateEmber;
    ObstacleEffect? m_Effect;

    /// <summary>False for a coated obstacle and for one that is fading out.</summary>
    public override bool CanBeCloned => m_Effect is null && !IsFading;
    public bool HasEffect => m_Effect is not null;
    public bool IsFragile => m_Effect is { IsFragile: true };
    public Vector3 PetalOffset => m_ShouldGenerateEmber && m_Skin != null ? m_Skin.m_PetalOffset : Vector3.Zero;

    public override void Initialize()
    {
        LoadSkin(Node);
        base.Initialize();
    }

    /// <summary>Uses the first available skin if the biome has none of its own.</summary>
    public virtual void LoadSkin(Node parent)
    {
        if (m_Skin != null) return;
        LoadSkin(FrameUpdateVariables.CurrentBiomeId, parent);
        if (m_Skin == null && Array.Find(fallbackBiomes, biome => SkinOf(biome) != null) is { } other) LoadSkin(other, parent);
    }

    public void LoadSkin(eBiomeId biome, Node parent)
    {
        m_ShouldGenerateEmber = false;
        if (SkinOf(biome) == null) return;
        LethalObstacleSkin? skin = Node.Find<LethalObstacleSkin>(true);        // a clone of a live obstacle already has one
        if (skin == null)
        {
            Node skinNode = InstantiateSkin(biome, parent == Node ? m_Item : parent);
            skin = skinNode.Get<LethalObstacleSkin>();
            if (skin == null)
            {
                Destroy(skinNode);
                Log.Error("The lethal obstacle skin prefab (" + Name + ", " + biome.Value.EnumToAssetName()
                    + ") needs to have the 'LethalObstacleSkin' script on its root");
                return;
            }
        }
        ApplySkin(skin);
    }

    void ApplySkin(LethalObstacleSkin skin)
    {
        m_Skin = skin;
        if (skin.m_OnCollisionSystem != null) m_OnCollisionSystem = skin.m_OnCollisionSystem;
        if (skin.m_OnHitSFX != null) m_OnHitSFX = skin.m_OnHitSFX;
        if (skin.Collision is { } collision)
        {
            if (m_PathItemCollision != null && m_PathItemCollision != collision)
            {
                m_PathItemCollision.EnableColliders(false);
                m_PathItemCollision.Enabled = false;
            }
            m_PathItemCollision = collision;
            collision.SetPathItem(this);
        }
        m_ShouldGenerateEmber = skin.m_GeneratesEmber;
    }

    public List<MeshRenderer>? GetMeshFilters() => m_Skin?.MeshFilters;

    public override void Reposition(Vector3 worldPosition, Vector3 direction, Vector3 laneOffset)
    {
        base.Reposition(worldPosition, direction, laneOffset);
        GenerateHiddenEmber(direction);
    }

    public virtual void GenerateHiddenEmber(Vector3 direction)
    {
        if (m_ShouldGenerateEmber && m_Skin != null)
            GameEvents.Fire(CustomGameEvent.GenerateHiddenEmber, this, GameEvents.RentBox(m_Skin.Node.ToWorld(m_Skin.m_EmberOffset)), GameEvents.RentBox(direction));
    }

    public override void OnHit(bool gameOver)
    {
        StartHitReaction();
        if (m_Effect is null)
        {
            base.OnHit(gameOver);
            return;
        }
        m_Effect.OnHit();
        if (!gameOver) PlaySound(m_OnHitSFX);
        m_IsHit = true;
        EnableCollider(false);
        StartRendererFade(0, true);
    }

    public void OnHitByEffect(ObstacleEffect? effect)
    {
        if (effect is null) return;
        m_Effect?.ReleaseEffect();
        m_Effect = effect;
        effect.Initialize(this, m_OnCollisionSystem?.Node);
    }

    public override void OnDespawnEvent()
    {
        InterruptFading();                                // restores the materials it started with, which are the effect's
        m_Effect?.ReleaseEffect();
        m_Effect = null;
        ResetPose();
        base.OnDespawnEvent();
    }

    public override void Clean()
    {
        base.Clean();
        if (m_Skin != null) Destroy(m_Skin.Node);
        m_Skin = null;
    }
}

/// <summary>A gap in the road. Whoever falls in respawns beyond it. It cannot be destroyed.</summary>
public class RespawnObstacle : LethalObstacle
{
    [Stored] public Node? m_RespawnPoint;

    Node? m_AltRespawnPoint;                          // in a long gap: the one beyond its end

    public float RespawnDepth => (m_AltRespawnPoint ?? m_RespawnPoint ?? Node).Position.Z;
    public void SetRespawnPoint(RespawnObstacle obstacle) => m_AltRespawnPoint = obstacle.m_RespawnPoint;

    public override void Reposition(Vector3 worldPosition, Vector3 direction, Vector3 laneOffset)
    {
        m_AltRespawnPoint = m_RespawnPoint;
        base.Reposition(worldPosition, direction, laneOffset);
    }

    public override void OnHit(bool gameOver) { }

    public override void OnDespawnEvent()
    {
        base.OnDespawnEvent();
        m_AltRespawnPoint = m_RespawnPoint;
    }
}

/// <summary>Root component of a lethal obstacle's skin.</summary>
public class LethalObstacleSkin : Component
{
    [Stored] public Particles? m_OnCollisionSystem;
    [Stored] public Sound? m_OnHitSFX;
    [Stored] public bool m_GeneratesEmber, m_IsLow;                       // an ember hides behind it; it is meant to be jumped over
    [Stored] public Vector3 m_EmberOffset, m_PetalOffset;
    [Stored] public eHitReaction m_HitReaction;
    [Stored] public float m_HalfWidth = 1, m_PivotHeight;                 // height of the point it rotates around
    [Stored] public Node? m_LoosePart;                                    // flies off when it is hit

    List<MeshRenderer>? m_MeshFilters;

    public List<MeshRenderer> MeshFilters => m_MeshFilters ??= [.. Node.FindAll<MeshRenderer>(true)];
    public PathItemCollision? Collision => Node.Find<PathItemCollision>(true);

    /// <summary>Moves the loose part up, over and down to the ground beside the obstacle; 0 seconds puts it back.</summary>
    public void DropLoosePart(float seconds)
    {
        if (m_LoosePart == null) return;
        float t = MathF.Min(seconds, 0.95f);
        m_LoosePart.LocalPosition = new(1.5f * t, 5.5f * t - 8.5f * t * t, -0.9f * t);
        m_LoosePart.LocalAngles = new(0, 90 * t, -200 * t);
    }
}
