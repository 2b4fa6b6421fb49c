using Engine;
using Vorel.Audio;
using Vorel.Audio.Initialization;
using Vorel.Pausing;
using static Velmora.Tests.Framework.Media.Ears;

namespace Velmora.Tests.Framework.Media;

public sealed class AudioManagerTests : IDisposable
{
    readonly Ears ears = new();
    static AudioManager Audio => AudioManager.Instance;

    public void Dispose() => ears.Dispose();

    [Fact]
    public void Two_pieces_of_music_cross_fade_without_a_gap_and_loop_without_a_seam()
    {
        Audio.SetMusicAsLooping(true);
        Audio.PlayMusic(Tone("Wood", 400, 0.5f));
        ears.Game.Seconds(2);
        float change = ears.Now;
        Audio.PlayMusic(Tone("Desert", 700, 0.5f));
        ears.Game.Seconds(2);

        for (float t = 1.1f; t < 3.9f; t += 0.05f)
            Assert.InRange(ears.Level(400, t, t + 0.05f) + ears.Level(700, t, t + 0.05f), 0.17f, 0.23f);
        Assert.InRange(ears.Level(400, change + 1.1f, change + 1.8f), 0, 0.002f);
        Assert.InRange(ears.LargestStep(0, ears.Now), 0, 0.2f * MathF.Tau * 700 / Rate * 1.1f);
    }

    [Fact]
    public void The_second_channel_follows_one_block_behind()
    {
        var wide = new Node("Wide").Add<SimulatedStereoAudio>();
        float[][] blocks = [[1, 2, 3, 4], [5, 6, 7, 8], [9, 10, 11, 12]];
        foreach (float[] block in blocks) wide.Widen(block, 2);
        Assert.Equal([[1, 2, 3, 4], [5, 2, 7, 4], [9, 6, 11, 8]], blocks);
    }

    [Fact]
    public void A_third_piece_in_the_middle_of_a_cross_fade_makes_no_jump()
    {
        Audio.SetMusicAsLooping(true);
        Audio.PlayMusic(Tone("First", 400, 1), false);
        ears.Game.Seconds(1);
        Audio.PlayMusic(Tone("Second", 600, 1));
        ears.Game.Seconds(0.3f);
        float change = ears.Now;
        Audio.PlayMusic(Tone("Third", 900, 1));
        ears.Game.Seconds(1.5f);

        Assert.InRange(ears.Level(400, change + 0.05f, change + 0.1f), 0.1f, 0.15f);      // the louder one fades on from where it was
        Assert.InRange(ears.Level(900, change + 1.1f, change + 1.4f), 0.19f, 0.21f);
        Assert.InRange(ears.LargestStep(0, ears.Now), 0, 0.2f * MathF.Tau * 900 / Rate * 1.1f);
    }

    [Fact]
    public void Forty_effects_are_heard_at_once()
    {
        for (int i = 0; i < 10; i++) Audio.PlaySFX(Tone("Effect", 300 + i * 100, 1, 0.02f));
        for (int i = 10; i < 40; i++) Audio.PlayUISFX(Tone("Click", 300 + i * 100, 1, 0.02f));
        ears.Game.Seconds(0.8f);
        for (int i = 0; i < 40; i++) Assert.InRange(ears.Level(300 + i * 100, 0.2f, 0.7f), 0.017f, 0.023f);
        Assert.Equal(10, Audio.SFXAudioSourceList.Count);

        float eleventh = ears.Now;
        Audio.PlaySFX(Tone("Effect", 5000, 0.1f));
        ears.Game.Seconds(0.1f);
        Assert.InRange(ears.Level(300, eleventh + 0.05f, eleventh + 0.09f), 0, 0.005f);     // the oldest gave way
        ears.Game.Seconds(1);
        Audio.PlaySFX(Tone("Effect", 300, 0.1f));
        ears.Game.Seconds(0.3f);
        Audio.PlaySFX(Tone("Effect", 300, 0.1f));
        Assert.Equal(1, Audio.SFXAudioSourceList.Count(source => source.IsPlaying));
    }

    [Fact]
    public void A_row_of_petals_does_not_become_a_buzz()
    {
        int before = Audio.SFXAudioSourceList.Count;
        for (int i = 0; i < 5; i++) Audio.PlaySFX(Tone("Ride_Petal_" + i, 500, 1));
        Assert.Equal(before + 1, Audio.SFXAudioSourceList.Count);
        ears.Game.Seconds(0.07f);
        Audio.PlaySFX(Tone("Ride_Ember_1", 500, 1));
        Audio.PlaySFX(Tone("Ride_Jump", 500, 1));
        Audio.PlaySFX(Tone("Ride_Heart", 500, 1));
        Audio.PlaySFX(Tone("Ride_PetalBurst", 500, 1));
        Assert.Equal(before + 5, Audio.SFXAudioSourceList.Count);                           // the rare ones are always heard
    }

