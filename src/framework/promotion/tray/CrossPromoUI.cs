using Vorel.Audio;
using Vorel.Colors;
using Vorel.Debugging;
using Vorel.UI;
using Vorel.UI.Components;
using Vorel.UI.Components.Text;
using Vorel.Utilities;

namespace Vorel.CrossPromo;

/// <summary>The tray's UI: a strip at the edge of the screen, a small bar with the button, and the "ad" label.</summary>
public sealed partial class CrossPromoUI : Component
{
    public const float HIDDEN_POS_DIFFERENCE = 160;
    public const string DEVOREL_KEY = "CrossPromoDrawer", TRAY_SHOW_SFX = "Audio/SFX/VRL_CP_TrayIN", TRAY_HIDE_SFX = "Audio/SFX/VRL_CP_TrayOUT";
    public static readonly Vector2 ADVERTISEMENT_TEXT_BACKGROUND_PADDING = new(25, 10);

    public enum eScreenPosition { BOTTOM, TOP }

    [Stored] public MeshRenderer? m_Background, m_AdvertisementTextBackground;
    [Stored] public MeshRenderer[] m_DarkenedBackgrounds = [];
    [Stored] public LocalizedText? m_AdvertisementText;
    [Stored] public Node m_Root = null!;
    [Stored] public Node? m_TouchBlocker, m_ScrollLimitParent;
    [Stored] public UIPanel m_Panel = null!, m_TopPanel = null!, m_BottomPanel = null!;
    [Stored] public ResettableRepositionToResizeCam? m_TrayButtonParent, m_AdvertisementTextResize, m_HideButtonResize;
    [Stored] public Vector3 m_AdTextWithButtonPosition = new(-735, 65.95f, -2), m_AdTextNoButtonPosition = new(-823.5f, 65.95f, -2);
    [Stored] public Node? m_TopScreenAnchor, m_BottomScreenAnchor, m_HideButtonAnchor, m_HideOffscreenAnchor;
    [Stored] public Node? m_TopShowTrayButtonParent, m_TopHideTrayButtonParent, m_BottomShowTrayButtonParent, m_BottomHideTrayButtonParent;
    [Stored] public UIButton? m_TopShowTrayButton, m_TopHideTrayButton, m_BottomShowTrayButton, m_BottomHideTrayButton, m_HideButtonBottom, m_HideButtonTop;

    eScreenPosition m_CurrentPosition;
    Vector3 m_InitialTopPanelScale, m_InitialBottomPanelScale, m_InitialScrollLimitsScale;
    bool m_InitialSizesSet;
    float m_InverseTrayScaler = 1, m_TotalTimeSpent;
    CrossPromoConfiguration.eAdTextPosition m_AdTextLastPosition;
    Timer? m_TimeSpentInView;
    Action? trayOpened, trayClosed, trayButtonFired, hideButtonFired;
    Action<bool>? onVisible, onInvisible;
    Action<float>? trayScaleChange;

    public bool IsVisible { get; private set; } = true;
    public bool IsTrayOpen { get; private set; }
    public event Action TrayOpened { add => trayOpened = trayOpened - value + value; remove => trayOpened -= value; }
    public event Action TrayClosed { add => trayClosed = trayClosed - value + value; remove => trayClosed -= value; }
    public event Action TrayButtonFired { add => trayButtonFired = trayButtonFired - value + value; remove => trayButtonFired -= value; }
    public event Action HideButtonFired { add => hideButtonFired = hideButtonFired - value + value; remove => hideButtonFired -= value; }
    public event Action<bool> Visible { add => onVisible = onVisible - value + value; remove => onVisible -= value; }
    public event Action<bool> Invisible { add => onInvisible = onInvisible - value + value; remove => onInvisible -= value; }
    public event Action<float> TrayScaleChange { add => trayScaleChange = trayScaleChange - value + value; remove => trayScaleChange -= value; }

    UIButton?[] TrayButtons => [m_TopShowTrayButton, m_TopHideTrayButton, m_BottomShowTrayButton, m_BottomHideTrayButton];
    UIButton?[] HideButtons => [m_HideButtonBottom, m_HideButtonTop];
    static CrossPromoLocation? Location => CrossPromoDrawer.Current?.CurrentLocation;

