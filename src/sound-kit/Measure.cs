using System.Text.RegularExpressions;

namespace SoundKit;

/// <summary>Measures how fast the speakers talk, and how a recorded run sounds: loudness, rhythm of the hooves, intelligibility of speech.</summary>
static partial class Measure
{
    const double MinWords = 5;                                      // words; shorter lines say nothing about pace

    /// <summary>Words per minute, pauses included.</summary>
    public static IEnumerable<string> Pace(IEnumerable<(string Language, string Speaker, string Text, double Seconds)> lines) =>
        from line in lines
        let words = Words(line.Text).Length
        where words >= MinWords
        group words / line.Seconds * 60 by (line.Speaker, line.Language) into all
        orderby all.Key
        let quick = 100.0 * all.Count(pace => pace > 150) / all.Count()
        select $"{all.Key.Speaker,-9} {all.Key.Language}  {all.Average(),4:0} words per minute, {quick,3:0} % of the lines above 150";

    /// <summary>Loudness of each screen, hooves against the beat, drums, and how intelligible the lines spoken in the run are.</summary>
    public static IEnumerable<string> AnalyzeRun(string folder, Func<string, (string Speaker, string Text, float[] Sound)?> lineOf)
    {
        var cues = File.ReadLines(Path.Combine(folder, "cues.tsv")).Select(row => row.Split('\t'))
            .Select(row => (At: double.Parse(row[0]), What: row[1], Value: row[2])).ToList();
        float[][] voice = Dsp.LoadWav(Path.Combine(folder, "voice.wav"));
        float[][] background = Directory.GetFiles(folder, "*.wav")
            .Where(file => Path.GetFileName(file) != "voice.wav").Select(Dsp.LoadWav).Aggregate(Add);

        foreach (string screen in new[] { "MAIN_MENU", "STABLE", "GAME_SCENE", "RIDE_END" })
            if (LoudnessWithoutSpeech(screen) is { } loudness) yield return $"loudness {screen,-12} {loudness,6:0.0} LUFS";

        var hoofOffsets = cues.Where(cue => cue.What == "hooves").Select(cue => double.Parse(cue.Value)).ToList();
        if (hoofOffsets.Count > 0)
        {
            yield return $"hooves off the beat: {hoofOffsets.Average():0} ms on average, {hoofOffsets.Max():0} at most, in {hoofOffsets.Count} starts";
            int drums = cues.FindIndex(cue => cue is { What: "drums", Value: "on" });
            int ride = cues.FindLastIndex(Math.Max(0, drums), cue => cue is { What: "view", Value: "GAME_SCENE" });
            yield return "driving layer: " + (drums < 0 ? "never heard" : $"after {cues[drums].At - cues[ride].At:0} s of a ride");
        }

        var spokenLines = SpokenLines().AsParallel().AsOrdered().WithDegreeOfParallelism(4).Select(it => (it.Speaker, it.Above,
            Words(it.Text).Length, Bare: CountMisheard(it.Text, it.Bare), Mixed: CountMisheard(it.Text, it.Mixed))).ToList();
        foreach (var all in spokenLines.GroupBy(it => it.Speaker).OrderBy(it => it.Key))
        {
            double words = all.Sum(it => it.Length), bare = all.Sum(it => it.Bare) / words, mixed = all.Sum(it => it.Mixed) / words;
            yield return $"{all.Key,-9} {all.Count()} lines, {all.Select(it => it.Above).Order().ElementAt(all.Count() / 2):0.0} dB above the rest; "
                + $"misheard words {100 * bare:0} % alone, {100 * mixed:0} % in the mix, a factor of {mixed / bare:0.0}";
        }

        // Loudness of a screen, measured only while nobody speaks.
        double? LoudnessWithoutSpeech(string screen)
        {
            const int blockLength = Dsp.SampleRate / 2;
            var blockStarts = new List<int>();
            for (int i = 0; i < cues.Count; i++)
            {
                if (cues[i] is not { What: "view" } view || view.Value != screen) continue;
                int next = cues.FindIndex(i + 1, cue => cue.What == "view");
                int from = Dsp.Samples(view.At + 1), to = next < 0 ? background[0].Length : Dsp.Samples(cues[next].At);
                for (int at = from; at + blockLength <= Math.Min(to, background[0].Length); at += blockLength)
                    if (Peak(voice[0], at - blockLength * 2, at + blockLength) < 0.003f) blockStarts.Add(at);
            }
            if (blockStarts.Count < 4) return null;
            return Dsp.Loudness([.. background.Select(side => blockStarts.SelectMany(at => side[at..(at + blockLength)]).ToArray())]);
        }

        IEnumerable<(string Speaker, string Text, double Above, float[] Bare, float[] Mixed)> SpokenLines()
        {
            foreach (var (at, what, name) in cues)
            {
                if (what != "line" || lineOf(name) is not { } line) continue;
                int from = Onset(voice[0], Dsp.Samples(at)) - Onset(line.Sound, 0), to = from + line.Sound.Length;
                if (from < 0 || to > voice[0].Length || !IsWhole(line.Sound, voice[0], from)) continue;
                float[][] spoken = Cut(voice, from, to), around = Cut(background, from, to);
                float[] mixed = [.. spoken[0].Zip(around[0], (a, b) => a + b)];
                yield return (line.Speaker, line.Text, Dsp.Loudness(spoken) - Dsp.Loudness(around), line.Sound, mixed);
            }
        }
    }

