using Engine.Canvases;
using Vorel.Downloads.Requests.Configurations;
using Vorel.UI;
using Vorel.VorelNetwork;
using Vorel.VorelNetwork.Hub;

namespace Vorel.VorelNetwork.Hub
{
    /// <summary>Kinds of creatives that can be tapped.</summary>
    public static class TappableHubAsset
    {
        public enum eType { None, Img, Ico, Vid, Scr, Ban, Log }
    }
}

/// <summary>A game's icon with its name.</summary>
public class UIIcon : Component
{
    public sealed class IconMetadata
    {
        public string AppNameLine1 = "", AppNameLine2 = "", AppAcronym = "", AppAssetName = "";
        public string? StoreKey;
        public Texture? IconTexture;
        public int AppPosition = 1;
    }

    [Stored] public Image? m_IconImage;
    [Stored] public bool SplitTitle = true;
    [Stored] public TappableHubAsset.eType m_AssetType;
    [Stored] public Label? m_AppNameLine1, m_AppNameLine2, m_SingleLineAppName;

    protected IconMetadata? m_IconMetadata;

    public event Action<IconMetadata>? ButtonTapped;

    public virtual void SetupIcon(Texture? texture, string? storeKey, string applNameLine1, string applNameLine2, string appname,
        string assetName, int iconPosition)
    {
        EnableUI();
        m_IconMetadata = new()
        {
            IconTexture = texture, StoreKey = storeKey, AppNameLine1 = applNameLine1, AppNameLine2 = applNameLine2, AppAcronym = appname,
            AppAssetName = assetName, AppPosition = iconPosition,
        };
        SetupIcon();
    }

    protected virtual void SetupIcon()
    {
        if (m_IconMetadata is not { IconTexture: { } texture } it) return;
        m_IconImage?.Sprite = GraphicExtensions.SpriteFromTexture(texture);
        string first = Localize(it.AppNameLine1), second = Localize(it.AppNameLine2);
        if (!SplitTitle) m_SingleLineAppName?.Text = $"{first} {second}";
        else if (m_AppNameLine1 != null && m_AppNameLine2 != null) (m_AppNameLine1.Text, m_AppNameLine2.Text) = (first, second);
    }

    // The name may be a string table key, which is then translated.
    static string Localize(string name) => name == "" ? "" : VUIText.GetLocalizedText(name, name) ?? name;

    public virtual void EnableUI() => m_IconImage?.Node.Parent?.Active = true;
    public virtual void DisableUI() => m_IconImage?.Node.Parent?.Active = false;
    public virtual void ToggleTouch(bool enable) => m_IconImage?.IsHitTestable = enable;

    public void OnIconClicked()
    {
        if (m_IconMetadata is not { } it) return;
        if (string.IsNullOrEmpty(it.StoreKey) && VorelNetworkCreativesConfiguration.GetAppMetadata(it.AppAcronym)?.Url is not { Length: > 0 }) return;
        RecordDisplayed(m_AssetType, it);
        ButtonTapped?.Invoke(it);
    }

    internal static void RecordDisplayed(TappableHubAsset.eType type, IconMetadata it)
    {
        UserActivity.AddToHubTelemery(UserActivity.StoreActionType, type.ToString());
        UserActivity.CreativesTapped(it.AppAcronym, it.AppAssetName);
        UserActivity.AddToHubTelemery(UserActivity.AppName, it.AppAcronym);
        AgeGateTelemetry.AddProperty(AgeGateTelemetry.CreativeName, it.AppAssetName);
    }

    protected override void OnDestroyed()
    {
        if (m_IconMetadata?.IconTexture is not { } own) return;
        m_IconImage?.Sprite = null;
        Destroy(own);
    }
}

/// <summary>Shows a game's logo in place of its icon.</summary>
public sealed class UILogo : UIIcon
{
    Texture? m_LogoTexture;

    public void SetupIcon(Texture? iconTexture, Texture? logoTexture, string? storeKey, string appname, string assetName)
    {
        m_LogoTexture = logoTexture;
        SetupIcon(iconTexture, storeKey, "", "", appname, assetName, 1);
    }

    protected override void SetupIcon()
    {
        if (m_LogoTexture != null) m_IconImage?.Sprite = GraphicExtensions.SpriteFromTexture(m_LogoTexture);
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        Destroy(m_LogoTexture);
    }
}

public sealed class UIBanner : Component
{
    [Stored] public Image? m_IconImage, m_BannerImage;
    [Stored] public TappableHubAsset.eType m_AssetType;

    Texture? m_BannerTextureToAssign;
    UIIcon.IconMetadata? m_IconMetadata;

    public event Action<UIIcon.IconMetadata>? ButtonTapped;

    public void SetupBanner(Texture icon, Texture banner, string? storeKey, string bannerName, string assetName)
    {
        m_BannerTextureToAssign = banner;
        SetupBanner(new UIIcon.IconMetadata { IconTexture = icon, StoreKey = storeKey, AppAcronym = bannerName, AppAssetName = assetName });
        m_BannerImage?.Sprite = SpriteFormTexture(banner);
    }

    public void SetupBanner(UIIcon.IconMetadata metadata)
    {
        m_IconMetadata = metadata;
        if (metadata.IconTexture != null) m_IconImage?.Sprite = SpriteFormTexture(metadata.IconTexture);
    }

    public static Sprite SpriteFormTexture(Texture texture) => GraphicExtensions.SpriteFromTexture(texture);

    public void OnIconClicked()
    {
        if (m_IconMetadata is not { } it) return;
        UIIcon.RecordDisplayed(m_AssetType, it);
        ButtonTapped?.Invoke(it);
    }

    protected override void OnDestroyed()
    {
        m_BannerImage?.Sprite = null;
        Destroy(m_BannerTextureToAssign);
    }
}
