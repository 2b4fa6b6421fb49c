using Vorel.Cameras;
using Vorel.TouchInput;

namespace Velmora.Stage;

/// <summary>Brings a brush that waits in the air to the finger that strokes the horse, so that nobody has to fetch it first.</summary>
sealed class BrushTouchArea : TapListener
{
    [Stored] public BrushGameController Brush = null!;

    public static void Make(Node ui, BrushGameController brush)
    {
        var node = new Node("Coat", ui) { LocalPosition = V(-50, 10, 120) };
        node.Add<BoxCollider>().Size = V(560, 440, 1);
        node.Add<BrushTouchArea>().Brush = brush;
    }

    protected override void OnFirstFrame() => RegisterTouch(TouchPriority.Lowest, swallowsTouches: true);

    public override bool OnTapped(TouchEvent touch)
    {
        if (!Brush.HasItem || Brush.IsHeld || CameraManager.Instance.GUICamera is not { } camera) return false;
        Brush.Node.Position = camera.ScreenToWorld(new(touch.Position, 0)) with { Z = Brush.Node.Position.Z };
        TouchManager.Instance.InjectTouch(touch, Brush.Node);
        return true;
    }
}
