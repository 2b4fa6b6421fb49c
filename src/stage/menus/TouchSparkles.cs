using Vorel.Cameras;
using Vorel.TouchInput;

namespace Velmora.Stage;

/// <summary>Shows a few stars where a touch has no other effect. Claims nothing, so that a swipe still steers the horse.</summary>
sealed class TouchSparkles : TapListener
{
    [Stored] public Particles Stars = null!;
    [Stored] public TouchPriority Priority;

    public static Particles Make(Node ui, TouchPriority priority = TouchPriority.Low2)
    {
        var node = new Node("FingerStars", ui) { LocalPosition = V(0, 0, 340) };
        node.Add<BoxCollider>().Size = V(4000, 2000, 1);
        var it = node.Add<TouchSparkles>();
        it.Priority = priority;
        return it.Stars = Sparkles.Burst(ui, "TouchStars", "Star", 0xFF5C9E, 0xFFB21A, 10, 52, 230, 1.1f);
    }

    protected override void OnFirstFrame() => RegisterTouch(Priority, swallowsTouches: false);

    public override bool OnTapped(TouchEvent touch)
    {
        if (CameraManager.Instance.GUICamera is not { } camera) return false;
        Stars.Node.Position = camera.ScreenToWorld(new(touch.Position, 0)) with { Z = Stars.Node.Position.Z };
        Stars.Play();
        return false;                                                   // a swipe that follows still reaches the horse
    }
}
