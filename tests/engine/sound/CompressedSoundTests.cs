using System.Buffers.Binary;

namespace Velmora.Tests.Engine;

public sealed class CompressedSoundTests : IDisposable
{
    const int Rate = 48000;
    readonly Headless game = Headless.Start();

    public void Dispose() => game.Dispose();

    static string SongPath => Path.Combine(AppContext.BaseDirectory, "content/Audio/Music/VlM_Music_IG_HigherDyn.ogg");

    internal static float[] Decode(Sound sound, int from = 0, int frames = 0)
    {
        float[] all = new float[(frames > 0 ? frames : sound.SampleCount) * 2];
        using var reader = new SampleReader();
        reader.Open(sound);
        reader.Read(from, all.Length / 2, all, loops: false);
        return all;
    }

    // A tone with beats, so that there are long and short blocks. The right channel is softer and higher.
    static Sound Beats(int channels, float seconds)
    {
        float[] samples = new float[(int)(seconds * Rate) * channels];
        for (int i = 0; i < samples.Length; i++)
        {
            int frame = i / channels, channel = i % channels;
            samples[i] = (channel == 0 ? 0.5f : 0.2f) * MathF.Sin(frame * (channel == 0 ? 0.04f : 0.11f)) * MathF.Exp(-frame % 9000 / 1500f);
        }
        return new("Beats", samples, Rate, channels);
    }

    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    public void Sounds_survive_compression(int channels)
    {
        var original = Beats(channels, 1.234f);
        var compressed = Sound.From(SoundEncoder.EncodeOgg(original));
        Assert.Equal((original.SampleCount, original.SampleRate, original.Channels), (compressed.SampleCount, compressed.SampleRate, compressed.Channels));
        float[] before = Decode(original), after = Decode(compressed);
        for (int channel = 0; channel < 2; channel++)
        {
            double signal = 0, error = 0;
            for (int i = channel; i < before.Length; i += 2) (signal, error) = (signal + before[i] * before[i], error + Math.Pow(before[i] - after[i], 2));
            Assert.InRange(error / signal, 0, 0.002);
        }
    }

    /// Otherwise, layers of music would drift apart.
    [Fact]
    public void Seeking_is_exact_to_the_frame()
    {
        var sound = Sound.FromFile(SongPath);
        float[] whole = Decode(sound);
        var random = new Random(1);
        for (int i = 0; i < 200; i++)
        {
            int from = i switch { 0 => sound.SampleCount - 4, 1 => 1, _ => random.Next(sound.SampleCount - 3000) };
            int frames = i < 2 ? 4 : 3000;
            Assert.Equal(whole[(from * 2)..((from + frames) * 2)], Decode(sound, from, frames));
        }
    }

    [Fact]
    public void Reading_and_restarting_allocate_nothing()
    {
        var sound = Sound.From(SoundEncoder.EncodeOgg(Beats(2, 2)));
        float[] into = new float[1000];
        using var reader = new SampleReader();
        long before = 0;
        for (int round = 0; round < 4; round++)
        {
            if (round == 2) before = GC.GetAllocatedBytesForCurrentThread();
            reader.Open(sound);
            for (int at = 0; at < sound.SampleCount * 3; at += 480) reader.Read(at % sound.SampleCount - 1, 483, into, loops: true);
            reader.Dispose();
        }
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
    }

