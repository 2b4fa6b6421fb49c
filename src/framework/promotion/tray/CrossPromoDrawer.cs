using Vorel.Configurations;
using Vorel.Initialization;
using Vorel.Patterns.Singleton;
using Vorel.Saving;

namespace Vorel.CrossPromo;

/// <summary>Entry point of the tray: screens enable and disable it here.</summary>
public sealed class CrossPromoDrawer : SingletonComponent<CrossPromoDrawer>
{
    public const string LAUNCH_COUNT_KEY = "CrossPromoLaunchCount", GAME_LOOPS_COUNT_KEY = "CrossPromoGameLoopsCount",
        PREFAB_PATH = "Prefabs/CrossPromoController";

    CrossPromoController? m_CrossPromoController;
    CrossPromoUI? m_CrossPromoUI;
    string pendingLocation = "";

    static CrossPromoDrawer() => Statics.OnReset(() => ConfigurationUpdated = null);

    public static event Action<CrossPromoConfiguration>? ConfigurationUpdated;

    public CrossPromoConfiguration? Configuration { get; private set; }
    public bool SuppressExitGate { get; set; }
    public string CurrentLocationName => m_CrossPromoController?.CurrentLocationName ?? "";
    public CrossPromoLocation? CurrentLocation => m_CrossPromoController?.CurrentLocation;
    public bool IsActive => m_CrossPromoController?.IsActive ?? false;
    public CrossPromoController.eState CurrentState => m_CrossPromoController?.CurrentState ?? CrossPromoController.eState.HIDE_WITHOUT_TRAY_BUTTON;
    public bool IsVisible => m_CrossPromoUI?.IsVisible ?? false;

    public event Action<List<string>> OnCrossPromoControllerCloseAction
    {
        add { if (m_CrossPromoController is { } it) it.OnCrossPromoControllerCloseAction += value; }
        remove { if (m_CrossPromoController is { } it) it.OnCrossPromoControllerCloseAction -= value; }
    }

    public event Action TrayOpened { add => m_CrossPromoUI?.TrayOpened += value; remove => m_CrossPromoUI?.TrayOpened -= value; }
    public event Action TrayClosed { add => m_CrossPromoUI?.TrayClosed += value; remove => m_CrossPromoUI?.TrayClosed -= value; }

    protected override void Initialize()
    {
        base.Initialize();
        if (Configuration != null) return;
        m_CrossPromoController = Resources.Load<CrossPromoController>(PREFAB_PATH) is { } template ? Copy(template) : null;
        Configuration = DynamicConfiguration.Create<CrossPromoConfiguration>();
        Configuration.ServerResponseReceived += OnConfigurationUpdated;
        Configuration.Load();
        IncrementAndSaveCounter(LAUNCH_COUNT_KEY);
    }

    protected override void OnDestroyed()
    {
        Configuration?.ServerResponseReceived -= OnConfigurationUpdated;
        base.OnDestroyed();
    }

    // Only the first response sets up the tray.
    void OnConfigurationUpdated(DynamicConfiguration config)
    {
        Configuration!.ServerResponseReceived -= OnConfigurationUpdated;
        if (m_CrossPromoController is { } controller)
        {
            controller.Node.SetParent(Node);
            m_CrossPromoUI = controller.Node.Get<CrossPromoUI>();
            controller.Init(m_CrossPromoUI);
        }
        ConfigurationUpdated?.Invoke(Configuration);
        if (pendingLocation != "") Enable(pendingLocation);
    }

    /// <summary>If the configuration has not been loaded yet, the location is enabled as soon as it has.</summary>
    public void Enable(string location)
    {
        pendingLocation = "";
        if (Configuration is { DidReceiveDataServerCallback: false })
        {
            pendingLocation = location;
            return;
        }
        if (Configuration is not { Enabled: true } || ShouldSkipLocation(location) || m_CrossPromoUI == null) Disable();
        else m_CrossPromoController?.Enable(location, Configuration);
    }

    public bool ShouldSkipLocation(string locationName) => Configuration?.Locations.GetValueOrDefault(locationName) is { } location
        && SaveManager.Instance.Load(LAUNCH_COUNT_KEY, 1) < location.SkipUntilSessionCount;

    public void Disable()
    {
        pendingLocation = "";
        SuppressExitGate = false;
        m_CrossPromoController?.Disable();
    }

    public void SetVisible(bool visible, bool instant) => m_CrossPromoUI?.SetVisible(visible, instant);
    public void ShouldSuppressExitGate() => SuppressExitGate = Configuration?.SuppressExitGate ?? false;
    public static void GameLoopCompleted() => IncrementAndSaveCounter(GAME_LOOPS_COUNT_KEY);

    /// <summary>Restarts at zero instead of overflowing.</summary>
    public static void IncrementAndSaveCounter(string saveKey)
    {
        int next = SaveManager.Instance.Load(saveKey, 0) + 1;
        SaveManager.Instance.Save(saveKey, next == int.MaxValue ? 0 : next, true);
    }

    public static T Load<T>(string overrideResourcePath) where T : DynamicConfiguration, new()
    {
        var loaded = Resources.Load<T>(overrideResourcePath);
        var configuration = loaded ?? DynamicConfiguration.Create<T>();
        configuration.Name = loaded == null ? typeof(T).Name : Path.GetFileNameWithoutExtension(overrideResourcePath);
        configuration.Load();
        return configuration;
    }
}

public sealed class CrossPromoSettings : ModuleSettings
{
    [Stored] public string m_CrossPromoSceneMusic = "";
    public string CrossPromoSceneMusic => m_CrossPromoSceneMusic;
}

public sealed class CrossPromoInitializer : ModuleInitializer<CrossPromoSettings>
{
    public static CrossPromoSettings? ModuleSettings => FrameworkSettings.Instance?.Get<CrossPromoSettings>();

    public override void InitializeModule()
    {
        CrossPromoDrawer.PrewarmInstance();
        OnSuccess();
    }

    public override bool IsModuleInitialized() => !CrossPromoDrawer.IsInstanceNull;
}
