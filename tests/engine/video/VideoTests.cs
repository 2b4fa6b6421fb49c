namespace Velmora.Tests.Engine.Films;

public sealed class VideoTests : StageModule, IDisposable
{
    sealed class Actor : Component, IFilmed
    {
        public static readonly List<float> Moments = [];
        public static bool Fails;

        public void Show(float seconds)
        {
            if (Fails) throw new InvalidOperationException("forgot the lines");
            Moments.Add(seconds);
        }
    }

    readonly Headless game;
    readonly VideoPlayer player;
    readonly List<string> diary = [];

    public VideoTests()
    {
        Actor.Moments.Clear();
        Actor.Fails = false;
        game = Headless.Start(options => options.Stage = [this]);
        player = new Node("Cinema").Add<VideoPlayer>();
        player.Video = new("Stage", 2, 64, 36, 30);
        player.Video.Tracks.Add(("eng", new Sound("Song", new float[96000], 48000, 1)));
        player.Prepared += () => diary.Add("prepared");
        player.Started += () => diary.Add("started");
        player.Ended += () => diary.Add("ended");
        player.Sought += () => diary.Add("sought");
        player.Failed += _ => diary.Add("failed");
    }

    public override void Register(Catalogue catalogue)
    {
        catalogue.Scene("Initialization", () => new Node("Start"));
        catalogue.Scene("Stage", () =>
        {
            var root = new Node("Stage");
            root.Add<Actor>();
            new Node("Eye", root).Add<Camera>();
        });
    }

    public void Dispose() => game.Dispose();

    [Fact]
    public void A_film_is_acted_at_its_own_pace_and_its_stage_goes_with_the_player()
    {
        player.Play();
        Assert.Empty(diary);                                                              // never inside the call
        game.Seconds(1);
        Assert.True(player.IsPlaying);
        Assert.InRange(Actor.Moments.Count, 28, 32);
        Assert.Equal(0, Actor.Moments[0]);
        Assert.InRange(player.Position, 0.9, 1.05);

        player.Pause();
        int shown = Actor.Moments.Count;
        game.Seconds(1);
        Assert.Equal(shown, Actor.Moments.Count);
        player.Play();
        game.Seconds(1.3f);
        Assert.False(player.IsPlaying);
        Assert.Equal(2, Actor.Moments[^1]);
        Assert.Equal(["prepared", "started", "ended"], diary);

        EngineObject.Destroy(player.Node);
        game.Frame(3);
        Assert.Null(Node.Named("Stage"));
    }

    [Fact]
    public void Loops_and_jumps_show_the_right_moment()
    {
        player.Loops = true;
        player.Play();
        game.Seconds(2.5f);
        Assert.Equal(1, diary.Count(it => it == "ended"));
        Assert.InRange(player.Position, 0.3, 0.6);
        player.Pause();
        player.Position = 1.5;
        game.Frame();
        Assert.Equal(1.5f, Actor.Moments[^1]);
        Assert.Equal("sought", diary[^1]);
        player.Play();                                                                    // and goes on from there
        game.Seconds(0.2f);
        Assert.InRange(player.Position, 1.6, 1.8);
    }

    [Fact]
    public void Its_sound_is_heard_unless_the_output_is_mute()
    {
        float loudest = 0;
        Speaker.Listener = block => { foreach (float sample in block) loudest = Math.Max(loudest, Math.Abs(sample)); };
        player.Video = new("Stage", 2, 64, 36);
        player.Video.Tracks.Add(("eng", new Sound("Tone", [.. Enumerable.Range(0, 96000).Select(i => 0.3f * MathF.Sin(i * 0.05f))], 48000, 1)));
        player.Output = new Node("Output").Add<Source>();
        player.Play();
        game.Seconds(0.5f);
        Assert.InRange(loudest, 0.1f, 0.35f);
        player.Output.IsMute = true;
        game.Seconds(0.2f);
        loudest = 0;
        game.Seconds(0.3f);
        Assert.Equal(0, loudest, 3);
    }

    [Fact]
    public void A_film_that_cannot_be_shown_says_so()
    {
        player.Video = null;
        player.Address = "https://example.invalid/film.mp4";
        player.Play();
        game.Frame(3);
        Assert.Equal(["failed"], diary);
        Assert.False(player.IsPlaying);
    }

    [Fact]
    public void Sounds_are_laid_over_each_other()
    {
        var high = new Sound("High", Enumerable.Repeat(0.5f, 4800).ToArray(), 48000, 1);
        var slow = new Sound("Slow", Enumerable.Repeat(0.2f, 4800).ToArray(), 24000, 1);
        var mix = Sound.Mix("Both", 2, (high, 0.1f, 0.5f), (slow, 0.15f, 1));
        Assert.Equal(2, mix.Length);
        float[] heard = PackedSoundTests.Hear(mix);
        float At(float seconds) => heard[(int)(seconds * 48000) * 2];
        Assert.Equal(0, At(0.05f), 3);
        Assert.Equal(0.25f, At(0.12f), 3);
        Assert.Equal(0.45f, At(0.17f), 3);
        Assert.Equal(0.2f, At(0.3f), 3);                                                  // half the rate lasts twice as long
        Assert.Equal(0, At(0.36f), 3);
    }

    [Fact]
    public void Music_from_a_file_is_heard_in_a_film()
    {
        string file = Path.Combine(AppContext.BaseDirectory, "content/Audio/Music/VlM_Music_MM.ogg");
        var mix = Sound.Mix("Film", 3, (Sound.In(file), 0, 1));
        Assert.InRange(PackedSoundTests.Hear(mix).Max(), 0.03f, 1);
    }
}
