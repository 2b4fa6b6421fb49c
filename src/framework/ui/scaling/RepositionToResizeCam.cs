using Vorel.Cameras;

namespace Vorel.UI.Components;

public enum RepositiontoResizeCamAxis { XAndY, XOnly, YOnly }

/// <summary>Keeps a node's position relative to the visible area, so that corner elements stay in their corner at any aspect ratio.</summary>
public class RepositionToResizeCam : Component
{
    /// <summary>Defaults to the GUI camera.</summary>
    [Stored] public Camera? Camera;
    [Stored] public RepositiontoResizeCamAxis RepositionAxis;
    [Stored] public Vector2 DefaultSize = new(1024, 768);
    [Stored] public float TweakOffset;

    /// <summary>Follows the insets of the safe area instead of the size of the visible area.</summary>
    [Stored] public bool UseAbsolutePosition;
    [Stored] public bool RespectSafeArea;
    Vector3 _startPosition;
    bool _initialized;

    public float ScreenHeight { get; private set; }
    public float ScreenWidth { get; private set; }
    public Vector3 StartPosition { get => _startPosition; set => _startPosition = value; }
    public event Action? PositionUpdated;

    protected override void OnCreated()
    {
        Setup();
        Reposition(ScreenWidth, ScreenHeight);
        CameraManager.OnOrthograpicCameraSizeChanged += Refresh;
    }

    protected override void OnDestroyed() => CameraManager.OnOrthograpicCameraSizeChanged -= Refresh;
    protected override void OnFrame() => Refresh();

    public virtual void Setup()
    {
        if (Camera == null) Camera = CameraManager.Instance.GUICamera;
        if (Camera != null) (ScreenWidth, ScreenHeight) = GetVisibleSize(Camera);
        if (_initialized) return;
        _initialized = true;
        _startPosition = Node.LocalPosition;
    }

    static (float width, float height) GetVisibleSize(Camera camera) => (2 * camera.Size * camera.Aspect, 2 * camera.Size);

    public virtual void Refresh() => Refresh(forceReposition: false);
    public void ForceRefresh() => Refresh(forceReposition: true);

    public virtual void Refresh(bool forceReposition)
    {
        if (Camera == null) Setup();
        if (Camera == null) return;
        var (width, height) = GetVisibleSize(Camera);
        if (RespectSafeArea)
        {
            var safeArea = GetScreenSpaceSafeArea();
            width *= safeArea.Width;
            height *= safeArea.Height;
        }
        (width, height) = (width * Scale.X, height * Scale.Y);
        if (width == ScreenWidth && height == ScreenHeight && !forceReposition || !ShouldReposition()) return;
        (ScreenWidth, ScreenHeight) = (width, height);
        Reposition(width, height);
    }

    protected virtual bool ShouldReposition() => true;

    /// <summary>Factor by which the visible area is enlarged for the calculation.</summary>
    protected virtual Vector2 Scale => Vector2.One;

    public void Reposition() => Reposition(ScreenWidth, ScreenHeight);

    public void Reposition(float screenWidth, float screenHeight)
    {
        Node.LocalPosition = GetNewPosition(screenWidth, screenHeight);
        PositionUpdated?.Invoke();
    }

    protected virtual Vector3 GetNewPosition(float screenWidth, float screenHeight)
    {
        var start = new Vector2(_startPosition.X, _startPosition.Y);
        var offset = UseAbsolutePosition ? GetSafeAreaInset(start)
            : (new Vector2(screenWidth, screenHeight) / DefaultSize - Vector2.One) * (start + new Vector2(TweakOffset));
        if (RepositionAxis == RepositiontoResizeCamAxis.YOnly) offset.X = 0;
        if (RepositionAxis == RepositiontoResizeCamAxis.XOnly) offset.Y = 0;
        return _startPosition + new Vector3(offset, 0);
    }

    // Inset of the safe area on the node's side of the screen.
    Vector2 GetSafeAreaInset(Vector2 start)
    {
        var safeArea = GetScreenSpaceSafeArea();
        return new Vector2(start.X < 0 ? safeArea.X : safeArea.X + safeArea.Width - 1, start.Y < 0 ? safeArea.Y : safeArea.Y + safeArea.Height - 1) * DefaultSize;
    }

    public static Rect GetSafeArea() => Host.SafeArea;

    /// <summary>The safe area in fractions of the screen.</summary>
    public static Rect GetScreenSpaceSafeArea()
    {
        var (safeArea, width, height) = (GetSafeArea(), Math.Max(1, Host.Width), Math.Max(1, Host.Height));
        return new(safeArea.X / width, safeArea.Y / height, safeArea.Width / width, safeArea.Height / height);
    }
}
