namespace Vorel.CrossPromo;

/// <summary>Adapts the tray to its configuration and the window's aspect ratio.</summary>
public sealed partial class CrossPromoUI
{
    void OnConfigurationUpdated(CrossPromoConfiguration config)
    {
        foreach (var panel in (UI.Components.UIPanel[])[m_Panel, m_TopPanel, m_BottomPanel]) panel.AnimationDuration = config.TrayPopUpTime;
        UpdateTrayScale(config);
        UpdateAdvertisementText(config);
    }

    public void UpdateAdvertisementText(CrossPromoConfiguration config)
    {
        if (m_AdvertisementText is not { } text) return;
        bool isRight = config.AdTextPosition == CrossPromoConfiguration.eAdTextPosition.RIGHT;
        var label = text.Node.Find<WorldText>(includeInactive: true);
        if (config.AdTextPosition != m_AdTextLastPosition && label != null) label.Alignment = isRight ? Alignment.Right : Alignment.Left;
        if (m_AdvertisementTextResize != null)
        {
            var position = isRight && Location is { AllowTrayToClose: true } ? m_AdTextWithButtonPosition : m_AdTextNoButtonPosition;
            m_AdvertisementTextResize.StartPosition = isRight ? position with { X = -position.X } : position;
            m_AdvertisementTextResize.ForceRefresh();
        }
        text.DefaultText = config.AdText;
        text.SetKey(config.AdTextLocalizationKey);
        m_AdTextLastPosition = config.AdTextPosition;
        if (m_AdvertisementTextBackground == null || label == null) return;
        var (box, bounds) = (m_AdvertisementTextBackground.Node, label.Bounds);
        box.Active = label.Text != "";
        box.Position = new(bounds.Center.X, bounds.Center.Y, box.Position.Z);
        var size = m_InverseTrayScaler * (ADVERTISEMENT_TEXT_BACKGROUND_PADDING + new Vector2(bounds.Size.X, bounds.Size.Y));
        box.LocalScale = new(size, box.LocalScale.Z);
    }

    /// <summary>Scales the tray up on wider windows.</summary>
    public void UpdateTrayScale(CrossPromoConfiguration config)
    {
        if (CrossPromoDrawer.IsInstanceNull || !m_InitialSizesSet || config.TrayScaler == 0 || config.TrayTargetAspectRatio == 0) return;
        float factor = ScaleFor(config, Host.Width, Host.Height);
        m_InverseTrayScaler = 1 / factor;
        m_BottomPanel.Node.Parent?.LocalScale = m_InitialBottomPanelScale * factor;
        m_TopPanel.Node.Parent?.LocalScale = m_InitialTopPanelScale * factor;
        m_ScrollLimitParent?.LocalScale = m_InitialScrollLimitsScale * m_InverseTrayScaler;
        foreach (var it in (ResettableRepositionToResizeCam?[])[m_TrayButtonParent, m_AdvertisementTextResize, m_HideButtonResize])
        {
            if (it == null) continue;
            it.Scaler = new(m_InverseTrayScaler, 1);
            it.ForceRefresh();
        }
        trayScaleChange?.Invoke(factor);
    }

    internal static float ScaleFor(CrossPromoConfiguration config, int width, int height) =>
        config.TrayScaler * Math.Max(width, height) / Math.Max(1, Math.Min(width, height)) / config.TrayTargetAspectRatio;
}
