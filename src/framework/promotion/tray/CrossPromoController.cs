using Vorel.Debugging;
using Vorel.Networking;
using Vorel.Saving;
using Vorel.UI.Scrollers;
using Vorel.VorelNetwork;

namespace Vorel.CrossPromo;

/// <summary>Decides whether the tray of other games is hidden, collapsed or open, and scrolls it.</summary>
public sealed partial class CrossPromoController : Component
{
    public const float SCROLL_TIMEOUT = 3, SCROLL_ACCELERATION_TIME = 2;
    public const string DEVOREL_KEY = "CrossPromoDrawer", SCROLL_DATA_ITEM = "Prefabs/CrossPromoScrollDataItem", LOCAL_ASSET_PATH_PREFIX = "CrossPromoDrawer/",
        DISPLAY_CROSS_PROMO_DRAWER_EVENT_NAME = "DisplayCrossPromoDrawer", CLOSE_CROSS_PROMO_DRAWER_EVENT_NAME = "CloseCrossPromoDrawer";

    public enum eState { HIDE_WITH_TRAY_BUTTON, HIDE_IMMEDIATE_WITH_TRAY_BUTTON, HIDE_WITHOUT_TRAY_BUTTON, HIDE_IMMEDIATE_WITHOUT_TRAY_BUTTON, SHOW }
    public enum eTelemetryOpenReason { automatic, player, startOpen }
    public enum eTelemetryCloseReason { automatic, player }

    [Stored] public ScrollItemController? m_ScrollItemController;
    [Stored] public float m_ScrollSpeed = 50;
    [Stored] public Node? m_ScrollTouchController;

    CrossPromoUI? m_CrossPromoUI;
    float m_ScrollTimer = SCROLL_TIMEOUT, m_AutoOpenTimer, m_InitialScrollItemPadding;
    Coroutine? m_Coroutine;
    bool wasOnline, m_HasScrollControllerReset, m_PauseScrolling = true, m_PauseAutoOpen = true, m_TrayHasContent, m_ResetScrollControllerUponVisible;
    readonly OrderedDictionary<string, CrossPromoItem> m_CrossPromoItems = [];
    eTelemetryOpenReason m_CurrentOpenReason;
    DateTime m_TrayOpenTime;
    readonly List<string> m_CurrentAppNamesTapped = [];
    int m_CurrentNumberOfActiveItems;
    Action<List<string>>? m_OnCrossPromoControllerCloseAction;

    public bool IsActive { get; private set; }
    public eState CurrentState { get; private set; } = eState.HIDE_WITHOUT_TRAY_BUTTON;
    public CrossPromoLocation? CurrentLocation { get; private set; }
    public string CurrentLocationName { get; private set; } = "";
    public bool TrayHasContent => Configuration is not { HideTrayIfNoContent: true } || m_TrayHasContent;

    public event Action<List<string>> OnCrossPromoControllerCloseAction
    {
        add => m_OnCrossPromoControllerCloseAction = m_OnCrossPromoControllerCloseAction - value + value;
        remove => m_OnCrossPromoControllerCloseAction -= value;
    }

    static CrossPromoConfiguration? Configuration => CrossPromoDrawer.Current?.Configuration;
    static bool IsOnline => HouseNetwork.IsAvailable;

    protected override void OnFirstFrame()
    {
        if (m_ScrollItemController != null)
        {
            m_ScrollItemController.ScrollVelocity = m_ScrollSpeed;
            m_InitialScrollItemPadding = m_ScrollItemController.FixedPadding;
        }
        wasOnline = IsOnline;
        VorelInternetReachability.Instance.ReachabilityChanged += OnReachabilityChanged;
    }

    protected override void OnDestroyed()
    {
        VorelInternetReachability.Current?.ReachabilityChanged -= OnReachabilityChanged;
        if (m_CrossPromoUI is { } ui)
        {
            ui.TrayScaleChange -= OnTrayScaleChange;
            ui.Visible -= OnVisible;
            ui.Invisible -= OnInvisible;
            ui.TrayButtonFired -= OnTrayButtonFired;
            ui.HideButtonFired -= OnHideButtonFired;
        }
        m_Coroutine?.Stop();
    }

