using Engine;
using Vorel.Audio;

namespace Velmora.Tests.Framework.Media;

/// A game whose sound is listened to: what counts is what leaves the mixer. Each tone is told by its pitch.
sealed class Ears : StageModule, IDisposable
{
    public const int Rate = Hearing.Rate;
    readonly Hearing hearing;
    readonly Dictionary<string, Sound> files = [];

    public readonly Headless Game;

    public Ears(params Sound[] sounds)
    {
        foreach (var sound in sounds) files.Add("Audio/VO/" + sound.Name, sound);
        Game = Headless.Start(options => options.Stage = [this]);
        hearing = new();
        AudioManager.Instance.Initialize();
        Game.Frame(2);
    }

    public override void Register(Catalogue catalogue)
    {
        catalogue.Scene("Initialization", () => new Node("Start"));
        foreach (var (path, sound) in files) catalogue.Asset(path, () => sound);
    }

    public void Dispose() => Game.Dispose();

    public float Now => hearing.Now;
    public float Level(double pitch, float from, float to) => hearing.Level(pitch, from, to);
    public float Heard(double pitch, float since = 0, float above = 0.02f) => hearing.Heard(pitch, since, above);
    public float LargestStep(float from, float to) => hearing.LargestStep(from, to);

    public static Sound Tone(string name, double pitch, float seconds, float strength = 0.2f)
    {
        float[] samples = new float[(int)(seconds * Rate)];
        for (int i = 0; i < samples.Length; i++) samples[i] = strength * (float)Math.Sin(Math.Tau * pitch * i / Rate);
        return new Sound(name, samples, Rate, 1);
    }
}
