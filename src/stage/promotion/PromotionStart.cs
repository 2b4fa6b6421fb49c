using Vorel.Advertising.Initialization;
using Vorel.CrossPromo;
using Vorel.Initialization;
using Vorel.VorelNetwork;
using Vorel.VorelNetwork.Hub.Button;

namespace Velmora.Stage;

/// <summary>Modules for ads and other games. The network starts first, so that it knows of the launch;
/// the rest follow as their configurations arrive.</summary>
static class PromotionStart
{
    public static ModuleInitializer[] Modules(params List<ModuleInitializer> dependencies)
    {
        var network = DataAsset.Make<VorelNetworkInitializer>();
        network.Dependencies = dependencies;
        var advertisements = DataAsset.Make<AdvertisementHelperInitializer>();
        advertisements._adServices = [DataAsset.Make<VorelNetworkHubInitializer>()];

        var promotion = DataAsset.Make<VorelNetworkCrossPromotionInitializer>();
        promotion.Dependencies = dependencies;
        promotion.m_VorelNetworkInitializer = network;
        promotion.m_AdvertisementHelperInitializer = advertisements;
        promotion.m_CrossPromoInitializers = [DataAsset.Make<VorelNetworkHubButtonInitializer>(), DataAsset.Make<CrossPromoInitializer>()];
        return [network, promotion];
    }

    public static ModuleSettings[] Settings()
    {
        var network = DataAsset.Make<VorelNetworkSettings>();
        network.ProjectID = "VLM";
        var crossPromo = DataAsset.Make<CrossPromoSettings>();
        crossPromo.m_CrossPromoSceneMusic = "VlM_Music_MM";
        return [network, crossPromo];
    }
}
