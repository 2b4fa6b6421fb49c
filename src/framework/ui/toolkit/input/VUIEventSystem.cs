using Engine.Canvases;

namespace Vorel.UI;

/// <summary>Input dispatcher of a view. A tap may drift by the same physical distance on every display.</summary>
public class VUIEventSystem : InputDispatcher
{
    const float MinDragThreshold = 1 / 32f;                                                 // of the screen height: the density may be unknown

    [Stored] public Canvas? _canvas;
    [Stored] public float _thresholdInches = 0.5f;

    protected override void OnFirstFrame()
    {
        base.OnFirstFrame();
        SetPhysicalDragThreshold(_canvas, _thresholdInches);
    }

    public static void SetSelectedObject(Control? selected)
    {
        if (Current is { } system) system.Focused = selected;
    }

    public static int InchesToPixels(float orthographicSize, float inches) => (int)(orthographicSize * inches / (Host.Height / Host.Dpi));

    public void SetPhysicalDragThreshold(Canvas? canvas, float thresholdInches)
    {
        if (canvas != null && canvas.Camera is { } camera)
            DragThreshold = MathF.Max(InchesToPixels(camera.Size, thresholdInches), Host.ViewportHeight * MinDragThreshold);
    }
}

/// <summary>Registers a view's event system under the name of its node.</summary>
public class VUIEventSystemController : Component, IInputSystemController
{
    [Stored] public InputDispatcher? EventSystem;
    [Stored] public bool _registerOnAwake = true, _activeOnRegistered = true;

    public new virtual string Id => Node.Name;
    public virtual void DisableInputSystem() { if (EventSystem != null) EventSystem.Enabled = false; }
    public virtual void EnableInputSystem() { if (EventSystem != null) EventSystem.Enabled = true; }

    protected override void OnCreated()
    {
        if (_registerOnAwake) InputSystemHandler.RegisterSystem(this, _activeOnRegistered);
    }

    protected override void OnDestroyed() => InputSystemHandler.DeregisterSystem(this);
}
