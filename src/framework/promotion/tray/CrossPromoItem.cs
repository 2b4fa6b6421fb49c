using Vorel.AgeGates;
using Vorel.Analytics;
using Vorel.Downloads.Requests;
using Vorel.Flow;
using Vorel.Platforms.Distribution;
using Vorel.UI.Components;
using Vorel.UI.Scrollers;
using Vorel.VorelNetwork;

namespace Vorel.CrossPromo;

/// <summary>One game in the tray: its icon, and the path through the age gate to its store page.</summary>
public sealed class CrossPromoItem : Component
{
    public enum eStoreLoading { PRELOAD_STORE, OPEN_PRELOADED_STORE, OPEN_STORE }

    public const float DEFAULT_DPI = 132;
    static readonly Property s_mask = "_SrcTex";

    [Stored] public UIButton m_Button = null!;
    [Stored] public Renderer? m_Image, m_Highlight;

    readonly Dictionary<string, object> m_StoreParameters = [];
    readonly DurationTracker m_AgeGateDurationTracker = new();
    Texture? m_AgeGateImage, m_AgeGateMask;
    string m_StoreKey = "";
    Action? _backButtonAction, restoreBackButton;
    Action<string?>? m_ButtonFired;

    public UIButton Button => m_Button;
    public ScrollDataItem? ParentScrollDataItem => field ??= Node.Parent?.Get<ScrollDataItem>() ?? Node.Parent?.Get<ItemContainer>()?.ScrollDataItem;
    public event Action<string?> ButtonFired { add => m_ButtonFired = m_ButtonFired - value + value; remove => m_ButtonFired -= value; }

    protected override void OnCreated() => m_Button.ButtonFiredResponse += OnButtonFired;

    protected override void OnDestroyed()
    {
        m_Button.ButtonFiredResponse -= OnButtonFired;
        m_ButtonFired = null;
        RestoreBackButton();
        Destroy(m_AgeGateImage);
    }

    public void SetStore(string storeKey) => m_StoreKey = storeKey;

    public void SetTextures(Texture? icon, Texture? mask, Texture? highlight)
    {
        if (m_AgeGateImage != icon) Destroy(m_AgeGateImage);
        (m_AgeGateImage, m_AgeGateMask) = (icon, mask);
        if (m_Image?.Material is { } material)
        {
            if (icon != null) material.Texture = icon;
            if (mask != null) material.Set(s_mask, mask);
        }
        if (highlight != null) m_Highlight?.Material.Texture = highlight;
    }

    static CrossPromoDrawer Drawer => CrossPromoDrawer.Instance;

    void OnButtonFired()
    {
        if (CrossPromoDrawer.Current?.Configuration is not { } configuration
            || (configuration.DisableAppButtonUntilLoaded && m_AgeGateImage == null)) return;
        string? id = ParentScrollDataItem?.ItemID;
        m_ButtonFired?.Invoke(id);
        var app = configuration[id];
        if (app is { TrayIconImagePath: "" }) app.CalculateWeightedCreative();
        string path = app?.TrayIconImagePath ?? "";
        if (id != null)
        {
            VorelTelemetry.LogEvent("TapIconCrossPromoDrawer", new() { ["app"] = id });
            DrawerUserActivity.AddTelemetry(DrawerUserActivity.AppName, path.Split('_')[0]);
            DrawerUserActivity.AddTelemetry(DrawerUserActivity.AppNameDetails, path);
            DrawerUserActivity.IconTapped(id, path);
        }
        if (HouseNetwork.IsDeepLink(app?.AppMetadata?.Url)) HouseNetwork.Open(app!.AppMetadata!.Url);
        else if (!configuration.ShowAgeGate || Drawer.SuppressExitGate) OpenProductPage(eStoreLoading.OPEN_STORE);
        else if (restoreBackButton == null) ShowAgeGate(configuration, id ?? "", app, path);
    }

