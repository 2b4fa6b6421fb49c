using Engine;
using Vorel.Cameras;
using Vorel.Flow;

namespace Velmora.Tests.Game;

/// The game at its menu, operated by a child's finger.
sealed class MenuFixture : IDisposable
{
    public readonly Headless Game;

    public MenuFixture(params StageModule[] modules) : this(false, modules) { }

    MenuFixture(bool isPortrait, StageModule[] modules) => Game = WholeGame.Start(options =>
    {
        options.Seed = 5;
        if (isPortrait) (options.Width, options.Height) = (480, 854);
    }, modules);

    public static FlowManager Flow => FlowManager.Instance;
    public static bool IsIdleAt(string key) => FlowManager.Current is { IsBusy: false } flow && flow.CurrentView?.Key == key;

    public void Arrive(string key)
    {
        try
        {
            Game.Until(() => IsIdleAt(key) || IsIdleAt("LANDING_PAGE"), 90);
            if (!IsIdleAt(key)) Flow.TriggerAction("NEXT_ACTION");                          // like its button
            Game.Until(() => IsIdleAt(key), 90);
        }
        catch (TimeoutException late) { throw new TimeoutException($"{key} did not open; there is {FlowManager.Current?.CurrentView?.Key ?? "nothing"}", late); }
    }

    /// Starts at the carousel, with the first ride done.
    public static MenuFixture AtCarousel(bool isPortrait = false)
    {
        var fixture = new MenuFixture(isPortrait, []);
        try
        {
            fixture.Arrive("GAME_SCENE");
            CustomSaveManager.Instance.HasCompletedNewFtux = true;
            fixture.Go("GO_TO_MAIN_MENU", "MAIN_MENU");
            return fixture;
        }
        catch
        {
            fixture.Dispose();                                      // otherwise every later test would fail, too
            throw;
        }
    }

    public void Go(string action, string key, FlowParameters? parameters = null)
    {
        Flow.TriggerAction(action, parameters);                     // some pages refuse the action and start their own transition
        Arrive(key);
        Game.Seconds(1);
    }

    public void Tap(Node it)
    {
        var point = CameraManager.Instance.GUICamera!.WorldToScreen(it.Position);
        Game.Tap(point.X, point.Y);
    }

    public void Dispose() => Game.Dispose();
}
