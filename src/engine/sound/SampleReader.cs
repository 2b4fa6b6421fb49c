using NVorbis;

namespace Engine;

/// <summary>Hands the mixer any stretch of a sound as stereo; packed sounds are decoded on the way.</summary>
internal sealed class SampleReader : IDisposable
{
    const int Window = 8192, Near = 120000, Kept = 8, Back = 16384;                       // frames
    Sound sound = null!;
    float[]? tail;                                                                        // resampling looks back there when a loop begins again
    VorbisReader? vorbis;
    float[]? window, block;
    long first;
    int count;
    bool isAtEnd, isBroken;
    System.Threading.Tasks.Task? opening;

    public void Open(Sound it)
    {
        sound = it;
        vorbis = null;
        first = 0;
        count = 0;
        isAtEnd = isBroken = false;
        opening = null;
        tail.AsSpan().Clear();
    }

    public bool IsOpening => opening is { IsCompleted: false };
    public bool IsReady => sound.Pcm != null || opening is { IsCompleted: true };

    /// <summary>Opening a long piece takes longer than a block may: a worker does it.</summary>
    public void Prepare(long from)
    {
        if (!sound.IsReady || sound.Pcm != null || opening != null) return;               // in this order: a worker may just have unpacked it
        window ??= new float[Window * 2];
        tail ??= new float[Kept * 2];
        opening = Workers.Watch(System.Threading.Tasks.Task.Run(() => TryFill(from)));
    }

    // A damaged file falls silent; it must not end the mixing thread.
    void TryFill(long at)
    {
        if (isBroken) return;
        try { Fill(at); }
        catch (Exception error)
        {
            (isBroken, count) = (true, 0);
            Messages.Post(() => Log.Error($"Sound {sound.Name} cannot be read: {error.Message}"));
        }
    }

    /// <summary>Writes stereo frames from `from` on. Beyond the ends there is silence, or the other end of a loop.</summary>
    public void Read(long from, int frames, Span<float> into, bool loops)
    {
        long length = sound.Samples;
        for (var i = 0; i < frames;)
        {
            var at = from + i;
            if (loops) at = (at % length + length) % length;
            if (at < 0 || at >= length)
            {
                into[i * 2] = into[i * 2 + 1] = 0;
                i++;
                continue;
            }
            var run = (int)Math.Min(frames - i, length - at);
            i += sound.Pcm is { } pcm ? FromPcm(pcm, at, run, into[(i * 2)..]) : FromWindow(at, run, into[(i * 2)..]);
        }
    }

    int FromPcm(short[] pcm, long at, int run, Span<float> into)
    {
        const float scale = 1f / short.MaxValue;
        if (sound.Channels == 1)
            for (var i = 0; i < run; i++) into[i * 2] = into[i * 2 + 1] = pcm[at + i] * scale;
        else
            for (var i = 0; i < run * 2; i++) into[i] = pcm[at * 2 + i] * scale;
        return run;
    }

    int FromWindow(long at, int run, Span<float> into)
    {
        window ??= new float[Window * 2];
        tail ??= new float[Kept * 2];
        if (at >= sound.Samples - Kept && (at < first || at > first + count))
        {
            run = (int)Math.Min(run, sound.Samples - at);
            tail.AsSpan((int)(at - sound.Samples + Kept) * 2, run * 2).CopyTo(into);
            return run;
        }
        if (at < first || at >= first + count) TryFill(at);
        var here = (int)Math.Min(run, first + count - at);
        if (here <= 0)
        {
            into[..(run * 2)].Clear();
            return run;
        }
        window.AsSpan((int)(at - first) * 2, here * 2).CopyTo(into);
        return here;
    }

    // Reading on keeps a few frames, since resampling looks back; any other place is looked up.
    void Fill(long at)
    {
        if (vorbis == null)
        {
            vorbis = sound.Open();
            _ = vorbis.TotalSamples;                                                      // reads where its pages lie: without that it cannot seek
            if (at is > 0 and < Near) Fill(0);                                            // music comes in within its first bar
        }
        // The decoder's own jumps miss the place by some frames, and layers of music would drift apart. What lies near is read on to.
        while (count >= Kept && !isAtEnd && first + count < at && at - first - count < Near) Fill(first + count);
        if (at >= first && at < first + count) return;
        var isNext = at == first + count && count >= Kept && !isAtEnd;
        if (isNext)
        {
            window.AsSpan((count - Kept) * 2, Kept * 2).CopyTo(window);
            (first, count) = (first + count - Kept, Kept);
        }
        else
            (first, count, isAtEnd) = (Jump(at), 0, false);
        block ??= new float[2048];
        while (count < Window / 2)
        {
            var read = vorbis.ReadSamples(block, 0, block.Length / sound.Channels * sound.Channels) / sound.Channels;
            if (read <= 0)
            {
                isAtEnd = true;
                break;
            }
            for (var i = 0; i < read; i++, count++)
            {
                window![count * 2] = block[i * sound.Channels];
                window[count * 2 + 1] = block[i * sound.Channels + (sound.Channels > 1 ? 1 : 0)];
            }
        }
        long last = sound.Samples - Kept - first;
        if (last >= 0 && last + Kept <= count) window.AsSpan((int)last * 2, Kept * 2).CopyTo(tail);
        if (first + count <= at && !isAtEnd) Fill(at);
    }

    // The decoder refuses jumps into the last pages of some files. There the way is read from a little before.
    long Jump(long to)
    {
        for (var from = to; ; from = Math.Max(0, from - Back))
        {
            try
            {
                vorbis!.SeekTo(from);
                return from;
            }
            catch (Exception) when (from > 0 && to - from < Near - Back) { }
        }
    }

    public void Dispose()
    {
        if (IsOpening) opening = opening!.ContinueWith(_ => LetGo(), System.Threading.Tasks.TaskScheduler.Default);
        else LetGo();
    }

    // A decoder holds a megabyte or two, and its voice may rest for long.
    void LetGo()
    {
        vorbis?.Dispose();
        vorbis = null;
    }
}
