using Engine;
using Vorel.Flow;

namespace Velmora.Tests.Game;

/// Which music is heard where, measured on the mixer's output.
public sealed class MusicTests : StageModule, IDisposable
{
    const int Rate = AudioCapture.Rate;
    const float Bar = 2.1f;
    readonly Headless game;
    readonly AudioCapture capture;

    static CustomAudioManager Music => CustomAudioManager.Instance;

    public MusicTests()
    {
        game = Headless.Start(options => options.Stage = [this]);
        capture = new();
        Music.CustomInitialize();
        FrameUpdateVariables.InitializeSpeeds(100, 20);
    }

    public void Dispose() => game.Dispose();

    public override void Register(AssetRegistry registry)
    {
        registry.AddScene("Initialization", () => { });
        Add("VlM_Music_MM", 1, t => Math.Sin(Math.Tau * 400 * t) + Math.Sin(Math.Tau * 6000 * t));
        Add("VlM_Music_Stable", 7, _ => 0);
        Add("VlM_Jingle_Play", 1, t => Math.Sin(Math.Tau * 900 * t));
        Add("VlM_Music_IG_Transition", 1, _ => 0);
        // A knock at the start of each bar. The pieces have different lengths.
        foreach (var (name, bars) in new[] { ("EverbloomWoods", 3), ("EverbloomWoods_2", 3), ("Jungle", 4), ("Jungle_2", 4),
            ("LowerDyn", 1), ("HigherDyn", 2) })
            Add("VlM_Music_IG_" + name, bars * Bar, t => t % Bar < 0.005 ? 1 : 0);

        void Add(string name, float seconds, Func<double, double> wave) => registry.AddAsset("Audio/Music/" + name, () =>
            new Sound(name, [.. Enumerable.Range(0, (int)Math.Round(seconds * Rate)).Select(i => (float)(0.2 * wave(i / (double)Rate)))], Rate, 1));
    }

    float Now => capture.Now;
    float Level(double pitch, float from, float to) => capture.Level(pitch, from, to);
    float LevelNow(double pitch) => Level(pitch, Now - 0.1f, Now);

    [Fact]
    public void Layers_and_biomes_keep_one_beat_whenever_they_change()
    {
        FrameUpdateVariables.CurrentBiomeId = eBiomeId.EVERBLOOM_WOODS;
        foreach (var (seconds, speed, biome) in new[]
            { (3.7f, 0f, eBiomeId.EVERBLOOM_WOODS), (4.3f, 1f, eBiomeId.EVERBLOOM_WOODS), (5.9f, 0f, eBiomeId.JUNGLE), (7.3f, 1f, eBiomeId.JUNGLE) })
        {
            FrameUpdateVariables.SetSpeed(speed);
            if (biome != FrameUpdateVariables.CurrentBiomeId) FrameUpdateVariables.CurrentBiomeId = biome;
            Music.PlayInGameMusic();
            game.Seconds(seconds);
        }
        List<float> knocks = [];
        for (int i = 0; i < capture.Samples.Count; i++)
        {
            if (capture.Samples[i] < 0.02f) continue;
            knocks.Add(i / (float)Rate);
            i += Rate / 50;
        }
        Assert.InRange(knocks.Count, 8, 12);                                               // one per bar, as they coincide
        Assert.All(knocks.Skip(1), knock => Assert.InRange(Math.Abs(Math.IEEERemainder(knock - knocks[1], Bar)), 0, 0.004));
    }

    [Fact]
    public void Rides_start_with_varying_music_and_hooves_sync_to_its_beat()
    {
        FrameUpdateVariables.CurrentBiomeId = eBiomeId.JUNGLE;
        HashSet<string> openings = [];
        for (int ride = 0; ride < 8; ride++)
        {
            Music.StopInGameMusic();
            game.Seconds(3);
            Music.PlayInGameMusic();
            var track = Vorel.Audio.AudioManager.Instance.PlayingMusicAudioSource!;
            openings.Add($"{track.Sound!.Name} {Math.Round(track.Position / Bar)}");
            game.Seconds(0.3f + ride * 0.07f);

            var hooves = new Node("Hooves").Add<SoundSource>();
            hooves.Loops = true;
            hooves.Sound = new Sound("Hooves", new float[(int)(Bar * Rate)], Rate, 1);
            hooves.Play();
            Music.SyncToBeat(hooves);
            game.Seconds(0.2f);
            Assert.InRange(Math.Abs(Math.IEEERemainder(hooves.Position - track.Position, Bar)), 0, 0.002);
        }
        Assert.Equal(8, openings.Count);
    }

    [Fact]
    public void Notes_of_consecutive_pickups_rise_and_fall()
    {
        List<Sound> notes = [.. "abcd".Select(name => new Sound($"{name}", new float[10], Rate, 1))];
        var melody = new PickupMelody();
        string Catch(int times) => string.Concat(Enumerable.Range(0, times).Select(_ =>
        {
            game.Seconds(0.13f);
            return melody.Next(notes)!.Name;
        }));
        Assert.Equal("abcdcbab", Catch(8));
        game.Seconds(2);
        Assert.Equal("abc", Catch(3));
    }

