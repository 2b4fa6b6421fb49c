using Vorel.Cameras;

namespace Vorel.Flow;

/// <summary>What lies over or under the views: the loading screen, the dark sheet below a popup, the widget.</summary>
public sealed partial class FlowManager
{
    const int FirstPictures = 1;                     // of the world: it takes the longest, so the cover still hides it

    // The sheet behind a popup lies just behind the popup it serves, and before everything below it.
    void RefreshOverlay(ActionNode action, ViewNode? target)
    {
        float depth = FlowDepths.Overlay;
        if (CurrentView is { } top)
        {
            float? offset = target?.OverlayOffset ?? (FlowDepths.HasOverlayOffset ? FlowDepths.OverlayOffset : null);
            if (offset is { } behind) depth = MathF.Min(top.Node.LocalPosition.Z + behind, depth);
        }

        _overlayInstance = RefreshWidget(action, _overlayInstance, OverlayTemplate, depth, OverlayStack);
    }

    // Shown while any screen on the stack, or the one to come, asks for it.
    Node? RefreshWidget(ActionNode action, Node? instance, Node? template, float depth, List<bool> wishes)
    {
        bool isWanted = wishes.Contains(true) || action.Popup && action.Overlay;
        if (isWanted && instance == null && template != null) instance = EngineObject.Copy(template, Node);
        if (instance == null) return null;
        if (isWanted) instance.LocalPosition = new(0, 0, depth);
        instance.Active = isWanted;
        return instance;
    }

    void ShowLoading(Action? callback, FlowParameters? parameters)
    {
        if (isCovered) return;
        if (_loadingScreen == null && LoadingScreenTemplate != null) _loadingScreen = EngineObject.Copy(LoadingScreenTemplate);
        if (_loadingScreen == null) return;
        _loadingScreen.Node.SetParent(Node, keepWorld: false);
        _loadingScreen.Node.LocalPosition = new Vector3(0, 0, FlowDepths.Loading);
        isCovered = true;
        _loadingScreen.Show(callback, parameters);
    }

    IEnumerator HideLoadingScreen()
    {
        isCovered = false;
        if (_loadingScreen == null) yield break;
        isUncovering = true;
        StayBeforeTheCamera(_loadingScreen.Node);
        Resources.Rehearse(isCovered: true, Following());
        while (Resources.IsRehearsing)
        {
            if (_loadingScreen.IsStill) Host.KeepPicture();
            yield return null;
        }
        for (int i = 0; i < FirstPictures; i++) yield return null;
        bool isGoing = _loadingScreen.DestroyOnHidden;
        _loadingScreen.Hide(OnLoadingScreenHidden);
        yield return WaitForCover();
        isUncovering = false;
        if (!isGoing) yield break;
        _loadingScreen = null;
        yield return Resources.UnloadUnused();
    }

    // One that fails half-way would stop the player for good: the flow goes on without it.
    IEnumerator WaitForCover()
    {
        for (float waited = 0; waited < 2 * Patience; waited += Time.RealDelta)
        {
            if (_loadingScreen is not { IsBusy: true }) yield break;
            yield return null;
        }
        DropCover();
    }

    void DropCover()
    {
        if (_loadingScreen != null) EngineObject.Destroy(_loadingScreen.Node);
        _loadingScreen = null;
        isCovered = false;
    }

    // What may come from here with no cover to hide its loading.
    IEnumerable<string> Following() => CurrentViewNode is not { } here ? []
        : here.Actions.Values.Where(it => !it.Loading).Select(it => it.View).Concat(here.Expected)
        .Select(key => key == null ? null : Views.GetValueOrDefault(key)?.Name).OfType<string>().Distinct();

    // The next screen may have taken it elsewhere, to travel from there.
    static void StayBeforeTheCamera(Node cover)
    {
        if (CameraManager.Current?.GUICamera is { } camera)
            cover.Position = camera.Node.Position with { Z = cover.Position.Z };
    }
}