    static int Onset(float[] x, int from)
    {
        while (from < x.Length && MathF.Abs(x[from]) < 0.003f) from++;
        return from;
    }

    /// <summary>False if another line cut this one short: such lines do not count.</summary>
    static bool IsWhole(float[] line, float[] track, int at)
    {
        double difference = 0, energy = 0;
        for (int i = 0; i < line.Length; i++)
        {
            difference += (track[at + i] - line[i]) * (track[at + i] - line[i]);
            energy += line[i] * line[i];
        }
        return difference < energy * 0.05;
    }

    static float[][] Add(float[][] sum, float[][] other)
    {
        for (int channel = 0; channel < sum.Length; channel++)
            for (int i = 0; i < sum[channel].Length; i++) sum[channel][i] += other[channel][i];
        return sum;
    }

    static float[][] Cut(float[][] sound, int from, int to) => [.. sound.Select(side => side[from..to])];

    static float Peak(float[] x, int from, int to)
    {
        float peak = 0;
        for (int i = Math.Max(0, from); i < Math.Min(to, x.Length); i++) peak = Math.Max(peak, MathF.Abs(x[i]));
        return peak;
    }

    static string[] Words(string text) => [.. Word().Matches(text.ToLowerInvariant()).Select(word => word.Value)];

    [GeneratedRegex(@"[\p{L}']+")]
    private static partial Regex Word();

    /// <summary>Counts the words that a speech recognizer gets wrong. It is a weak listener, so only compare its figures.</summary>
    static int CountMisheard(string text, float[] sound)
    {
        string wav = Path.GetTempFileName();
        float[] low = Biquad.LowPass(7000).Run(sound);
        float[] padded = [.. new float[4800], .. Enumerable.Range(0, low.Length / 3).Select(i => low[i * 3]), .. new float[8000]];
        Dsp.SaveWav(wav, Dsp.SampleRate / 3, padded);
        string[] heard = Words(Tool.Run("pocketsphinx_continuous", "-infile", wav, "-logfn", "/dev/null"));
        File.Delete(wav);
        string[] expected = Words(text);
        int[] row = Enumerable.Range(0, heard.Length + 1).ToArray();
        for (int i = 1; i <= expected.Length; i++)
        {
            int diagonal = row[0]++;
            for (int k = 1; k <= heard.Length; k++)
                (diagonal, row[k]) = (row[k], Math.Min(diagonal + (expected[i - 1] == heard[k - 1] ? 0 : 1), Math.Min(row[k], row[k - 1]) + 1));
        }
        return row[^1];
    }
}
