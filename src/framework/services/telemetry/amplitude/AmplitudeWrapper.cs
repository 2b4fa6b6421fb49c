using Vorel.Analytics.Services;
using Vorel.Authentication.Services;
using Vorel.Configurations;
using Vorel.Core;
using Vorel.Initialization;
using Vorel.Networking;
using Vorel.UserData;

namespace Vorel.Analytics.Amplitude;

/// <summary>Starts the analytics client once the server has sent its configuration, or with the local one while offline.</summary>
public static class AmplitudeWrapper
{
    const string InstallDateKey = "INSTALL_DATE", SessionsKey = "TOTAL_NB_SESSIONS", DateFormat = "dd/MM/yyyy";

    static AmplitudeConfiguration? s_configuration;
    static AmplitudeTelemetryService? s_service;

    static AmplitudeWrapper() => Statics.OnReset(() => (s_configuration, s_service, Initialized) = (null, null, false));

    public static bool Initialized { get; private set; }

    public static AmplitudeConfiguration Configuration
    {
        get
        {
            Load();
            return s_configuration!;
        }
    }

    public static void Load()
    {
        if (s_configuration is not null) return;
        s_service = new();
        TelemetryServiceManager.Add(s_service);
        s_configuration = DynamicConfiguration.Create<AmplitudeConfiguration>();
        s_configuration.Updated += ConfigUpdated;
        s_configuration.ServerResponseReceived += OnServerResponseReceived;
        s_service.LogFirstLaunchEvent();
        s_configuration.Load();
    }

    public static void ConfigUpdated(DynamicConfiguration configuration)
    {
        if (!VorelInternetReachability.Instance.IsInternetReachable) InitializeSDK(configuration);
    }

    public static void OnServerResponseReceived(DynamicConfiguration configuration)
    {
        InitializeSDK(configuration);
        s_service!.LogInitEvents();
    }

    public static void InitializeSDK(DynamicConfiguration configuration)
    {
        if (configuration is not AmplitudeConfiguration { Enabled: true } settings || Initialized) return;
        Initialized = true;
        s_service!.IsEnabled = settings.TelemetryEnabled;

        var client = Amplitude.Instance;
        string key = IsDeviceAuthenticated() ? settings.InternalDevApiKey : settings.ApiKey;
        client.setTrackingOptions(settings.TrackingOptions);
        client.enableCoppaControl();
        client.trackSessionEvents(settings.TrackSessionEvents);
        if (settings.UseId) client.init(key, VorelUserData.Instance.PrivateId);
        else client.init(key);
        client.setServerUrl(settings.ServerUrlOverride);
        client.logging = settings.DebugLogging;
        client.setOnceUserProperty(InstallDateKey, Time.Utc.ToString(DateFormat, CultureInfo.CurrentCulture));
        client.addUserProperty(SessionsKey, 1);
        s_service.UpdateUserProperties();
    }

    public static void LogEvent(string eventName, Dictionary<string, string>? parameters)
    {
        if (!Initialized) return;
        if (parameters is not { Count: > 0 }) Amplitude.Instance.logEvent(eventName);
        else Amplitude.Instance.logEvent(eventName, parameters.ToObjValue());
    }

    public static bool IsDeviceAuthenticated() => CoreServices.Get<IAuthenticationService>()?.IsAuthenticated ?? false;
}

public class AmplitudeInitializer : ModuleInitializer
{
    public override void InitializeModule()
    {
        AmplitudeWrapper.Load();
        OnSuccess();
    }

    public override bool IsModuleInitialized() => AmplitudeWrapper.Initialized;
}
