using System.Runtime.InteropServices;
using OggVorbisEncoder;

namespace Engine;

/// <summary>Writes sounds: quickly as plain waves, or small as Ogg Vorbis.</summary>
internal static class SoundFile
{
    const float Quality = 0.5f;
    const int Block = 4096, Swallowed = 1024;        // samples at the beginning that nobody hears again

    public static byte[] Wave(Sound it)
    {
        short[] samples = it.Pcm ?? [];
        int size = samples.Length * 2;
        using var file = new MemoryStream(44 + size);
        using var to = new BinaryWriter(file);
        BeginWave(to, it.Channels, it.Rate, size);
        to.Write(MemoryMarshal.AsBytes(samples.AsSpan()));
        return file.ToArray();
    }

    /// <summary>What stands before so many bytes of samples.</summary>
    public static void BeginWave(BinaryWriter to, int channels, int rate, int size)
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

    public static byte[] Ogg(Sound it)
    {
        short[] samples = it.Pcm ?? [];
        var info = VorbisInfo.InitVariableBitRate(it.Channels, it.Rate, Quality);
        var stream = new OggStream(1);
        stream.PacketIn(HeaderPacketBuilder.BuildInfoPacket(info));
        stream.PacketIn(HeaderPacketBuilder.BuildCommentsPacket(new Comments()));
        stream.PacketIn(HeaderPacketBuilder.BuildBooksPacket(info));
        using var file = new MemoryStream();
        Flush(true);

        var state = ProcessingState.Create(info);
        float[][] block = [.. Enumerable.Range(0, it.Channels).Select(_ => new float[Block])];
        int frames = samples.Length / it.Channels;
        float[][] silence = new float[it.Channels][];
        Array.Fill(silence, new float[Swallowed]);
        state.WriteData(silence, Swallowed);
        for (int at = 0; at < frames; at += Block)
        {
            int n = Math.Min(Block, frames - at);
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
