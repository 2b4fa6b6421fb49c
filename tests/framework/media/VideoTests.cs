using Engine;
using Vorel.Analytics;
using Vorel.Flow;
using Vorel.Platforms;
using Vorel.TouchInput;
using Vorel.UI;
using Vorel.Videos;

namespace Velmora.Tests.Framework.Media;

/// Two videos in a row before the menu, as at launch.
public sealed class VideoTests : StageModule, IDisposable
{
    const string Document = """
        <flow>
          <action key="PLAY_VIDEO" view="NATIVE_MOVIE_PLAYER" popup="true" overlay="false"/>
          <action key="GO_TO_INTRO" view="INTRO" unstackAllPopup="true"/>
          <action key="GO_TO_MENU" view="MENU" unstackAllPopup="true"/>
          <view key="SPLASH" name="Splash"><parameter key="FLOW_ACTION_ON_CLOSED" type="string">GO_TO_INTRO</parameter></view>
          <view key="INTRO" name="Intro"><parameter key="FLOW_ACTION_ON_CLOSED" type="string">GO_TO_MENU</parameter></view>
          <view key="NATIVE_MOVIE_PLAYER" name="VideoPlayer" trackTelemetry="false"/>
          <view key="MENU" name="Menu"/>
        </flow>
        """;

    sealed class EventLog : IEventHandler
    {
        public readonly List<string> Lines = [];
        public void OnEventLogged(string name, Dictionary<string, string>? parameters, bool isWhitelisted) =>
            Lines.Add(parameters?.GetValueOrDefault("result") is { } result ? $"{name} {result}" : name);
    }

    readonly Headless game;
    VideoResource? splash, intro;

    public VideoTests()
    {
        game = Headless.Start(options => options.Stage = [this]);
        (splash, intro) = (CreateVideo("VorelSplashScreen"), CreateVideo("Intro"));
    }

    static VideoResource CreateVideo(string name)
    {
        var resource = DataAsset.Make<VideoResource>();
        resource.SetClip(new("Stage", 1, 64, 36) { Name = name });
        return resource;
    }

    public override void Register(AssetRegistry registry)
    {
        registry.AddScene("Initialization", () => new Node("Start"));
        registry.AddScene("Splash", () => new Node("Splash").Add<VideoView>().Resource = splash);
        registry.AddScene("Intro", () => new Node("Intro").Add<VideoView>().Resource = intro);
        registry.AddScene("Menu", () => new Node("Menu").Add<View>());
        registry.AddScene("Stage", () => new Node("Stage").Add<Camera>());
        registry.AddAsset("XML/TestFlow", () => new TextAsset(Document));
        registry.AddScene("VideoPlayer", () =>
        {
            var root = new Node("VideoPlayer");
            var view = root.Add<VideoPlayerView>();
            view.Player = root.Add<VorelVideoPlayer>();
            view.Player._player = root.Add<VideoPlayer>();
            view.Controls = root.Add<VideoPlayerControls>();
        });
    }

    public void Dispose() => game.Dispose();

    void Launch()
    {
        TouchManager.PrewarmInstance();
        FlowManager.Instance.SetBackButton(BackButton.Create());
        FlowManager.Instance.Launch("XML/TestFlow", "SPLASH", useLoading: false);
    }

    static string? Top => FlowManager.Instance.CurrentView?.Key;

