using System.Buffers.Binary;
using NVorbis;

namespace Engine;

/// <summary>Short sounds are decoded into 16-bit samples, long ones stay packed and are read while they play.</summary>
public sealed partial class Sound : EngineObject
{
    const float LongestWhole = 5, LongestAhead = 1.5f;                                    // seconds; the second: decoded before anybody plays them
    short[]? pcm;
    byte[]? packed;
    string? path;                                                                         // of its file, which brings back what has left the memory
    System.Threading.Tasks.Task? decoding;
    long heard;

    public Sound() { }

    /// <summary>Interleaved samples from -1 to 1.</summary>
    public Sound(string name, float[] samples, int rate, int channels)
    {
        Name = name;
        (Rate, Channels, Samples) = (rate, channels, samples.Length / channels);
        pcm = Array.ConvertAll(samples, value => (short)MathF.Round(Math.Clamp(value, -1, 1) * short.MaxValue));
    }

    public float Length => Rate > 0 ? Samples / (float)Rate : 1;
    public int Samples { get; private set; }
    public int Rate { get; private set; }
    public int Channels { get; private set; } = 1;

    internal static Sound From(byte[] file, string? path = null)
    {
        var it = new Sound { path = path };
        if (!it.Decode(file)) throw new InvalidDataException("This file is no sound");
        return it;
    }

    /// <summary>A formula of the time instead of a file.</summary>
    internal static Sound Made(float seconds, Func<double, (float left, float right)> sample)
    {
        var samples = new float[(int)(seconds * Mixer.Rate) * 2];
        for (var i = 0; i < samples.Length; i += 2) (samples[i], samples[i + 1]) = sample(i / 2 / (double)Mixer.Rate);
        return new Sound("", samples, Mixer.Rate, 2);
    }

    internal bool IsReady
    {
        get
        {
            if (pcm != null) return true;
            if (packed == null && path == null) return false;
            if (Length > LongestWhole) return true;
            decoding ??= Workers.Watch(System.Threading.Tasks.Task.Run(Unpack));
            return false;
        }
    }

    internal short[]? Pcm
    {
        get
        {
            heard = Environment.TickCount64;
            return pcm;
        }
    }

    /// <summary>Who has not been heard for so many seconds does without samples until the next time.</summary>
    internal void Rest(double patience)
    {
        if (path != null && pcm != null && Environment.TickCount64 - heard > patience * 1000) (pcm, decoding) = (null, null);
    }

    /// <summary>Takes Ogg Vorbis and plain wave files. The length is known at once, samples of short sounds follow from a worker.</summary>
    public bool Decode(byte[] file)
    {
        try
        {
            if (file.AsSpan().StartsWith("RIFF"u8)) return DecodeWave(file);
            (Rate, Channels, Samples) = Measure(file);
            if (Samples <= 0 || Rate <= 0 || Channels is not (1 or 2)) return false;
            packed = path == null ? file : null;
            pcm = null;
            decoding = null;
            if (Speaker.HasDevice && Length <= LongestAhead) _ = IsReady;                 // where nobody listens no samples are needed
            return true;
        }
        catch (Exception error) when (error is ArgumentException or IndexOutOfRangeException)
        {
            return false;
        }
    }

    // Opening a decoder takes the time of a frame; the first and the last page alone tell how long it is.
    static (int rate, int channels, int samples) Measure(ReadOnlySpan<byte> file)
    {
        var last = file.LastIndexOf("OggS"u8);
        if (!file.StartsWith("OggS"u8) || last <= 0 || last + 14 > file.Length) return default;
        var head = file[(27 + file[26])..];
        if (!head.StartsWith("\u0001vorbis"u8)) return default;
        return (BinaryPrimitives.ReadInt32LittleEndian(head[12..]), head[11], (int)BinaryPrimitives.ReadInt64LittleEndian(file[(last + 6)..]));
    }

    internal static VorbisReader Open(byte[] file) => new(new MemoryStream(file, writable: false)) { ClipSamples = true };
    internal VorbisReader Open() => Open(packed ?? File.ReadAllBytes(path!));

    /// <summary>For those who need the samples now: tests and bakers.</summary>
    internal void WaitUntilReady()
    {
        if (!IsReady) decoding?.Wait();
    }

    void Unpack()
    {
        var samples = new short[Samples * Channels];
        var block = new float[8192];
        var at = 0;
        try
        {
            using var reader = Open();
            int read;
            while (at < samples.Length && (read = reader.ReadSamples(block, 0, Math.Min(block.Length, samples.Length - at))) > 0)
                for (var i = 0; i < read; i++) samples[at++] = (short)(block[i] * short.MaxValue);
        }
        catch (Exception error)
        {
            Messages.Post(() => Log.Error($"Sound {Name} breaks off: {error.Message}"));
        }
        heard = Environment.TickCount64;
        pcm = samples;
        packed = null;
    }

    bool DecodeWave(byte[] file)
    {
        int bits = 0;
        for (var at = 12; at + 8 <= file.Length;)
        {
            var size = BinaryPrimitives.ReadInt32LittleEndian(file.AsSpan(at + 4));
            var body = file.AsSpan(at + 8);
            if (size < 0 || size > body.Length) size = body.Length;
            if (file.AsSpan(at, 4).SequenceEqual("fmt "u8) && size >= 16)
            {
                Channels = BinaryPrimitives.ReadInt16LittleEndian(body[2..]);
                Rate = BinaryPrimitives.ReadInt32LittleEndian(body[4..]);
                bits = BinaryPrimitives.ReadInt16LittleEndian(body[14..]);
            }
            else if (file.AsSpan(at, 4).SequenceEqual("data"u8))
            {
                if (bits != 16 || Channels is not (1 or 2) || Rate <= 0) return false;
                pcm = new short[size / 2 / Channels * Channels];
                for (var i = 0; i < pcm.Length; i++) pcm[i] = BinaryPrimitives.ReadInt16LittleEndian(body[(i * 2)..]);
                Samples = pcm.Length / Channels;
                path = null;
                return Samples > 0;
            }
            at += 8 + size + (size & 1);
        }
        return false;
    }
}
