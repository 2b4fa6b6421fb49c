using Engine.Canvases;

namespace Vorel.UI.Utilities;

/// <summary>Raises events for the layout passes of its canvas.</summary>
public class CanvasElementEvents : Component, ILayoutListener
{
    Action? _graphicUpdateCompleted, _layoutCompleted, _rebuilt;

    public event Action? GraphicUpdateCompleted { add => _graphicUpdateCompleted += value; remove => _graphicUpdateCompleted -= value; }
    public event Action? LayoutCompleted { add => _layoutCompleted += value; remove => _layoutCompleted -= value; }
    public event Action? Rebuilt { add => _rebuilt += value; remove => _rebuilt -= value; }

    protected override void OnEnabled() => Layout.Register(this);
    protected override void OnDisabled() => Layout.Unregister(this);

    /// <summary>Rebuilds the layout immediately, and again in the next layout pass of all canvases.</summary>
    public void ForceRebuild()
    {
        if (Node.Rect is not null) Layout.Rebuild(Node);
        if (IsLive) Layout.Register(this);
    }

    void ILayoutListener.OnRebuild() => _rebuilt?.Invoke();
    void ILayoutListener.OnLayoutComplete() => _layoutCompleted?.Invoke();
    void ILayoutListener.OnGraphicsComplete() => _graphicUpdateCompleted?.Invoke();
}

/// <summary>Size of the screen in units of the GUI camera.</summary>
public static class ScreenUtility
{
    static float s_screenHeight = -1, s_screenWidth = -1;
    static (int, int) measuredWindowSize;

    static ScreenUtility() => Statics.OnReset(() => (s_screenHeight, s_screenWidth) = (-1, -1));

    public static float ScreenHeight
    {
        get
        {
            CheckUpdateDimensions();
            return s_screenHeight;
        }
    }

    public static float ScreenWidth
    {
        get
        {
            CheckUpdateDimensions();
            return s_screenWidth;
        }
    }

    public static float HalfScreenHeight => ScreenHeight * 0.5f;
    public static float HalfScreenWidth => ScreenWidth * 0.5f;

    /// <summary>A negative buffer shrinks the area.</summary>
    public static bool IsPointOnScreen(Vector3 point, float edgeBuffer) =>
        Math.Abs(point.X) <= HalfScreenWidth + edgeBuffer && Math.Abs(point.Y) <= HalfScreenHeight + edgeBuffer;

    /// <summary>Updates the size if the window has been resized.</summary>
    public static void CheckUpdateDimensions()
    {
        if (s_screenHeight < 0 || s_screenWidth < 0 || measuredWindowSize != (Host.Width, Host.Height)) UpdateDimensions();
    }

    public static void UpdateDimensions()
    {
        if (Cameras.CameraManager.Instance.GUICamera is not { } camera) return;
        measuredWindowSize = (Host.Width, Host.Height);
        s_screenHeight = 2 * camera.Size;
        s_screenWidth = camera.Aspect * s_screenHeight;
    }
}