    /// Whatever a file contains: decoding ends, all samples are finite, and the log has at most one line about it.
    [Fact]
    public void Corrupt_files_are_silent_from_the_damage_on()
    {
        byte[] whole = SoundEncoder.EncodeOgg(Beats(2, 0.3f));
        var random = new Random(1);
        int silent = 0;
        for (int i = 0; i < 4000; i++)
        {
            byte[] file = whole.ToArray();
            for (int k = random.Next(1, 4); k > 0; k--) file[random.Next(28, file.Length)] ^= (byte)(1 << random.Next(8));
            if (i % 4 == 0) file = file[..random.Next(file.Length)];
            if (i % 4 != 1) FixChecksums(file);                                           // otherwise the checksums alone would reject everything
            var sound = new Sound { Name = $"Spoilt {i}" };
            if (!sound.Decode(file)) continue;
            int errorsBefore = game.Errors.Count;
            float[] decoded = Decode(sound, 0, Math.Min(sound.SampleCount, Rate));
            Assert.All(decoded, value => Assert.True(float.IsFinite(value)));
            game.Frame();
            Assert.InRange(game.Errors.Count - errorsBefore, 0, 1);
            if (game.Errors.Count > errorsBefore) silent++;
            else Assert.NotEqual(1, i % 4);
        }
        Assert.InRange(silent, 1000, 4000);
    }

    /// An error on the mixing thread would end the program.
    [Fact]
    public void Random_commands_to_many_voices_never_stop_the_mixer()
    {
        var random = new Random(1);
        List<Sound> sounds = [Sound.FromFile(SongPath)];
        foreach (int frames in (int[])[1, 3, 100, 481, 30000])
        {
            sounds.Add(new("Plain", new float[frames], 11025, 1));
            sounds.Add(Sound.From(SoundEncoder.EncodeOgg(Beats(2, frames / (float)Rate))));
        }
        sounds.Add(Sound.Mix("Film", 1.5f, (sounds[0], 0, 1), (sounds[^1], 1.2f, 0.4f), (sounds[2], 1.49f, 1)));
        SoundSource[] sources = [.. Enumerable.Range(0, 60).Select(_ => new Node("Source").Add<SoundSource>())];
        float[] values = [0, 0.01f, 1, 1, 1.0001f, 3.99f, 7, -1, float.NaN, float.PositiveInfinity];
        float[] block = new float[Mixer.BlockSize * 2];
        for (int step = 0; step < 6000; step++)
        {
            var source = sources[random.Next(sources.Length)];
            var sound = sounds[random.Next(sounds.Count)];
            switch (random.Next(15))
            {
                case 0: source.Sound = sound; goto case 1;
                case 1: source.Play(); break;
                case 2: source.Pause(); break;
                case 3: source.Resume(); break;
                case 4: source.Stop(); break;
                case 5: source.Pitch = values[random.Next(values.Length)]; break;
                case 6: source.Volume = values[random.Next(values.Length)]; break;
                case 7: source.Position = values[random.Next(values.Length)]; break;
                case 8: source.Loops = !source.Loops; break;
                case 9: source.PlayOverlapping(sound, random.NextSingle()); break;
                case 10: source.SamplePosition = sound.SampleCount - random.Next(4); break;
                case 11:
                    source.PlayAt(Mixer.Clock / (double)Rate + random.NextDouble() * 0.1);
                    source.StopAt(Mixer.Clock / (double)Rate + random.NextDouble() * 0.2);
                    break;
                default:
                    Mixer.Mix(block);
                    Assert.DoesNotContain(block, value => !float.IsFinite(value));
                    break;
            }
        }
        Assert.Empty(game.Errors);
    }

    // Gives each page a valid checksum.
    static void FixChecksums(byte[] file)
    {
        for (int at = 0, size; at + 27 < file.Length && at + 27 + file[at + 26] < file.Length; at += size)
        {
            size = 27 + file[at + 26];
            foreach (byte part in file.AsSpan(at + 27, file[at + 26])) size += part;
            if (at + size > file.Length) return;
            file.AsSpan(at + 22, 4).Clear();
            uint sum = 0;
            foreach (byte value in file.AsSpan(at, size))
            {
                sum ^= (uint)value << 24;
                for (int i = 0; i < 8; i++) sum = sum << 1 ^ (sum >> 31) * 0x04c11db7;
            }
            BinaryPrimitives.WriteUInt32LittleEndian(file.AsSpan(at + 22), sum);
        }
    }
}
