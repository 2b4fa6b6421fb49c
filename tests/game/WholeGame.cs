using System.Reflection;
using Engine;

namespace Velmora.Tests;

/// The shipped game from its first second, on a machine that it has measured before: that alone takes a second.
static class WholeGame
{
    public static Headless Start(Action<HostOptions>? options = null, params StageModule[] more)
    {
        var game = Headless.Start(it =>
        {
            it.Width = 1366;                                                               // as wide as most screens: ways are longer there
            it.Stage = [.. StageModule.Of(Assembly.Load("Velmora.Stage"), starts: true), .. more];
            options?.Invoke(it);
        });
        Prefs.Set(GameConstants.ANDROID_QUALITY_KEY, 2);
        return game;
    }
}
