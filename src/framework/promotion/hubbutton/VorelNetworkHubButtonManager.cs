using Vorel.Advertising;
using Vorel.Configurations;
using Vorel.Debugging;
using Vorel.Extensions;
using Vorel.Flow;
using Vorel.Networking;
using Vorel.Patterns.Observer;
using Vorel.Utilities;
using Vorel.VorelNetwork.Hub.Services;
using LocationEntry = Vorel.VorelNetwork.Hub.Button.VorelNetworkHubButtonConfig.LocationEntry;

namespace Vorel.VorelNetwork.Hub.Button;

/// <summary>The small button that leads to the publisher's other games. A screen passes its location; the manager decides whether the button
/// is shown, preloads the page behind it and brings the button back afterwards.</summary>
public partial class VorelNetworkHubButtonManager : SubjectObserver
{
    public const string MODULE_NAME = "VorelNetworkHubButtonManager", DEFAULT_BUTTON_TEMPLATE_PATH = "Prefabs/VorelNetworkHubButton/{0}{1}",
        DEFAULT_BUTTON_MODULE_TEMPLATE_PATH = "Prefabs/VorelNetworkHubButton/{0}", HUB_BUTTON_LOCATION_NAME = "HubButton",
        HUB_BUTTON_LOCATION_FORMAT = "{0}{1}",
        TELEMETRY_HUB_BUTTON_TAPPED = "VorelNetworkHubButton.ButtonTapped", TELEMETRY_HUB_BUTTON_IMAGE_TAPPED = "VorelNetworkHubButton.{0}_Tapped",
        VOREL_NETWORK_BUTTON_SHOWED = "DisplayVNButton";
    public const float TAPPED_TIMEOUT = 0;

    static VorelNetworkHubButtonManager? m_Instance;
    static int m_AnimationIndex;
    static VorelNetworkHubButtonManager() => Statics.OnReset(() =>
    {
        m_Instance = null;
        m_AnimationIndex = 0;
        Initialized = false;
        CurrentButtonAnimationName = "Unknown";
    });

    string m_ButtonTemplatePath = DEFAULT_BUTTON_TEMPLATE_PATH, m_LocationCache = "", m_TemplatePathCache = "";
    VorelNetworkHubButton? m_VorelNetworkHubButton;
    Node? m_VorelNetworkHubButtonObject, m_ParentObject, template;     // template: kept so that loading screens preload it (no stall later)
    int m_ComplexAnimationIndex = -1;
    bool m_CanShowHubButton, m_AppWasPaused, m_IsOpeningHub;
    (bool music, bool effects, bool voices) previousSoundState = (true, true, true);
    AdConfig.AdEntry _hubButtonAdEntry = AdConfig.AdEntry.Empty;
    LocationEntry m_LocationEntry = LocationEntry.Empty;
    Timer? m_TappedTimeoutTimer;
    Action? m_OnPaused, m_OnResumed, m_Tapped, onOpening, onFinished;
    Action<VorelNetworkHubButtonService.eVorelNetworkHubButtonStatus>? m_OnHubButtonStatusChanged;

    public static bool IsInstanceNull => Current is null;

    /// <summary>Null if there is no instance or it has been destroyed.</summary>
    public static VorelNetworkHubButtonManager? Current => m_Instance.IfExists();
    public static bool Initialized { get; private set; }
    public static string CurrentButtonAnimationName { get; private set; } = "Unknown";
    public VorelNetworkHubButtonConfiguration? Configuration { get; private set; }
    public float VorelNetworkHubButtonWidth { get; private set; }
    public bool UseUnscaledTime { get; private set; }
    public string ViewLocation { get; set; } = "";
    public string CustomOverlayPath { get; private set; } = "";
    public void SetCustomOverlayPath(string path) => CustomOverlayPath = path;
    public bool IsVorelNetworkHubButtonVisible() => m_VorelNetworkHubButton?.IsVisible ?? false;

