using Engine;
using Vorel.Audio;
using Vorel.Audio.Initialization;
using Vorel.Pausing;
using static Velmora.Tests.Framework.Media.AudioFixture;

namespace Velmora.Tests.Framework.Media;

public sealed class AudioManagerTests : IDisposable
{
    readonly AudioFixture fixture = new();
    static AudioManager Audio => AudioManager.Instance;

    public void Dispose() => fixture.Dispose();

    [Fact]
    public void Two_tracks_crossfade_without_a_gap_and_loop_without_a_seam()
    {
        Audio.SetMusicAsLooping(true);
        Audio.PlayMusic(Tone("Wood", 400, 0.5f));
        fixture.Game.Seconds(2);
        float changeTime = fixture.Now;
        Audio.PlayMusic(Tone("Desert", 700, 0.5f));
        fixture.Game.Seconds(2);

        for (float t = 1.1f; t < 3.9f; t += 0.05f)
            Assert.InRange(fixture.Level(400, t, t + 0.05f) + fixture.Level(700, t, t + 0.05f), 0.17f, 0.23f);
        Assert.InRange(fixture.Level(400, changeTime + 1.1f, changeTime + 1.8f), 0, 0.002f);
        Assert.InRange(fixture.LargestStep(0, fixture.Now), 0, 0.2f * MathF.Tau * 700 / Rate * 1.1f);
    }

    [Fact]
    public void Simulated_stereo_delays_the_second_channel_by_one_block()
    {
        var wide = new Node("Wide").Add<SimulatedStereoAudio>();
        float[][] blocks = [[1, 2, 3, 4], [5, 6, 7, 8], [9, 10, 11, 12]];
        foreach (float[] block in blocks) wide.Widen(block, 2);
        Assert.Equal([[1, 2, 3, 4], [5, 2, 7, 4], [9, 6, 11, 8]], blocks);
    }

    [Fact]
    public void A_third_track_during_a_crossfade_makes_no_jump()
    {
        Audio.SetMusicAsLooping(true);
        Audio.PlayMusic(Tone("First", 400, 1), false);
        fixture.Game.Seconds(1);
        Audio.PlayMusic(Tone("Second", 600, 1));
        fixture.Game.Seconds(0.3f);
        float changeTime = fixture.Now;
        Audio.PlayMusic(Tone("Third", 900, 1));
        fixture.Game.Seconds(1.5f);

        Assert.InRange(fixture.Level(400, changeTime + 0.05f, changeTime + 0.1f), 0.1f, 0.15f);  // the louder one fades out from its current level
        Assert.InRange(fixture.Level(900, changeTime + 1.1f, changeTime + 1.4f), 0.19f, 0.21f);
        Assert.InRange(fixture.LargestStep(0, fixture.Now), 0, 0.2f * MathF.Tau * 900 / Rate * 1.1f);
    }

    [Fact]
    public void Forty_effects_are_heard_at_once()
    {
        for (int i = 0; i < 10; i++) Audio.PlaySFX(Tone("Effect", 300 + i * 100, 1, 0.02f));
        for (int i = 10; i < 40; i++) Audio.PlayUISFX(Tone("Click", 300 + i * 100, 1, 0.02f));
        fixture.Game.Seconds(0.8f);
        for (int i = 0; i < 40; i++) Assert.InRange(fixture.Level(300 + i * 100, 0.2f, 0.7f), 0.017f, 0.023f);
        Assert.Equal(10, Audio.SFXAudioSourceList.Count);

        float eleventhStart = fixture.Now;
        Audio.PlaySFX(Tone("Effect", 5000, 0.1f));
        fixture.Game.Seconds(0.1f);
        Assert.InRange(fixture.Level(300, eleventhStart + 0.05f, eleventhStart + 0.09f), 0, 0.005f);  // the oldest one was stopped
        fixture.Game.Seconds(1);
        Audio.PlaySFX(Tone("Effect", 300, 0.1f));
        fixture.Game.Seconds(0.3f);
        Audio.PlaySFX(Tone("Effect", 300, 0.1f));
        Assert.Equal(1, Audio.SFXAudioSourceList.Count(source => source.IsPlaying));
    }

    [Fact]
    public void Repeated_petal_sounds_are_throttled()
    {
        int before = Audio.SFXAudioSourceList.Count;
        for (int i = 0; i < 5; i++) Audio.PlaySFX(Tone("Ride_Petal_" + i, 500, 1));
        Assert.Equal(before + 1, Audio.SFXAudioSourceList.Count);
        fixture.Game.Seconds(0.07f);
        Audio.PlaySFX(Tone("Ride_Ember_1", 500, 1));
        Audio.PlaySFX(Tone("Ride_Jump", 500, 1));
        Audio.PlaySFX(Tone("Ride_Heart", 500, 1));
        Audio.PlaySFX(Tone("Ride_PetalBurst", 500, 1));
        Assert.Equal(before + 5, Audio.SFXAudioSourceList.Count);                           // rare sounds are always played
    }

