namespace Engine;

/// <summary>Gives the mixer any range of a sound as stereo, decoding on the way. Call it under the mixer's lock.</summary>
internal sealed class SampleReader : IDisposable
{
    const int Overlap = 4;                                                                // frames of the last range that the next one starts with
    static readonly Stack<VorbisDecoder> decoderPool = [];

    readonly float[] tail = new float[Overlap * 2];
    Sound sound = null!;
    MixReader? mix;
    VorbisDecoder? decoder;
    long next;
    bool isBroken;

    public void Open(Sound newSound)
    {
        sound = newSound;
        mix = newSound.Parts.Length > 0 ? new(newSound) : null;
        (next, isBroken) = (0, false);
        Array.Clear(tail);
    }

    /// <summary>Writes stereo frames, at least four, starting with `from`. Beyond the ends there is silence, or the other end of a loop.</summary>
    public void Read(long from, int frames, Span<float> into, bool loops)
    {
        long length = sound.SampleCount, overlap = next - from;
        if (loops && overlap > Overlap) overlap -= length;
        int i = overlap is > 0 and <= Overlap ? (int)overlap : 0;
        tail.AsSpan((Overlap - i) * 2).CopyTo(into);
        while (i < frames)
        {
            long at = from + i;
            if (loops) at = (at % length + length) % length;
            var rest = into[(i * 2)..(frames * 2)];
            if (at >= 0 && at < length) i += ReadChunk(at, rest[..(int)Math.Min(rest.Length, (length - at) * 2)]);
            else
            {
                rest[..2].Clear();
                i++;
            }
        }
        into.Slice((frames - Overlap) * 2, Overlap * 2).CopyTo(tail);
        next = from + frames;
    }

    // Returns how many frames were available at once.
    int ReadChunk(long at, Span<float> into)
    {
        if (sound.Pcm is { } pcm) return ReadPcm(pcm, (int)at, into);
        if (mix != null) return mix.Read(at, into);
        if (!isBroken) Decode(at);
        if (isBroken)
        {
            into.Clear();
            return into.Length / 2;
        }
        int from = (int)(at - decoder!.FirstFrame);
        ReadOnlySpan<float> left = decoder.Left[from..], right = decoder.Right[from..];
        int count = Math.Min(left.Length, into.Length / 2);
        for (int i = 0; i < count; i++) (into[i * 2], into[i * 2 + 1]) = (left[i], right[i]);
        return count;
    }

    int ReadPcm(short[] pcm, int at, Span<float> into)
    {
        const float scale = 1f / short.MaxValue;
        if (sound.Channels == 1)
            for (int i = 0; i < into.Length; i++) into[i] = pcm[at + i / 2] * scale;
        else
            for (int i = 0; i < into.Length; i++) into[i] = pcm[at * 2 + i] * scale;
        return into.Length / 2;
    }

    // A damaged file falls silent; it must not end the mixing thread.
    void Decode(long at)
    {
        try
        {
            if (decoder == null)
            {
                decoder = decoderPool.Count > 0 ? decoderPool.Pop() : new();
                sound.Open(decoder);
            }
            decoder.Seek(at);
        }
        catch (Exception error)
        {
            isBroken = true;
            Log.Error($"Sound {sound.Name} cannot be decoded: {error.Message}");
        }
    }

    public void Dispose()
    {
        mix?.Dispose();
        decoder?.Dispose();
        if (decoder != null) decoderPool.Push(decoder);
        decoder = null;
    }
}