    protected override void OnFirstFrame()
    {
        CrossPromoDrawer.ConfigurationUpdated += OnConfigurationUpdated;
        foreach (var it in TrayButtons) if (it != null) it.ButtonFiredResponse += OnTrayButtonFired;
        foreach (var it in HideButtons) if (it != null) it.ButtonFiredResponse += OnHideButtonFired;
        m_Panel.PanelAnimationComplete += OnPanelAnimationComplete;
        m_InitialTopPanelScale = m_TopPanel.Node.Parent?.LocalScale ?? Vector3.One;
        m_InitialBottomPanelScale = m_BottomPanel.Node.Parent?.LocalScale ?? Vector3.One;
        m_InitialScrollLimitsScale = m_ScrollLimitParent?.LocalScale ?? Vector3.One;
        foreach (var it in (ResettableRepositionToResizeCam?[])[m_TrayButtonParent, m_AdvertisementTextResize, m_HideButtonResize]) it?.Enabled = false;
        m_InitialSizesSet = true;
        SetupBackground();
        if (!IsTrayOpen)
        {
            SetAnchors(false);
            m_Panel.HideImmediate(true);
        }
        if (CrossPromoDrawer.Current?.Configuration is { } configuration) OnConfigurationUpdated(configuration);
    }

    protected override void OnDestroyed()
    {
        CrossPromoDrawer.ConfigurationUpdated -= OnConfigurationUpdated;
        foreach (var it in TrayButtons) if (it != null) it.ButtonFiredResponse -= OnTrayButtonFired;
        foreach (var it in HideButtons) if (it != null) it.ButtonFiredResponse -= OnHideButtonFired;
        m_Panel?.PanelAnimationComplete -= OnPanelAnimationComplete;
        m_TimeSpentInView?.Stop();
    }

    protected override void OnFrame() => m_TimeSpentInView?.Update();

    void OnTrayButtonFired() => trayButtonFired?.Invoke();
    void OnHideButtonFired() => hideButtonFired?.Invoke();

    void SetAnchors(bool isOn)
    {
        m_HideOffscreenAnchor?.Active = isOn;
        m_HideButtonAnchor?.Active = isOn;
    }

    public void SetupBackground()
    {
        if (VUIStyle.Instance?.Style is not { } style)
        {
            Devorel.LogWarning(DEVOREL_KEY,
                "There currently is no Style set to choose material colours with for your tray. Is your VUIStyle scriptable asset missing a reference?");
            return;
        }
        m_Background?.Material.Tint = style.PrimaryColor;
        if (m_DarkenedBackgrounds is not [{ } first, ..] || first.SharedMaterial == null) return;
        var dark = first.Material;
        dark.Tint = style.PrimaryColor.Darken(0.5f);
        foreach (var it in m_DarkenedBackgrounds) it.SharedMaterial = dark;
    }

    public void SetToAnchor(eScreenPosition screenPosition)
    {
        m_CurrentPosition = screenPosition;
        if (screenPosition == eScreenPosition.TOP) PlacePanel(m_TopScreenAnchor, HIDDEN_POS_DIFFERENCE);
        else if (screenPosition == eScreenPosition.BOTTOM) PlacePanel(m_BottomScreenAnchor, -HIDDEN_POS_DIFFERENCE);
    }

    public void SetToTopAnchor() => SetToAnchor(eScreenPosition.TOP);
    public void SetToBottomAnchor() => SetToAnchor(eScreenPosition.BOTTOM);

    void PlacePanel(Node? anchor, float offset)
    {
        m_Panel.Node.LocalPosition = Vector3.Zero;
        m_Panel.HiddenPositionDiff = new(0, offset, 0);
        m_Panel.HideImmediate(true);
        if (anchor != null) m_Root.SetParent(anchor, keepWorld: false);
    }

    /// <summary>Shows the bar on the tray's inner side.</summary>
    public void UpdateTrayButton()
    {
        bool isBottom = m_CurrentPosition == eScreenPosition.BOTTOM, isActive = CrossPromoDrawer.Current is { IsActive: true };
        var state = CrossPromoDrawer.Current?.CurrentState ?? CrossPromoController.eState.HIDE_WITHOUT_TRAY_BUTTON;
        bool isShown = isActive && state == CrossPromoController.eState.SHOW;
        bool isCollapsed = isActive && state is CrossPromoController.eState.HIDE_WITH_TRAY_BUTTON or CrossPromoController.eState.HIDE_IMMEDIATE_WITH_TRAY_BUTTON;
        m_TopShowTrayButtonParent?.Active = isBottom && isShown;
        m_TopHideTrayButtonParent?.Active = isBottom && isCollapsed;
        m_BottomShowTrayButtonParent?.Active = !isBottom && isShown;
        m_BottomHideTrayButtonParent?.Active = !isBottom && isCollapsed;
    }

