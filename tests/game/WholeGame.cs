using System.Numerics;
using System.Reflection;
using Engine;

namespace Velmora.Tests;

/// The shipped game from its first second. The machine counts as measured, as the benchmark alone takes a second.
/// AS_IF="0 de 7 480x854" runs everything as on the weakest machine (1 is an average one), in German,
/// with another random seed and in a portrait window.
static class WholeGame
{
    static readonly string[] defaults = ["2", "en", "0", "1366x768"];                      // as wide as most screens, where distances are longer
    static readonly string[] overrides = Environment.GetEnvironmentVariable("AS_IF")?.Split(' ') ?? [];
    static readonly string[] settings = [.. overrides, .. defaults[overrides.Length..]];

    public static Headless Start(Action<HostOptions>? options = null, params StageModule[] more)
    {
        var game = Headless.Start(it =>
        {
            int[] window = [.. settings[3].Split('x').Select(int.Parse)];
            (it.Width, it.Height) = (window[0], window[1]);
            it.Stage = [.. StageModule.Of(Assembly.Load("Velmora.Stage"), includeFirst: true), .. more];
            it.Language = settings[1];
            options?.Invoke(it);
            it.Seed += int.Parse(settings[2]);
        });
        Benchmark.ForceGrade(int.Parse(settings[0]));
        return game;
    }

    /// Converts a distance from units of the interface to pixels. In any window, 768 units fit from top to bottom.
    public static Vector2 ToPixels(float x, float y) => Host.ViewportHeight / 768 * new Vector2(x, y);

    /// Converts a position, given in the same units from the center of the window.
    public static Vector2 At(float x, float y) => new Vector2(Host.Width, Host.Height) / 2 + ToPixels(x, y);
}
