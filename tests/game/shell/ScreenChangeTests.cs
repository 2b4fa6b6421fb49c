using Engine;
using Vorel.Cameras;
using static Velmora.BaseTransitionController;

namespace Velmora.Tests.Game;

/// What covers the change of screens, and the way from one to the next.
public sealed class ScreenChangeTests : StageModule, IDisposable
{
    readonly Headless game;
    public ScreenChangeTests() => game = Headless.Start(options => options.Stage = [this]);
    public void Dispose() => game.Dispose();

    static Node Quad(string name, Node? parent = null)
    {
        var quad = new Node(name, parent);
        quad.Add<MeshRenderer>().SharedMaterial = new(Shader.Find("sprite")!);
        return quad;
    }

    public override void Register(Catalogue catalogue)
    {
        catalogue.Scene("Initialization", () => { });
        catalogue.Template(CameraManager.MainCameraPath, () => new Node("Eye").Add<Camera>().Node);
        catalogue.Template(CameraManager.GUICameraPath, () => new Node("Eye").Add<Camera>().Node);
        catalogue.Template("Way", () =>
        {
            var way = new Node("Way");
            var it = way.Add<TrophyTransitionController>();
            it.m_UpwardTarget = new Node("Up", way) { LocalPosition = new(0, 1000, 0) };
            it.m_DownwardTarget = new Node("Down", way);
            it.m_UpwardScreenshotRenderer = Quad("Picture", way).Get<Renderer>();
            it.m_TransitionPanel = new Node("Panel", way);
            return way;
        });
    }

    static VelMoraLoadingScreen Cover()
    {
        var node = new Node("Loading");
        var it = node.Add<VelMoraLoadingScreen>();
        it.m_WhiteLoadingScreen = Quad("White", node).Get<Renderer>();
        return it;
    }

    static float Alpha(VelMoraLoadingScreen cover) => cover.m_WhiteLoadingScreen!.Material.Color("_Color").A;

    [Fact]
    public void Each_cover_starts_clean_and_reports_once()
    {
        var cover = Cover();
        int shown = 0, hidden = 0;
        cover.Show(() => shown++, new() { ["LOADING_SCREEN_TYPE"] = "FADE_TO_WHITE" });
        Assert.Equal((0, 0f), (shown, Alpha(cover)));
        game.Seconds(1.1f);
        Assert.Equal((1, 1f), (shown, Alpha(cover)));
        cover.Hide(() => hidden++);
        game.Seconds(1.1f);
        Assert.Equal((1, 0f, false), (hidden, Alpha(cover), cover.Node.Active));

        var picture = new Texture(4, 4);
        cover.Show(() => shown++, new() { ["LOADING_SCREEN_SHOT"] = picture });
        Assert.Equal((2, 1f, picture), (shown, Alpha(cover), cover.m_WhiteLoadingScreen!.Material.Texture("_MainTex")));
        cover.Hide(() => hidden++);
        Assert.Equal((2, true), (hidden, cover.Node.Active));            // the next screen may begin while the picture melts
        game.Seconds(0.5f);
        Assert.Equal((false, false), (picture.Exists, cover.Node.Active));          // nobody else would free it
        cover.Show(() => shown++, new() { ["LOADING_SCREEN_TYPE"] = "1" });
        Assert.Equal((2, 0f, (Texture?)null), (shown, Alpha(cover), cover.m_WhiteLoadingScreen.Material.Texture("_MainTex")));
        game.Seconds(0.05f);
        Assert.InRange(Alpha(cover), 0.3f, 0.7f);                        // even plain white comes softly
        game.Seconds(0.2f);
        Assert.Equal((3, 1f), (shown, Alpha(cover)));
        cover.Hide(() => hidden++);

        cover.Show(() => shown++, new() { ["LOADING_SCREEN_TYPE"] = "TREES" });      // there is no curtain here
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
        var picture = new Texture(4, 4);
        hub.OnViewLoaded(new() { ["LOADING_SCREEN_SHOT"] = picture });
        float from = hub.Node.Find<BaseTransitionController>()!.Node.Position.Y;
        game.Seconds(1);
        var camera = CameraManager.Instance.MainCamera.Node;
        Assert.InRange(camera.Position.Y - from, 999 - end, 1001 - end);                  // nothing moves before the screen may open
        hub.OpenView(null);
        game.Seconds(1.6f);
        Assert.Equal((1, false), (hub.Opened, picture.Exists));
        Assert.InRange(camera.Position.Y - from, end - 1, end + 1);
        Assert.Null(hub.Node.Find<BaseTransitionController>());
    }

    [Fact]
    public void The_interface_comes_and_goes_as_one()
    {
        var hub = new Node("Hub").Add<Hub>();
        var button = Quad("Button", hub.Node);
        var horse = Quad("Horse", button);
        horse.Layer = Layers.Named("Character");
        var collider = horse.Add<BoxCollider>();
        hub.m_UIElements = [button];
        hub.m_LayersToIgnore = ["Character"];
        hub.DisplayUI(false, false, true);
        Assert.False(collider.Enabled);
        game.Seconds(0.6f);
        Assert.Equal((0f, 1f), (button.Get<Renderer>()!.Material.Color("_Color").A, horse.Get<Renderer>()!.Material.Color("_Color").A));
        hub.DisplayUI(true, false, true);
        hub.HideUiImmediate();
        game.Seconds(0.6f);
        Assert.Equal((0f, false), (button.Get<Renderer>()!.Material.Color("_Color").A, collider.Enabled));
    }
}