    public void SetCloseButtonVisible(bool visible)
    {
        if (m_HideButtonAnchor == null) return;
        m_HideButtonAnchor.Active = visible && IsVisible && Location is { AllowTrayToClose: true };
        m_HideButtonTop?.Node.Parent?.Active = m_CurrentPosition == eScreenPosition.BOTTOM;
        m_HideButtonBottom?.Node.Parent?.Active = m_CurrentPosition == eScreenPosition.TOP;
    }

    public void Show()
    {
        if (!m_Panel.IsHidden) return;
        IsTrayOpen = true;
        trayOpened?.Invoke();
        DrawerUserActivity.OpenVNDrawer();
        DrawerUserActivity.AddTelemetry(DrawerUserActivity.DrawerDisplayed, "true");
        if (CrossPromoDrawer.Current?.Configuration is { } configuration) UpdateAdvertisementText(configuration);
        SetCloseButtonVisible(true);
        UpdateTrayButton();
        if (IsVisible) m_HideOffscreenAnchor?.Active = true;
        if (IsVisible) m_TrayButtonParent?.Node.Active = true;
        PlaySound(TRAY_SHOW_SFX);
        m_Panel.Show();
        ShowBars();
        m_TimeSpentInView ??= new(1) { OnDone = OnTimerDone };
        m_TimeSpentInView.Start();
    }

    static void PlaySound(string path) => AudioManager.Current?.PlaySFX(path, false, 0, 1);

    void ShowBars()
    {
        m_TopPanel.Show();
        m_BottomPanel.Show();
    }

    void OnTimerDone()
    {
        m_TotalTimeSpent += m_TimeSpentInView!.StartTime;
        DrawerUserActivity.AddTelemetry(DrawerUserActivity.Duration, ((int)m_TotalTimeSpent).ToString(CultureInfo.InvariantCulture));
        m_TimeSpentInView.Restart();
    }

    public void Hide(bool hideImmediately, bool hideTrayButton, bool trayHasContent)
    {
        if (!m_Panel.IsHidden) trayClosed?.Invoke();
        IsTrayOpen = false;
        m_TimeSpentInView?.Stop();
        if (hideImmediately)
        {
            m_HideOffscreenAnchor?.Active = false;
            UpdateTrayButton();
            m_Panel.HideImmediate(true);
            if (hideTrayButton)
            {
                m_TouchBlocker?.Active = false;
                m_TopPanel.HideImmediate(true);
                m_BottomPanel.HideImmediate(true);
                return;
            }
        }
        else
        {
            if (!m_Panel.IsHidden) PlaySound(TRAY_HIDE_SFX);
            m_Panel.Hide();
            if (hideTrayButton)
            {
                m_TopPanel.Hide();
                m_BottomPanel.Hide();
                return;
            }
        }
        if (!trayHasContent) return;
        UpdateTrayButton();
        if (IsVisible) m_TrayButtonParent?.Node.Active = true;
        ShowBars();
    }

    void OnPanelAnimationComplete(bool isHidden)
    {
        if (!isHidden) return;
        UpdateTrayButton();
        SetAnchors(false);
    }

    public void SetVisible(bool visible, bool instant)
    {
        IsVisible = visible;
        if (!visible)
        {
            SetAnchors(false);
            m_TrayButtonParent?.Node.Active = false;
        }
        else if (instant)
        {
            if (CrossPromoDrawer.Current?.CurrentState == CrossPromoController.eState.SHOW)
            {
                SetCloseButtonVisible(true);
                m_HideOffscreenAnchor?.Active = true;
            }
            m_TrayButtonParent?.Node.Active = true;
        }
        else foreach (var panel in (UIPanel[])[m_Panel, m_TopPanel, m_BottomPanel]) panel.HideImmediate(true);
        (visible ? this.onVisible : onInvisible)?.Invoke(instant);
        m_TouchBlocker?.Active = visible;
    }
}
