using Vorel.Saving;
using Vorel.UI.Components;
using Vorel.VorelNetwork.Hub.Configurations;
using Status = Vorel.VorelNetwork.Hub.Button.VorelNetworkHubButtonService.eVorelNetworkHubButtonStatus;

namespace Vorel.VorelNetwork.Hub.Button;

/// <summary>Cycles through the icons of the other games, and slides in and out.</summary>
public class VorelNetworkHubButton : Component
{
    public const string TELEMETRY_MORE_APPS_BUTTON_SERVED = "VorelNetworkHubButton.ButtonServed", APP_POSITION_SAVE_KEY = "VorelNetworkHubButtonAppPosition";
    public const int DEFAULT_SCALE_FACTOR = 1, DEFAULT_RESOLUTION = 128;
    public const float DEFAULT_DPI = 132, DEFAULT_SCREEN_SCALE = 1;
    static readonly Property s_mask = "_MaskTex", s_outline = "_OutlineTex";

    static int m_CurrentImageIndex;
    static VorelNetworkHubButton() => Statics.OnReset(() => m_CurrentImageIndex = 0);

    [Stored] public UIButton m_Button = null!;
    [Stored] public Collider? m_ButtonCollider;
    [Stored] public VorelNetworkHubButtonUIPanel m_VorelNetworkHubButtonUIPanel = null!;
    [Stored] public VorelNetworkHubButtonUIEffect m_VorelNetworkHubButtonUIEffect = null!;

    protected Renderer? m_ButtonRenderer;
    bool m_IsVisible = true, m_IsAnimating, m_InitialWaitDone;
    VorelNetworkHubButtonConfig.LocationEntry m_LocationEntry = VorelNetworkHubButtonConfig.LocationEntry.Empty;
    VorelNetworkHubCycle.eType m_CycleType;
    Texture? icon, mask, outline;

    internal VorelNetworkHubButtonService Service { get; } = new();
    public string LocationName { get; private set; } = "";
    public UIButton Button => m_Button;
    public Collider? ButtonCollider => m_ButtonCollider;
    public VorelNetworkHubButtonUIPanel VorelNetworkHubButtonUIPanel => m_VorelNetworkHubButtonUIPanel;
    public Status CurrentStatus => Service.CurrentStatus;
    public virtual float ButtonColliderWidth => ButtonCollider?.Bounds.Size.X ?? 0;
    public virtual Material? ButtonRendererMaterial => m_ButtonRenderer?.Material;
    protected virtual void AssignRenderer() => m_ButtonRenderer = m_ButtonRenderer ?? m_Button.Node.Get<Renderer>();
    protected virtual void RefreshRenderer() { }

    public bool IsVisible
    {
        get => m_IsVisible;
        set
        {
            m_IsVisible = value;
            m_Button.SetActive(value);
        }
    }

    static VorelNetworkHubButtonManager Manager => VorelNetworkHubButtonManager.Instance;
    static List<string> Apps => VorelNetworkHubButtonManager.Current?.Configuration?.Apps ?? [];

    /// <summary>Must run before the panel first reads its position, so that it stores the right hidden position.</summary>
    public void InitializeButton(VorelNetworkHubButtonConfig.LocationEntry entry, string location)
    {
        (m_LocationEntry, LocationName) = (entry, location);
        string[] parts = entry.ButtonOffsetPercentage.Split(',');
        var position = Node.LocalPosition;
        float dx = Percent(0) * position.X, dy = Percent(1) * position.Y;
        var panel = m_VorelNetworkHubButtonUIPanel;
        panel.HiddenPositionDiff = panel.m_CustomSlideAxis == VorelNetworkHubButtonUIPanel.eSlideAxis.VERTICAL
            ? panel.HiddenPositionDiff with { X = 0, Y = panel.HiddenPositionDiff.Y + dy }
            : panel.HiddenPositionDiff with { X = panel.HiddenPositionDiff.X + dx, Y = 0 };
        Node.LocalPosition = new(position.X - dx, position.Y - dy, position.Z);

        float Percent(int index) => parts.Length > index && float.TryParse(parts[index], CultureInfo.InvariantCulture, out float value) ? value / 100 : 0;
    }

    public void ShowButton()
    {
        LoadCycleSettings();
        if (m_CurrentImageIndex < 0) return;
        if (!CanShowButton(m_CurrentImageIndex)) SetNextImageIndex();
        Restart();
        if (m_Button.IsEnabled && !m_IsAnimating) Show();
    }

    void Restart()
    {
        StopCoroutines();
        Run(WaitAndFlipImage());
    }

    public void LoadCycleSettings()
    {
        m_CycleType = Manager.Configuration?.CycleType ?? default;
        if (m_CycleType == VorelNetworkHubCycle.eType.ResumeCycle) m_CurrentImageIndex = SaveManager.Instance.Load(APP_POSITION_SAVE_KEY, m_CurrentImageIndex);
        else if (m_CycleType == VorelNetworkHubCycle.eType.NoCycle) m_CurrentImageIndex = 0;
        if (m_CurrentImageIndex >= Apps.Count) m_CurrentImageIndex = 0;
    }

