using Engine.Canvases;
using Vorel.Audio;
using Vorel.Cameras;
using Vorel.Downloads.Requests.Configurations;
using Vorel.Flow;
using Vorel.Networking;
using Vorel.TouchInput;
using Vorel.Utilities;
using Vorel.VorelNetwork.Hub.Utilities;

namespace Vorel.VorelNetwork.Hub.Services;

/// <summary>The page that shows every in-house ad, above the game and with its own camera.</summary>
public sealed partial class VorelNetworkHubMoreVorel : Component
{
    public const string HUB_CAMERA_NAME = "HubCamera", LANDSCAPE_LAYOUT_PATH = "Prefabs/Layouts/Landscape/", PORTRAIT_LAYOUT_PATH = "Prefabs/Layouts/Portrait/";
    const float SkipTime = 30, FadeTime = 0.15f;

    [Stored] public Node m_LayoutContainer = null!;
    [Stored] public InputDispatcher? m_EventSystem;
    [Stored] public CanvasGroup? m_CanvasGroup;
    [Stored] public Node? m_CloseButton;
    [Stored] public UIImageAlpha? m_CloseButtonImageAlpha;
    [Stored] public Camera m_Camera = null!;
    [Stored] public UIMoreVorelHeader? m_UIMoreVorelHeader;
    [Stored] public Image? m_BlurbHeader;
    [Stored] public UILocalizedAdText? m_UILocalizedAdText;

    readonly List<Camera> m_DisabledCameras = [];
    readonly List<MoreVorelView> m_CacheViews = [];
    readonly Timer m_CloseButtonTimer = new(useUnscaledTime: true), m_SkipTimeTracker = new(useUnscaledTime: true);   // the game may be paused
    int m_CacheCompleted;
    VorelNetworkHubAdService.CachedAd? m_CachedAd;
    bool m_AudioManagerFocusChange = true, isShown, isVideo;
    readonly TouchHandler touchBlocker = new();                     // blocks taps on the game's buttons below this page
    Action? _backButtonAction;

    public event Action? OnAdDismissed, OnAdDisplayed, OnAdCacheSucceeded, OnAdCacheFailed;
    public event Action<UIIcon.IconMetadata?>? OnDownloadTapped;
    public Camera HubCamera => m_Camera;

    protected override void OnCreated()
    {
        Node.Persist();
        Node.Active = false;
        VorelInternetReachability.Instance.ReachabilityChanged += InternetStatusChange;
        if (CameraManager.Current is { } cameras && !cameras.RegisteredKeys.Contains(HUB_CAMERA_NAME))
            cameras.RegisterCamera(HUB_CAMERA_NAME, m_Camera, false);
    }

    protected override void OnDestroyed()
    {
        VorelInternetReachability.Current?.ReachabilityChanged -= InternetStatusChange;
        if (CameraManager.Current is { } cameras && cameras.RegisteredKeys.Contains(HUB_CAMERA_NAME)
            && cameras[HUB_CAMERA_NAME] == m_Camera) cameras.UnregisterCamera(HUB_CAMERA_NAME);
        RestoreGame();
    }

    protected override void OnFrame()
    {
        m_CloseButtonTimer.Update();
        m_SkipTimeTracker.Update();
    }

    public bool IsCached(VorelNetworkHubAdService.CachedAd cachedAd) =>
        m_CacheViews.Exists(it => it.CachedAdvertisement?.Layout?.Name == cachedAd.Layout?.Name);

    /// <summary>Creates one view per section. If a template is missing, this section and all later ones use the default aspect ratio.</summary>
    public void Cache(VorelNetworkHubAdService.CachedAd cachedAd)
    {
        m_CachedAd = cachedAd;
        CleanUpViews();
        bool isPortrait = VorelNetworkHardwareSettings.IsPortrait();
        string root = isPortrait ? PORTRAIT_LAYOUT_PATH : LANDSCAPE_LAYOUT_PATH, folder = root + VorelNetworkHardwareSettings.PlayerAspect;
        List<MoreVorelView> views = [];
        foreach (string section in cachedAd.Layout?.Sections ?? [])
        {
            var template = Resources.Load<MoreVorelView>($"{folder}/{section}");
            if (template == null) template = Resources.Load<MoreVorelView>($"{folder = root + (isPortrait ? "_3x4" : "_4x3")}/{section}");
            if (template == null)
            {
                Log.Error($"No template for the hub page {section}.");
                CacheFailed();
                return;
            }
            var view = Copy(template, m_LayoutContainer);
            view.Node.LocalPosition = template.Node.LocalPosition;
            view.ButtonTapped += DownloadTapped;
            view.OnCachedAdSuccess += CacheSucceeded;
            view.OnCachedAdFailed += CacheFailed;
            view.ClearCache += ClearCache;
            m_CacheViews.Add(view);
            views.Add(view);
        }
        // create all views before the first one reports back
        foreach (var view in views) view.CachedAd(cachedAd);
    }

