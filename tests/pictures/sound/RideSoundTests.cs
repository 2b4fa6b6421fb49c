using Engine;

namespace Velmora.Tests.Pictures;

public sealed class RideSoundTests
{
    const int Rate = 48000, Seconds = 12;

    [Fact]
    public void A_ride_is_never_silent_and_startles_nobody()
    {
        using var game = WholeGame.Start();
        float[] loudness = new float[Seconds], peaks = new float[Seconds], peaksWithoutVoice = new float[Seconds];
        double start = double.MaxValue;
        AudioOutput.OnMixed = block =>
        {
            int second = (int)(AudioOutput.Clock - start);
            if (AudioOutput.Clock < start || second >= Seconds) return;
            foreach (float it in block)
            {
                loudness[second] += it * it / (2 * Rate);
                peaks[second] = Math.Max(peaks[second], Math.Abs(it));
            }
        };
        AudioOutput.OnBusesMixed = buses =>
        {
            if (AudioOutput.Clock < start || (int)(AudioOutput.Clock - start) is var second && second >= Seconds) return;
            for (int i = 0; i < buses[0].Length; i++)
                peaksWithoutVoice[second] = Math.Max(peaksWithoutVoice[second], Math.Abs(buses.Sum(track => track[i]) - buses[(int)Bus.Voice][i]));
        };
        game.Until(() => Vorel.Flow.FlowManager.Current?.TriggerAction("GO_TO_GAME_SCENE") == true, 60);
        game.Until(() => Node.FindByName("GameScene") != null, 60);
        start = AudioOutput.Clock + 2;
        game.Until(() => AudioOutput.Clock > start + Seconds, 60);
        Assert.All(loudness, it => Assert.InRange(10 * MathF.Log10(it), -36, -14));
        Assert.All(peaks, it => Assert.InRange(it, 0.02f, 0.85f));
        Assert.All(peaksWithoutVoice, it => Assert.InRange(it, 0, 0.7f));                        // measured without voices
        Assert.DoesNotContain(game.Errors, it => it.StartsWith("Sound ", StringComparison.Ordinal));
    }
}
