using Engine.Canvases;

namespace Vorel.UI;

/// <summary>Taps for a screen. A finger may stray by a length that is the same on every display.</summary>
public class VUIEventSystem : TapSystem
{
    const float Least = 1 / 32f;                                                            // of the picture's height: fine screens do not always name their density

    [Stored] public Canvas? _canvas;
    [Stored] public float _thresholdInches = 0.5f;

    protected override void OnFirstFrame()
    {
        base.OnFirstFrame();
        SetPhysicalDragThreshold(_canvas, _thresholdInches);
    }

    public static void SetSelectedObject(Choice? selected)
    {
        if (Current is { } system) system.Selected = selected;
    }

    public static int InchesToPixels(float orthographicSize, float inches) => (int)(orthographicSize * inches / (Host.Height / Host.Dpi));

    public void SetPhysicalDragThreshold(Canvas? canvas, float thresholdInches)
    {
        if (canvas != null && canvas.Camera is { } camera) DragThreshold = MathF.Max(InchesToPixels(camera.Size, thresholdInches), Host.PictureHeight * Least);
    }
}

/// <summary>Registers a screen's event system by the name of its node.</summary>
public class VUIEventSystemController : Component, IInputSystemController
{
    [Stored] public TapSystem? EventSystem;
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
