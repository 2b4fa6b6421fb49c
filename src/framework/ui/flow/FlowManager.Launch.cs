using Vorel.Audio;
using Vorel.Platforms;

namespace Vorel.Flow;

public enum ScreenOrientation { Portrait = 1, LandscapeLeft = 3 }

/// <summary>The first screen, the back key, and what the device tells.</summary>
public sealed partial class FlowManager
{
    const string InitialScene = "Initialization";

    string? _initialViewKey;
    OnViewDisplayed? _onFinishLauching;
    string? _actionOnLaunch;
    FlowParameters? _actionParamOnLaunch;
    IButton? _backButton;
    View? pressedOn;
    bool isPressHasty;
    CloudSyncListener? _cloudSyncListener;

    public IConfirmationDialog? AppQuitConfirmationDialog { private get; set; }
    public event Action<ScreenOrientation>? OrientationChanged;

    /// <summary>Whoever registers here answers the back key in the flow's place.</summary>
    public event Action? BackButtonReleased;
    public Action? BackButtonReleasedAction => BackButtonReleased;
    public void ClearBackButtonAction() => BackButtonReleased = null;

    /// <summary>Only this one answers the back key, until it gives back what it got here.</summary>
    public Action? BorrowBackButton(Action answer)
    {
        var before = BackButtonReleased;
        BackButtonReleased = answer;
        return before;
    }

    public void ReturnBackButton(Action answer, Action? before)
    {
        BackButtonReleased -= answer;
        BackButtonReleased += before;
    }

    /// <summary>The back key clicks as the button does that it stands for.</summary>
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
        (pressedOn, isPressHasty) = (CurrentView, !Input.IsMeant);
        Input.Asks();
    }

    public void OnBackButtonReleased()
    {
        // The press has led on, as that which skips a film: its end is not meant for the next screen.
        var pressedOn = this.pressedOn;
        this.pressedOn = null;
        if (pressedOn is not null && !ReferenceEquals(pressedOn, CurrentView)) return;
        if (isPressHasty || !IsTouchInputEnabled || CurrentViewNode is not { } node) return;
        if (BackButtonReleased != null)
        {
            Input.Surprised(isAsked: true);                        // many press it several times: the next press is not for what this one brings
            BackButtonReleased();
        }
        else if (node.ExitsOnBack) AppQuitConfirmationDialog?.Show();
        else if (string.IsNullOrEmpty(node.DefaultAction) || !TriggerAction(node.DefaultAction)) return;
        if (AudioManager.Current is { } audio && !audio.IsUISFXPlaying()) audio.PlayUISFX(BackSFX);      // unless that very button was fired
    }

    public void Initialize(string? path, string? initialViewKey)
    {
        if (!string.IsNullOrEmpty(path)) TakeDocument(path);
        if (!string.IsNullOrEmpty(initialViewKey)) _initialViewKey = initialViewKey;
    }

    void TakeDocument(string path)
    {
        (Views, FlowActions) = Load(path);
        _isTriggeringAction = _isLoading = false;
    }

    public void Launch()
    {
        if (string.IsNullOrEmpty(_initialViewKey)) Log.Error("Cannot launch flow. m_InitialViewKey is null/empty. Was Initialize() called?");
        else LaunchView(_initialViewKey, null, LoadingMode.Additive);
    }

    /// <summary>A launch never shows the loading screen, whatever useLoading says.</summary>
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
        StartDisplaying(launch, null, callback, mode);
    }

    /// <summary>Shows the first screen, or that of the scene the program was started with.</summary>
    public void LaunchFromScene(Scene scene, bool useLoading)
    {
        if (scene.Name == InitialScene) Launch();
        else Run(Relaunch(scene, GetViewKeyForSceneName(Views.Values, scene.Name)));
    }

    IEnumerator Relaunch(Scene scene, string? viewKey)
    {
        var keeper = Scenes.Make(nameof(FlowManager));
        yield return Scenes.Unload(scene);
        if (viewKey != null) LaunchView(viewKey, null, LoadingMode.Additive);
        Scenes.Unload(keeper);
        Resources.UnloadUnused();
    }

    public void LaunchWithAction(string path, string initialViewKey, bool useLoading, bool clearViews, OnViewDisplayed? onViewDisplayed,
        string? actionOnLoaded, FlowParameters? actionParameters)
    {
        TakeDocument(path);
        (_onFinishLauching, _actionOnLaunch, _actionParamOnLaunch) = (onViewDisplayed, actionOnLoaded, actionParameters);
        if (clearViews)
        {
            while (_viewStack.Count > 0) PopView(destroyNow: true);
            OverlayStack.Clear();
            _overlayInstance?.Active = false;
        }
        // a launched view that opens completes with the remembered callback, so it is remembered too
        _currentOnViewDisplayedDelegate = OnFinishLaunching;
        LaunchView(initialViewKey, OnFinishLaunching, _currentLoadSceneMode);
    }

    public void OnFinishLaunching()
    {
        var (launched, action, parameters) = (_onFinishLauching, _actionOnLaunch, _actionParamOnLaunch);
        (_onFinishLauching, _actionOnLaunch, _actionParamOnLaunch) = (null, "", null);
        launched?.Invoke();
        if (!string.IsNullOrEmpty(action)) TriggerAction(action, parameters);
    }

    public static string? GetViewKeyForSceneName(IEnumerable<ViewNode> nodes, string name) => nodes.FirstOrDefault(node => node.Name == name)?.Key;

    /// <summary>New objects are made in the view's scene from now on.</summary>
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
