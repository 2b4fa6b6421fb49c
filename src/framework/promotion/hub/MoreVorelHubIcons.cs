using Vorel.Downloads.Requests.Configurations;

namespace Vorel.VorelNetwork.Hub.Services;

/// <summary>The "more games" page with the icons of all games.</summary>
public sealed class MoreVorelHubIcons : MoreVorelView
{
    public enum eIconSize { SMALL, LARGE }

    [Stored] public UIIcon m_Template = null!;
    [Stored] public Node m_IconsContainer = null!;
    [Stored] public eIconSize m_IconSize;
    public eIconSize IconSize => m_IconSize;

    public override void CachedAd(VorelNetworkHubAdService.CachedAd cachedAd)
    {
        base.CachedAd(cachedAd);
        CacheSuccess();
    }

    /// <summary>A game without an icon texture still uses up its position number.</summary>
    public override void CreateLayout(VorelNetworkHubAdService.CachedAd cachedAd)
    {
        int position = m_BannerItems.Count;
        foreach (string app in cachedAd.CurrentServingRequest?.Apps ?? [])
        {
            if (m_BannerItems.Contains(app) || VorelNetworkCreativesConfiguration.GetAppMetadata(app) is not { IconURIInfo.Creatives.Length: > 0 } game)
                continue;
            position++;
            var (uri, texture) = PickIcon(game);
            if (texture == null) continue;
            var icon = Copy(m_Template, m_IconsContainer);
            icon.Node.Active = true;
            icon.ButtonTapped += OnButtonClicked;
            icon.SetupIcon(texture, game.StoreKey, game.AppNameLine1, game.AppNameLine2, game.Name, uri, position);
            UserActivity.CreativesDisplayed(game.Name, uri, false);
            icon.Node.LocalScale = Vector3.One;
        }
    }
}