    [Fact]
    public void Videos_lead_to_the_next_step_and_can_be_skipped_from_the_second_time_on()
    {
        var log = new EventLog();
        VorelTelemetry.AddEventHandler(log);
        Launch();
        game.Until(() => Top == "NATIVE_MOVIE_PLAYER");
        game.Seconds(0.5f);
        game.Press(Keys.Escape);
        game.Frame(5);
        Assert.Equal("NATIVE_MOVIE_PLAYER", Top);
        game.Until(() => splash!.ViewCount == 1);
        Assert.Equal(1, Prefs.GetInt("VorelSplashScreen_ViewCount"));

        intro!.ViewCount = 1;
        game.Until(() => Top == "INTRO");
        game.Until(() => Top == "NATIVE_MOVIE_PLAYER");
        game.Seconds(0.3f);
        game.Press(Keys.Escape);
        game.Until(() => Top == "MENU", 0.4f);
        Assert.Equal(1, intro.ViewCount);                                                 // a skipped video does not count as seen
        game.Frame(5);
        Assert.Null(Node.FindByName("Stage"));
        Assert.Equal(["Intro.Vorel_Started", "Intro.Vorel_Completed not skipped", "Intro.Game_Started", "Intro.Game_Completed skipped"],
            log.Lines.Where(it => it.StartsWith("Intro.", StringComparison.Ordinal)));
    }

    [Theory]
    [InlineData("none")]
    [InlineData("no clip")]
    [InlineData("an address")]
    public void Steps_without_a_video_do_not_block_the_start(string fault)
    {
        if (fault == "none") (splash, intro) = (null, null);
        else if (fault == "no clip") splash!.SetClip(null);
        else
        {
            splash!.Source = VideoSource.Url;
            splash.Url = "https://example.invalid/film.mp4";
        }
        Launch();
        game.Until(() => Top == "MENU", 5);
        Assert.Equal("MENU", Top);
    }

    [Fact]
    public void The_last_audio_track_in_the_players_language_is_played()
    {
        var video = new Video("Stage", 1, 64, 36);
        foreach (string language in (string[])["ENG", "fre", "eng"]) video.Tracks.Add((language, new Sound(language, new float[480], 48000, 1)));
        intro!.SetClip(video);
        Assert.Equal(2, intro.GetAudioLanguageIndex("eng"));
        Assert.Equal(VideoResource.ErrorCodes.IndexNotFound, intro.GetAudioLanguageIndex("spa"));
        Assert.Equal(0, VorelVideoPlayer.GetLocalizedAudioTrackIndex(intro));
        Assert.Equal("Track 1 (1 ch, 48000 Hz) [fre]", intro.AudioTracks[1].Name);
    }

    [Theory]
    [InlineData(VideoFit.None, 1920, 1080)]
    [InlineData(VideoFit.Height, 1777.8f, 1000)]
    [InlineData(VideoFit.Width, 1000, 562.5f)]
    [InlineData(VideoFit.Inside, 1000, 562.5f)]
    [InlineData(VideoFit.Outside, 1777.8f, 1000)]
    [InlineData(VideoFit.Stretch, 1000, 1000)]
    public void Videos_are_scaled_to_fit(VideoFit fit, float width, float height)
    {
        var size = ScalingMethods.GetMethod(fit)!(new(1920, 1080), new(1000, 1000));
        Assert.Equal(width, size.X, 0.1f);
        Assert.Equal(height, size.Y, 0.1f);
    }

    [Fact]
    public void The_first_tap_shows_the_controls_and_the_next_one_skips()
    {
        var root = new Node("Controls");
        root.Active = false;
        var controls = root.Add<VideoPlayerControls>();
        var button = new Node("Whole", root, rect: true).Add<VUIButton>();
        controls._fullscreenButton = button.Node.Add<VideoPlayerButton>();
        controls._fullscreenButton._button = button;
        int skipped = 0;
        controls.SkipAction += () => skipped++;
        root.Active = true;
        new Node("Taps").Add<VUIEventSystem>();
        game.Frame();

        controls.IsFullscreenButtonEnabled = controls.IsSkipButtonEnabled = true;
        button.OnSubmit();
        Assert.Equal(0, skipped);
        button.OnSubmit();
        Assert.Equal(1, skipped);
        game.Seconds(3.1f);                                                               // the controls are hidden again
        button.OnSubmit();
        Assert.Equal(1, skipped);

        controls.Hide();
        controls.IsSkipButtonEnabled = false;
        button.OnSubmit();
        Assert.Equal(2, skipped);
    }
}
