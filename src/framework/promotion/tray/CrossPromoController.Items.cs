using Vorel.UI.Scrollers;
using Vorel.VorelNetwork;

namespace Vorel.CrossPromo;

/// <summary>The tray's items: one per game, with its cached icon.</summary>
public sealed partial class CrossPromoController
{
    public void DownloadTextures(CrossPromoConfiguration configuration)
    {
        ArgumentNullException.ThrowIfNull(configuration);
        string baseUri = VorelNetworkService.Configuration?.BaseUri ?? "";
        var uris = configuration.GetRemoteTextureUris();
        if (uris.Count == 0 || CrossPromotionService.Media is not { } media) OnDownloadComplete();
        // downloads run one after the other, so the last one completes them all
        else for (int i = 0; i < uris.Count; i++) media.Download(uris[i], i == uris.Count - 1 ? OnDownloadComplete : null, new(baseUri));
    }

    public static Texture? GetTexture(string path)
    {
        ArgumentNullException.ThrowIfNull(path, "key");
        return path == "" ? null : GetRemoteTexture(path);
    }

    public static Texture? GetRemoteTexture(string path) =>
        VorelNetwork.UriExtensions.BuildAssetUri(path) is { Length: > 0 } uri ? CrossPromotionService.Media?.GetTextureForUri(uri) : null;

    void OnDownloadComplete()
    {
        if (!Exists || Configuration is not { } configuration) return;
        configuration.Load();
        configuration.SaveAppCycleSettings();
        UpdateScrollData(configuration);
        bool hadContent = TrayHasContent;
        m_TrayHasContent = false;
        List<string> displayed = [];
        foreach (var (code, app) in configuration.AppDetails)
            if (m_CrossPromoItems.GetValueOrDefault(code) is { } item && Bind(item, app, configuration)) displayed.Add(code);

        DrawerUserActivity.AddTelemetry(DrawerUserActivity.NbIconsDisplayed, Text(displayed.Count));
        DrawerUserActivity.AddTelemetry(DrawerUserActivity.ListIconsDisplayed, string.Join(',', displayed));
        RefreshList();
        if (CurrentLocation == null) return;
        if (!TrayHasContent) Close(eTelemetryCloseReason.automatic, eState.HIDE_WITHOUT_TRAY_BUTTON);
        else if (!hadContent && CurrentState == eState.SHOW) Show();
        else if (!hadContent) EvaluateStartState();
    }

    // Removes a game without an icon from the tray. It gets a new item once its icon has been downloaded.
    bool Bind(CrossPromoItem item, CrossPromoAppData app, CrossPromoConfiguration configuration)
    {
        item.SetStore(app.StoreKey ?? "");
        app.CalculateWeightedCreative();
        var icon = GetTexture(app.TrayIconImagePath);
        item.Button.SetActive(icon != null || !configuration.DisableAppButtonUntilLoaded);
        if (icon == null)
        {
            m_CrossPromoItems.Remove(app.AppAcronym);
            if (item.ParentScrollDataItem is { } dataItem)
            {
                dataItem.Enabled = false;
                Destroy(dataItem.Node);
            }
            Destroy(item.Node);
            return false;
        }
        item.SetTextures(icon, GetTexture(configuration.MaskImagePath), GetTexture(configuration.HighlightImagePath));
        if (configuration.HideTrayIfNoContent) item.Node.Active = true;
        return m_TrayHasContent = true;
    }

    ScrollData? Data => m_ScrollItemController is { } scroller ? scroller.ScrollData ?? scroller.InitialScrollData : null;

    void RefreshList()
    {
        if (Data is not { } data) return;
        data.RefreshComponentList();
        m_ScrollItemController!.ScrollData = data;
    }

    public void UpdateScrollData(CrossPromoConfiguration config)
    {
        if (Data is not { } data || Resources.Load<Node>(SCROLL_DATA_ITEM) is not { } template) return;
        foreach (string code in config.AppDetails.Keys)
        {
            if (m_CrossPromoItems.GetValueOrDefault(code) != null) continue;
            var node = Copy(template, data.Node);
            node.LocalScale = Vector3.One;
            node.Get<ScrollDataItem>()!.ItemID = code;
            var item = node.Find<CrossPromoItem>(includeInactive: true)!;
            item.ButtonFired += OnItemFired;
            m_CrossPromoItems[code] = item;
        }
        int removedCount = 0;
        foreach (var (code, item) in m_CrossPromoItems)
        {
            if (config.AppDetails.ContainsKey(code)) continue;
            removedCount++;
            item.ParentScrollDataItem?.Node.Active = false;
        }
        m_CurrentNumberOfActiveItems = m_CrossPromoItems.Count - removedCount;
        data.RefreshComponentList();
    }

    void OnItemFired(string? appName)
    {
        if (!string.IsNullOrEmpty(appName)) m_CurrentAppNamesTapped.Add(appName);
        string position = Text(m_CrossPromoItems.IndexOf(appName ?? "") + 1);
        DrawerUserActivity.AddTelemetry(DrawerUserActivity.AppPosition, position);
        DrawerUserActivity.AddDrawerAppTappedPosition(position);
        AgeGateTelemetry.AddProperty(AgeGateTelemetry.ParentPositionNumber, position);
    }
}
