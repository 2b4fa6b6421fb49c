using Engine.Canvases;
using Vorel.Core;
using Vorel.Downloads.Requests.Configurations;
using Vorel.Localization.Services;
using Vorel.VorelNetwork.Hub.Services;

namespace Vorel.VorelNetwork.Hub;

/// <summary>Downloads the banner in the player's language.</summary>
public sealed class LocalizedHeaderRequest
{
    public const string HEADER_FILE_NAME = "Localization/MoreVorelBanner/MoreVorelMagic_{0}.png";

    static string m_HeaderUrl = "";
    static LocalizedHeaderRequest() => Statics.OnReset(() => m_HeaderUrl = "");

    public static string HeaderRemoteURL => m_HeaderUrl;

    public void Init()
    {
        if (CoreServices.Get<ILocalizationService>() is { } localization) localization.LocaleUpdated += _ => CacheHeader();
        CacheHeader();
    }

    public void CacheHeader()
    {
        if (VorelNetworkHubMoreVorelAdService.LayoutConfiguration == null) return;
        string language = (CoreServices.Get<ILocalizationService>()?.Locale?.Language.GetTag() ?? "EN").ToUpperInvariant();
        m_HeaderUrl = VorelNetworkCreativesConfiguration.HubUIAssetPath + string.Format(CultureInfo.InvariantCulture, HEADER_FILE_NAME, language);
        CrossPromotionService.Media?.Download(m_HeaderUrl);
    }
}

public sealed class UIMoreVorelHeader : Component
{
    [Stored] public Image? m_HeaderImage;
    Texture? headerTexture;

    /// <summary>Keeps the template's banner until the localized one is available.</summary>
    public void SetLocalizedHeader()
    {
        if (m_HeaderImage == null || LocalizedHeaderRequest.HeaderRemoteURL == ""
            || CrossPromotionService.Media?.GetTextureForUri(LocalizedHeaderRequest.HeaderRemoteURL) is not { } texture) return;
        headerTexture = texture;
        m_HeaderImage.Sprite = GraphicExtensions.SpriteFromTexture(texture);
    }

    public void ToggleUI(bool show) => m_HeaderImage?.Node.Active = show;
    protected override void OnDestroyed() => Destroy(headerTexture);
}