    [Fact]
    public void Sounds_muted_during_a_fade_stay_silent()
    {
        Audio.SetMusicAsLooping(true);
        Audio.PlayMusic(Tone("Wood", 400, 0.5f));
        fixture.Game.Seconds(1.5f);
        Audio.PlayMusic(Tone("Desert", 700, 0.5f));
        Audio.PlayLoopingSFX("Rain", Tone("Rain", 1000, 1), 1, true);
        fixture.Game.Seconds(0.3f);
        Audio.MuteMusic(true);
        Audio.MuteSFX(true);
        float muteTime = fixture.Now;
        fixture.Game.Seconds(2);
        foreach (int frequency in (int[])[400, 700, 1000]) Assert.InRange(fixture.SecondsOf(frequency, muteTime), 0, 0.05f);
        Audio.MuteMusic(false);
        Audio.MuteSFX(false);
        fixture.Game.Seconds(0.5f);
        foreach (int frequency in (int[])[700, 1000]) Assert.InRange(fixture.Level(frequency, fixture.Now - 0.4f, fixture.Now), 0.18f, 0.22f);
    }

    /// The music stops for a jingle, so something must be heard instead.
    [Theory]
    [InlineData(false, true), InlineData(true, false)]
    public void Jingles_are_heard_without_effects_but_not_without_music_as_well(bool isMusicMuted, bool isHeard)
    {
        Audio.MuteSFX(true);
        Audio.MuteMusic(isMusicMuted);
        Audio.PlaySFX(Tone("Jingle", 400, 1));
        Audio.PlaySFX(Tone("Splash", 700, 1));
        fixture.Game.Seconds(0.5f);
        Assert.Equal(isHeard, fixture.Level(400, 0.1f, 0.4f) > 0.1f);
        Assert.InRange(fixture.Level(700, 0.1f, 0.4f), 0, 0.002f);
    }

    [Fact]
    public void A_loop_restarted_while_it_fades_out_is_as_loud_as_before()
    {
        var rain = Tone("Rain", 1000, 1);
        Audio.PlayLoopingSFX("Rain", rain, 1, false);
        fixture.Game.Seconds(0.5f);
        Audio.StopLoopingSFX("Rain", true);
        fixture.Game.Seconds(0.7f);
        Audio.PlayLoopingSFX("Rain", rain, 1, false);
        fixture.Game.Seconds(0.5f);
        Assert.InRange(fixture.Level(1000, fixture.Now - 0.4f, fixture.Now), 0.18f, 0.22f);
    }

    [Fact]
    public void Losing_the_focus_pauses_everything_until_it_returns()
    {
        Headless.Focus(true);
        Audio.PlayMusic(Tone("Music", 400, 1), false);
        Audio.PlaySFX(Tone("Effect", 700, 1));
        Audio.PlayUISFX(Tone("Click", 1000, 1));
        Audio.PlayVOSFX(Tone("Voice", 1300, 1));
        Audio.PlayLoopingSFX("Wind", Tone("Begin", 1600, 1), Tone("Loop", 1900, 1), null, 1, false);
        fixture.Game.Seconds(0.5f);

        Headless.Focus(false);
        fixture.Game.Frame(100);
        Assert.InRange(fixture.Now, 0.4f, 0.6f);
        Assert.False(Audio.IsPlayingMusic);
        Headless.Focus(true);
        fixture.Game.Seconds(1.5f);
        const float threshold = 0.003f;                                                     // low, because everything else is ducked under the voice
        foreach (int frequency in new[] { 400, 700, 1000, 1300, 1600 }) Assert.InRange(fixture.SecondsOf(frequency, above: threshold), 0.96f, 1.08f);
        Assert.InRange(fixture.SecondsOf(1900, above: threshold), 0.9f, 1.1f);                           // the loop still follows its intro
    }

    [Fact]
    public void A_looping_effect_has_an_intro_and_an_outro_without_gaps()
    {
        Audio.PlayLoopingSFX("Brush", Tone("Begin", 400, 0.5f), Tone("Loop", 700, 0.25f), Tone("End", 1000, 0.5f), 1, false);
        fixture.Game.Seconds(1.5f);
        for (float t = 0.1f; t < 1.4f; t += 0.05f)
            Assert.InRange(fixture.Level(400, t, t + 0.05f) + fixture.Level(700, t, t + 0.05f), 0.17f, 0.24f);

        int sources = Audio.Node.FindAll<SoundSource>().Length;
        Audio.StopLoopingSFX("Brush", false);
        fixture.Game.Seconds(0.3f);
        Assert.True(Audio.IsLoopingSFXPlaying("Brush"));
        Assert.False(Audio.IsLoopingSFXOn("Brush"));
        fixture.Game.Seconds(0.3f);
        Assert.False(Audio.IsLoopingSFXPlaying("Brush"));
        Assert.InRange(fixture.SecondsOf(1000), 0.46f, 0.56f);
        Audio.PlayLoopingSFX("Brush", Tone("Begin", 400, 0.5f), Tone("Loop", 700, 0.25f), Tone("End", 1000, 0.5f), 1, false);
        Assert.Equal(sources, Audio.Node.FindAll<SoundSource>().Length);      // its sources are reused
    }

