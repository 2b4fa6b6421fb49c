using Vorel.Advertising;
using Vorel.Configurations;
using Vorel.Core;
using Vorel.Downloads.Requests;
using Vorel.Downloads.Requests.Configurations;
using Vorel.Initialization;
using Vorel.Networking;

namespace Vorel.VorelNetwork;

public interface ICrossPromotionService
{
    ContentProvider? MediaProvider { get; }
    void Initialize(Material? gammaCorrectionMaterial);
}

/// <summary>Owns the image cache.</summary>
public sealed class CrossPromotionService : ICrossPromotionService
{
    ContentProvider? _mediaProvider;

    public ContentProvider? MediaProvider => _mediaProvider;
    public void Initialize(Material? gammaCorrectionMaterial) => _mediaProvider ??= new(gammaCorrectionMaterial);

    /// <summary>Null until the module has been initialized.</summary>
    internal static ContentProvider? Media => CoreServices.Get<ICrossPromotionService>()?.MediaProvider;
}

public sealed class VorelNetworkCrossPromotionSettings : ModuleSettings;

/// <summary>Initializes one module after the other as responses arrive: catalog, distribution, ads, network, and the UI that shows them.</summary>
public sealed class VorelNetworkCrossPromotionInitializer : ModuleInitializer<VorelNetworkCrossPromotionSettings>
{
    static VorelNetworkCreativesConfiguration? m_CreativesConfiguration;
    static VorelNetworkCrossPromotionInitializer() => Statics.OnReset(() => m_CreativesConfiguration = null);

    [Stored] public ModuleInitializer? m_VorelNetworkInitializer, m_AdvertisementHelperInitializer;
    [Stored] public ModuleInitializer?[] m_CrossPromoInitializers = [];
    [Stored] public Material? m_GammaCorrectionMaterial;

    public override void InitializeModule()
    {
        var service = new CrossPromotionService();
        service.Initialize(m_GammaCorrectionMaterial);
        CoreServices.Set<ICrossPromotionService>(service);
        if (HouseNetwork.IsAvailable) LoadCreativesConfig(true);
        VorelInternetReachability.Instance.ReachabilityChanged += LoadCreativesConfig;
        AdvertisementHelper.StartPlaytimeTracker();
        OnSuccess();
    }

    public override bool IsModuleInitialized() => m_CreativesConfiguration is { Exists: true };

    /// <summary>Stored before it is loaded, because the response may arrive during the call.</summary>
    public void LoadCreativesConfig(bool isReachable)
    {
        if (!isReachable || m_CreativesConfiguration is { Exists: true }) return;
        m_CreativesConfiguration = DynamicConfiguration.Create<VorelNetworkCreativesConfiguration>();
        m_CreativesConfiguration.ServerResponseReceived += LoadDistributionConfig;
        m_CreativesConfiguration.Load();
    }

    public void LoadDistributionConfig(DynamicConfiguration configuration) =>
        VorelNetworkDistributionUtility.LoadConfiguration(OnServerResponseReceivedForDistribution);

    public void OnServerResponseReceivedForDistribution(DynamicConfiguration configuration)
    {
        AdvertisementHelper.AdvertisementsReady += InitializeCrossPromoModules;
        if (m_VorelNetworkInitializer != null) AdvertisementHelper.OnServerResponseReceivedCallback += m_VorelNetworkInitializer.Initialize;
        m_AdvertisementHelperInitializer?.Initialize();
    }

    public void InitializeCrossPromoModules()
    {
        AdvertisementHelper.AdvertisementsReady -= InitializeCrossPromoModules;
        if (m_VorelNetworkInitializer != null) AdvertisementHelper.OnServerResponseReceivedCallback -= m_VorelNetworkInitializer.Initialize;
        foreach (var it in m_CrossPromoInitializers) it?.Initialize();
    }
}