    void ShowAgeGate(CrossPromoConfiguration configuration, string id, CrossPromoAppData? app, string path)
    {
        string locationName = Drawer.CurrentLocationName;
        var gate = new AgeGateBuilder { ChallengeType = AgeGateChallengeType.ExitShapeImage };
        gate.Succeeded += AgeGateSucceeded;
        gate.Closed += OnAgeGateClosed;
        if (configuration.ShowAgeGateImage) gate.ChallengeParameters["IMAGE_SHAPE_GATE"] = m_AgeGateImage;
        gate.ChallengeParameters["MESSAGE_DISPLAY_DELAY_DURATION"] = configuration.AgeGateMessageDisplayDelay;
        gate.ChallengeParameters["APP_NAME"] = app?.AppFullTitle ?? "";
        gate.FlowParameters["AGE_GATE_FIRING_LOCATION"] = locationName;
        AgeGateTelemetry.AddProperty(AgeGateTelemetry.EntryPoint, "Drawer");
        AgeGateTelemetry.AddProperty(AgeGateTelemetry.EntryPointDetails, locationName);
        AgeGateTelemetry.AddProperty(AgeGateTelemetry.CreativeName, path);
        AgeGateTelemetry.AddProperty(AgeGateTelemetry.AppName, id);
        AgeGateTelemetry.AddProperty(AgeGateTelemetry.HubType, "Drawer");
        m_AgeGateDurationTracker.Begin();
        AgeGateTelemetry.OpenExitGate();
        restoreBackButton = static () => { };
        if (FlowManager.Current is { BackButton: not null } flow)
        {
            _backButtonAction = flow.OverrideBackButton(CloseAgeGate);
            restoreBackButton = () => flow.RestoreBackButton(CloseAgeGate, _backButtonAction);
        }
        gate.ShowAgeGate();
    }

    // Runs only once per age gate.
    bool RestoreBackButton()
    {
        var restore = this.restoreBackButton;
        this.restoreBackButton = null;
        restore?.Invoke();
        return restore != null;
    }

    void AgeGateSucceeded()
    {
        OpenProductPage(eStoreLoading.OPEN_STORE);
        CrossPromoDrawer.Current?.ShouldSuppressExitGate();
    }

    void OnAgeGateClosed(AgeGateChallengeResult result)
    {
        if (!RestoreBackButton()) return;
        AgeGateTelemetry.AddProperty(AgeGateTelemetry.CloseReason, result.ToString().ToUpperInvariant());
        AgeGateTelemetry.AddProperty(AgeGateTelemetry.Duration, m_AgeGateDurationTracker.End().ToString(CultureInfo.InvariantCulture));
        AgeGateTelemetry.CloseExitGate();
    }

    /// <summary>Closes the age gate on the back key; the gate then reports its result.</summary>
    public void CloseAgeGate() => AgeGateView.TriggerFlowAction(AgeGateView.FlowActionKeys.Close, null);

    public void OpenProductPage(eStoreLoading loadType)
    {
        var user = VorelNetworkService.User;
        string campaignToken = string.Join('_', VorelNetworkConfiguration.CampaignTokenPrefix, user?.PlayerTierByLocale, user?.PlayerSpendingTier, "Ico_Dra",
            CrossPromoDrawer.Current?.CurrentLocationName);
        m_StoreParameters.Clear();
        m_StoreParameters["utm_campaign"] = campaignToken;
        m_StoreParameters["utm_medium"] = "Ico";
        m_StoreParameters["utm_source"] = "Drawer";
        if (loadType != eStoreLoading.PRELOAD_STORE)
        {
            DrawerUserActivity.PromptStore(campaignToken);
            DrawerUserActivity.OpenVNPromptDrawer();
        }
        if (VorelNetworkService.Distributer is not { } shop) return;
        if (loadType == eStoreLoading.OPEN_STORE) shop.OpenProductPage(m_StoreKey, m_StoreParameters);
        else if (loadType == eStoreLoading.OPEN_PRELOADED_STORE) shop.OpenPreloadedProductPage(m_StoreKey, m_StoreParameters);
        else shop.PreloadProductPage(m_StoreKey, m_StoreParameters);
    }

    public static float ScreenScale => Host.Dpi > 0 ? MathF.Floor(Host.Dpi / DEFAULT_DPI) : 1;

    public static Vector3 GetButtonResolution()
    {
        float size = (Drawer.Configuration?.StandardImageResolution ?? 128) / 128 * ScreenScale * 128;
        return new(size, size, 1);
    }

    public static string GetStoreRegionCode() => StoreLocale.Current.CountryCode.ToLowerInvariant();
}

/// <summary>Lists only games that the configuration names.</summary>
public sealed class CrossPromoScrollData : ScrollData
{
    public override void RefreshComponentList()
    {
        ComponentList.Clear();
        if (CrossPromoDrawer.Current?.Configuration is not { } configuration) return;
        Node.FindAll(ComponentList);
        ComponentList.RemoveAll(it => !it.Enabled || configuration[it.ItemID] == null);
    }

    public override void UnhighlightData(ScrollDataItem dataItem) { }
}

/// <summary>Lets callers scale the visible area that the layout assumes.</summary>
public sealed class ResettableRepositionToResizeCam : RepositionToResizeCam
{
    [Stored] public Vector2 m_Scaler = Vector2.One;
    public Vector2 Scaler { get => m_Scaler; set => m_Scaler = value; }
    protected override Vector2 Scale => m_Scaler;
}