    void CacheSucceeded()
    {
        if (++m_CacheCompleted != m_CacheViews.Count) return;
        m_CacheCompleted = 0;
        OnAdCacheSucceeded?.Invoke();
    }

    void CacheFailed() => OnAdCacheFailed?.Invoke();

    public void CleanUpViews()
    {
        foreach (var view in m_CacheViews) view?.Release();
        m_CacheViews.Clear();
        m_CacheCompleted = 0;
        foreach (var child in m_LayoutContainer.Children) Destroy(child);
    }

    public void Show(VorelNetworkHubAdService.CachedAd? cachedAd)
    {
        if (cachedAd?.Layout == null) return;
        Node.Active = isShown = true;
        m_CanvasGroup?.Alpha = 0;
        Fade(1);
        Input.Debounce();
        TouchManager.Current?.CancelAllTouches();                       // ignore a finger that still rests on a button behind the page
        TouchManager.Current?.AddToAllowableTouches(touchBlocker);
        isVideo = false;
        foreach (var view in m_CacheViews)
        {
            view.CreateLayout(cachedAd);
            isVideo |= view.ShouldTurnOffInGameCameras();
            if (view.ShouldTurnOffVorelBranding() && m_UIMoreVorelHeader != null && m_BlurbHeader != null)
            {
                m_UIMoreVorelHeader.ToggleUI(false);
                m_BlurbHeader.Enabled = false;
            }
            if (!m_CloseButtonTimer.IsStarted && view.CloseButtonTimer() is >= 1 and var seconds) DelayCloseButton(seconds);
        }
        if (isVideo) HideGame();
        m_CloseButton?.Get<Control>()?.Neighbors.IsNone = isVideo;      // children press any key: only a tap on it or Escape ends a video
        m_UILocalizedAdText?.UpdateAdText();
        m_UILocalizedAdText?.Show(!HasOnlyDeepLinks(cachedAd));
        m_UIMoreVorelHeader?.SetLocalizedHeader();
        OnAdDisplayed?.Invoke();
        _backButtonAction = FlowManager.Current?.OverrideBackButton(OnBackButtonPressed);
        VorelNetworkHubAdService.OnAgeGateSuccess += OnAgeGateSuccess;
        if (AudioManager.Current is not { } audio) return;
        m_AudioManagerFocusChange = audio.ShouldHandleFocusChange;
        audio.ShouldHandleFocusChange = false;
    }

    Tween Fade(float to) => Tween.Value(this, () => m_CanvasGroup?.Alpha ?? to, it => m_CanvasGroup?.Alpha = it, to, FadeTime);

    // Links into the game itself are not labeled as ads.
    static bool HasOnlyDeepLinks(VorelNetworkHubAdService.CachedAd ad) =>
        ad.CurrentServingRequest is { } campaign
            && campaign.Apps.TrueForAll(it => HouseNetwork.IsDeepLink(VorelNetworkCreativesConfiguration.GetAppMetadata(it)?.Url));

    void DelayCloseButton(float seconds)
    {
        m_CloseButton?.Active = false;
        m_CloseButtonTimer.OnDone = OnTimerDone;
        m_CloseButtonTimer.Start(seconds);
        m_SkipTimeTracker.Start(SkipTime);
    }

    void OnTimerDone()
    {
        m_CloseButton?.Active = true;
        m_CloseButtonImageAlpha?.StartFadeIn();
        m_CloseButtonTimer.Stop();
        m_CloseButtonTimer.OnDone = null;
    }

    void HideGame()
    {
        foreach (var camera in Camera.All)
        {
            if (camera == m_Camera || camera.Mask == m_Camera.Mask) continue;
            camera.Enabled = false;
            m_DisabledCameras.Add(camera);
        }
        (m_Camera.ClearMode, m_Camera.ClearColor) = (ClearMode.Color, new(0.44f, 0.30f, 0.52f));
    }
}
