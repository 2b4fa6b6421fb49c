namespace Velmora.Tests.Engine;

// Checks the mixer's output, not flags.
public sealed class MixerTests : IDisposable
{
    const int Rate = 48000;
    readonly Headless game = Headless.Start();
    readonly List<float> output = [];

    public MixerTests() => AudioOutput.OnMixed = block =>
    {
        for (int i = 0; i < block.Length; i += 2) output.Add(block[i]);
    };

    public void Dispose() => game.Dispose();

    static Sound Tone(double frequency, float seconds, float amplitude = 0.5f)
    {
        float[] samples = new float[(int)(seconds * Rate)];
        for (int i = 0; i < samples.Length; i++) samples[i] = amplitude * (float)Math.Sin(Math.Tau * frequency * i / Rate);
        return new Sound("Tone", samples, Rate, 1);
    }

    static SoundSource Play(Sound sound, Action<SoundSource>? configure = null)
    {
        var source = new Node("Source").Add<SoundSource>();
        source.Sound = sound;
        configure?.Invoke(source);
        source.Play();
        return source;
    }

    float Peak(float from, float to) => output.Skip((int)(from * Rate)).Take((int)((to - from) * Rate)).Max(MathF.Abs);

    [Fact]
    public void A_loop_has_no_seam()
    {
        Play(Tone(480, 0.1f), source => source.Loops = true);
        game.Seconds(1);
        float largest = output.Skip(1000).Zip(output.Skip(1001), (a, b) => MathF.Abs(a - b)).Max();
        Assert.InRange(largest, 0.01f, 0.5f * MathF.Tau * 480 / Rate * 1.05f);
        Assert.InRange(Peak(0.9f, 0.95f), 0.49f, 0.51f);
    }

    /// In the middle of a sound, behind a filter that is switched and changed, and where one ambience takes over from another.
    [Theory]
    [InlineData(false, false), InlineData(true, false), InlineData(false, true)]
    public void Fades_do_not_click(bool isFiltered, bool isAmbience)
    {
        Sound Flat(float level, int length) => new("Flat", Enumerable.Repeat(level, length).ToArray(), Rate, 1);
        var source = new Node("Source");
        var lowPass = source.Add<LowPass>();
        lowPass.Enabled = false;
        var first = source.Add<SoundSource>();
        (first.Sound, first.Bus, first.SamplePosition) = (Flat(0.4f, isAmbience ? Rate / 2 : Rate), isAmbience ? Bus.Ambience : Bus.Music, isAmbience ? 0 : 1000);
        first.Play();
        if (isAmbience)
        {
            var next = new Node("Then").Add<SoundSource>();
            (next.Sound, next.Bus, next.Loops) = (Flat(-0.4f, Rate), Bus.Ambience, true);
            next.PlayAt(0.5);
        }
        for (int i = 0; i < 6; i++)
        {
            game.Seconds(0.14f);
            (lowPass.Enabled, lowPass.Cutoff) = (isFiltered && i % 3 < 2, 6000 - 1000 * i);
        }
        Assert.InRange(Peak(0.1f, 0.3f), 0.39f, 0.41f);
        Assert.InRange(output.Zip(output.Skip(1), (a, b) => MathF.Abs(a - b)).Max(), 0, 0.01f);
    }

    /// Hooves do this when they join the beat of the music.
    [Fact]
    public void Seeking_in_a_loop_before_it_is_audible_does_not_click()
    {
        Play(new("Flat", [.. Enumerable.Repeat(0.4f, Rate)], Rate, 1), source => source.Loops = true).SamplePosition = 1000;
        game.Seconds(0.2f);
        Assert.InRange(Peak(0.1f, 0.2f), 0.39f, 0.41f);
        Assert.InRange(output.Zip(output.Skip(1), (a, b) => MathF.Abs(a - b)).Max(), 0, 0.01f);
    }

    [Fact]
    public void A_pause_does_not_click()
    {
        var source = Play(new("Flat", [.. Enumerable.Repeat(0.4f, Rate)], Rate, 1), source => source.Loops = true);
        for (int i = 0; i < 4; i++)
        {
            game.Seconds(0.1f);
            source.Pause();
            game.Seconds(0.1f);
            source.Resume();
        }
        Assert.InRange(output.Zip(output.Skip(1), (a, b) => MathF.Abs(a - b)).Max(), 0, 0.01f);
    }

    [Fact]
    public void A_loop_takes_over_from_its_intro_without_a_dip()
    {
        Sound flat = new("Flat", [.. Enumerable.Repeat(0.4f, Rate / 4)], Rate, 1);
        SoundSource first = new Node("First").Add<SoundSource>(), loop = new Node("Loop").Add<SoundSource>();
        (first.Sound, loop.Sound, loop.Loops) = (flat, flat, true);
        first.PlayAt(0.1);
        loop.PlayAt(0.34);                                                                // fades in while the first one fades out
        game.Seconds(0.6f);
        Assert.InRange(output.Skip(Rate / 5).Take(Rate / 4).Min(), 0.39f, 0.41f);
    }

    [Fact]
    public void Starts_and_ends_are_exact_to_the_sample()
    {
        var source = new Node("Source").Add<SoundSource>();
        source.Sound = new Sound("Step", Enumerable.Repeat(0.5f, Rate).ToArray(), Rate, 1);
        source.PlayAt(10001.0 / Rate);
        source.StopAt(20007.0 / Rate);
        Assert.True(source.IsPlaying);
        game.Seconds(1);

        int first = output.FindIndex(value => value > 0.1f);
        Assert.Equal(10001 + 480, first);                                                 // the limiter looks one block ahead
        Assert.Equal(20007 - 10001, output.Count(value => value > 0.1f));
        Assert.False(source.IsPlaying);
    }

