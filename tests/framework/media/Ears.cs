using Engine;
using Vorel.Audio;

namespace Velmora.Tests.Framework.Media;

/// A game whose sound is listened to: what counts is what leaves the mixer. Each tone is told by its pitch.
sealed class Ears : StageModule, IDisposable
{
    public const int Rate = 48000;
    readonly List<float> heard = [];
    readonly Dictionary<string, Sound> files = [];

    public readonly Headless Game;

    public Ears(params Sound[] sounds)
    {
        foreach (var sound in sounds) files.Add("Audio/VO/" + sound.Name, sound);
        Game = Headless.Start(options => options.Stage = [this]);
        Speaker.Listener = block =>
        {
            for (int i = 0; i < block.Length; i += 2) heard.Add(block[i]);
        };
        AudioManager.Instance.Initialize();
        Game.Frame(2);
    }

    public override void Register(Catalogue catalogue)
    {
        catalogue.Scene("Initialization", () => new Node("Start"));
        foreach (var (path, sound) in files) catalogue.Asset(path, () => sound);
    }

    public void Dispose() => Game.Dispose();

    public static Sound Tone(string name, double pitch, float seconds, float strength = 0.2f)
    {
        var samples = new float[(int)(seconds * Rate)];
        for (int i = 0; i < samples.Length; i++) samples[i] = strength * (float)Math.Sin(Math.Tau * pitch * i / Rate);
        return new Sound(name, samples, Rate, 1);
    }

    /// Seconds that were heard until now.
    public float Now => heard.Count / (float)Rate;

    /// How strong a pitch is between two moments.
    public float Level(double pitch, float from, float to)
    {
        int first = (int)(from * Rate), count = Math.Min((int)(to * Rate), heard.Count) - first;
        double sin = 0, cos = 0;
        for (int i = 0; i < count; i++)
        {
            double angle = Math.Tau * pitch * i / Rate;
            sin += heard[first + i] * Math.Sin(angle);
            cos += heard[first + i] * Math.Cos(angle);
        }
        return (float)(2 * Math.Sqrt(sin * sin + cos * cos) / count);
    }

    /// How long a pitch was heard in all since a moment, in steps of 20 ms.
    public float Heard(double pitch, float since = 0)
    {
        int steps = 0;
        for (float t = since; t + 0.02f <= Now; t += 0.02f)
            if (Level(pitch, t, t + 0.02f) > 0.02f) steps++;
        return steps * 0.02f;
    }

    public float LargestStep(float from, float to)
    {
        float largest = 0;
        for (int i = (int)(from * Rate) + 1; i < Math.Min((int)(to * Rate), heard.Count); i++) largest = Math.Max(largest, Math.Abs(heard[i] - heard[i - 1]));
        return largest;
    }
}
