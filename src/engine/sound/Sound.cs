using System.Buffers.Binary;

namespace Engine;

/// <summary>Files stay packed and are read while they play, long ones from the disk.</summary>
public sealed partial class Sound : EngineObject
{
    const int Head = 58, LongestPage = 1 << 16, Small = 1 << 14;                          // bytes
    byte[]? packed;
    string? path;

    public Sound() { }

    /// <summary>Interleaved samples from -1 to 1.</summary>
    public Sound(string name, float[] samples, int rate, int channels)
    {
        Name = name;
        (Rate, Channels, Samples) = (rate, channels, samples.Length / channels);
        Pcm = Array.ConvertAll(samples, value => (short)MathF.Round(Math.Clamp(value, -1, 1) * short.MaxValue));
    }

    public float Length => Rate > 0 ? Samples / (float)Rate : 1;
    public int Samples { get; private set; }
    public int Rate { get; private set; }
    public int Channels { get; private set; } = 1;
    internal short[]? Pcm { get; private set; }                                           // of what was never packed

    internal static Sound From(byte[] file)
    {
        var it = new Sound();
        return it.Decode(file) ? it : throw new InvalidDataException("This file is no sound");
    }

    /// <summary>Only a small file is kept in memory. Of others the ends are looked at, which tell how long the sound is.</summary>
    internal static Sound In(string path)
    {
        using var file = File.OpenHandle(path);
        long length = RandomAccess.GetLength(file);
        if (length < Small) return From(File.ReadAllBytes(path));
        Span<byte> ends = stackalloc byte[Head + (int)Math.Min(length - Head, LongestPage)];
        RandomAccess.Read(file, ends[..Head], 0);
        RandomAccess.Read(file, ends[Head..], length - ends.Length + Head);
        var it = new Sound { path = path };
        return it.Measure(ends) ? it : throw new InvalidDataException("This file is no sound");
    }

    /// <summary>A formula of the time instead of a file.</summary>
    internal static Sound Made(float seconds, Func<double, (float left, float right)> sample)
    {
        float[] samples = new float[(int)(seconds * Mixer.Rate) * 2];
        for (int i = 0; i < samples.Length; i += 2) (samples[i], samples[i + 1]) = sample(i / 2 / (double)Mixer.Rate);
        return new Sound("", samples, Mixer.Rate, 2);
    }

    /// <summary>Takes Ogg Vorbis and plain wave files.</summary>
    public bool Decode(byte[] file)
    {
        if (file.AsSpan().StartsWith("RIFF"u8)) return DecodeWave(file);
        packed = file;
        Pcm = null;
        return Measure(file);
    }

    bool Measure(ReadOnlySpan<byte> file)
    {
        int last = file.LastIndexOf("OggS"u8);
        if (last < Head || last + 14 > file.Length || !file.StartsWith("OggS"u8) || !file[28..].StartsWith("\u0001vorbis"u8)) return false;
        Channels = file[39];
        Rate = BinaryPrimitives.ReadInt32LittleEndian(file[40..]);
        Samples = (int)BinaryPrimitives.ReadInt64LittleEndian(file[(last + 6)..]);
        return Samples > 0 && Rate > 0 && Channels is 1 or 2;
    }

    internal void Open(VorbisDecoder decoder) => decoder.Open(packed, path);

    bool DecodeWave(byte[] file)
    {
        int bits = 0;
        for (int at = 12; at + 8 <= file.Length;)
        {
            int size = BinaryPrimitives.ReadInt32LittleEndian(file.AsSpan(at + 4));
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
                Pcm = new short[size / 2 / Channels * Channels];
                for (int i = 0; i < Pcm.Length; i++) Pcm[i] = BinaryPrimitives.ReadInt16LittleEndian(body[(i * 2)..]);
                Samples = Pcm.Length / Channels;
                return Samples > 0;
            }
            at += 8 + size + (size & 1);
        }
        return false;
    }
}
