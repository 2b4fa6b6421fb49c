using System.Numerics;
using Engine;
using Engine.Canvases;
using Vorel.UI;

namespace Velmora.Tests.Framework.Ui;

/// A canvas of 1024 x 768 pixels with the toolkit's own event system.
sealed class ToolkitFixture : IDisposable
{
    public readonly Headless Game = Headless.Start();
    public readonly Node Root = new("Sheet", rect: true);
    public readonly VUIEventSystem Dispatcher;

    public ToolkitFixture()
    {
        Root.Add<Canvas>().DesignSize = new(1024, 768);
        Dispatcher = new Node("Taps").Add<VUIEventSystem>();
    }

    public static Node CreateBox(Node parent, float x, float y, float width = 100, float height = 50, string name = "Box")
    {
        var node = new Node(name, parent, rect: true);
        var rect = node.Rect!;
        rect.AnchorMin = Vector2.Zero;
        rect.AnchorMax = Vector2.Zero;
        rect.ExtraSize = new(width, height);
        rect.AnchorOffset = new(x, y);
        return node;
    }

    /// Creates a control in the center of its box.
    public T CreateControl<T>(float x, float y, Node? parent = null) where T : Control, new()
    {
        var node = CreateBox(parent ?? Root, x, y, name: "Control");
        node.Active = false;
        var image = node.Add<VUIImage>();
        var control = node.Add<T>();
        control.StateGraphic = image;
        node.Active = true;
        return control;
    }

    public void Dispose() => Game.Dispose();
}
