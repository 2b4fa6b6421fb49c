using System.Numerics;
using System.Reflection;
using Engine;

namespace Velmora.Tests;

/// The shipped game from its first second, on a machine that it has measured before: that alone takes a second.
/// AS_IF="0 de 7 480x854" plays all that on the weakest machine (1 is a middling one), in German, with other dice and in an upright window.
static class WholeGame
{
    static readonly string[] usual = ["2", "en", "0", "1366x768"];                         // as wide as most screens: ways are longer there
    static readonly string[] given = Environment.GetEnvironmentVariable("AS_IF")?.Split(' ') ?? [];
    static readonly string[] asIf = [.. given, .. usual[given.Length..]];

    public static Headless Start(Action<HostOptions>? options = null, params StageModule[] more)
    {
        var game = Headless.Start(it =>
        {
            int[] window = [.. asIf[3].Split('x').Select(int.Parse)];
            (it.Width, it.Height) = (window[0], window[1]);
            it.Stage = [.. StageModule.Of(Assembly.Load("Velmora.Stage"), starts: true), .. more];
            it.Language = asIf[1];
            options?.Invoke(it);
            it.Seed += int.Parse(asIf[2]);
        });
        Benchmark.Pretend(int.Parse(asIf[0]));
        return game;
    }

    /// How far a finger goes, in units of the interface: it shows 768 of them from top to bottom, in any window.
    public static Vector2 Way(float x, float y) => Host.PictureHeight / 768 * new Vector2(x, y);

    /// Where it comes down, in the same units from the middle of the window.
    public static Vector2 At(float x, float y) => new Vector2(Host.Width, Host.Height) / 2 + Way(x, y);
}
