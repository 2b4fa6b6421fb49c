using Engine.Canvases;

namespace Velmora.Tests.Engine;

/// A canvas over the whole window of 1024 x 768, with a tap system and a few things to put on it.
sealed class Board : IDisposable
{
    public readonly Headless Game;
    public readonly Node Root;
    public readonly TapSystem Taps;

    public Board(CanvasKind kind = CanvasKind.Overlay, Action<HostOptions>? options = null)
    {
        Game = Headless.Start(options);
        Root = new Node("Board", rect: true);
        var canvas = Root.Add<Canvas>();
        canvas.Kind = kind;
        canvas.Reference = new(1024, 768);
        Taps = new Node("Taps").Add<TapSystem>();
    }

    /// Places count from the lower left corner of the canvas.
    public static Node Box(Node parent, string name, float x = 0, float y = 0, float width = 100, float height = 50)
    {
        var node = new Node(name, parent, rect: true);
        var rect = node.Rect!;
        (rect.AnchorMin, rect.AnchorMax, rect.Pivot) = (default, default, default);
        (rect.SizeDelta, rect.AnchoredPosition) = (new(width, height), new(x, y));
        return node;
    }

    public static T Control<T>(Node parent, string name, float x, float y, float width = 100, float height = 50) where T : Choice, new()
    {
        var node = Box(parent, name, x, y, width, height);
        var picture = node.Add<Picture>();
        var it = node.Add<T>();
        it.Target = picture;
        return it;
    }

    public void Dispose() => Game.Dispose();
}
