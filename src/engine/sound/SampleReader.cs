namespace Engine;

/// <summary>Hands the mixer any stretch of a sound as stereo; what is packed is unpacked on the way. To be used under the mixer's lock.</summary>
internal sealed class SampleReader : IDisposable
{
    const int Again = 4;                                                                  // frames of the last stretch that the next one begins with
    static readonly Stack<VorbisDecoder> resting = [];

    readonly float[] latest = new float[Again * 2];
    Sound sound = null!;
    MixReader? mix;
    VorbisDecoder? decoder;
    long next;
    bool isBroken;

    public void Open(Sound it)
    {
        sound = it;
        mix = it.Parts.Length > 0 ? new(it) : null;
        (next, isBroken) = (0, false);
        Array.Clear(latest);
    }

    /// <summary>Writes stereo frames from `from` on, at least four. Beyond the ends there is silence, or the other end of a loop.</summary>
    public void Read(long from, int frames, Span<float> into, bool loops)
    {
        long length = sound.Samples, known = next - from;
        if (loops && known > Again) known -= length;
        int i = known is > 0 and <= Again ? (int)known : 0;
        latest.AsSpan((Again - i) * 2).CopyTo(into);
        while (i < frames)
        {
            long at = from + i;
            if (loops) at = (at % length + length) % length;
            var rest = into[(i * 2)..(frames * 2)];
            if (at >= 0 && at < length) i += Take(at, rest[..(int)Math.Min(rest.Length, (length - at) * 2)]);
            else
            {
                rest[..2].Clear();
                i++;
            }
        }
        into.Slice((frames - Again) * 2, Again * 2).CopyTo(latest);
        next = from + frames;
    }

    // Tells how many frames came at once.
    int Take(long at, Span<float> into)
    {
        if (sound.Pcm is { } pcm) return FromPcm(pcm, (int)at, into);
        if (mix != null) return mix.Read(at, into);
        if (!isBroken) Unpack(at);
        if (isBroken)
        {
            into.Clear();
            return into.Length / 2;
        }
        int from = (int)(at - decoder!.First);
        ReadOnlySpan<float> left = decoder.Left[from..], right = decoder.Right[from..];
        int count = Math.Min(left.Length, into.Length / 2);
        for (int i = 0; i < count; i++) (into[i * 2], into[i * 2 + 1]) = (left[i], right[i]);
        return count;
    }

    int FromPcm(short[] pcm, int at, Span<float> into)
    {
        const float scale = 1f / short.MaxValue;
        if (sound.Channels == 1)
            for (int i = 0; i < into.Length; i++) into[i] = pcm[at + i / 2] * scale;
        else
            for (int i = 0; i < into.Length; i++) into[i] = pcm[at * 2 + i] * scale;
        return into.Length / 2;
    }

    // A damaged file falls silent; it must not end the mixing thread.
    void Unpack(long at)
    {
        try
        {
            if (decoder == null)
            {
                decoder = resting.Count > 0 ? resting.Pop() : new();
                sound.Open(decoder);
            }
            decoder.GoTo(at);
        }
        catch (Exception error)
        {
            isBroken = true;
            Log.Error($"Sound {sound.Name} cannot be read: {error.Message}");
        }
    }

    public void Dispose()
    {
        mix?.Dispose();
        decoder?.Dispose();
        if (decoder != null) resting.Push(decoder);
        decoder = null;
    }
}
