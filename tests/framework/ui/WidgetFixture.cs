using System.Numerics;
using Engine;
using Vorel.Cameras;
using Vorel.TouchInput;

namespace Velmora.Tests.Framework.Ui;

/// An empty screen of 1024 x 768 with its camera. One pixel is one unit.
class WidgetFixture : StageModule, IDisposable
{
    public readonly Headless Game;

    public WidgetFixture(int width = 1024, int height = 768)
    {
        Game = Headless.Start(options =>
        {
            options.Stage = [this];
            options.Width = width;
            options.Height = height;
        });
        TouchManager.PrewarmInstance();
        CameraManager.Init();
        Game.Frame(2);
    }

    public override void Register(AssetRegistry registry)
    {
        registry.AddScene("Initialization", () => new Node("Start"));
        registry.AddTemplate(CameraManager.MainCameraPath, () => CreateCamera(20));
        registry.AddTemplate(CameraManager.GUICameraPath, () => CreateCamera(10));
    }

    static Node CreateCamera(float depth)
    {
        var node = new Node("Eye") { LocalPosition = new(0, 0, -100) };
        var camera = node.Add<Camera>();
        camera.IsOrthographic = true;
        camera.Size = 384;
        camera.Near = 1;
        camera.Far = 500;
        camera.Depth = depth;
        camera.Mask = ~0;
        node.Add<CameraSetup>().AddToTouchManager = depth == 10;
        return node;
    }

    /// Creates a component with a collider of 100 x 100.
    public static T Create<T>(float x = 0, float y = 0, float z = 0, float width = 100, float height = 100, Action<T>? configure = null) where T : Component, new()
    {
        var node = new Node(typeof(T).Name) { LocalPosition = new(x, y, z), Active = false };
        node.Add<BoxCollider>().Size = new(width, height, 1);
        var component = node.Add<T>();
        configure?.Invoke(component);
        node.Active = true;
        return component;
    }

    public void Tap(float x, float y) => Game.Tap(512 + x, 384 + y);
    public void Drag(Vector2 from, Vector2 to, float seconds = 0.2f) => Game.Drag(from + new Vector2(512, 384), to + new Vector2(512, 384), seconds);
    public void Dispose() => Game.Dispose();
}

/// Logs the notifications of a button.
sealed class NotificationRecorder : Vorel.Patterns.Observer.IObserver
{
    public readonly List<string> Lines = [];
    public void OnNotify(Vorel.Patterns.Observer.ISubject subject, object args) => Lines.Add(args.ToString()!.Replace("Button", ""));
    public string Take()
    {
        string text = string.Join(" ", Lines);
        Lines.Clear();
        return text;
    }
}
