using Engine.Canvases;

namespace Velmora.Tests.Engine;

/// A canvas that fills a window of 1024 x 768, with an input dispatcher and helpers to put controls on it.
sealed class CanvasFixture : IDisposable
{
    public readonly Headless Game;
    public readonly Node Root;
    public readonly InputDispatcher Dispatcher;

    public CanvasFixture(CanvasKind kind = CanvasKind.Overlay, Action<HostOptions>? options = null)
    {
        Game = Headless.Start(options);
        Root = new Node("Board", rect: true);
        var canvas = Root.Add<Canvas>();
        canvas.Kind = kind;
        canvas.DesignSize = new(1024, 768);
        Dispatcher = new Node("Taps").Add<InputDispatcher>();
    }

    /// Positions start at the lower left corner of the canvas.
    public static Node Box(Node parent, string name, float x = 0, float y = 0, float width = 100, float height = 50)
    {
        var node = new Node(name, parent, rect: true);
        var rect = node.Rect!;
        (rect.AnchorMin, rect.AnchorMax, rect.Pivot) = (default, default, default);
        (rect.ExtraSize, rect.AnchorOffset) = (new(width, height), new(x, y));
        return node;
    }

    public static T Control<T>(Node parent, string name, float x, float y, float width = 100) where T : Control, new()
    {
        var node = Box(parent, name, x, y, width);
        var image = node.Add<Image>();
        var it = node.Add<T>();
        it.StateGraphic = image;
        return it;
    }

    public void Dispose() => Game.Dispose();
}
