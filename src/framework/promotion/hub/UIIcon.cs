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

    public virtual void SetupIcon(Texture? texture, string? storeKey, string appNameLine1, string appNameLine2, string appAcronym,
        string assetName, int iconPosition)
    {
        EnableUI();
        m_IconMetadata = new()
        {
            IconTexture = texture, StoreKey = storeKey, AppNameLine1 = appNameLine1, AppNameLine2 = appNameLine2, AppAcronym = appAcronym,
            AppAssetName = assetName, AppPosition = iconPosition,
        };
        SetupIcon();
    }

    protected virtual void SetupIcon()
    {
        if (m_IconMetadata is not { IconTexture: { } texture } metadata) return;
        m_IconImage?.Sprite = GraphicExtensions.SpriteFromTexture(texture);
        string first = Localize(metadata.AppNameLine1), second = Localize(metadata.AppNameLine2);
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
        RecordTap(m_AssetType, it);
        ButtonTapped?.Invoke(it);
    }

    internal static void RecordTap(TappableHubAsset.eType type, IconMetadata metadata)
    {
        UserActivity.AddToHubTelemery(UserActivity.StoreActionType, type.ToString());
        UserActivity.CreativesTapped(metadata.AppAcronym, metadata.AppAssetName);
        UserActivity.AddToHubTelemery(UserActivity.AppName, metadata.AppAcronym);
        AgeGateTelemetry.AddProperty(AgeGateTelemetry.CreativeName, metadata.AppAssetName);
    }

    protected override void OnDestroyed()
    {
        if (m_IconMetadata?.IconTexture is not { } texture) return;
        m_IconImage?.Sprite = null;
        Destroy(texture);
    }
}

/// <summary>Shows a game's logo in place of its icon.</summary>
public sealed class UILogo : UIIcon
{
    Texture? m_LogoTexture;

    public void SetupIcon(Texture? iconTexture, Texture? logoTexture, string? storeKey, string appAcronym, string assetName)
    {
        m_LogoTexture = logoTexture;
        SetupIcon(iconTexture, storeKey, "", "", appAcronym, assetName, 1);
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
        UIIcon.RecordTap(m_AssetType, it);
        ButtonTapped?.Invoke(it);
    }

    protected override void OnDestroyed()
    {
        m_BannerImage?.Sprite = null;
        Destroy(m_BannerTextureToAssign);
    }
}
