using System.Collections;
using Vorel.Extensions;
using Vorel.Patterns.GameEvents;
using Vorel.Types.Coroutines;

namespace Velmora;

/// <summary>An obstacle on the road, with the skin of its biome.</summary>
public class Obstacle : PathItem
{
    static readonly Dictionary<string, ObstacleData> fallbackData = [];

    static Obstacle() => Statics.OnReset(fallbackData.Clear);

    [Stored] public Node? m_DesertSkin, m_EverbloomWoodsSkin, m_FlowerFieldsSkin, m_JungleSkin, m_TundraForestSkin;
    [Stored] public List<Node>? m_OtherSkins;                                 // for later biomes; each is named after its biome
    [Stored] public Particles? m_OnCollisionSystem;
    [Stored] public Sound? m_OnHitSFX;

    protected ObstacleData? m_Data;

    public ObstacleData Data
    {
        get
        {
            InitializeData(false);
            return m_Data!;
        }
    }

    public override void Initialize()
    {
        base.Initialize();
        InitializeData(false);
    }

    /// <summary>Looks up the obstacle's data by the item's name.</summary>
    public void InitializeData(bool forceReload)
    {
        if (m_Data is not null && !forceReload) return;
        string id = Name.AssetNameToEnum();
        m_Data = ObstacleManager.Current is { } table ? table.GetObstacle(id) : ObstacleManager.LoadImmediate(id).GetValueOrDefault(id);
        m_Data ??= GetFallbackData(id);
    }

    // An obstacle missing from the table counts as one cell.
    static ObstacleData GetFallbackData(string id)
    {
        if (fallbackData.TryGetValue(id, out ObstacleData? data)) return data;
        Log.Warning("No obstacle '" + id + "' in the table of obstacles.");
        return fallbackData[id] = new(id, new Hashtable { ["lanes"] = new ArrayList { new ArrayList { "FREE" } } });
    }

    protected Node? SkinOf(eBiomeId? biome) =>
        biome == eBiomeId.DESERT ? m_DesertSkin :
        biome == eBiomeId.FLOWER_FIELDS ? m_FlowerFieldsSkin :
        biome == eBiomeId.JUNGLE ? m_JungleSkin :
        biome == eBiomeId.TUNDRA_FOREST ? m_TundraForestSkin :
        biome == eBiomeId.EVERBLOOM_WOODS ? m_EverbloomWoodsSkin :
        m_OtherSkins?.Find(skin => skin.Name == biome?.Value.EnumToAssetName());

    public void SetSkin(eBiomeId biome, Node? skin)
    {
        if (biome == eBiomeId.DESERT) m_DesertSkin = skin;
        else if (biome == eBiomeId.FLOWER_FIELDS) m_FlowerFieldsSkin = skin;
        else if (biome == eBiomeId.JUNGLE) m_JungleSkin = skin;
        else if (biome == eBiomeId.TUNDRA_FOREST) m_TundraForestSkin = skin;
        else if (biome == eBiomeId.EVERBLOOM_WOODS) m_EverbloomWoodsSkin = skin;
        else if (skin is not null) (m_OtherSkins ??= []).Add(skin);
    }

    protected Node InstantiateSkin(eBiomeId biome, Node? parent)
    {
        Node template = SkinOf(biome)!, skin = Copy(template, parent ?? m_Item);
        skin.Name = template.Name;
        (skin.LocalPosition, skin.LocalScale, skin.LocalRotation) = (Vector3.Zero, Vector3.One, Quaternion.Identity);
        return skin;
    }

    public override void OnHit(bool gameOver)
    {
        base.OnHit(gameOver);
        PlayHit(!gameOver);
    }

    protected void PlayHit(bool withSound)
    {
        PlayDebris(m_OnCollisionSystem);
        if (withSound) PlaySound(m_OnHitSFX);
    }

    /// <summary>Debris moves along the road with the horse, or nobody would see it.</summary>
    public static void PlayDebris(Particles? pieces)
    {
        if (pieces == null) return;
        pieces.Velocity = FrameUpdateVariables.DeltaMovement.Normalized() * (FrameUpdateVariables.Speed / 2);
        pieces.Play();
    }

    protected static void PlaySound(Sound? sound)
    {
        if (sound != null) Vorel.Audio.AudioManager.Current?.PlaySFX(sound);
    }

    protected static void PlaySound(List<Sound> sounds)
    {
        if (sounds.Count > 0) PlaySound(sounds[Rng.Range(0, sounds.Count)]);
    }

    /// <summary>Removes the obstacle: immediately and silently, or as if someone had run into it.</summary>
    public virtual void DestroyObstacle(bool immediate)
    {
        if (immediate) base.OnHit(false);
        else OnHit(false);
    }

    public void DestroyObstacle(float delay)
    {
        EnableCollider(false);
        this.StartStoppableCoroutine(DestroyDelayed(delay), true);
    }

    IEnumerator DestroyDelayed(float delay)
    {
        yield return Wait.Seconds(delay);
        DestroyObstacle(false);
    }

    protected internal override void FireDespawnEvents()
    {
        if (m_IsJumped && !m_IsHit)
            GameEvents.Fire(CustomGameEvent.OnObstacleJumped, this, Data.ObstacleId, FrameUpdateVariables.CurrentBiomeId, m_CharacterId);
        m_IsJumped = false;
    }

    public override void Clean()
    {
        base.Clean();
        m_DesertSkin = m_EverbloomWoodsSkin = m_FlowerFieldsSkin = m_JungleSkin = m_TundraForestSkin = null;
        m_OtherSkins = null;
    }

    /// <summary>Excludes only the hit particles from the obstacle's fade.</summary>
    public override void RemoveParticlesFromRendererList() => RemoveFromRendererList(m_OnCollisionSystem);
}

/// <summary>Switches the ride camera to another state from here on.</summary>
public class CameraTriggerObstacle : Obstacle
{
    [Stored] public string m_CameraState = "";
    public string CameraState => m_CameraState;
}

public class KillPowerupObstacle : Obstacle;
