using Vorel.Cameras;

namespace Vorel.Flow;

/// <summary>The loading screen above the views, and the dark overlay behind popups.</summary>
public sealed partial class FlowManager
{
    const int FirstFrames = 1;                       // the first frame takes the longest, so it stays hidden

    // Places the overlay directly behind its popup and in front of everything below.
    void RefreshOverlay(ActionNode action, ViewNode? target)
    {
        float depth = FlowDocumentSettings.Overlay;
        if (CurrentView is { } top)
        {
            float? offset = target?.OverlayOffset ?? (FlowDocumentSettings.HasOverlayOffset ? FlowDocumentSettings.OverlayOffset : null);
            if (offset is { } behind) depth = MathF.Min(top.Node.LocalPosition.Z + behind, depth);
        }

        _overlayInstance = RefreshWidget(action, _overlayInstance, OverlayTemplate, depth, OverlayStack);
    }

    // Visible while any view on the stack, or the next one, requires it.
    Node? RefreshWidget(ActionNode action, Node? instance, Node? template, float depth, List<bool> requests)
    {
        bool isVisible = requests.Contains(true) || action.Popup && action.Overlay;
        if (isVisible && instance == null && template != null) instance = EngineObject.Copy(template, Node);
        if (instance == null) return null;
        if (isVisible) instance.LocalPosition = new(0, 0, depth);
        instance.Active = isVisible;
        return instance;
    }

    void ShowLoading(Action? callback, FlowParameters? parameters)
    {
        if (isLoadingScreenShown) return;
        if (_loadingScreen == null && LoadingScreenTemplate != null) _loadingScreen = EngineObject.Copy(LoadingScreenTemplate);
        if (_loadingScreen == null) return;
        _loadingScreen.Node.SetParent(Node, keepWorld: false);
        _loadingScreen.Node.LocalPosition = new Vector3(0, 0, FlowDocumentSettings.Loading);
        isLoadingScreenShown = true;
        _loadingScreen.Show(callback, parameters);
    }

    IEnumerator HideLoadingScreen()
    {
        isLoadingScreenShown = false;
        if (_loadingScreen == null) yield break;
        isHidingLoadingScreen = true;
        MoveToCamera(_loadingScreen.Node);
        Resources.WarmUp(isCovered: true, GetNextScenes());
        while (Resources.IsWarmingUp)
        {
            if (_loadingScreen.IsStatic) Host.ReuseLastFrame();
            yield return null;
        }
        for (int i = 0; i < FirstFrames; i++) yield return null;
        bool willBeDestroyed = _loadingScreen.DestroyOnHidden;
        _loadingScreen.Hide(OnLoadingScreenHidden);
        yield return WaitForLoadingScreen();
        isHidingLoadingScreen = false;
        if (!willBeDestroyed) yield break;
        _loadingScreen = null;
        yield return Resources.UnloadUnused();
    }

    // A loading screen that fails halfway would block the player forever, so the flow continues without it after a timeout.
    IEnumerator WaitForLoadingScreen()
    {
        for (float elapsed = 0; elapsed < 2 * Timeout; elapsed += Time.RealDelta)
        {
            if (_loadingScreen is not { IsBusy: true }) yield break;
            yield return null;
        }
        DestroyLoadingScreen();
    }

    void DestroyLoadingScreen()
    {
        if (_loadingScreen != null) EngineObject.Destroy(_loadingScreen.Node);
        _loadingScreen = null;
        isLoadingScreenShown = false;
    }

    // Scenes that may open from here without a loading screen to hide their loading time.
    IEnumerable<string> GetNextScenes() => CurrentViewNode is not { } currentNode ? []
        : currentNode.Actions.Values.Where(it => !it.Loading).Select(it => it.View).Concat(currentNode.PreloadedViews)
        .Select(key => key == null ? null : Views.GetValueOrDefault(key)?.Name).OfType<string>().Distinct();

    // The next view may have moved the camera in order to animate it from there.
    static void MoveToCamera(Node loadingScreen)
    {
        if (CameraManager.Current?.GUICamera is { } camera)
            loadingScreen.Position = camera.Node.Position with { Z = loadingScreen.Position.Z };
    }
}
