using Engine.Canvases;
using Vorel.Debugging;
using Vorel.Flow;
using Vorel.TouchInput;
using Vorel.UI.Navigation;
using Vorel.UI.Utilities;

namespace Vorel.UI.Views;

/// <summary>A view on a canvas. Inactive until it is open and on top.</summary>
public class VUIView : View
{
    public const string DefaultStyleResourcePath = "UI/Styles/DefaultStyle";

    public static class FlowParameterKeys
    {
        public const string Style = "STYLE", DisableCamera = "DISABLE_CAMERA", CameraSpaceRenderModeCanvas = "CAMERA_SPACE_RENDER_MODE_CANVAS";
    }

    [Stored] public VUIStyleResource? _style;
    [Stored] public VUICanvas? _canvas;
    [Stored] public InputDispatcher? _eventSystem;

    readonly TouchHandler touchBlocker = new();
    Control? previousFocus;                                                               // keyboard focus before another view covered this one

    public VUIStyleResource? Style { get => _style; set => SetStyle(value); }

    protected override void OnCreated()
    {
        SetEventSystemActive(_eventSystem, false);
        base.OnCreated();
    }

    public override void OnViewLoaded(FlowParameters? parameters)
    {
        base.OnViewLoaded(parameters);
        _style = ParseStyleResource(GetParameterValue<object>(FlowParameterKeys.Style));
        SetStyle(_style);
        if (_canvas == null) return;
        if (GetParameterValue<bool>(FlowParameterKeys.DisableCamera)) _canvas.DestroyCamera();
        if (GetParameterValue<bool>(FlowParameterKeys.CameraSpaceRenderModeCanvas)) _canvas.SetRenderModeToCameraSpace();
    }

    protected override void OnViewOpened()
    {
        base.OnViewOpened();
        SetInteractive(true);
        // keyboard navigation follows the layout
        if (Node.Find<NavigationLayout>(includeInactive: true) is not { } navigation
            || Node.Find<CanvasElementEvents>(includeInactive: true) is not { } events) return;
        navigation.Initialize(events);
        events.ForceRebuild();
    }

    protected override void OnFocusGain()
    {
        SetInteractive(true);
        if (_eventSystem is { UsesKeys: true } dispatcher) dispatcher.Focused ??= previousFocus.IfExists();
        base.OnFocusGain();
    }

    protected override void OnFocusLost()
    {
        previousFocus = _eventSystem?.Focused;
        SetInteractive(false);
        base.OnFocusLost();
    }

    void SetInteractive(bool on)
    {
        SetCanvasTouchable(_canvas, on);
        SetEventSystemActive(_eventSystem, on);
        BlockWorldTouches(on);
    }

    /// <summary>Blocks touches on 3D buttons below: they do not know the canvas and would react to every tap on it.</summary>
    protected virtual void BlockWorldTouches(bool on)
    {
        if (on) TouchManager.Current?.AddToAllowableTouches(touchBlocker);
        else TouchManager.Current?.RemoveFromAllowableTouches(touchBlocker);
    }

    protected override void OnDestroyed()
    {
        BlockWorldTouches(false);
        base.OnDestroyed();
    }

    public void SetStyle(VUIStyleResource? style)
    {
        if (style == null) return;
        _style = style;
        foreach (var it in Node.FindAll<IVUIStylable<VUIStyleResource>>(includeInactive: true))
            if (!ReferenceEquals(it, this)) it.Style = style;
    }

    public T? GetParameterValue<T>(string key) =>
        !string.IsNullOrEmpty(key) && Parameters != null && Parameters.TryGetValue(key, out object? value) ? (T?)value : default;

    /// <summary>Accepts a style or its path. Falls back to the default style.</summary>
    public static VUIStyleResource? ParseStyleResource(object? value)
    {
        VUIStyleResource? style = null;
        if (value is string { Length: > 0 } path)
        {
            style = Resources.Load<VUIStyleResource>(path);
            if (style == null) Devorel.LogWarning("UI", $"Style not found: \"{path}\"");
        }
        else if (value is VUIStyleResource { Exists: true } given) style = given;
        return style ?? VUIStyle.Instance?.Style ?? Resources.Load<VUIStyleResource>(DefaultStyleResourcePath);
    }

    public static void SetCanvasTouchable(VUICanvas? canvas, bool isTouchable) { if (canvas != null) canvas.IsTouchable = isTouchable; }
    public static void SetEventSystemActive(InputDispatcher? eventSystem, bool isActive) { if (eventSystem != null) eventSystem.Node.Active = isActive; }
}
