namespace Velmora;

/// <summary>Updates the power-up meter from the horse's power.</summary>
public class PowerupUIController : Component
{
    [Stored] public PowerupUI? m_PowerupUI;
    [Stored] public Particles? m_PowerupPickupEffect;

    PlayerContext m_PlayerContext = null!;
    float m_PreviousRatio;

    public RideDefinition RideDefinition => m_PlayerContext.RideDefinition;

    public void Initialize(PlayerContext playerContext, Node? effectAnchor, int armorCount)
    {
        m_PlayerContext = playerContext;
        m_PowerupUI?.Initialize(armorCount, playerContext.PowerupContext?.DurationMultiplier ?? 1);
        MeterHelper.AttachTo(m_PowerupPickupEffect, effectAnchor);
    }

    public void OnPowerupItemHit(PowerupItem? item)
    {
        m_PowerupPickupEffect?.Play();
        m_PlayerContext.PlayerSFXController?.PlayPowerupCollectSFX();
        m_PowerupUI?.Show();
        m_PreviousRatio = 1;                              // else the meter would stay when a power is stopped before it began to run out
    }

    /// <summary>fillRatio: 1 is a full power, 0 the end of it.</summary>
    public void RefreshDisplay(float fillRatio)
    {
        if (fillRatio == m_PreviousRatio || m_PowerupUI == null) return;
        m_PreviousRatio = fillRatio;
        m_PowerupUI.RefreshDisplay(fillRatio, true);
        if (fillRatio <= 0) m_PowerupUI.Hide();
    }
}

/// <summary>Sets the color that covers the meters.</summary>
public class UIMeterTransitionner : Component
{
    static readonly Property overlay = "_OverlayColor";

    [Stored] public List<Material> m_SharedMats = [];

    public void AddMaterial(Material material)
    {
        if (!m_SharedMats.Contains(material)) m_SharedMats.Add(material);
    }

    public void UpdateRenderers(Color color)
    {
        foreach (Material material in m_SharedMats)
            if (material.Has(overlay)) material.Set(overlay, color);
    }
}