    [Fact]
    public void What_is_muted_while_it_fades_stays_mute()
    {
        Audio.SetMusicAsLooping(true);
        Audio.PlayMusic(Tone("Wood", 400, 0.5f));
        ears.Game.Seconds(1.5f);
        Audio.PlayMusic(Tone("Desert", 700, 0.5f));
        Audio.PlayLoopingSFX("Rain", Tone("Rain", 1000, 1), 1, true);
        ears.Game.Seconds(0.3f);
        Audio.MuteMusic(true);
        Audio.MuteSFX(true);
        float muted = ears.Now;
        ears.Game.Seconds(2);
        foreach (int pitch in (int[])[400, 700, 1000]) Assert.InRange(ears.Heard(pitch, muted), 0, 0.05f);
        Audio.MuteMusic(false);
        Audio.MuteSFX(false);
        ears.Game.Seconds(0.5f);
        foreach (int pitch in (int[])[700, 1000]) Assert.InRange(ears.Level(pitch, ears.Now - 0.4f, ears.Now), 0.18f, 0.22f);
    }

    [Fact]
    public void A_loop_begun_again_while_it_fades_is_as_loud_as_before()
    {
        var rain = Tone("Rain", 1000, 1);
        Audio.PlayLoopingSFX("Rain", rain, 1, false);
        ears.Game.Seconds(0.5f);
        Audio.StopLoopingSFX("Rain", true);
        ears.Game.Seconds(0.7f);
        Audio.PlayLoopingSFX("Rain", rain, 1, false);
        ears.Game.Seconds(0.5f);
        Assert.InRange(ears.Level(1000, ears.Now - 0.4f, ears.Now), 0.18f, 0.22f);
    }

    [Fact]
    public void Everything_stands_still_and_goes_on_with_the_focus()
    {
        Headless.Focus(true);
        Audio.PlayMusic(Tone("Music", 400, 1), false);
        Audio.PlaySFX(Tone("Effect", 700, 1));
        Audio.PlayUISFX(Tone("Click", 1000, 1));
        Audio.PlayVOSFX(Tone("Voice", 1300, 1));
        Audio.PlayLoopingSFX("Wind", Tone("Begin", 1600, 1), Tone("Loop", 1900, 1), null, 1, false);
        ears.Game.Seconds(0.5f);

        Headless.Focus(false);
        ears.Game.Frame(100);
        Assert.InRange(ears.Now, 0.4f, 0.6f);
        Assert.False(Audio.IsPlayingMusic);
        Headless.Focus(true);
        ears.Game.Seconds(1.5f);
        const float soft = 0.003f;                                                          // somebody speaks
        foreach (int pitch in new[] { 400, 700, 1000, 1300, 1600 }) Assert.InRange(ears.Heard(pitch, above: soft), 0.96f, 1.08f);
        Assert.InRange(ears.Heard(1900, above: soft), 0.9f, 1.1f);                                       // the loop still follows its beginning
    }

    [Fact]
    public void A_long_sound_begins_loops_and_ends_in_one_breath()
    {
        Audio.PlayLoopingSFX("Brush", Tone("Begin", 400, 0.5f), Tone("Loop", 700, 0.25f), Tone("End", 1000, 0.5f), 1, false);
        ears.Game.Seconds(1.5f);
        for (float t = 0.1f; t < 1.4f; t += 0.05f)
            Assert.InRange(ears.Level(400, t, t + 0.05f) + ears.Level(700, t, t + 0.05f), 0.17f, 0.24f);

        int sources = Audio.Node.All<Source>().Length;
        Audio.StopLoopingSFX("Brush", false);
        ears.Game.Seconds(0.3f);
        Assert.True(Audio.IsLoopingSFXPlaying("Brush"));
        Assert.False(Audio.IsLoopingSFXOn("Brush"));
        ears.Game.Seconds(0.3f);
        Assert.False(Audio.IsLoopingSFXPlaying("Brush"));
        Assert.InRange(ears.Heard(1000), 0.46f, 0.56f);
        Audio.PlayLoopingSFX("Brush", Tone("Begin", 400, 0.5f), Tone("Loop", 700, 0.25f), Tone("End", 1000, 0.5f), 1, false);
        Assert.Equal(sources, Audio.Node.All<Source>().Length);               // its parts sound once more
    }

