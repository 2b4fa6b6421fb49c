using Engine;
using Vorel.Audio;

namespace Velmora.Tests.Framework.Media;

/// A game whose audio output is analyzed. Each tone is identified by its frequency.
sealed class AudioFixture : StageModule, IDisposable
{
    public const int Rate = AudioCapture.Rate;
    readonly AudioCapture capture;
    readonly Dictionary<string, Sound> soundsByPath = [];

    public readonly Headless Game;

    public AudioFixture(params Sound[] sounds)
    {
        foreach (var sound in sounds) soundsByPath.Add("Audio/VO/" + sound.Name, sound);
        Game = Headless.Start(options => options.Stage = [this]);
        capture = new();
        AudioManager.Instance.Initialize();
        Game.Frame(2);
    }

    public override void Register(AssetRegistry registry)
    {
        registry.AddScene("Initialization", () => new Node("Start"));
        foreach (var (path, sound) in soundsByPath) registry.AddAsset(path, () => sound);
    }

    public void Dispose() => Game.Dispose();

    public float Now => capture.Now;
    public float Level(double frequency, float from, float to) => capture.Level(frequency, from, to);
    public float SecondsOf(double frequency, float since = 0, float above = 0.02f) => capture.SecondsOf(frequency, since, above);
    public float LargestStep(float from, float to) => capture.LargestStep(from, to);

    public static Sound Tone(string name, double frequency, float seconds, float amplitude = 0.2f)
    {
        float[] samples = new float[(int)(seconds * Rate)];
        for (int i = 0; i < samples.Length; i++) samples[i] = amplitude * (float)Math.Sin(Math.Tau * frequency * i / Rate);
        return new Sound(name, samples, Rate, 1);
    }
}
