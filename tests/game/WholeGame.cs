using System.Reflection;
using Engine;

namespace Velmora.Tests;

/// The shipped game from its first second, on a machine that it has measured before: that alone takes a second.
/// AS_IF="0 de 7" plays all that on the weakest machine (1 is a middling one), in German and with other dice.
static class WholeGame
{
    static readonly string[] asIf = (Environment.GetEnvironmentVariable("AS_IF") ?? "2 en 0").Split(' ');

    public static Headless Start(Action<HostOptions>? options = null, params StageModule[] more)
    {
        var game = Headless.Start(it =>
        {
            it.Width = 1366;                                                               // as wide as most screens: ways are longer there
            it.Stage = [.. StageModule.Of(Assembly.Load("Velmora.Stage"), starts: true), .. more];
            it.Language = asIf[1];
            options?.Invoke(it);
            it.Seed += int.Parse(asIf[2]);
        });
        Benchmark.Pretend(int.Parse(asIf[0]));
        return game;
    }
}
