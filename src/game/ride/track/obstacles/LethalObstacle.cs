using Vorel.Extensions;
using Vorel.Patterns.GameEvents;

namespace Velmora;

/// <summary>Costs a heart, unless a power-up has coated it with something that breaks.</summary>
public partial class LethalObstacle : Obstacle
{
    static readonly eBiomeId[] defaultOrder =
        [eBiomeId.DESERT, eBiomeId.FLOWER_FIELDS, eBiomeId.JUNGLE, eBiomeId.TUNDRA_FOREST, .. eBiomeId.ALL];

    protected LethalObstacleSkin? m_Skin;
    protected bool m_ShouldGenerateEmber;
    ObstacleEffect? m_Effect;

    /// <summary>A coated obstacle is no model for others, nor is one on its way out.</summary>
    public override bool CanBeCloned => m_Effect is null && !IsFading;
    public bool HasEffect => m_Effect is not null;
    public bool IsFragile => m_Effect is { IsFragile: true };
    public Vector3 PetalOffset => m_ShouldGenerateEmber && m_Skin != null ? m_Skin.m_PetalOffset : Vector3.Zero;

    public override void Initialize()
    {
        LoadSkin(Node);
        base.Initialize();
    }

    /// <summary>A biome without a look of its own borrows the first there is.</summary>
    public virtual void LoadSkin(Node parent)
    {
        if (m_Skin != null) return;
        LoadSkin(FrameUpdateVariables.CurrentBiomeId, parent);
        if (m_Skin == null && Array.Find(defaultOrder, biome => SkinOf(biome) != null) is { } other) LoadSkin(other, parent);
    }

    public void LoadSkin(eBiomeId biome, Node parent)
    {
        m_ShouldGenerateEmber = false;
        if (SkinOf(biome) == null) return;
        LethalObstacleSkin? skin = Node.Find<LethalObstacleSkin>(true);        // a copy of a live obstacle has one already
        if (skin == null)
        {
            Node look = InstantiateSkin(biome, parent == Node ? m_Item : parent);
            skin = look.Get<LethalObstacleSkin>();
            if (skin == null)
            {
                Destroy(look);
                Log.Error("The lethal obstacle skin prefab (" + Name + ", " + biome.Value.EnumToAssetName()
                    + ") needs to have the 'LethalObstacleSkin' script on its root");
                return;
            }
        }
        Wear(skin);
    }

    void Wear(LethalObstacleSkin skin)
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

    public override void Reposition(Vector3 worldPosition, Vector3 lookAt, Vector3 laneOffset)
    {
        base.Reposition(worldPosition, lookAt, laneOffset);
        GenerateHiddenEmber(lookAt);
    }

    public virtual void GenerateHiddenEmber(Vector3 lookAt)
    {
        if (m_ShouldGenerateEmber && m_Skin != null)
            GameEvents.Fire(CustomGameEvent.GenerateHiddenEmber, this, GameEvents.Lend(m_Skin.Node.ToWorld(m_Skin.m_EmberOffset)), GameEvents.Lend(lookAt));
    }

    public override void OnHit(bool gameOver)
    {
        MakeRoom();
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
        InterruptFading();                                // it returns the materials that it began with: the effect's
        m_Effect?.ReleaseEffect();
        m_Effect = null;
        StandAsBefore();
        base.OnDespawnEvent();
    }

    public override void Clean()
    {
        base.Clean();
        if (m_Skin != null) Destroy(m_Skin.Node);
        m_Skin = null;
    }
}

/// <summary>A gap in the road: who falls in comes back behind it. Nothing breaks it.</summary>
public class RespawnObstacle : LethalObstacle
{
    [Stored] public Node? m_RespawnPoint;

    Node? m_AltRespawnPoint;                          // of a long gap: the one behind its end

    public float RespawnDepth => (m_AltRespawnPoint ?? m_RespawnPoint ?? Node).Position.Z;
    public void SetRespawnPoint(RespawnObstacle obstacle) => m_AltRespawnPoint = obstacle.m_RespawnPoint;

    public override void Reposition(Vector3 worldPosition, Vector3 lookAt, Vector3 laneOffset)
    {
        m_AltRespawnPoint = m_RespawnPoint;
        base.Reposition(worldPosition, lookAt, laneOffset);
    }

    public override void OnHit(bool gameOver) { }

    public override void OnDespawnEvent()
    {
        base.OnDespawnEvent();
        m_AltRespawnPoint = m_RespawnPoint;
    }
}

/// <summary>The root of a lethal obstacle's look.</summary>
public class LethalObstacleSkin : Component
{
    [Stored] public Particles? m_OnCollisionSystem;
    [Stored] public Sound? m_OnHitSFX;
    [Stored] public bool m_GeneratesEmber, m_IsLow;                       // one hides behind it; it is there to be jumped
    [Stored] public Vector3 m_EmberOffset, m_PetalOffset;
    [Stored] public eWayOut m_WayOut;
    [Stored] public float m_HalfWidth = 1, m_Middle;                      // how high the point lies round which it turns
    [Stored] public Node? m_LoosePart;                                    // flies off when it is hit

    List<MeshRenderer>? m_MeshFilters;

    public List<MeshRenderer> MeshFilters => m_MeshFilters ??= [.. Node.All<MeshRenderer>(true)];
    public PathItemCollision? Collision => Node.Find<PathItemCollision>(true);

    /// <summary>Up, over and down to the ground beside its owner; 0 seconds put it back.</summary>
    public void DropLoosePart(float seconds)
    {
        if (m_LoosePart == null) return;
        float t = MathF.Min(seconds, 0.95f);
        m_LoosePart.LocalPosition = new(1.5f * t, 5.5f * t - 8.5f * t * t, -0.9f * t);
        m_LoosePart.LocalAngles = new(0, 90 * t, -200 * t);
    }
}