    public void Init(CrossPromoUI? crossPromoUI)
    {
        CrossPromotionService.Media?.RequiresCachedAssetCleanup();
        m_CrossPromoUI = crossPromoUI;
        if (crossPromoUI is { } ui)
        {
            ui.TrayScaleChange += OnTrayScaleChange;
            ui.Visible += OnVisible;
            ui.Invisible += OnInvisible;
            ui.TrayButtonFired += OnTrayButtonFired;
            ui.HideButtonFired += OnHideButtonFired;
        }
        if (Configuration is { } configuration) DownloadTextures(configuration);
    }

    public void Enable(string location, CrossPromoConfiguration config)
    {
        if (string.IsNullOrEmpty(location) || !config.Locations.TryGetValue(location, out var newLocation))
        {
            Devorel.LogError(DEVOREL_KEY, $"Location '{location}' was triggered to be Enabled but that location was not found in the CrossPromo.json");
            return;
        }
        if (CurrentLocation == newLocation)
        {
            Devorel.LogError(DEVOREL_KEY, $"Location '{location}' has already been Enabled and another Enable on this location was attempted. Make sure to call Disable() before trying to Enable another location.");
            return;
        }
        if (CurrentLocation != null)
        {
            Devorel.LogWarning(DEVOREL_KEY,
                $"Location '{CurrentLocationName}' has already been Enabled and an Enable on location {location} was attempted. Calling Disable() on Location '{CurrentLocationName}'. Make sure to Disable a location before Enabling another.");
            Disable();
        }
        else if (!newLocation.Enabled)
        {
            Disable();
            return;
        }
        (IsActive, CurrentLocation, CurrentLocationName) = (true, newLocation, location);
        m_CrossPromoUI?.SetToAnchor(newLocation.TrayOrientation);
        if (!newLocation.TrayIsAvailable()) return;
        newLocation.CurrentCountTrayWasAvailable++;
        if (!IsOnline) return;
        m_PauseAutoOpen = false;
        EvaluateStartState();
    }

    void EvaluateStartState()
    {
        var location = CurrentLocation!;
        EvaluateStartState(location.TrayCanStartOpen(), GetCountValue(), location.TrayClosedUntilCount, location.TrayHiddenUntilCount, location.TrayOpenFrequency);
    }

    public void EvaluateStartState(bool trayCanStartOpen, int currentCount, int closedUntilCount, int hiddenUntilCount, int configFrequency)
    {
        if (currentCount < hiddenUntilCount) ChangeState(eState.HIDE_IMMEDIATE_WITHOUT_TRAY_BUTTON);
        else if (currentCount < closedUntilCount) ChangeState(eState.HIDE_WITH_TRAY_BUTTON);
        else if (trayCanStartOpen && IsFrequencyValid(configFrequency, currentCount - closedUntilCount))
        {
            if (CurrentLocation != null) CurrentLocation.CurrentCountTrayStartedOpen++;
            Open(eTelemetryOpenReason.startOpen);
        }
    }

    public static bool IsFrequencyValid(int configFrequency, int currentFrequency) => configFrequency != 0 && currentFrequency % configFrequency == 0;

    public int GetCountValue() => CurrentLocation?.FrequencyCountType switch
    {
        CrossPromoLocation.FrequencyType.GAME_LOOPS => SaveManager.Instance.Load(CrossPromoDrawer.GAME_LOOPS_COUNT_KEY, 0),
        CrossPromoLocation.FrequencyType.LAUNCHES => SaveManager.Instance.Load(CrossPromoDrawer.LAUNCH_COUNT_KEY, 0),
        _ => 0,
    };

    void Open(eTelemetryOpenReason reason)
    {
        SendTrayOpenTelemetry(reason);
        ChangeState(eState.SHOW);
    }

