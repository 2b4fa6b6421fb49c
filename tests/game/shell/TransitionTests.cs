using Engine;
using Vorel.Cameras;
using static Velmora.BaseTransitionController;

namespace Velmora.Tests.Game;

/// Loading screens, and the camera transition between two screens.
public sealed class TransitionTests : StageModule, IDisposable
{
    readonly Headless game;
    public TransitionTests() => game = Headless.Start(options => options.Stage = [this]);
    public void Dispose() => game.Dispose();

    static Node Quad(string name, Node? parent = null)
    {
        var quad = new Node(name, parent);
        quad.Add<MeshRenderer>().SharedMaterial = new(Shader.Find("sprite")!);
        return quad;
    }

    public override void Register(AssetRegistry registry)
    {
        registry.AddScene("Initialization", () => { });
        registry.AddTemplate(CameraManager.MainCameraPath, () => new Node("Eye").Add<Camera>().Node);
        registry.AddTemplate(CameraManager.GUICameraPath, () => new Node("Eye").Add<Camera>().Node);
        registry.AddTemplate("Way", () =>
        {
            var node = new Node("Way");
            var controller = node.Add<TrophyTransitionController>();
            controller.m_UpwardTarget = new Node("Up", node) { LocalPosition = new(0, 1000, 0) };
            controller.m_DownwardTarget = new Node("Down", node);
            controller.m_UpwardScreenshotRenderer = Quad("Picture", node).Get<Renderer>();
            controller.m_TransitionPanel = new Node("Panel", node);
            return node;
        });
    }

    static VelMoraLoadingScreen CreateLoadingScreen()
    {
        var node = new Node("Loading");
        var it = node.Add<VelMoraLoadingScreen>();
        it.m_WhiteLoadingScreen = Quad("White", node).Get<Renderer>();
        return it;
    }

    static float Alpha(VelMoraLoadingScreen cover) => cover.m_WhiteLoadingScreen!.Material.GetColor("_Color").A;

    [Fact]
    public void Each_loading_screen_starts_transparent_and_reports_once()
    {
        var cover = CreateLoadingScreen();
        int shown = 0, hidden = 0;
        cover.Show(() => shown++, new() { ["LOADING_SCREEN_TYPE"] = "FADE_TO_WHITE" });
        Assert.Equal((0, 0f), (shown, Alpha(cover)));
        game.Seconds(1.1f);
        Assert.Equal((1, 1f), (shown, Alpha(cover)));
        cover.Hide(() => hidden++);
        game.Seconds(1.1f);
        Assert.Equal((1, 0f, false), (hidden, Alpha(cover), cover.Node.Active));

        var texture = new Texture(4, 4);
        cover.Show(() => shown++, new() { ["LOADING_SCREEN_SHOT"] = texture });
        Assert.Equal((2, 1f, texture), (shown, Alpha(cover), cover.m_WhiteLoadingScreen!.Material.GetTexture("_MainTex")));
        cover.Hide(() => hidden++);
        Assert.Equal((2, true), (hidden, cover.Node.Active));            // the next screen may start while the picture fades
        game.Seconds(0.5f);
        Assert.Equal((false, false), (texture.Exists, cover.Node.Active));          // nothing else would free it
        cover.Show(() => shown++, new() { ["LOADING_SCREEN_TYPE"] = "1" });
        Assert.Equal((2, 0f, (Texture?)null), (shown, Alpha(cover), cover.m_WhiteLoadingScreen.Material.GetTexture("_MainTex")));
        game.Seconds(0.05f);
        Assert.InRange(Alpha(cover), 0.3f, 0.7f);                        // even plain white fades in
        game.Seconds(0.2f);
        Assert.Equal((3, 1f), (shown, Alpha(cover)));
        cover.Hide(() => hidden++);

        cover.Show(() => shown++, new() { ["LOADING_SCREEN_TYPE"] = "TREES" });      // this scene has no curtain
        game.Seconds(0.3f);
        Assert.Equal((4, 3), (shown, hidden));
    }

    class Hub : TransitionView
    {
        public int Opened;
        public void Begin(eTransitionDirection direction) => InitializeTransitionController("Way", direction);
        protected override void OnViewOpened() { base.OnViewOpened(); Opened++; }
    }

    [Theory]
    [InlineData(eTransitionDirection.DOWN, 0f)]
    [InlineData(eTransitionDirection.UP, 1000f)]
    public void A_screen_opens_when_the_cameras_have_arrived(eTransitionDirection direction, float end)
    {
        var hub = new Node("Hub").Add<Hub>();
        hub.Begin(direction);
        var texture = new Texture(4, 4);
        hub.OnViewLoaded(new() { ["LOADING_SCREEN_SHOT"] = texture });
        float from = hub.Node.Find<BaseTransitionController>()!.Node.Position.Y;
        game.Seconds(1);
        var camera = CameraManager.Instance.MainCamera.Node;
        Assert.InRange(camera.Position.Y - from, 999 - end, 1001 - end);                  // nothing moves before the screen may open
        hub.OpenView(null);
        game.Seconds(1.6f);
        Assert.Equal((1, false), (hub.Opened, texture.Exists));
        Assert.InRange(camera.Position.Y - from, end - 1, end + 1);
        Assert.Null(hub.Node.Find<BaseTransitionController>());
    }

    [Fact]
    public void The_interface_is_shown_and_hidden_as_a_whole()
    {
        var hub = new Node("Hub").Add<Hub>();
        var button = Quad("Button", hub.Node);
        var horse = Quad("Horse", button);
        horse.Layer = Layers.IndexOf("Character");
        var collider = horse.Add<BoxCollider>();
        hub.m_UIElements = [button];
        hub.m_LayersToIgnore = ["Character"];
        hub.DisplayUI(false, false, true);
        Assert.False(collider.Enabled);
        game.Seconds(0.6f);
        Assert.Equal((0f, 1f), (button.Get<Renderer>()!.Material.GetColor("_Color").A, horse.Get<Renderer>()!.Material.GetColor("_Color").A));
        hub.DisplayUI(true, false, true);
        hub.HideUiImmediate();
        game.Seconds(0.6f);
        Assert.Equal((0f, false), (button.Get<Renderer>()!.Material.GetColor("_Color").A, collider.Enabled));
    }
}