    /// Also if a video paused the music while the jingle ended.
    [Theory]
    [InlineData(false), InlineData(true)]
    public void The_music_returns_after_a_jingle(bool isPaused)
    {
        Music.PlayMainMenuMusic();
        game.Seconds(1.5f);
        Assert.InRange(LevelNow(400), 0.19f, 0.21f);
        Music.PlayJingle("VlM_Jingle_Play");
        game.Seconds(0.95f);
        Assert.InRange(LevelNow(900), 0.19f, 0.21f);
        Assert.InRange(LevelNow(400), 0, 0.03f);
        if (isPaused) Vorel.Audio.AudioManager.Instance.PauseMusic();
        game.Seconds(1.5f);
        if (isPaused) Vorel.Audio.AudioManager.Instance.PlayMusic();
        game.Seconds(0.5f);
        Assert.InRange(LevelNow(400), 0.19f, 0.21f);
    }

    /// The jingle may still ring out as the ride gives way to the menu.
    [Fact]
    public void The_drums_of_a_ride_end_with_it()
    {
        FrameUpdateVariables.CurrentBiomeId = eBiomeId.EVERBLOOM_WOODS;
        Music.PlayInGameMusic();
        game.Seconds(1);
        Music.PlayJingle("VlM_Jingle_Play");
        game.Seconds(0.8f);
        Music.StopInGameMusic();
        game.Seconds(0.3f);
        Music.PlayMainMenuMusic();
        game.Seconds(3);
        Assert.DoesNotContain(Node.FindEverywhere<SoundSource>(), it => it is { IsPlaying: true, Volume: > 0, Sound.Name: "VlM_Music_IG_LowerDyn" });
    }

    /// Also if the place's music is requested meanwhile.
    [Fact]
    public void Only_the_jingle_plays_until_it_ends()
    {
        var voices = Vorel.Audio.Voiceovers.VoiceoverManager.Instance;
        float spoken = 0;
        Music.PlayJingle("VlM_Jingle_Play");
        Music.PlayMainMenuMusic();
        voices.Play(DataAsset.Make<Vorel.Audio.Voiceovers.Assets.Voiceover>(), _ => spoken = Now);
        game.Seconds(0.8f);
        Assert.InRange(Level(400, 0.2f, 0.8f), 0, 0.01f);
        Assert.Equal(0, spoken);
        Assert.InRange(Level(900, 0.2f, 0.8f), 0.19f, 0.21f);
        game.Seconds(2);
        Assert.InRange(spoken, 0.85f, 1.1f);
        Assert.InRange(LevelNow(400), 0.15f, 0.21f);
    }

    /// Out of time and in other chords it would be noise.
    [Fact]
    public void A_music_box_plays_along_with_the_rooms_music_and_rests_in_a_jingle()
    {
        var audio = Vorel.Audio.AudioManager.Instance;
        Music.PlayMainMenuMusic();
        game.Seconds(1.3f);
        audio.PlayLoopingSFX("Box", new Sound("Winding", new float[Rate / 2], Rate, 1), new Sound("Decor_MusicBox_Lily", new float[3 * Rate], Rate, 1),
            new Sound("Closing", new float[Rate / 4], Rate, 1), 1, false);
        var box = audio.LoopingSFXs["Box"].LoopAudioSource!;
        game.Seconds(1);
        Assert.True(box.IsMute);
        Music.PlayStableMenuMusic();
        game.Seconds(1.5f);
        AssertInTime();
        Music.PlayJingle("VlM_Jingle_Play");
        game.Seconds(0.5f);
        Assert.True(box.IsMute);
        game.Seconds(2);
        AssertInTime();
        audio.StopLoopingSFX("Box", false);
        game.Seconds(0.5f);
        Assert.False(audio.IsLoopingSFXPlaying("Box"));

        void AssertInTime()
        {
            game.Seconds(0.7f);
            Assert.False(box.IsMute);
            Assert.InRange(Math.Abs(Math.IEEERemainder(box.Position - audio.PlayingMusicAudioSource!.Position, 3)), 0, 0.015);
        }
    }

    [Theory]
    [InlineData("Ride_Jump_Desert", 0.35f, 0.45f), InlineData("Ride_Neigh_1", 0.2f, 0.3f)]
    public void Sounds_of_the_players_actions_stay_audible_under_speech(string name, float min, float max)
    {
        var actionSound = new Sound(name, [.. Enumerable.Range(0, Rate).Select(i => 0.5f * MathF.Sin(MathF.Tau * 700 * i / Rate))], Rate, 1);
        var voice = new Node("Voice").Add<SoundSource>();
        (voice.Bus, voice.Sound) = (Bus.Voice, new Sound("Word", [.. Enumerable.Range(0, 3 * Rate).Select(i => 0.1f * MathF.Sin(MathF.Tau * 300 * i / Rate))], Rate, 1));
        voice.Play();
        game.Seconds(1);
        Vorel.Audio.AudioManager.Instance.PlaySFX(actionSound);
        game.Seconds(0.8f);
        Assert.InRange(Level(700, Now - 0.4f, Now) / 0.5f, min, max);
    }

    [Fact]
    public void The_trophy_page_plays_the_menu_music_through_a_low_pass()
    {
        Music.PlayMainMenuMusic();
        game.Seconds(1.5f);
        Assert.InRange(LevelNow(6000), 0.18f, 0.22f);
        Music.PlayTrophyMenuMusic();
        game.Seconds(1.5f);
        Assert.InRange(LevelNow(6000), 0, 0.03f);
        Assert.InRange(LevelNow(400), 0.18f, 0.22f);

        FlowManager.Instance.LastActiveViewKey = CustomAudioManager.TROPHY_MENU;
        Music.PlayMainMenuMusic();
        game.Seconds(1.5f);
        Assert.InRange(LevelNow(6000), 0.18f, 0.22f);
    }
}