    public event Action OnPaused { add => m_OnPaused = m_OnPaused - value + value; remove => m_OnPaused -= value; }
    public event Action OnResumed { add => m_OnResumed = m_OnResumed - value + value; remove => m_OnResumed -= value; }
    public event Action OnVorelNetworkHubButtonTapped { add => m_Tapped = m_Tapped - value + value; remove => m_Tapped -= value; }
    public event Action OnVorelNetworkHubButtonOpening { add => onOpening = onOpening - value + value; remove => onOpening -= value; }
    public event Action OnVorelNetworkHubButtonFinished { add => onFinished = onFinished - value + value; remove => onFinished -= value; }

    public event Action<VorelNetworkHubButtonService.eVorelNetworkHubButtonStatus> OnVorelNetworkHubButtonStatusChanged
    {
        add => m_OnHubButtonStatusChanged = m_OnHubButtonStatusChanged - value + value;
        remove => m_OnHubButtonStatusChanged -= value;
    }

    public static VorelNetworkHubButtonManager Instance
    {
        get
        {
            if (m_Instance is { Exists: true }) return m_Instance;
            var node = new Node(MODULE_NAME);
            m_Instance = node.Add<VorelNetworkHubButtonManager>();
            node.Persist();
            return m_Instance;
        }
    }

    static bool IsOnline => HouseNetwork.IsAvailable;
    static View? CurrentView => FlowManager.Current?.CurrentView;

    public void Initialize(bool useUnscaledTime)
    {
        if (Configuration == null)
        {
            Configuration = DynamicConfiguration.Create<VorelNetworkHubButtonConfiguration>();
            Configuration.ServerResponseReceived += InitiateDownload;
        }
        Configuration.Load();
        if (Initialized || !IsOnline) return;
        AdvertisementStatusHandler.RegisterAdvertisementCallbacks(OnAdStatusReceived);
        CrossPromotionService.Media?.RequiresCachedAssetCleanup();
        VorelNetworkHubAdService.OnIntialized += OnDownloadsComplete;
        VorelInternetReachability.Instance.ReachabilityChanged += InternetStatusChange;
        UseUnscaledTime = useUnscaledTime;
        m_TappedTimeoutTimer = new(TAPPED_TIMEOUT, useUnscaledTime) { OnDone = OnTappedTimeoutTimerDone };
        m_ButtonTemplatePath = DEFAULT_BUTTON_TEMPLATE_PATH;
        template = Resources.Load<Node>(string.Format(CultureInfo.InvariantCulture, DEFAULT_BUTTON_MODULE_TEMPLATE_PATH,
            VorelNetworkHubButtonConfiguration.Defaults.SimpleAnimation));
        Initialized = true;
    }

