using Vorel.Audio;
using Vorel.Platforms;

namespace Vorel.Flow;

public enum ScreenOrientation { Portrait = 1, LandscapeLeft = 3 }

/// <summary>The first view, the back key, and device events.</summary>
public sealed partial class FlowManager
{
    const string InitialScene = "Initialization";

    string? _initialViewKey;
    OnViewDisplayed? _onFinishLauching;
    string? _actionOnLaunch;
    FlowParameters? _actionParamOnLaunch;
    IButton? _backButton;
    View? viewOnBackPress;
    bool isPressUnintended;
    CloudSyncListener? _cloudSyncListener;

    public IConfirmationDialog? AppQuitConfirmationDialog { private get; set; }
    public event Action<ScreenOrientation>? OrientationChanged;

    /// <summary>Subscribers handle the back key instead of the flow.</summary>
    public event Action? BackButtonReleased;
    public Action? BackButtonReleasedAction => BackButtonReleased;
    public void ClearBackButtonAction() => BackButtonReleased = null;

    /// <summary>Makes `handler` the only handler of the back key. Returns the previous handlers, which the caller has to restore.</summary>
    public Action? OverrideBackButton(Action handler)
    {
        var previousHandlers = BackButtonReleased;
        BackButtonReleased = handler;
        return previousHandlers;
    }

    public void RestoreBackButton(Action handler, Action? previousHandlers)
    {
        BackButtonReleased -= handler;
        BackButtonReleased += previousHandlers;
    }

    /// <summary>Click sound of the back key, as if its button had been pressed.</summary>
    public Sound? BackSFX { private get; set; }

    public bool IsCloudSyncOnSceneChangeEnabled
    {
        set { if (_cloudSyncListener != null) _cloudSyncListener.AllowPushCloudValues = value; }
    }

    public IButton? BackButton { get => _backButton; set => SetBackButton(value); }

    public void SetBackButton(IButton? button)
    {
        _backButton?.Pressed -= OnBackButtonPressed;
        _backButton?.Released -= OnBackButtonReleased;
        _backButton = button;
        if (button == null) return;
        button.Pressed -= OnBackButtonPressed;
        button.Pressed += OnBackButtonPressed;
        button.Released -= OnBackButtonReleased;
        button.Released += OnBackButtonReleased;
    }

    void OnBackButtonPressed()
    {
        (viewOnBackPress, isPressUnintended) = (CurrentView, !Input.IsIntended);
        Input.NoteControlPress();
    }

    public void OnBackButtonReleased()
    {
        // If the press itself has already led to another view, for example by skipping a video, the release is not meant for that view.
        var view = viewOnBackPress;
        viewOnBackPress = null;
        if (view is not null && !ReferenceEquals(view, CurrentView)) return;
        if (isPressUnintended || !IsTouchInputEnabled || CurrentViewNode is not { } node) return;
        if (BackButtonReleased != null)
        {
            Input.GuardNewPage(isUserInitiated: true);             // repeated presses must not reach the page that this one opens
            BackButtonReleased();
        }
        else if (node.ExitsOnBack) AppQuitConfirmationDialog?.Show();
        else if (string.IsNullOrEmpty(node.DefaultAction) || !TriggerAction(node.DefaultAction)) return;
        if (AudioManager.Current is { } audio && !audio.IsUISFXPlaying()) audio.PlayUISFX(BackSFX);      // unless a button has just clicked
    }

    public void Initialize(string? path, string? initialViewKey)
    {
        if (!string.IsNullOrEmpty(path)) LoadDocument(path);
        if (!string.IsNullOrEmpty(initialViewKey)) _initialViewKey = initialViewKey;
    }

    void LoadDocument(string path)
    {
        (Views, FlowActions) = Load(path);
        _isTriggeringAction = _isLoading = false;
    }

    public void Launch()
    {
        if (string.IsNullOrEmpty(_initialViewKey)) Log.Error("Cannot launch flow. m_InitialViewKey is null/empty. Was Initialize() called?");
        else LaunchView(_initialViewKey, null, LoadingMode.Additive);
    }

    /// <summary>Launches without the loading screen; `useLoading` is ignored.</summary>
    public void Launch(string? path, string? initialViewKey, bool useLoading)
    {
        Initialize(path, initialViewKey);
        if (!string.IsNullOrEmpty(initialViewKey)) LaunchView(initialViewKey, null, LoadingMode.Additive);
    }

    void LaunchView(string key, OnViewDisplayed? callback, LoadingMode mode)
    {
        if (!Views.ContainsKey(key)) return;
        ActionNode launch = new(key: null, view: key, loading: false, popup: false, reload: false, reposition: true, overlay: false,
            unstackAllPopup: false, unstackPreviousPopup: false, queue: false);
        StartTransition(launch, null, callback, mode);
    }

    /// <summary>Shows the first view, or the one whose scene the program was started with.</summary>
    public void LaunchFromScene(Scene scene, bool useLoading)
    {
        if (scene.Name == InitialScene) Launch();
        else Run(Relaunch(scene, GetViewKeyForSceneName(Views.Values, scene.Name)));
    }

    IEnumerator Relaunch(Scene scene, string? viewKey)
    {
        var temporaryScene = Scenes.Create(nameof(FlowManager));
        yield return Scenes.Unload(scene);
        if (viewKey != null) LaunchView(viewKey, null, LoadingMode.Additive);
        Scenes.Unload(temporaryScene);
        Resources.UnloadUnused();
    }

    public void LaunchWithAction(string path, string initialViewKey, bool useLoading, bool clearViews, OnViewDisplayed? onViewDisplayed,
        string? actionOnLoaded, FlowParameters? actionParameters)
    {
        LoadDocument(path);
        (_onFinishLauching, _actionOnLaunch, _actionParamOnLaunch) = (onViewDisplayed, actionOnLoaded, actionParameters);
        if (clearViews)
        {
            while (_viewStack.Count > 0) PopView(destroyNow: true);
            OverlayStack.Clear();
            _overlayInstance?.Active = false;
        }
        // a launched view completes with the stored callback when it opens, so the callback is stored as well
        _currentOnViewDisplayedDelegate = OnFinishLaunching;
        LaunchView(initialViewKey, OnFinishLaunching, _currentLoadSceneMode);
    }

    public void OnFinishLaunching()
    {
        var (onLaunched, action, parameters) = (_onFinishLauching, _actionOnLaunch, _actionParamOnLaunch);
        (_onFinishLauching, _actionOnLaunch, _actionParamOnLaunch) = (null, "", null);
        onLaunched?.Invoke();
        if (!string.IsNullOrEmpty(action)) TriggerAction(action, parameters);
    }

    public static string? GetViewKeyForSceneName(IEnumerable<ViewNode> nodes, string name) => nodes.FirstOrDefault(node => node.Name == name)?.Key;

    /// <summary>New nodes are created in the view's scene from now on.</summary>
    public void SetActiveScene(View view)
    {
        if (view.Node.Scene is { } scene) Scenes.Active = scene;
    }

    public void ResetActiveScene()
    {
        foreach (var scene in Scenes.Loaded)
            if (scene.Name == InitialScene) Scenes.Active = scene;
    }

    public void OnOrientationChange(string message) =>
        OrientationChanged?.Invoke(message == "PORTRAIT" ? ScreenOrientation.Portrait : ScreenOrientation.LandscapeLeft);
}
