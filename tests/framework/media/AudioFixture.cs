using Engine;
using Vorel.Audio;

namespace Velmora.Tests.Framework.Media;

/// A game whose audio output is analyzed. Each tone is identified by its frequency.
sealed class AudioFixture : StageModule, IDisposable
{
    public const int Rate = AudioCapture.Rate;
    readonly AudioCapture capture;
    readonly Dictionary<string, Sound> files = [];

    public readonly Headless Game;

    public AudioFixture(params Sound[] sounds)
    {
        foreach (var sound in sounds) files.Add("Audio/VO/" + sound.Name, sound);
        Game = Headless.Start(options => options.Stage = [this]);
        capture = new();
        AudioManager.Instance.Initialize();
        Game.Frame(2);
    }

    public override void Register(AssetRegistry registry)
    {
        registry.AddScene("Initialization", () => new Node("Start"));
        foreach (var (path, sound) in files) registry.AddAsset(path, () => sound);
    }

    public void Dispose() => Game.Dispose();

    public float Now => capture.Now;
    public float Level(double pitch, float from, float to) => capture.Level(pitch, from, to);
    public float SecondsOf(double pitch, float since = 0, float above = 0.02f) => capture.SecondsOf(pitch, since, above);
    public float LargestStep(float from, float to) => capture.LargestStep(from, to);

    public static Sound Tone(string name, double pitch, float seconds, float strength = 0.2f)
    {
        float[] samples = new float[(int)(seconds * Rate)];
        for (int i = 0; i < samples.Length; i++) samples[i] = strength * (float)Math.Sin(Math.Tau * pitch * i / Rate);
        return new Sound(name, samples, Rate, 1);
    }
}
