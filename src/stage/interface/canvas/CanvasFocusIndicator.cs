using Engine.Canvases;
using Vorel.UI;

namespace Velmora.Stage;

/// <summary>Shows the focus of keys and gamepad on a canvas: a ring, and the ladybird on its corner.</summary>
sealed class CanvasFocusIndicator : Component
{
    const float Margin = 10, WalkTime = 0.15f;

    VUIImage? ring, ladybird;
    readonly Vector3[] corners = new Vector3[4], canvasCorners = new Vector3[4];

    protected override void OnLateFrame()
    {
        var focused = InputDispatcher.Current is { UsesKeys: true, Focused: { IsLive: true } it } && IsDescendant(it.Node) ? it : null;
        (focused?.StateGraphic ?? focused?.Node.Get<Graphic>())?.Node.Rect?.Corners(corners);
        Vector3 min = Node.ToLocal(corners[0]), max = Node.ToLocal(corners[2]), center = (min + max) / 2;
        if (focused == null || FillsCanvas())
        {
            ring?.Node.Active = ladybird!.Node.Active = false;
            return;
        }
        if (ring == null) Make();
        bool isNew = !ring!.Node.Active;
        ring.Node.Active = ladybird!.Node.Active = true;
        if (ring.Node.SiblingIndex < Node.Children.Length - 2)
        {
            ring.Node.SiblingIndex = Node.Children.Length;
            ladybird.Node.SiblingIndex = Node.Children.Length;
        }

        ring.Node.Rect!.ExtraSize = new(max.X - min.X + 2 * Margin, max.Y - min.Y + 2 * Margin);
        ring.Node.LocalPosition = center;
        ladybird.Node.LocalPosition = Vector3.Lerp(ladybird.Node.LocalPosition, max, isNew ? 1 : MathF.Min(1, Time.RealDelta / WalkTime * 3));
    }

    // A video is a button that fills the screen: there is no room around it.
    bool FillsCanvas()
    {
        Node.Rect!.Corners(canvasCorners);
        return corners[2].X - corners[0].X > 0.95f * (canvasCorners[2].X - canvasCorners[0].X)
            && corners[2].Y - corners[0].Y > 0.95f * (canvasCorners[2].Y - canvasCorners[0].Y);
    }

    bool IsDescendant(Node node)
    {
        for (Node? it = node; it != null; it = it.Parent) if (it == Node) return true;
        return false;
    }

    void Make()
    {
        ring = CanvasUi.Image(Node, "Focus", "Chosen");
        ladybird = CanvasUi.Image(Node, "Guest", "Ladybird", atlas: InterfaceAtlas.Buttons);
        ladybird.Node.LocalAngles = new(0, 0, -38);
        ring.Node.Layer = ladybird.Node.Layer = Node.Layer;
    }
}
