using Vorel.Extensions;

namespace Velmora;

/// <summary>Places the power-up items that trigger the horse's power; the faster the ride, the more likely.</summary>
public class PowerupItemGenerator : PathItemGenerator
{
    public const string POWERUP_ITEM_PATH = "PowerupItem", POWER_UP_TEXTURE_PATH = "Textures/PowerUpItems/TextureCoin{0}";
    const string CONFIG_MAX_VISIBLE_POWERUP_ITEMS = "MaxVisiblePowerupItems", CONFIG_MAX_SPAWN_POWERUP_ITEM_PROBABILITY = "MaxPowerupItemSpawnProbability";
    const string CONFIG_MIN_SPAWN_POWERUP_ITEM_PROBABILITY = "MinPowerupItemSpawnProbability",
        CONFIG_SPAWN_DURING_POWERUP_PROBABILITY = "SpawnDuringPowerupProbability";
    const float DEFAULT_MAX_VISIBLE_POWERUP_ITEMS = 1, DEFAULT_MAX_SPAWN_POWERUP_ITEM_PROBABILITY = 0.8f;
    const float DEFAULT_MIN_SPAWN_POWERUP_ITEM_PROBABILITY = 0.15f, DEFAULT_SPAWN_DURING_POWERUP_PROBABILITY = 0;

    float m_CurrentMaxVisiblePowerupItems = DEFAULT_MAX_VISIBLE_POWERUP_ITEMS, m_MaxSpawnProbability, m_MinSpawnProbability, m_SpawnDuringPowerupProbability;
    float m_CurrentSpawnPowerupItemProbability;
    PlayerContext m_PlayerContext = null!;
    eCharacterId m_CharacterId = eCharacterId.LILY;
    Texture? m_PowerUpTexture;

    public bool SpawnAllItem { get; set; }
    public Texture? PowerUpTexture => LoadPowerUpTexture();

    public void Initialize(PlayerContext playerContext, eCharacterId characterId)
    {
        (m_PlayerContext, m_CharacterId) = (playerContext, characterId);
        PrePool(POWERUP_ITEM_PATH, 1);
        LoadValuesFromConfigFiles();
    }

    public void LoadValuesFromConfigFiles()
    {
        m_CurrentMaxVisiblePowerupItems = DataParser.GetSetting(CONFIG_MAX_VISIBLE_POWERUP_ITEMS, DEFAULT_MAX_VISIBLE_POWERUP_ITEMS);
        m_MaxSpawnProbability = DataParser.GetSetting(CONFIG_MAX_SPAWN_POWERUP_ITEM_PROBABILITY, DEFAULT_MAX_SPAWN_POWERUP_ITEM_PROBABILITY);
        m_MinSpawnProbability = DataParser.GetSetting(CONFIG_MIN_SPAWN_POWERUP_ITEM_PROBABILITY, DEFAULT_MIN_SPAWN_POWERUP_ITEM_PROBABILITY);
        m_SpawnDuringPowerupProbability = DataParser.GetSetting(CONFIG_SPAWN_DURING_POWERUP_PROBABILITY, DEFAULT_SPAWN_DURING_POWERUP_PROBABILITY);
    }

    public Texture? LoadPowerUpTexture() =>
        m_PowerUpTexture ??= Resources.Load<Texture>(string.Format(POWER_UP_TEXTURE_PATH, m_CharacterId.Value.EnumToAssetName()));

    public override PathItem? LoadItem(string itemKey)
    {
        PathItem? item = base.LoadItem(itemKey);
        if (item is PowerupItem powerupItem && PowerUpTexture is { } texture) powerupItem.SetTexture(texture);
        return item;
    }

    public void UpdateSpawningProbability() => m_CurrentSpawnPowerupItemProbability = m_PlayerContext.IsPowerupActive
        ? m_SpawnDuringPowerupProbability
        : m_MinSpawnProbability + (m_MaxSpawnProbability - m_MinSpawnProbability) * m_PlayerContext.CurrentSpeedRatio;

    public void SpawnPowerupItem(Vector3 position, Vector3 direction, IReadOnlyList<ItemCellCache> laneCells, float[] laneHeightOffsets)
    {
        for (int i = 0; i < laneCells.Count; i++)
        {
            if (!SpawnAllItem)
            {
                if (CountInUse(POWERUP_ITEM_PATH) >= m_CurrentMaxVisiblePowerupItems) return;
                UpdateSpawningProbability();
                if (Rng.Value > m_CurrentSpawnPowerupItemProbability) return;
            }
            if (FetchPathItem(POWERUP_ITEM_PATH) is PowerupItem item)
                item.Reposition(position, direction, GetItemOffset(laneCells[i].LaneIndex, laneCells[i].HeightOffset, laneHeightOffsets));
        }
    }
}