    [Fact]
    public void A_loop_started_again_while_it_fades_can_still_be_stopped()
    {
        Audio.PlayLoopingSFX("Wind", Tone("Loop", 700, 0.25f), 1, true);
        ears.Game.Seconds(1.2f);
        Audio.StopLoopingSFX("Wind", true);
        ears.Game.Seconds(0.5f);
        Audio.PlayLoopingSFX("Wind", Tone("Loop", 700, 0.25f), 1, true);
        ears.Game.Seconds(1.2f);
        Assert.InRange(ears.Level(700, ears.Now - 0.1f, ears.Now), 0.19f, 0.21f);
        Audio.StopLoopingSFX("Wind", true);
        ears.Game.Seconds(1.2f);
        Assert.False(Audio.IsLoopingSFXPlaying("Wind"));
        Assert.InRange(ears.Level(700, ears.Now - 0.1f, ears.Now), 0, 0.001f);
    }

    [Fact]
    public void A_paused_game_holds_effects_and_loops_but_not_the_music()
    {
        DataAsset.Make<AudioInitializer>().Initialize();
        Audio.PlayMusic(Tone("Music", 400, 3), false);
        Audio.PlaySFX(Tone("Effect", 700, 1));
        Audio.PlayLoopingSFX("Wind", Tone("Loop", 1000, 0.5f), 1, false);
        ears.Game.Seconds(0.5f);
        PauseManager.Instance.Pause();
        float pause = ears.Now;
        Audio.PlaySFX(Tone("Late", 1300, 1));
        ears.Game.Seconds(0.5f);
        Assert.Equal(0, ears.Heard(700, pause + 0.03f) + ears.Heard(1000, pause + 0.03f) + ears.Heard(1300));
        Assert.InRange(ears.Heard(400), 0.9f, 1.1f);
        PauseManager.Instance.Resume();
        ears.Game.Seconds(1);
        Assert.InRange(ears.Heard(700), 0.96f, 1.08f);
        Assert.InRange(ears.Heard(1000), 1.4f, 1.6f);
    }

    [Theory]
    [InlineData(0.8f, 1.5f, 0.2f)]                                                          // a second down, a second there, a second back
    [InlineData(0f, 0.1f, 0.2f)]                                                            // without a rate: at once
    public void Music_makes_room_and_comes_back(float rate, float at, float level)
    {
        Audio.SetMusicAsLooping(true);
        Audio.PlayMusic(Tone("Music", 400, 1), false);
        ears.Game.Seconds(0.5f);
        float start = ears.Now;
        Audio.DuckMusic(level, 3, rate);
        ears.Game.Seconds(3.5f);
        Assert.InRange(ears.Level(400, start + at, start + at + 0.2f), level * 0.19f, level * 0.21f);
        Assert.InRange(ears.Level(400, start + 3.2f, start + 3.4f), 0.19f, 0.21f);
    }

    [Fact]
    public void A_mute_keeps_the_volume_that_the_music_was_started_with()
    {
        Audio.SetMusicAsLooping(true);
        Audio.PlayMusic(Tone("Music", 400, 1), 0.5f);
        ears.Game.Seconds(1.2f);
        int told = 0;
        Audio.OnMusicStatusChanged += _ => told++;
        Audio.MuteMusic(true);
        Audio.MuteMusic(true);
        ears.Game.Seconds(0.5f);
        Assert.InRange(ears.Level(400, ears.Now - 0.2f, ears.Now), 0, 0.001f);
        Audio.MuteMusic(false);
        ears.Game.Seconds(0.5f);
        Assert.InRange(ears.Level(400, ears.Now - 0.2f, ears.Now), 0.095f, 0.105f);
        Assert.Equal(2, told);
    }

    [Fact]
    public void Gone_is_gone()
    {
        int ends = 0;
        Audio.VOSFXComplete = () => ends++;
        EngineObject.DestroyNow(Audio.Node);
        Assert.Equal(1, ends);
        Assert.True(AudioManager.IsInstanceNull);
        Assert.Null(AudioManager.Instance);
        Assert.Null(Node.Named("AudioManager"));
    }

    [Fact]
    public void A_long_piece_starts_within_a_frame()
    {
        Resources.Load<Sound>("Audio/Music/VlM_Jingle_Play");                              // the code is warm
        long before = GC.GetAllocatedBytesForCurrentThread();
        Audio.PlayMusic("VlM_Music_MM", false);
        ears.Game.Frame();
        Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - before, 0, 2_000_000);        // the packed file; unpacked here it would be many times that
        ears.Game.Until(() => ears.Now > 0.5f && ears.LargestStep(ears.Now - 0.2f, ears.Now) > 0);
    }
}
