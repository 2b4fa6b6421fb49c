namespace Engine;

/// <summary>Sums all voices in blocks of 10 ms. Positions and starts are exact to the sample.
/// The main thread and the mixing thread share it under one short lock.</summary>
internal static class Mixer
{
    public const int Rate = 48000, Block = 480, Most = 48;
    const float DuckDown = 0.25f, DuckUp = 0.8f;                                          // seconds; a line waits until there is room for it
    const float Ceiling = 0.891f;                                                         // -1 dB
    const float Left = 0.3f;                                                              // of what is stopped, from block to block: it is gone after 40 ms

    // What is left of each bus while somebody speaks, in its order: -12, -14, -12, 0, -8 and -8 dB.
    // All of it stays audible: a world that falls silent with each line sounds broken.
    static readonly float[] StepBack = [0.25f, 0.2f, 0.25f, 1, 0.4f, 0.4f];
    const float Room = 0.2f;                                                              // 2 dB: what music gives away where an effect strikes, else it hides the hooves

    public static readonly System.Threading.Lock Gate = new();
    static readonly List<Voice> voices = [], leaving = [];
    static float[] next = new float[Block * 2], last = new float[Block * 2];
    static readonly float[][] tracks = [.. Enum.GetValues<Bus>().Select(_ => new float[Block * 2])];
    static float speech, struck, lastNeed = 1, lastEdge = 1;
    static bool isStill;

    public static long Clock { get; private set; }                                        // mixed frames
    public static bool IsHeld;                                                            // stands still with the host
    public static float Volume = 1;

    static Mixer() => Statics.OnReset(Reset);

    static void Reset()
    {
        lock (Gate)
        {
            foreach (var voice in voices) voice.Dispose();
            foreach (var voice in leaving) voice.Dispose();
            voices.Clear();
            leaving.Clear();
            Clock = 0;
            IsHeld = isStill = false;
            Volume = 1;
            speech = struck = 0;
            lastNeed = lastEdge = 1;
            Array.Clear(last);
        }
    }

    public static void Add(Voice voice)
    {
        lock (Gate)
        {
            if (voices.Count >= Most && Quietest() is { } given)
            {
                given.IsOver = true;
                Remove(given);
            }
            voices.Add(voice);
        }
    }

    public static void Remove(Voice voice)
    {
        if (voices.Remove(voice)) leaving.Add(voice);
    }

    static Voice? Quietest()
    {
        Voice? found = null;
        foreach (var voice in voices)
            if (voice.IsOneShot && (found == null || voice.Loudness < found.Loudness)) found = voice;
        return found;
    }

    /// <summary>One block of interleaved stereo. It leaves one block late, so that the limiter sees what comes.</summary>
    public static void Mix(Span<float> into, bool isSilent = false)
    {
        lock (Gate)
        {
            if (IsHeld)
            {
                if (isStill) into.Clear();
                else Slope(last, into, 1, 0);                                             // the same block is heard again when it goes on
                isStill = true;
                return;
            }
            Array.Clear(next);
            Duck();
            for (int i = leaving.Count - 1; i >= 0; i--)
            {
                var voice = leaving[i];
                if (voice.FadeAway(TrackOf(voice), isSilent, Left)) continue;
                leaving.RemoveAt(i);
                voice.Dispose();
            }
            float strike = 0;
            for (int i = voices.Count - 1; i >= 0; i--)
            {
                var voice = voices[i];
                var bus = voice.Source.Bus;
                float left = MathF.Pow(StepBack[(int)bus], speech);
                if (bus == Bus.Voice && speech < 1 && voice.IsAtStart && voice.IsHeard(Clock)) voice.Wait(Clock);
                else voice.Mix(TrackOf(voice), Clock, bus == Bus.Music ? left * (1 - Room * struck) : left, isSilent);
                if (bus == Bus.Effects && voice.IsHeard(Clock)) strike = Math.Max(strike, voice.Heard * voice.Loudness * left);
                if (!voice.IsOver) continue;
                voices.RemoveAt(i);
                voice.Dispose();
            }
            struck = Math.Max(Math.Clamp((strike - 0.15f) / 0.2f, 0, 1), struck * 0.82f);             // all but gone after a tenth of a second
            if (Speaker.Tracks is { } listener) Join(listener);
            Clock += Block;
            if (!isSilent) Limit(into);
            if (isStill) Slope(into, into, 0, 1);
            isStill = false;
        }
    }

    // Whoever measures hears each bus by itself.
    static float[] TrackOf(Voice voice) => Speaker.Tracks == null ? next : tracks[(int)voice.Source.Bus];

    static void Join(Action<float[][]> listener)
    {
        listener(tracks);
        foreach (float[] track in tracks)
        {
            for (int i = 0; i < next.Length; i++) next[i] += track[i];
            Array.Clear(track);
        }
    }

    static void Slope(ReadOnlySpan<float> block, Span<float> into, float from, float to)
    {
        for (int i = 0; i < into.Length; i++) into[i] = block[i] * (from + (to - from) * (i / 2) / Block);
    }

    static void Duck()
    {
        bool speaks = false, sounds = false;
        foreach (var voice in voices)
        {
            if (!voice.IsHeard(Clock)) continue;
            if (voice.Source.Bus == Bus.Voice) speaks = true;
            else sounds = true;
        }
        if (speaks) speech = sounds ? Math.Min(1, speech + Block / (Rate * DuckDown)) : 1;
        else speech = Math.Max(0, speech - Block / (Rate * DuckUp));
    }

    // The gain runs in straight lines between the edges of blocks, and no edge asks for more than its two blocks bear.
    static void Limit(Span<float> into)
    {
        float peak = 0f;
        for (int i = 0; i < next.Length; i++)
        {
            next[i] *= Volume;
            peak = Math.Max(peak, Math.Abs(next[i]));
        }
        float need = peak > Ceiling ? Ceiling / peak : 1;
        float edge = Math.Min(Math.Min(need, lastNeed), lastEdge + 0.02f);
        for (int i = 0; i < Block; i++)
        {
            float gain = lastEdge + (edge - lastEdge) * i / Block;
            into[i * 2] = last[i * 2] * gain;
            into[i * 2 + 1] = last[i * 2 + 1] * gain;
        }
        (last, next, lastNeed, lastEdge) = (next, last, need, edge);
    }
}
