using System.Runtime.InteropServices;
using OggVorbisEncoder;

namespace Engine;

/// <summary>Encodes sounds: quickly as wave files, or small as Ogg Vorbis.</summary>
internal static class SoundEncoder
{
    const float Quality = 0.5f;
    const int BlockSize = 4096, PrimingSamples = 1024;  // samples; the silence at the start is never heard

    public static byte[] EncodeWave(Sound it)
    {
        short[] samples = it.Pcm ?? [];
        int size = samples.Length * 2;
        using var file = new MemoryStream(44 + size);
        using var to = new BinaryWriter(file);
        WriteWaveHeader(to, it.Channels, it.SampleRate, size);
        to.Write(MemoryMarshal.AsBytes(samples.AsSpan()));
        return file.ToArray();
    }

    /// <summary>Writes the header for this many bytes of samples.</summary>
    public static void WriteWaveHeader(BinaryWriter to, int channels, int rate, int size)
    {
        to.Write("RIFF"u8);
        to.Write(36 + size);
        to.Write("WAVEfmt "u8);
        to.Write(16);
        to.Write((short)1);
        to.Write((short)channels);
        to.Write(rate);
        to.Write(rate * channels * 2);
        to.Write((short)(channels * 2));
        to.Write((short)16);
        to.Write("data"u8);
        to.Write(size);
    }

    public static byte[] EncodeOgg(Sound it)
    {
        short[] samples = it.Pcm ?? [];
        var info = VorbisInfo.InitVariableBitRate(it.Channels, it.SampleRate, Quality);
        var stream = new OggStream(1);
        stream.PacketIn(HeaderPacketBuilder.BuildInfoPacket(info));
        stream.PacketIn(HeaderPacketBuilder.BuildCommentsPacket(new Comments()));
        stream.PacketIn(HeaderPacketBuilder.BuildBooksPacket(info));
        using var file = new MemoryStream();
        Flush(true);

        var state = ProcessingState.Create(info);
        float[][] block = [.. Enumerable.Range(0, it.Channels).Select(_ => new float[BlockSize])];
        int frames = samples.Length / it.Channels;
        float[][] silence = new float[it.Channels][];
        Array.Fill(silence, new float[PrimingSamples]);
        state.WriteData(silence, PrimingSamples);
        for (int at = 0; at < frames; at += BlockSize)
        {
            int n = Math.Min(BlockSize, frames - at);
            for (int c = 0; c < it.Channels; c++)
                for (int i = 0; i < n; i++) block[c][i] = samples[(at + i) * it.Channels + c] / 32768f;
            state.WriteData(block, n);
            Drain();
        }
        state.WriteEndOfStream();
        Drain();
        Flush(true);
        return file.ToArray();

        void Drain()
        {
            while (!stream.Finished && state.PacketOut(out var packet))
            {
                stream.PacketIn(packet);
                Flush(false);
            }
        }

        void Flush(bool all)
        {
            while (stream.PageOut(out var page, all))
            {
                file.Write(page.Header);
                file.Write(page.Body);
            }
        }
    }
}