    public void SaveCycleSettings()
    {
        if (m_CycleType == VorelNetworkHubCycle.eType.ResumeCycle) SaveManager.Instance.Save(APP_POSITION_SAVE_KEY, m_CurrentImageIndex, true);
        else if (m_CycleType == VorelNetworkHubCycle.eType.NoCycle) m_CurrentImageIndex = 0;
    }

    public static bool CanShowButton(int appIconIndex) =>
        appIconIndex >= 0 && appIconIndex < Apps.Count && VorelNetworkHubButtonManager.HasIcon(Apps[appIconIndex]);
    public static int LoadedImageSetIndex() => Enumerable.Range(0, Apps.Count).Where(CanShowButton).DefaultIfEmpty(-1).First();

    public static void SetNextImageIndex()
    {
        int count = Apps.Count;
        for (int i = 0; i < count; i++)
        {
            m_CurrentImageIndex = (m_CurrentImageIndex + 1) % count;
            if (CanShowButton(m_CurrentImageIndex)) return;
        }
    }

    public static string GetCurrentImage() => m_CurrentImageIndex >= 0 && m_CurrentImageIndex < Apps.Count ? Apps[m_CurrentImageIndex] : "";

    public void Show()
    {
        if (!HouseNetwork.IsAvailable || m_IsAnimating || !m_Button.IsEnabled) return;
        StartAnimation();
        if (CurrentStatus is Status.HIDDEN) return;
        Manager.LogShowButtonTelemetry();
        Manager.LogTelemetryEventWithLocation(TELEMETRY_MORE_APPS_BUTTON_SERVED, null);
    }

    public void StartAnimation()
    {
        if (LoadedImageSetIndex() < 0)
        {
            SetCurrentStatus(Status.NO_APP_ICONS_FOUND);
            HideImmediately();
            return;
        }
        if (CurrentStatus == Status.DISPLAYED || m_IsAnimating) return;
        Restart();
        SetCurrentStatus(Status.WILL_DISPLAY);
        m_VorelNetworkHubButtonUIPanel.Show(true, true, Manager.UseUnscaledTime);
        m_VorelNetworkHubButtonUIEffect.PlaySlideEffect();
    }

    IEnumerator WaitAndFlipImage()
    {
        string app = GetCurrentImage();
        if (app != "" && Manager.GetTexture(app) is { } texture)
        {
            AssignRenderer();
            if (ButtonRendererMaterial is { } material)
            {
                SetTextures(material, texture, mask ??= Manager.GetMaskTexture(), outline ??= Manager.GetOutlineTexture());
                (var old, icon) = (icon, texture);
                Destroy(old);
                RefreshRenderer();
            }
        }
        if (!IsVisible) yield return null;
        if (!m_InitialWaitDone)
        {
            m_InitialWaitDone = true;
            yield return WaitForSeconds(m_LocationEntry.CycleStartDelayInSecs, Manager.UseUnscaledTime);
        }
        yield return WaitForSeconds(app.Contains("vorelicon", StringComparison.OrdinalIgnoreCase) ? 0 : m_LocationEntry.AppCycleTimeInSecs,
            Manager.UseUnscaledTime);
        SetNextImageIndex();
        if (m_LocationEntry.AppCycleTimeInSecs >= 1) m_VorelNetworkHubButtonUIEffect.StartEffect();
    }

    public static object WaitForSeconds(float duration, bool isRealtime) => isRealtime ? Wait.RealSeconds(duration) : Wait.Seconds(duration);

    public static void SetTextures(Material material, Texture? texture, Texture? mask, Texture? outline)
    {
        ArgumentNullException.ThrowIfNull(material);
        if (texture != null) material.Texture = texture;
        if (mask != null) material.Set(s_mask, mask);
        if (outline != null) material.Set(s_outline, outline);
    }

    public void SetCurrentStatus(Status status)
    {
        m_IsAnimating = status is Status.SLIDING_OUT or Status.SLIDING_IN;
        Service.SetVorelNetworkHubButtonStatus(status);
        if (status == Status.SWITCH_ICON) Restart();
    }

    public void Hide()
    {
        if (CurrentStatus != Status.HIDDEN)
        {
            m_VorelNetworkHubButtonUIEffect.StopEffect(false);
            m_VorelNetworkHubButtonUIPanel.Hide(true, true, Manager.UseUnscaledTime);
        }
        CleanUp();
    }

    public void HideImmediately()
    {
        m_VorelNetworkHubButtonUIEffect.StopEffect(true);
        m_VorelNetworkHubButtonUIPanel.HideImmediate(true);
        SetCurrentStatus(Status.HIDDEN);
        m_IsVisible = false;
        CleanUp();
    }

    public void CleanUp()
    {
        StopCoroutines();
        SaveCycleSettings();
        m_InitialWaitDone = false;
    }

    protected override void OnDestroyed()
    {
        CleanUp();
        Destroy(icon);
        Destroy(mask);
        Destroy(outline);
    }

    public static float ScreenScale => Host.Dpi > 0 ? MathF.Floor(Host.Dpi / DEFAULT_DPI) : DEFAULT_SCREEN_SCALE;

    public static Vector3 GetButtonResolution()
    {
        float size = (Manager.Configuration?.StandardImageResolution ?? DEFAULT_RESOLUTION) / DEFAULT_RESOLUTION * ScreenScale * DEFAULT_RESOLUTION;
        return new(size, size, 1);
    }
}
