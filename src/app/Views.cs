using Vorel.Flow;
using Vorel.Saving;

namespace Velmora.App;

/// <summary>What scripts ask of the game's flow and of its saved progress.</summary>
static class Views
{
    const float Farewell = 1, Patience = 60;         // seconds: some screens refuse to be torn away and leave by themselves

    /// <summary>The whole game, unless a scene or things are to be seen by themselves.</summary>
    public static void Choose(Options options, HostOptions host)
    {
        var stage = System.Reflection.Assembly.Load("Velmora.Stage");
        isWholeGame = options is { View: null, Gallery: null, Measure: not "load" };
        host.Stage = StageModule.Of(stage, starts: isWholeGame);
        if (isWholeGame) return;
        if (options.Gallery != null || options.Measure == "load")
        {
            host.Scene = "";                         // what is wanted comes by itself, once everything stands
            return;
        }
        var owner = host.Stage.Find(part =>
        {
            var scenes = new Catalogue();
            scenes.Take(part);
            return scenes.SceneList.Any(scene => scene.name == options.View);
        });
        if (owner == null)
        {
            host.Stage = StageModule.Of(stage, starts: true);
            isWholeGame = true;
            return;
        }
        host.Stage.Remove(owner);
        host.Stage.Insert(0, owner);                 // the program begins with the first scene there is
    }

    /// <summary>A view that is open and at rest; before there is a flow, a node of that name.</summary>
    public static bool Shows(string key) => Flow is { } flow ? flow.CurrentView?.Key == key && !flow.IsBusy : Node.Named(key) != null;

    public static string Now => Flow is not { CurrentView: { } view } flow ? "no view"
        : $"{view.Key} {view.State}{(flow.IsBusy ? ", busy" : "")}{(FlowManager.IsTouchInputEnabled ? "" : ", deaf")}";

    /// <summary>The first screen that answers a tap is there: a film can be skipped, the measuring of the machine cannot.</summary>
    public static bool IsUsable => !isWholeGame || Flow is { IsBusy: false, CurrentView.Key: not "BENCHMARK" };
    static bool isWholeGame;

    /// <summary>The first screen that stays until somebody presses something.</summary>
    public static bool IsAtDoor => Flow is { IsBusy: false, CurrentView.Key: "LANDING_PAGE" or "MAIN_MENU" };
    public static bool IsOnTheWay => Flow is { IsBusy: true };

    /// <summary>The scene that is seen by itself, without the game.</summary>
    public static string? Alone => !isWholeGame && Scenes.Loaded is [.., var last] ? last.Name : null;

    static FlowManager? Flow => FlowManager.Current is { Views.Count: > 0 } flow ? flow : null;

    /// <summary>Goes there by the flow's own actions, the shortest way. Scenes outside the flow are simply loaded.</summary>
    public static IEnumerator<bool> Go(string key)
    {
        bool isView = Flow?.Views.ContainsKey(key) == true;
        if (!isView && Catalogue.Current.SceneList.Any(scene => scene.name == key))
        {
            if (Node.Named(key) == null) Scenes.LoadNow(key);
            yield return true;
            yield break;
        }
        double patience = Time.RealClock + Patience, again = 0;
        while (!Shows(key))
        {
            yield return true;
            bool isUnknown = Flow?.Views.ContainsKey(key) == false;
            if (isUnknown || Time.RealClock > patience)
            {
                Log.Error(isUnknown ? $"There is no view {key}. There are: {string.Join(" ", Flow!.Views.Keys)}"
                    : $"The view {key} could not be reached; now there is {Flow?.CurrentView?.Key ?? "none"}");
                Host.Quit();
                yield break;
            }
            if (Time.RealClock < again || Flow is not { IsBusy: false, CurrentView.Key: { } here } flow || here == key) continue;
            if (NextStep(flow, here, key) is { } action && !flow.TriggerAction(action)) again = Time.RealClock + Farewell;
        }
    }

    /// <summary>Whoever watches need not steer. After a ride, time passes at its feast.</summary>
    public static IEnumerator<bool> Ride(IEnumerator<bool> time)
    {
        for (var way = Go("GAME_SCENE"); Flow?.CurrentView is not GameSceneView && !PayoffController.IsInPayoff && way.MoveNext();) yield return true;
        while (time.MoveNext())
        {
            if (Flow?.CurrentView is GameSceneView ride) Jockey.Mount(ride);
            yield return true;
        }
        foreach (var jockey in Node.Everywhere<Jockey>().ToArray()) EngineObject.DestroyNow(jockey);
    }