    void Close(eTelemetryCloseReason reason, eState state)
    {
        if (CurrentState == eState.SHOW) SendTrayCloseTelemetry(reason);
        ChangeState(state);
    }

    public void ChangeState(eState newState, bool forceChange = false)
    {
        if (newState == CurrentState && !forceChange) return;
        CurrentState = newState;
        if (newState == eState.SHOW) Show();
        else
            Hide(newState is eState.HIDE_IMMEDIATE_WITH_TRAY_BUTTON or eState.HIDE_IMMEDIATE_WITHOUT_TRAY_BUTTON,
                newState is eState.HIDE_WITHOUT_TRAY_BUTTON or eState.HIDE_IMMEDIATE_WITHOUT_TRAY_BUTTON);
    }

    public void Hide(bool hideImmediately, bool hideTrayButton)
    {
        m_AutoOpenTimer = 0;
        PauseScrolling = true;
        m_CrossPromoUI?.Hide(hideImmediately, hideTrayButton, TrayHasContent);
        m_OnCrossPromoControllerCloseAction?.Invoke([.. m_CurrentAppNamesTapped]);
        m_CurrentAppNamesTapped.Clear();
    }

    public void Show()
    {
        if (!TrayHasContent) return;
        PauseScrolling = Configuration is not { AutoScrollingEnabled: true };
        m_CrossPromoUI?.Show();
        if (m_HasScrollControllerReset) return;
        m_HasScrollControllerReset = true;
        ResetScroller();
    }

    public void Disable()
    {
        CurrentLocation = null;
        (m_PauseAutoOpen, IsActive) = (true, false);
        if (m_CrossPromoUI is { IsVisible: false } ui) ui.SetVisible(true, true);
        Close(eTelemetryCloseReason.automatic, eState.HIDE_IMMEDIATE_WITHOUT_TRAY_BUTTON);
        if (Configuration is not { DestroyCrossPromoOnDisable: true }) return;
        Destroy(Node);
        Destroy(CrossPromoDrawer.Instance.Node);
    }

    protected override void OnFrame()
    {
        AutoScroll();
        if (Configuration is not { AutoOpenTime: not 0 } configuration || m_PauseAutoOpen || CurrentState == eState.SHOW) return;
        m_AutoOpenTimer += Time.Delta;
        if (m_AutoOpenTimer <= configuration.AutoOpenTime) return;
        m_AutoOpenTimer = 0;
        Open(eTelemetryOpenReason.automatic);
    }

    void OnTrayButtonFired()
    {
        Input.Debounce();
        if (CurrentState != eState.SHOW) Open(eTelemetryOpenReason.player);
        else if (CurrentLocation is { AllowTrayToClose: true }) OnHideButtonFired();
    }

    void OnHideButtonFired() => Close(eTelemetryCloseReason.player, eState.HIDE_WITH_TRAY_BUTTON);

    void OnVisible(bool instant)
    {
        m_ScrollTouchController?.Active = true;
        if (!instant) ChangeState(CurrentState, true);
        if (m_ResetScrollControllerUponVisible) ResetScroller();
    }

    void OnInvisible(bool instant)
    {
        StopScrolling();
        m_ScrollTouchController?.Active = false;
    }

    // Built-in content is always available, so `isReachable` alone does not decide.
    void OnReachabilityChanged(bool isReachable)
    {
        if (IsOnline == wasOnline) return;
        wasOnline = IsOnline;
        if (wasOnline)
        {
            if (CurrentLocation != null)
            {
                m_PauseAutoOpen = false;
                ChangeState(eState.HIDE_WITH_TRAY_BUTTON);
            }
            if (Configuration is { } configuration) DownloadTextures(configuration);
            return;
        }
        m_PauseAutoOpen = true;
        Close(eTelemetryCloseReason.automatic, eState.HIDE_WITHOUT_TRAY_BUTTON);
        VorelNetworkNativeUtilities.CloseStore();
        StopCoroutines();
    }
}
