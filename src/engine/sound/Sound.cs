using System.Buffers.Binary;

namespace Engine;

/// <summary>Files stay compressed and are decoded while they play, long ones from disk.</summary>
public sealed partial class Sound : EngineObject
{
    const int HeaderSize = 58, MaxPageSize = 1 << 16, SmallFileSize = 1 << 14;            // bytes
    byte[]? encoded;
    string? path;

    public Sound() { }

    /// <summary>Interleaved samples from -1 to 1. SampleCount is their number per channel.</summary>
    public Sound(string name, float[] samples, int rate, int channels)
    {
        Name = name;
        (SampleRate, Channels, SampleCount) = (rate, channels, samples.Length / channels);
        Pcm = Array.ConvertAll(samples, value => (short)MathF.Round(Math.Clamp(value, -1, 1) * short.MaxValue));
    }

    public float Length => SampleRate > 0 ? SampleCount / (float)SampleRate : 1;
    public int SampleCount { get; private set; }
    public int SampleRate { get; private set; }
    public int Channels { get; private set; } = 1;
    internal short[]? Pcm { get; private set; }                                           // only of sounds that were never compressed

    internal static Sound From(byte[] file)
    {
        var it = new Sound();
        return it.Decode(file) ? it : throw new InvalidDataException("not an Ogg Vorbis or 16-bit WAV file");
    }

    /// <summary>Keeps only small files in memory. Of others it reads both ends, which tell how long the sound is.</summary>
    internal static Sound FromFile(string path)
    {
        using var file = File.OpenHandle(path);
        long length = RandomAccess.GetLength(file);
        if (length < SmallFileSize) return From(File.ReadAllBytes(path));
        Span<byte> ends = stackalloc byte[HeaderSize + (int)Math.Min(length - HeaderSize, MaxPageSize)];
        RandomAccess.Read(file, ends[..HeaderSize], 0);
        RandomAccess.Read(file, ends[HeaderSize..], length - ends.Length + HeaderSize);
        var it = new Sound { path = path };
        return it.ReadInfo(ends) ? it : throw new InvalidDataException("not an Ogg Vorbis or 16-bit WAV file");
    }

    /// <summary>Accepts Ogg Vorbis and 16-bit wave files.</summary>
    public bool Decode(byte[] file)
    {
        if (file.AsSpan().StartsWith("RIFF"u8)) return DecodeWave(file);
        encoded = file;
        Pcm = null;
        return ReadInfo(file);
    }

    bool ReadInfo(ReadOnlySpan<byte> file)
    {
        int lastPage = file.LastIndexOf("OggS"u8);
        if (lastPage < HeaderSize || lastPage + 14 > file.Length || !file.StartsWith("OggS"u8) || !file[28..].StartsWith("\u0001vorbis"u8)) return false;
        Channels = file[39];
        SampleRate = BinaryPrimitives.ReadInt32LittleEndian(file[40..]);
        SampleCount = (int)BinaryPrimitives.ReadInt64LittleEndian(file[(lastPage + 6)..]);
        return SampleCount > 0 && SampleRate > 0 && Channels is 1 or 2;
    }

    internal void Open(VorbisDecoder decoder) => decoder.Open(encoded, path);

    bool DecodeWave(byte[] file)
    {
        int bits = 0;
        for (int offset = 12; offset + 8 <= file.Length;)
        {
            int size = BinaryPrimitives.ReadInt32LittleEndian(file.AsSpan(offset + 4));
            var body = file.AsSpan(offset + 8);
            if (size < 0 || size > body.Length) size = body.Length;
            if (file.AsSpan(offset, 4).SequenceEqual("fmt "u8) && size >= 16)
            {
                Channels = BinaryPrimitives.ReadInt16LittleEndian(body[2..]);
                SampleRate = BinaryPrimitives.ReadInt32LittleEndian(body[4..]);
                bits = BinaryPrimitives.ReadInt16LittleEndian(body[14..]);
            }
            else if (file.AsSpan(offset, 4).SequenceEqual("data"u8))
            {
                if (bits != 16 || Channels is not (1 or 2) || SampleRate <= 0) return false;
                Pcm = new short[size / 2 / Channels * Channels];
                for (int i = 0; i < Pcm.Length; i++) Pcm[i] = BinaryPrimitives.ReadInt16LittleEndian(body[(i * 2)..]);
                SampleCount = Pcm.Length / Channels;
                return SampleCount > 0;
            }
            offset += 8 + size + (size & 1);
        }
        return false;
    }
}