    /// <summary>A new ride on this horse, in one country if it is named, over these pieces of road again and again if there are any.</summary>
    public static IEnumerator<bool> Mount(string horse, string? biome, string[] segments)
    {
        while (Flow is not { IsBusy: false, CurrentView: not null }) yield return true;
        if (PayoffController.IsInPayoff) PayoffController.DestroyPayoff();           // or the end of the last ride goes on in this one
        var before = Flow.CurrentView;
        eCharacterId id = CarouselItemManager.LastSelectedCharacter = horse;
        var ride = RideDefinition.CreateRide(id, new(id), biome == null ? null : [biome], showIntroBiome: false, setFtux: false);
        if (segments.Length > 0) ride.LoopingSegments = [.. segments.Select(it =>
            SegmentManager.Instance.GetSegment(it) ?? throw new InvalidCastException($"there is no segment \"{it}\""))];
        if (Flow?.TriggerAction("RESET_GAME_SCENE", new() { [GameSceneView.PARAM_KEY_RIDE_DEFINITION] = ride }) != true)
            Log.Error("No horse can be mounted here");
        else while (Flow.IsBusy || Flow.CurrentView is null || Flow.CurrentView == before) yield return true;
    }

    /// <summary>As if the horse had caught a coin.</summary>
    public static void StartPower() => (Flow?.CurrentView as GameSceneView)?.PlayerContext.TriggerPowerup();

    /// <summary>This horse at home. What it has won is seen first, and that may lead over the great tree.</summary>
    public static IEnumerator<bool> Visit(string horse)
    {
        for (var way = Go("MAIN_MENU"); way.MoveNext();) yield return true;
        for (double patience = Time.RealClock + Patience; PayoffController.IsInPayoff && Time.RealClock < patience;) yield return true;
        for (var way = Go("MAIN_MENU"); way.MoveNext();) yield return true;
        eCharacterId id = horse;
        if (Flow?.TriggerAction("GO_TO_STABLE", new() { ["RideDefinition"] = RideDefinition.CreateRide(id, new(id)) }) != true)
            Log.Error("The stable is closed");
        else for (var way = Go("STABLE"); way.MoveNext();) yield return true;
    }

    /// <summary>From 0, sunrise, to 1, the end of dawn.</summary>
    public static void ChangeHour(float ratio) => (Flow?.CurrentView as GameSceneView)?.m_Weather?.BeginAt(ratio);

    /// <summary>From now on this weather takes turns with a fine one.</summary>
    public static void ChangeWeather(string id)
    {
        if (Flow?.CurrentView is not GameSceneView { m_Weather: { } weather }) return;
        weather.UpdateWeatherFrequencyValues(new OrderedDictionary<string, WeatherFrequency> { ["FINE"] = new(new(1000, 1000), new()),
            [id] = new(new(1000, 1000), new()) });
        weather.CycleWeather();
    }

    static string? NextStep(FlowManager flow, string from, string to)
    {
        var first = new Dictionary<string, string>();
        var waiting = new Queue<string>([from]);
        while (waiting.TryDequeue(out string? view))
        {
            foreach (var action in (flow.Views.GetValueOrDefault(view)?.Actions.Values ?? Enumerable.Empty<ActionNode>()).Concat(flow.FlowActions.Values))
            {
                if (action is not { Key: { } name, View: { Length: > 0 } next } || next == from || first.ContainsKey(next)) continue;
                first[next] = view == from ? name : first[view];
                if (next == to) return first[next];
                waiting.Enqueue(next);
            }
        }
        return null;
    }

    /// <summary>Writes a saved value and has everybody read theirs again.</summary>
    public static void Set(string key, string value)
    {
        var store = SaveManager.Instance;
        if (bool.TryParse(value, out bool flag)) store.Save(key, flag);
        else if (int.TryParse(value, CultureInfo.InvariantCulture, out int whole)) store.Save(key, whole);
        else if (float.TryParse(value, CultureInfo.InvariantCulture, out float number)) store.Save(key, number);
        else store.Save(key, value);
        store.Load();
    }
}
