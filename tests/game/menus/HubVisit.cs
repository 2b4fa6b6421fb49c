using Engine;
using Vorel.Cameras;
using Vorel.Flow;

namespace Velmora.Tests.Game;

/// A child at the horses' doors, with a finger.
sealed class HubVisit : IDisposable
{
    public readonly Headless Game;

    public HubVisit(params StageModule[] more) : this(false, more) { }

    HubVisit(bool isUpright, StageModule[] more) => Game = WholeGame.Start(options =>
    {
        options.Seed = 5;
        if (isUpright) (options.Width, options.Height) = (480, 854);
    }, more);

    public static FlowManager Flow => FlowManager.Instance;
    public static bool Rests(string key) => FlowManager.Current is { IsBusy: false } flow && flow.CurrentView?.Key == key;

    public void Arrive(string key)
    {
        try
        {
            Game.Until(() => Rests(key) || Rests("LANDING_PAGE"), 90);
            if (!Rests(key)) Flow.TriggerAction("NEXT_ACTION");                             // as its button does
            Game.Until(() => Rests(key), 90);
        }
        catch (TimeoutException late) { throw new TimeoutException($"{key} did not open; there is {FlowManager.Current?.CurrentView?.Key ?? "nothing"}", late); }
    }

    /// At the carousel, with the first ride behind.
    public static HubVisit AtTheDoors(bool isUpright = false)
    {
        var it = new HubVisit(isUpright, []);
        try
        {
            it.Arrive("GAME_SCENE");
            CustomSaveManager.Instance.HasCompletedNewFtux = true;
            it.Go("GO_TO_MAIN_MENU", "MAIN_MENU");
            return it;
        }
        catch
        {
            it.Dispose();                                           // or every later test fails too
            throw;
        }
    }

    public void Go(string action, string key, FlowParameters? parameters = null)
    {
        Flow.TriggerAction(action, parameters);                     // some pages refuse it, and take a way of their own
        Arrive(key);
        Game.Seconds(1);
    }

    public void Tap(Node it)
    {
        var point = CameraManager.Instance.GUICamera!.ToScreen(it.Position);
        Game.Tap(point.X, point.Y);
    }

    public void Dispose() => Game.Dispose();
}
