using OggVorbisEncoder;

namespace Velmora.Tests.Engine;

/// Compresses sounds as Ogg Vorbis.
static class SoundEncoder
{
    const float Quality = 0.5f;
    const int BlockSize = 4096, PrimingSamples = 1024;  // samples; the codec drops the first ones, so silence goes in front

    public static byte[] EncodeOgg(Sound sound)
    {
        short[] samples = sound.Pcm ?? [];
        var info = VorbisInfo.InitVariableBitRate(sound.Channels, sound.SampleRate, Quality);
        var stream = new OggStream(1);
        stream.PacketIn(HeaderPacketBuilder.BuildInfoPacket(info));
        stream.PacketIn(HeaderPacketBuilder.BuildCommentsPacket(new Comments()));
        stream.PacketIn(HeaderPacketBuilder.BuildBooksPacket(info));
        using var file = new MemoryStream();
        Flush(true);

        var state = ProcessingState.Create(info);
        float[][] block = [.. Enumerable.Range(0, sound.Channels).Select(_ => new float[BlockSize])];
        int frames = samples.Length / sound.Channels;
        float[][] silence = new float[sound.Channels][];
        Array.Fill(silence, new float[PrimingSamples]);
        state.WriteData(silence, PrimingSamples);
        for (int at = 0; at < frames; at += BlockSize)
        {
            int n = Math.Min(BlockSize, frames - at);
            for (int c = 0; c < sound.Channels; c++)
                for (int i = 0; i < n; i++) block[c][i] = samples[(at + i) * sound.Channels + c] / 32768f;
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
