using Vorel.Advertising;
using Vorel.Advertising.Configurations;
using Vorel.Core;
using Vorel.Initialization;
using Vorel.VorelNetwork.Hub.Configurations;
using Vorel.VorelNetwork.Hub.Services;

/// <summary>What triggered the current in-house ad.</summary>
public enum eHubTrigger { NONE, AUTOMATIC, HUB_BUTTON_TAPPED }

namespace Vorel.VorelNetwork.Hub.Configurations
{
    public sealed class VorelNetworkHubConfiguration : AdWrapperConfiguration
    {
        public override string Key => "VorelNetworkHub";
    }
}

namespace Vorel.VorelNetwork.Hub
{
    /// <summary>The publisher's own ad network as one of the services. Delegates to <see cref="VorelNetworkHubAdService"/>.</summary>
    public sealed class VorelNetworkHubWrapper : AdWrapper
    {
        public const string MODULE_KEY = "CROSSPROMO", OLD_MODULE_KEY = "VORELNETWORKHUB";

        static VorelNetworkHubWrapper() => Statics.OnReset(() => HubTrigger = eHubTrigger.NONE);

        public static eHubTrigger HubTrigger { get; set; }

        public static void Load() => RegisterService<VorelNetworkHubWrapper>(MODULE_KEY);

        protected override AdWrapperConfiguration GetWrapperConfiguration() => Vorel.Configurations.DynamicConfiguration.Create<VorelNetworkHubConfiguration>();
        protected override bool IsOnline => HouseNetwork.IsAvailable;
        public override void CreateInstance() => GetHandlerInstance<VorelNetworkHubAdHandler>();

        public override void Initialize()
        {
            base.Initialize();
            if (m_IsAdFeaturesIntialized || !m_IsUpdatedFromServer || Configuration is not { Enabled: true }) return;
            m_IsAdFeaturesIntialized = true;
            VorelNetworkHubAdService.OnIntialized += OnSDKInitializeComplete;
            CoreServices.Set<VorelNetworkHubAdService>(new VorelNetworkHubAdService());
        }

        void OnSDKInitializeComplete()
        {
            VorelNetworkHubAdService.OnIntialized -= OnSDKInitializeComplete;
            SetInitComplete();
        }

        public override bool? IsInterstitialLoaded(AdConfig.AdEntry entry) => VorelNetworkHubAdService.IsInterstitialAdCached(entry);
        public override bool? IsVideoAdLoaded(AdConfig.AdEntry entry) => VorelNetworkHubAdService.IsInterstitialAdCached(entry);
        public override bool? IsRewardAdLoaded(AdConfig.AdEntry entry) => VorelNetworkHubAdService.IsInterstitialAdCached(entry);
        public override bool? IsHubButtonAdLoaded(AdConfig.AdEntry entry) => VorelNetworkHubAdService.IsHubButtonAdCached(entry);
        public override bool IsAdsSDK() => Configuration?.Locations.Exists(it => it is { Enabled: true, Type: nameof(AdConfig.AdType.Reward) }) ?? false;
    }
}

public sealed class VorelNetworkHubSettings : ModuleSettings;

public sealed class VorelNetworkHubInitializer : ModuleInitializer<VorelNetworkHubSettings>
{
    public const string HUB_LAYER_NAME = "VorelNetworkHub";
    const int HubLayer = 31;

    [Startup(StartupPhase.BeforeFirstScene)]
    internal static void NameLayer() => Layers.Name(HubLayer, HUB_LAYER_NAME);

    public override void InitializeModule()
    {
        Vorel.VorelNetwork.Hub.VorelNetworkHubWrapper.Load();
        CheckForHubLayer();
        OnSuccess();
    }

    public static void CheckForHubLayer()
    {
        if (Layers.IndexOf(HUB_LAYER_NAME) != HubLayer)
            Log.Error($"\"{HUB_LAYER_NAME}\" can't be found at the correct position in your list of layers. Please add it at position {HubLayer}.");
    }

    public override bool IsModuleInitialized() => AdWrapper.IsInitialized<Vorel.VorelNetwork.Hub.VorelNetworkHubWrapper>();
}
