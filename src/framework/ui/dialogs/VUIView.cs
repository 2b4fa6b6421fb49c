using Engine.Canvases;
using Vorel.Debugging;
using Vorel.Flow;
using Vorel.TouchInput;
using Vorel.UI.Navigation;
using Vorel.UI.Utilities;

namespace Vorel.UI.Views;

/// <summary>A screen on a canvas. It sleeps until it is open and on top.</summary>
public class VUIView : View
{
    public const string DefaultStyleResourcePath = "UI/Styles/DefaultStyle";

    public static class FlowParameterKeys
    {
        public const string Style = "STYLE", DisableCamera = "DISABLE_CAMERA", CameraSpaceRenderModeCanvas = "CAMERA_SPACE_RENDER_MODE_CANVAS";
    }

    [Stored] public VUIStyleResource? _style;
    [Stored] public VUICanvas? _canvas;
    [Stored] public TapSystem? _eventSystem;

    readonly TouchHandler nobody = new();
    Choice? left;                                                                         // where the keys were when another screen came over this one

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
        Wake(true);
        // the arrow keys follow what is shown
        if (Node.Find<NavigationLayout>(inactive: true) is not { } navigation || Node.Find<CanvasElementEvents>(inactive: true) is not { } events) return;
        navigation.Initialize(events);
        events.ForceRebuild();
    }

    protected override void OnFocusGain()
    {
        Wake(true);
        if (_eventSystem is { UsesKeys: true } keys) keys.Selected ??= left.IfExists();
        base.OnFocusGain();
    }

    protected override void OnFocusLost()
    {
        left = _eventSystem?.Selected;
        Wake(false);
        base.OnFocusLost();
    }

    void Wake(bool on)
    {
        SetCanvasTouchable(_canvas, on);
        SetEventSystemActive(_eventSystem, on);
        ShieldWorld(on);
    }

    /// <summary>The buttons of a 3D screen underneath do not see the canvas, and would feel every tap on it.</summary>
    protected virtual void ShieldWorld(bool on)
    {
        if (on) TouchManager.Current?.AddToAllowableTouches(nobody);
        else TouchManager.Current?.RemoveFromAllowableTouches(nobody);
    }

    protected override void OnDestroyed()
    {
        ShieldWorld(false);
        base.OnDestroyed();
    }

    public void SetStyle(VUIStyleResource? style)
    {
        if (style == null) return;
        _style = style;
        foreach (var it in Node.All<IVUIStylable<VUIStyleResource>>(inactive: true))
            if (!ReferenceEquals(it, this)) it.Style = style;
    }

    public T? GetParameterValue<T>(string key) =>
        !string.IsNullOrEmpty(key) && Parameters != null && Parameters.TryGetValue(key, out object? value) ? (T?)value : default;

    /// <summary>A style, or the path of one; else the style of all screens.</summary>
    public static VUIStyleResource? ParseStyleResource(object? value)
    {
        VUIStyleResource? style = null;
        if (value is string { Length: > 0 } path)
        {
            style = Resources.Load<VUIStyleResource>(path);
            if (style == null) Devorel.LogWarning("UI", $"There is no style \"{path}\"");
        }
        else if (value is VUIStyleResource { Exists: true } given) style = given;
        return style ?? VUIStyle.Instance?.Style ?? Resources.Load<VUIStyleResource>(DefaultStyleResourcePath);
    }

    public static void SetCanvasTouchable(VUICanvas? canvas, bool isTouchable) { if (canvas != null) canvas.IsTouchable = isTouchable; }
    public static void SetEventSystemActive(TapSystem? eventSystem, bool isActive) { if (eventSystem != null) eventSystem.Node.Active = isActive; }
}
