using System.Collections;
using Velmora.Analytics;
using Vorel.Configurations;
using Vorel.Flow;
using Vorel.Json;
using Vorel.Sprites;

namespace Velmora;

/// <summary>Counts the hearts of this ride. Hearts from armor are lost first.</summary>
public partial class HealthUIController : Component, IRideIntroMeter
{
    const string CONFIG_INITIAL_HEALTH = "InitialHealth", CONFIG_MAX_HEALTH = "MaxHealth", FileKey = "SegmentSequencer", RideViewKey = "GAME_SCENE";
    const int DEFAULT_INITIAL_HEALTH = 3, DEFAULT_MAX_HEALTH = 3, MaxHearts = 10;

    [Stored] public PlayerHealthDisplay? m_PlayerHealthDisplay;

    internal int m_MaxHealth = DEFAULT_MAX_HEALTH, m_PlayerHealth = DEFAULT_INITIAL_HEALTH, m_ExtraHealth;
    PlayerSFXController? m_PlayerSFXController;

    public int CurrentHealth => m_PlayerHealth;
    public int ExtraHealth => m_ExtraHealth;

    /// <summary>While false, hits cost no hearts.</summary>
    public bool IsUpdatingHealth { get; set; } = true;

    public void Initialize(PlayerContext playerContext)
    {
        m_PlayerSFXController = playerContext.PlayerSFXController;
        // Also requests the newest values, which take effect in the next ride.
        Load(DataServerClient.GetJsonFileForKey(FileKey, _ => { }));
        RideDefinition ride = playerContext.RideDefinition;
        m_ExtraHealth = ride.IsFTUX ? 0 : ride.CharacterData.Enhancements.Count(it => it == eArmourId.eEnhancement.HEART);
        m_PlayerHealthDisplay?.Initialize(m_MaxHealth, m_ExtraHealth);
        RefreshHealthDisplay();
        if (m_PlayerHealthDisplay != null) m_PlayerHealthDisplay.Horse = playerContext.Node.Get<PlayerController>()?.MovementAnchor;
    }

    void Load(JsonFile file)
    {
        (m_PlayerHealth, m_MaxHealth) = (DEFAULT_INITIAL_HEALTH, DEFAULT_MAX_HEALTH);
        if (file.GetObjectValue(HeartGenerator.HEALTH_ROOT) is IDictionary health)
        {
            if (health.Contains(CONFIG_INITIAL_HEALTH)) m_PlayerHealth = DataParser.ToInt(health[CONFIG_INITIAL_HEALTH]);
            if (health.Contains(CONFIG_MAX_HEALTH)) m_MaxHealth = DataParser.ToInt(health[CONFIG_MAX_HEALTH]);
        }
        m_MaxHealth = Math.Clamp(m_MaxHealth, 1, MaxHearts);
        m_PlayerHealth = Math.Clamp(m_PlayerHealth, 1, m_MaxHealth);
        Destroy(file);
    }

    public void LoseHeart()
    {
        if (IsUpdatingHealth)
        {
            if (m_ExtraHealth > 0) m_ExtraHealth = Math.Min(m_MaxHealth, m_ExtraHealth - 1);
            else m_PlayerHealth = Math.Clamp(m_PlayerHealth - 1, 0, m_MaxHealth);
            RefreshHealthDisplay();
        }
        if (FlowManager.Current?.CurrentView?.Key == RideViewKey) Telemetry.Heart_Lost();
    }

    public void OnHeartCollected(Heart heart)
    {
        if (m_ExtraHealth == 0 && m_PlayerHealth < m_MaxHealth)
        {
            m_PlayerHealth++;
            RefreshHealthDisplay();
        }
        m_PlayerSFXController?.PlayHeartCollectSFX();
        VelmoraAnalyticsEvents.HeartsCollected++;
    }

    public void ReplenishHearts(List<VorelSprite> hearts)
    {
        m_PlayerHealth = Math.Clamp(hearts.Count, 0, m_MaxHealth);
        m_PlayerHealthDisplay?.ReplenishHearts(hearts);
    }

    public void RefreshHealthDisplay() => m_PlayerHealthDisplay?.RefreshDisplay(m_PlayerHealth, m_ExtraHealth);

    public void ShowHealthDisplay(bool immediate)
    {
        RefreshHealthDisplay();
        m_PlayerHealthDisplay?.ShowDisplay(immediate);
    }

    public void RideIntro() => m_PlayerHealthDisplay?.RideIntro(isBrief: false);
    public void BriefRideIntro() => m_PlayerHealthDisplay?.RideIntro(isBrief: true);
    public void EndRideIntro() => m_PlayerHealthDisplay?.EndRideIntro();
}