    [Fact]
    public void A_loop_restarted_while_it_fades_out_can_still_be_stopped()
    {
        Audio.PlayLoopingSFX("Wind", Tone("Loop", 700, 0.25f), 1, true);
        fixture.Game.Seconds(1.2f);
        Audio.StopLoopingSFX("Wind", true);
        fixture.Game.Seconds(0.5f);
        Audio.PlayLoopingSFX("Wind", Tone("Loop", 700, 0.25f), 1, true);
        fixture.Game.Seconds(1.2f);
        Assert.InRange(fixture.Level(700, fixture.Now - 0.1f, fixture.Now), 0.19f, 0.21f);
        Audio.StopLoopingSFX("Wind", true);
        fixture.Game.Seconds(1.2f);
        Assert.False(Audio.IsLoopingSFXPlaying("Wind"));
        Assert.InRange(fixture.Level(700, fixture.Now - 0.1f, fixture.Now), 0, 0.001f);
    }

    [Fact]
    public void Pausing_the_game_pauses_effects_and_loops_but_not_the_music()
    {
        DataAsset.Make<AudioInitializer>().Initialize();
        Audio.PlayMusic(Tone("Music", 400, 3), false);
        Audio.PlaySFX(Tone("Effect", 700, 1));
        Audio.PlayLoopingSFX("Wind", Tone("Loop", 1000, 0.5f), 1, false);
        fixture.Game.Seconds(0.5f);
        PauseManager.Instance.Pause();
        float pauseTime = fixture.Now;
        Audio.PlaySFX(Tone("Late", 1300, 1));
        fixture.Game.Seconds(0.5f);
        Assert.Equal(0, fixture.SecondsOf(700, pauseTime + 0.03f) + fixture.SecondsOf(1000, pauseTime + 0.03f) + fixture.SecondsOf(1300));
        Assert.InRange(fixture.SecondsOf(400), 0.9f, 1.1f);
        PauseManager.Instance.Resume();
        fixture.Game.Seconds(1);
        Assert.InRange(fixture.SecondsOf(700), 0.96f, 1.08f);
        Assert.InRange(fixture.SecondsOf(1000), 1.4f, 1.6f);
    }

    [Theory]
    [InlineData(0.8f, 1.5f, 0.2f)]                                                          // a second down, a second there, a second back
    [InlineData(0f, 0.1f, 0.2f)]                                                            // without a rate, at once
    public void Ducked_music_returns_to_its_volume(float rate, float at, float level)
    {
        Audio.SetMusicAsLooping(true);
        Audio.PlayMusic(Tone("Music", 400, 1), false);
        fixture.Game.Seconds(0.5f);
        float start = fixture.Now;
        Audio.DuckMusic(level, 3, rate);
        fixture.Game.Seconds(3.5f);
        Assert.InRange(fixture.Level(400, start + at, start + at + 0.2f), level * 0.19f, level * 0.21f);
        Assert.InRange(fixture.Level(400, start + 3.2f, start + 3.4f), 0.19f, 0.21f);
    }

    [Fact]
    public void Unmuting_restores_the_volume_that_the_music_was_started_with()
    {
        Audio.SetMusicAsLooping(true);
        Audio.PlayMusic(Tone("Music", 400, 1), 0.5f);
        fixture.Game.Seconds(1.2f);
        int eventCount = 0;
        Audio.OnMusicStatusChanged += _ => eventCount++;
        Audio.MuteMusic(true);
        Audio.MuteMusic(true);
        fixture.Game.Seconds(0.5f);
        Assert.InRange(fixture.Level(400, fixture.Now - 0.2f, fixture.Now), 0, 0.001f);
        Audio.MuteMusic(false);
        fixture.Game.Seconds(0.5f);
        Assert.InRange(fixture.Level(400, fixture.Now - 0.2f, fixture.Now), 0.095f, 0.105f);
        Assert.Equal(2, eventCount);
    }

    [Fact]
    public void A_destroyed_manager_is_not_created_again()
    {
        int ends = 0;
        Audio.VOSFXComplete = () => ends++;
        EngineObject.DestroyNow(Audio.Node);
        Assert.Equal(1, ends);
        Assert.True(AudioManager.IsInstanceNull);
        Assert.Null(AudioManager.Instance);
        Assert.Null(Node.FindByName("AudioManager"));
    }

    [Fact]
    public void Long_music_is_streamed_and_starts_within_a_frame()
    {
        Resources.Load<Sound>("Audio/Music/VlM_Jingle_Play");                              // makes sure that the code has been compiled
        long before = GC.GetAllocatedBytesForCurrentThread();
        Audio.PlayMusic("VlM_Music_MM", false);
        fixture.Game.Frame();
        Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - before, 0, 2_000_000);        // the packed file; unpacked, it would be many times larger
        fixture.Game.Until(() => fixture.Now > 0.5f && fixture.LargestStep(fixture.Now - 0.2f, fixture.Now) > 0);
    }
}