    [Fact]
    public void The_position_stays_during_a_pause_and_resets_at_the_end()
    {
        var source = Play(Tone(200, 0.5f));
        game.Seconds(0.2f);
        source.Pause();
        float position = source.Position;
        game.Seconds(0.3f);
        Assert.InRange(position, 0.15f, 0.25f);
        Assert.Equal(position, source.Position);
        Assert.False(source.IsPlaying);

        source.Play();
        game.Seconds(0.2f);
        Assert.True(source.IsPlaying);
        game.Seconds(0.3f);
        Assert.False(source.IsPlaying);
        Assert.Equal(0, source.Position);
    }

    [Fact]
    public void Forty_effects_at_once_do_not_clip()
    {
        var source = Play(Tone(300, 1));
        for (int i = 0; i < 40; i++) source.PlayOverlapping(Tone(300 + i * 10, 1));
        game.Seconds(1.2f);
        Assert.InRange(Peak(0, 1), 0.7f, 0.9f);
    }

    [Fact]
    public void Music_ducks_under_speech()
    {
        Play(Tone(400, 3), source => source.Bus = Bus.Music);
        game.Seconds(0.5f);
        Play(Tone(100, 1, amplitude: 0.001f), source => source.Bus = Bus.Voice);
        game.Seconds(2.5f);
        Assert.InRange(Peak(0.3f, 0.5f), 0.49f, 0.51f);
        Assert.InRange(Peak(0.8f, 1.7f), 0.08f, 0.13f);
        Assert.InRange(Peak(2.6f, 2.9f), 0.49f, 0.51f);
    }

    [Fact]
    public void Music_ducks_briefly_under_each_hoofbeat()
    {
        Play(Tone(400, 2), source => source.Bus = Bus.Music);
        game.Seconds(0.5f);
        Play(Tone(100, 0.03f));
        game.Seconds(1);
        Assert.InRange(Peak(0.55f, 0.56f), 0.38f, 0.45f);
        Assert.InRange(Peak(0.8f, 1), 0.49f, 0.51f);
    }

    [Fact]
    public void A_low_pass_keeps_low_and_removes_high_frequencies()
    {
        var node = new Node("Source");
        var source = node.Add<SoundSource>();
        node.Add<LowPass>().Cutoff = 500;
        foreach (var (frequency, min, max) in new[] { (100, 0.45f, 0.55f), (5000, 0, 0.02f) })
        {
            output.Clear();
            source.Sound = Tone(frequency, 0.5f);
            source.Play();
            game.Seconds(0.4f);
            Assert.InRange(Peak(0.2f, 0.3f), min, max);
        }
    }

    [Theory]
    [InlineData("VlM_Music_IG_LowerDyn", 8)]
    [InlineData("VlM_Music_IG_Jungle", 32)]
    [InlineData("VlM_Music_IG_EverbloomWoods", 32)]
    public void Compressed_music_loops_at_its_exact_length(string name, int bars)
    {
        string file = Path.Combine(AppContext.BaseDirectory, "content/Audio/Music", name + ".ogg");
        var sound = new Sound();
        Assert.True(sound.Decode(File.ReadAllBytes(file)));
        int length = bars * 100800;                                                       // 2.1 s per bar
        Assert.Equal(length, sound.SampleCount);
        Play(sound, source => source.Loops = true);
        game.Seconds(2 * length / (float)Rate + 0.1f);
        int begin = output.FindIndex(value => MathF.Abs(value) > 0.001f) + Rate / 10;
        for (int i = begin; i + length < output.Count; i += 97) Assert.Equal(output[i], output[i + length], 0.001f);
    }

    [Theory]
    [InlineData(4801)]
    [InlineData(100799)]
    public void A_music_layer_starts_at_its_exact_position(int position)
    {
        string file = Path.Combine(AppContext.BaseDirectory, "content/Audio/Music/VlM_Music_IG_HigherDyn.ogg");
        var sound = Sound.FromFile(file);
        float[] Record(int from, float seconds)
        {
            output.Clear();
            var source = Play(sound, source => (source.Loops, source.SamplePosition) = (true, from));
            game.Seconds(seconds);
            float[] recorded = [.. output];
            source.Stop();
            game.Seconds(0.1f);
            return recorded;
        }
        float[] whole = Record(0, 4);
        float[] part = Record(position, 1.5f);
        Assert.InRange(part.Max(), 0.01f, 1);
        for (int i = Rate / 2; i < part.Length; i++) Assert.Equal(whole[i + position], part[i], 0.0001f);
    }

    [Fact]
    public void Stopping_or_pausing_does_not_click()
    {
        var source = Play(Tone(200, 5), source => source.Loops = true);
        foreach (Action change in new Action[] { source.Pause, source.Resume, source.Stop, source.Play, () => source.Sound = Tone(200, 1) })
        {
            game.Seconds(0.107f);
            change();
        }
        game.Seconds(0.1f);
        Assert.InRange(output.Skip(500).Zip(output.Skip(501), (a, b) => MathF.Abs(a - b)).Max(), 0.01f, 0.5f * MathF.Tau * 200 / Rate * 1.2f);
        Assert.Equal(0, Peak(output.Count / (float)Rate - 0.05f, 9));
    }

    [Fact]
    public void Broken_files_are_refused()
    {
        Assert.False(new Sound().Decode([]));
        Assert.False(new Sound().Decode("OggS but nothing behind it"u8.ToArray()));
        Assert.False(new Sound().Decode("RIFF....WAVEfmt "u8.ToArray()));
    }
}
