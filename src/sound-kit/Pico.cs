namespace SoundKit;

/// <summary>
/// Speaks the languages for which festival has no fine voice. What pico says is played faster or slower, which changes
/// the size of the speaker, and it is told to speak at the pitch and pace that make up for it.
/// </summary>
static class Pico
{
    const double SourceRate = 16000;

    /// <summary>Each voice, the pitch at which it speaks by itself, and what brings it to the pace of the others.</summary>
    static readonly Dictionary<string, (string Name, double Pitch, double Calm)> voices = new()
        { ["de"] = ("de-DE", 170, 1.11), ["es"] = ("es-ES", 200, 1.13), ["fr"] = ("fr-FR", 195, 0.89) };

    public static float[] Say(string language, Speaker who, string sentence, double pace)
    {
        var voice = voices[language];
        double pitch = who.Pitch / who.Size / voice.Pitch * (sentence[^1] == '!' ? 1.06 : 1);
        string wav = Path.Combine(Path.GetTempPath(), Path.GetRandomFileName() + ".wav");
        Tool.Run("pico2wave", "-l", voice.Name, "-w", wav,
            $"<pitch level=\"{pitch * 100:0}\"><speed level=\"{pace * voice.Calm / who.Size * 100:0}\">{sentence}</speed></pitch>");
        float[] sound = Dsp.LoadWav(wav)[0];
        File.Delete(wav);
        return Resample(sound, SourceRate * who.Size / Dsp.Rate);
    }

    /// <summary>A sound read at another speed, without new tones above the old ones.</summary>
    static float[] Resample(float[] x, double step)
    {
        const int reach = 16;
        float[] result = new float[(int)(x.Length / step)];
        for (int i = 0; i < result.Length; i++)
        {
            double at = i * step, sum = 0;
            for (int k = Math.Max(0, (int)at - reach + 1); k <= Math.Min(x.Length - 1, (int)at + reach); k++)
            {
                double d = at - k, window = 0.5 + 0.5 * Math.Cos(Math.PI * d / reach);
                sum += x[k] * window * (Math.Abs(d) < 1e-9 ? 1 : Math.Sin(Math.PI * d) / (Math.PI * d));
            }
            result[i] = (float)sum;
        }
        return result;
    }
}
