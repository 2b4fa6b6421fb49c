using Vorel.Configurations;
using Vorel.Core;
using Vorel.Initialization;
using Vorel.Initialization.Launch;
using Vorel.Networking;
using Vorel.UserData;

namespace Vorel.VorelNetwork;

public interface IVorelNetworkService
{
    void LoadProfile();
    void SaveUserData();
    void Initialize();
}

/// <summary>Provides the publisher's ad network with its device record, its configuration and access to the store.</summary>
public sealed class VorelNetworkService : IVorelNetworkService
{
    bool m_Initialized;
    AppsQueryService? m_QueryService;

    static VorelNetworkService() => Statics.OnReset(() => (User, Distributer, Configuration) = (null, null, null));

    public static VorelNetworkUser? User { get; private set; }
    public static IAppDistributor? Distributer { get; private set; }
    public static VorelNetworkConfiguration? Configuration { get; private set; }

    public void LoadProfile()
    {
        var user = User = new();
        CoreServices.Set<INetworkUser>(user);
        VorelUserData.Instance.LoadData(() => user.UserTelemetry.VorelIDCreated = VorelUserData.Instance.NewPrivateId);
        m_QueryService = new();
        user.UserTelemetry.ListOfInstalledApps = m_QueryService.GetListOfInstalledApps();
        VorelNetworkTelemetry.SetAgeGateListOfInstalledApps();
    }

    public void Initialize()
    {
        VorelInternetReachability.Instance.ReachabilityChanged += OnInternetStatusChanged;
        User?.InitializeUserTelemetry(VorelNetworkInitializer.ProjectId);
        CreateConfig();
        Distributer = new GooglePlay();
        ApplicationPauseHelper.Init();
    }

    public void SaveUserData() => User?.SaveTelemetry();

    void OnInternetStatusChanged(bool reachable)
    {
        if (reachable) CreateConfig();
    }

    // Stored before it is loaded, because the response may arrive during the call.
    void CreateConfig()
    {
        if (Configuration is { Exists: true }) return;
        var configuration = Configuration = DynamicConfiguration.Create<VorelNetworkConfiguration>();
        configuration.ServerResponseReceived += OnServerResponseReceived;
        configuration.Updated += OnConfigUpdated;
        configuration.Load();
        DataServerClient.Current?.Add(new VorelNetworkParameterProvider());
    }

    void OnServerResponseReceived(DynamicConfiguration configuration)
    {
        if (m_Initialized || User == null) return;
        m_Initialized = true;
        UserRevenueTracking.Init(User.UserTelemetry);
    }

    void OnConfigUpdated(DynamicConfiguration configuration)
    {
        if (User != null && m_QueryService != null)
            User.UserTelemetry.ListOfInstalledApps = m_QueryService.QuerySchemeToAppAcronym(VorelNetworkConfiguration.PackageIdMap);
    }
}

public sealed class VorelNetworkSettings : ModuleSettings
{
    [Stored] public string ProjectID = "";

    /// <summary>Store address of the other games. Nothing opens unless it names a real host.</summary>
    [Stored] public string StoreAddress = "https://store.velmora.invalid";
}

public sealed class VorelNetworkInitializer : ModuleInitializer<VorelNetworkSettings>
{
    static VorelNetworkInitializer() => Statics.OnReset(() => (ProjectId, StoreAddress) = ("", ""));

    public static string ProjectId { get; private set; } = "";
    public static string StoreAddress { get; private set; } = "";

    /// <summary>Registers the service only after the check: without an ID the module counts as not started.</summary>
    public override void InitializeModule()
    {
        if (string.IsNullOrEmpty(Settings?.ProjectID))
            throw new InvalidOperationException("Please set Project Id in VorelNetworkSettings scriptable object, this is important for the VNW modules");
        (ProjectId, StoreAddress) = (Settings.ProjectID, Settings.StoreAddress);
        var service = new VorelNetworkService();
        CoreServices.Set<IVorelNetworkService>(service);
        service.LoadProfile();
        service.Initialize();
        OnSuccess();
    }

    public override bool IsModuleInitialized() => CoreServices.Get<IVorelNetworkService>() != null;
}

/// <summary>Identifies the player to the data server.</summary>
public sealed class VorelNetworkParameterProvider : IParameterProvider
{
    public string Key => "uuid";
    public string Value => VorelUserData.Instance.PrivateId;
}