    protected override void OnFrame() => m_TappedTimeoutTimer?.Update();

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        VorelInternetReachability.Current?.ReachabilityChanged -= InternetStatusChange;
        Configuration?.ServerResponseReceived -= InitiateDownload;
        VorelNetworkHubAdService.OnIntialized -= OnDownloadsComplete;
        AdvertisementStatusHandler.UnRegisterAdvertisementCallbacks(OnAdStatusReceived);
        (m_OnPaused, m_OnResumed, m_VorelNetworkHubButton) = (null, null, null);
        if (ReferenceEquals(m_Instance, this)) m_Instance = null;
    }

    void InitiateDownload(DynamicConfiguration configuration)
    {
        if (configuration is not VorelNetworkHubButtonConfiguration hubConfiguration) return;
        string baseUri = VorelNetworkService.Configuration?.BaseUri ?? "";
        foreach (string uri in hubConfiguration.TextureUris) CrossPromotionService.Media?.Download(uri, null, new(baseUri));
        OnDownloadsComplete();
    }

    void OnDownloadsComplete()
    {
        VorelNetworkHubAdService.OnIntialized -= OnDownloadsComplete;
        if (m_CanShowHubButton) ShowHubButton(m_LocationCache, null);
    }

    /// <summary>Shows the button once the page behind it is preloaded, provided the same screen is still open.</summary>
    public void ShowHubButton(string location, Node? parentObject)
    {
        (m_CanShowHubButton, m_LocationCache, m_ParentObject) = (true, location, parentObject);
        if (CurrentView is { } view)
        {
            ViewLocation = view.Node.Name;
            view.RegisterObserver(this);
        }
        if (!Initialized || Configuration?.Locations?.GetValue<Hashtable>(location) is not { } table) return;
        var entry = LocationEntry.FromHashtable(table);
        if (!ShouldShow(entry)) return;
        CheckForHubButtonAdLocation(entry);
        PreloadAdvertisement();
    }

    public static bool ShouldShow(LocationEntry entry) =>
        CrossPromotionService.Media is { TextureCount: > 0 } && (AdStoreInfo.IsPaidUser() ? entry.EnabledForPaidUser : entry.EnabledForFreeUser);

    string AdLocation => m_LocationCache + HUB_BUTTON_LOCATION_NAME;

    void CheckForHubButtonAdLocation(LocationEntry entry)
    {
        _hubButtonAdEntry = AdConfig.AdEntry.Empty with
        {
            Location = AdLocation, EntryPoint = HUB_BUTTON_LOCATION_NAME, Type = nameof(AdConfig.AdType.HubButton), Enabled = true,
            ShowExitGate = Configuration!.ShowExitGate,
            PaidFrequency = entry.EnabledForPaidUser ? 1 : 0, UnpaidFrequency = entry.EnabledForFreeUser ? 1 : 0,
        };
        RegisterAdLocation();
    }

    static AdService? GetVNWService() => AdvertisementHelper.GetAdServiceFromName(VorelNetworkHubWrapper.MODULE_KEY);

    void RegisterAdLocation()
    {
        if (GetVNWService()?.Advertisement.Configuration is not { } adConfiguration) return;
        adConfiguration.Updated -= ConfigurationOnUpdated;
        adConfiguration.Updated += ConfigurationOnUpdated;
        adConfiguration.AddLocation(_hubButtonAdEntry);
    }

    void ConfigurationOnUpdated(DynamicConfiguration configuration) => RegisterAdLocation();

    void PreloadAdvertisement()
    {
        if (m_LocationCache == "") return;
        AdvertisementHelper.OnPreloadResult += OnPreloadComplete;
        AdvertisementHelper.PreloadAdvertisement(AdLocation, true);
    }

    void OnPreloadComplete(bool success, string location)
    {
        if (!success) return;
        AdvertisementHelper.OnPreloadResult -= OnPreloadComplete;
        if (!IsVorelNetworkHubButtonVisible()) ShowVorelNetworkHubButtonFromCache();
        if (!m_IsOpeningHub) return;
        m_IsOpeningHub = false;
        VorelNetworkHubButtonOpeningCallback();
        UserActivity.AddToHubTelemery(UserActivity.ButtonAnimation, CurrentButtonAnimationName);
        AdvertisementHelper.ShowAdvertisement(AdLocation, 0, "", true);
    }

    void ShowVorelNetworkHubButtonFromCache()
    {
        if (m_LocationCache != "" && ViewLocation != "" && CurrentView?.Node.Name == ViewLocation)
            ShowVorelNetworkHubButton(m_LocationCache, m_TemplatePathCache, m_ParentObject);
    }

    // Preloads the page again after every ad except rewarded ones.
    void OnAdStatusReceived(AdStatusListener listener)
    {
        if (AdvertisementHelper.CurrentAdType != AdConfig.AdType.Reward && listener.Status == AdvertisementServiceStatus.AdDismissed) PreloadAdvertisement();
    }

    void ShowVorelNetworkHubButton(string location, string templatePath, Node? parentObject)
    {
        if (!Initialized) return;
        m_LocationCache = location;
        if (Configuration?.Locations?.GetValue<Hashtable>(location) is { } table) m_LocationEntry = LocationEntry.FromHashtable(table);
        if (m_TemplatePathCache == "" && templatePath == "")
        {
            CurrentButtonAnimationName = GetAnimationType();
            if (CurrentButtonAnimationName != "")
                templatePath = string.Format(CultureInfo.InvariantCulture, DEFAULT_BUTTON_TEMPLATE_PATH, location, CurrentButtonAnimationName);
        }
        if (CurrentButtonAnimationName == "" || templatePath == "")
        {
            Devorel.LogError("Button Animation is not set");
            return;
        }
        if (templatePath != m_ButtonTemplatePath)
        {
            DestroyVorelNetworkHubButton();
            m_ButtonTemplatePath = templatePath;
        }
        if (m_VorelNetworkHubButton is { Button.IsEnabled: false } disabledButton)
        {
            disabledButton.SetCurrentStatus(VorelNetworkHubButtonService.eVorelNetworkHubButtonStatus.IN_ACTIVE);
            disabledButton.HideImmediately();
            return;
        }
        (m_ParentObject, ViewLocation, m_TemplatePathCache) = (parentObject, CurrentView?.Node.Name ?? "", templatePath);
        if (!ShouldShow(m_LocationEntry) || !IsOnline) return;
        if (m_VorelNetworkHubButton == null) CreateVorelNetworkHubButton();
        if (m_VorelNetworkHubButton is { } button) button.ShowButton();
        else Log.Error($"Failed to create VorelNetworkHubButton button prefab ({m_ButtonTemplatePath}).");
    }

    protected virtual void CreateVorelNetworkHubButton()
    {
        if (!TryCreateVorelNetworkHubButton(m_ButtonTemplatePath))
            TryCreateVorelNetworkHubButton(string.Format(CultureInfo.InvariantCulture, DEFAULT_BUTTON_MODULE_TEMPLATE_PATH, CurrentButtonAnimationName));
    }

    bool TryCreateVorelNetworkHubButton(string path)
    {
        if (Resources.Load<Node>(path) is not { } found) return false;
        template = found;
        m_VorelNetworkHubButtonObject = Copy(template, m_ParentObject ?? Node);
        m_VorelNetworkHubButton = m_VorelNetworkHubButtonObject.Find<VorelNetworkHubButton>(includeInactive: true);
        if (m_VorelNetworkHubButton is not { } button) return true;
        button.Service.onHubButtonStatusChanged = m_OnHubButtonStatusChanged;
        button.InitializeButton(m_LocationEntry, m_LocationCache);
        CurrentView?.ExternalButton = button.Button;
        VorelNetworkHubButtonWidth = button.ButtonColliderWidth;
        return true;
    }

    public void RemoveVorelNetworkHubButton(bool clearCache)
    {
        if (clearCache)
        {
            m_LocationCache = m_TemplatePathCache = "";
            m_LocationEntry = LocationEntry.Empty;
            m_CanShowHubButton = false;
        }
        m_VorelNetworkHubButton?.HideImmediately();         // no slide-out: its node is destroyed right away
        DestroyVorelNetworkHubButton();
    }

    void DestroyVorelNetworkHubButton()
    {
        if (m_VorelNetworkHubButtonObject == null) return;
        Destroy(m_VorelNetworkHubButtonObject);
        (m_VorelNetworkHubButtonObject, m_VorelNetworkHubButton) = (null, null);
        Resources.UnloadUnused();
    }

    /// <summary>Removes the button when the screen that requested it closes.</summary>
    public override void OnNotify(ISubject subject, object args)
    {
        if (subject is View { State: ViewStateId.Closing }) RemoveVorelNetworkHubButton(true);
    }

    protected virtual void InternetStatusChange(bool isReachable)
    {
        if (!Initialized) return;
        if (!isReachable && !IsOnline) RemoveVorelNetworkHubButton(false);
        else if (m_LocationCache != "") ShowHubButton(m_LocationCache, null);
    }
}
