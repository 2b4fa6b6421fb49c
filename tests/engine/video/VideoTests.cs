namespace Velmora.Tests.Engine;

public sealed class VideoTests : StageModule, IDisposable
{
    sealed class Actor : Component, ISeekable
    {
        public static readonly List<float> Times = [];
        public static bool Fails;

        public void Seek(float seconds)
        {
            if (Fails) throw new InvalidOperationException("forgot the lines");
            Times.Add(seconds);
        }
    }

    readonly Headless game;
    readonly VideoPlayer player;
    readonly List<string> events = [];

    public VideoTests()
    {
        Actor.Times.Clear();
        Actor.Fails = false;
        game = Headless.Start(options => options.Stage = [this]);
        player = new Node("Cinema").Add<VideoPlayer>();
        player.Video = new("Stage", 2, 64, 36, 30);
        player.Video.Tracks.Add(("eng", new Sound("Song", new float[96000], 48000, 1)));
        player.Prepared += () => events.Add("prepared");
        player.Started += () => events.Add("started");
        player.Ended += () => events.Add("ended");
        player.Seeked += () => events.Add("sought");
        player.Failed += _ => events.Add("failed");
    }

    public override void Register(AssetRegistry registry)
    {
        registry.AddScene("Initialization", () => new Node("Start"));
        registry.AddScene("Stage", () =>
        {
            var root = new Node("Stage");
            root.Add<Actor>();
            new Node("Eye", root).Add<Camera>();
        });
    }

    public void Dispose() => game.Dispose();

    [Fact]
    public void A_video_plays_at_its_own_frame_rate_and_its_scene_is_removed_with_the_player()
    {
        player.Play();
        Assert.Empty(events);                                                             // never called from within Play
        game.Seconds(1);
        Assert.True(player.IsPlaying);
        Assert.InRange(Actor.Times.Count, 28, 32);
        Assert.Equal(0, Actor.Times[0]);
        Assert.InRange(player.Position, 0.9, 1.05);

        player.Pause();
        int shown = Actor.Times.Count;
        game.Seconds(1);
        Assert.Equal(shown, Actor.Times.Count);
        player.Play();
        game.Seconds(1.3f);
        Assert.False(player.IsPlaying);
        Assert.Equal(2, Actor.Times[^1]);
        Assert.Equal(["prepared", "started", "ended"], events);

        EngineObject.Destroy(player.Node);
        game.Frame(3);
        Assert.Null(Node.FindByName("Stage"));
    }

    [Fact]
    public void Loops_and_seeks_show_the_right_frame()
    {
        player.Loops = true;
        player.Play();
        game.Seconds(2.5f);
        Assert.Equal(1, events.Count(it => it == "ended"));
        Assert.InRange(player.Position, 0.3, 0.6);
        player.Pause();
        player.Position = 1.5;
        game.Frame();
        Assert.Equal(1.5f, Actor.Times[^1]);
        Assert.Equal("sought", events[^1]);
        player.Play();                                                                    // continues from there
        game.Seconds(0.2f);
        Assert.InRange(player.Position, 1.6, 1.8);
    }

    [Fact]
    public void Its_sound_is_heard_unless_the_output_is_mute()
    {
        float loudest = 0;
        AudioOutput.OnMixed = block => { foreach (float sample in block) loudest = Math.Max(loudest, Math.Abs(sample)); };
        player.Video = new("Stage", 2, 64, 36);
        player.Video.Tracks.Add(("eng", new Sound("Tone", [.. Enumerable.Range(0, 96000).Select(i => 0.3f * MathF.Sin(i * 0.05f))], 48000, 1)));
        player.SoundOutput = new Node("Output").Add<SoundSource>();
        player.Play();
        game.Seconds(0.5f);
        Assert.InRange(loudest, 0.1f, 0.35f);
        player.SoundOutput.IsMute = true;
        game.Seconds(0.2f);
        loudest = 0;
        game.Seconds(0.3f);
        Assert.Equal(0, loudest, 3);
    }

    [Fact]
    public void A_video_that_cannot_be_played_reports_it()
    {
        player.Video = null;
        player.Address = "https://example.invalid/film.mp4";
        player.Play();
        game.Frame(3);
        Assert.Equal(["failed"], events);
        Assert.False(player.IsPlaying);
    }

    [Fact]
    public void Sounds_are_mixed()
    {
        var high = new Sound("High", Enumerable.Repeat(0.5f, 4800).ToArray(), 48000, 1);
        var slow = new Sound("Slow", Enumerable.Repeat(0.2f, 4800).ToArray(), 24000, 1);
        var mix = Sound.Mix("Both", 2, (high, 0.1f, 0.5f), (slow, 0.15f, 1));
        Assert.Equal(2, mix.Length);
        float[] heard = CompressedSoundTests.Decode(mix);
        float At(float seconds) => heard[(int)(seconds * 48000) * 2];
        Assert.Equal(0, At(0.05f), 3);
        Assert.Equal(0.25f, At(0.12f), 3);
        Assert.Equal(0.45f, At(0.17f), 3);
        Assert.Equal(0.2f, At(0.3f), 3);                                                  // at half the sample rate it lasts twice as long
        Assert.Equal(0, At(0.36f), 3);
    }

    [Fact]
    public void Music_from_a_file_plays_in_a_video()
    {
        string file = Path.Combine(AppContext.BaseDirectory, "content/Audio/Music/VlM_Music_MM.ogg");
        var mix = Sound.Mix("Film", 3, (Sound.FromFile(file), 0, 1));
        Assert.InRange(CompressedSoundTests.Decode(mix).Max(), 0.03f, 1);
    }
}
