using Vorel.Flow;
using Vorel.Saving;

namespace Velmora.App;

/// <summary>Lets scripts drive the game's flow and change its saved progress.</summary>
static class Views
{
    const float RetryDelay = 1, Timeout = 60;        // seconds; some screens refuse to be left and close by themselves

    /// <summary>Loads the whole game, unless only a scene or single assets are wanted.</summary>
    public static void ChooseModules(Options options, HostOptions host)
    {
        var stage = System.Reflection.Assembly.Load("Velmora.Stage");
        isWholeGame = options is { View: null, Gallery: null, Measure: not "load" };
        host.Stage = StageModule.Of(stage, includeFirst: isWholeGame);
        if (isWholeGame) return;
        if (options.Gallery != null || options.Measure == "load")
        {
            host.Scene = "";                         // the gallery or measurement loads its scenes later
            return;
        }
        var owner = host.Stage.Find(module =>
        {
            var scenes = new AssetRegistry();
            scenes.AddModule(module);
            return scenes.SceneList.Any(scene => scene.name == options.View);
        });
        if (owner == null)
        {
            host.Stage = StageModule.Of(stage, includeFirst: true);
            isWholeGame = true;
            return;
        }
        host.Stage.Remove(owner);
        host.Stage.Insert(0, owner);                 // the program starts with the first scene it finds
    }

    /// <summary>True while this view is open and idle. Without a flow, true if a node has this name.</summary>
    public static bool IsOpen(string key) => Flow is { } flow ? flow.CurrentView?.Key == key && !flow.IsBusy : Node.FindByName(key) != null;

    public static string Status => Flow is not { CurrentView: { } view } flow ? "no view"
        : $"{view.Key} {view.State}{(flow.IsBusy ? ", busy" : "")}{(FlowManager.IsTouchInputEnabled ? "" : ", input disabled")}";

    /// <summary>True once the first screen that responds to taps is open: a video can be skipped, the benchmark cannot.</summary>
    public static bool IsUsable => !isWholeGame || Flow is { IsBusy: false, CurrentView.Key: not "BENCHMARK" };
    static bool isWholeGame;

    /// <summary>True on the first screen that stays until something is pressed.</summary>
    public static bool IsAtMenu => Flow is { IsBusy: false, CurrentView.Key: "LANDING_PAGE" or "MAIN_MENU" };
    public static bool IsChanging => Flow is { IsBusy: true };

    /// <summary>Name of the scene that runs without the game, if any.</summary>
    public static string? StandaloneScene => !isWholeGame && Scenes.Loaded is [.., var last] ? last.Name : null;

    static FlowManager? Flow => FlowManager.Current is { Views.Count: > 0 } flow ? flow : null;

    /// <summary>Takes the shortest way through the flow's own actions. Scenes outside the flow are loaded directly.</summary>
    public static IEnumerator<bool> Go(string key)
    {
        bool isView = Flow?.Views.ContainsKey(key) == true;
        if (!isView && AssetRegistry.Current.SceneList.Any(scene => scene.name == key))
        {
            if (Node.FindByName(key) == null) Scenes.LoadNow(key);
            yield return true;
            yield break;
        }
        double deadline = Time.RealClock + Timeout, nextTry = 0;
        while (!IsOpen(key))
        {
            yield return true;
            bool isUnknown = Flow?.Views.ContainsKey(key) == false;
            if (isUnknown || Time.RealClock > deadline)
            {
                Log.Error(isUnknown ? $"There is no view {key}. Available: {string.Join(" ", Flow!.Views.Keys)}"
                    : $"The view {key} could not be reached. Current state: {Status}");
                Host.Quit();
                yield break;
            }
            if (Time.RealClock < nextTry || Flow is not { IsBusy: false, CurrentView.Key: { } current } flow || current == key) continue;
            if (FindNextAction(flow, current, key) is { } action && !flow.TriggerAction(action)) nextTry = Time.RealClock + RetryDelay;
        }
    }

    /// <summary>Lets the auto player ride while these frames pass. If the ride ends earlier, the rest of them pass at its celebration.</summary>
    public static IEnumerator<bool> Ride(IEnumerator<bool> frames)
    {
        for (var steps = Go("GAME_SCENE"); Flow?.CurrentView is not GameSceneView && !PayoffController.IsInPayoff && steps.MoveNext();) yield return true;
        while (frames.MoveNext())
        {
            if (Flow?.CurrentView is GameSceneView ride) AutoPlayer.AddTo(ride);
            yield return true;
        }
        foreach (var autoPlayer in Node.FindEverywhere<AutoPlayer>().ToArray()) EngineObject.DestroyNow(autoPlayer);
    }

    /// <summary>Starts a new ride on this horse, in one biome if given, and repeating these road segments if any.</summary>
    public static IEnumerator<bool> Mount(string horse, string? biome, string[] segments)
    {
        while (Flow is not { IsBusy: false, CurrentView: not null }) yield return true;
        if (PayoffController.IsInPayoff) PayoffController.DestroyPayoff();           // otherwise the end of the last ride would continue in this one
        var before = Flow.CurrentView;
        eCharacterId id = CarouselItemManager.LastSelectedCharacter = horse;
        var ride = RideDefinition.CreateRide(id, new(id), biome == null ? null : [biome], showIntroBiome: false, setFtux: false);
        if (segments.Length > 0) ride.LoopingSegments = [.. segments.Select(it =>
            SegmentManager.Instance.GetSegment(it) ?? throw new InvalidCastException($"there is no segment \"{it}\""))];
        if (Flow?.TriggerAction("RESET_GAME_SCENE", new() { [GameSceneView.PARAM_KEY_RIDE_DEFINITION] = ride }) != true)
            Log.Error($"No ride can be started from here: {Status}");
        else while (Flow.IsBusy || Flow.CurrentView is null || Flow.CurrentView == before) yield return true;
    }

    /// <summary>Starts the horse's power, as if it had collected a power-up item.</summary>
    public static void StartPower() => (Flow?.CurrentView as GameSceneView)?.PlayerContext.TriggerPowerup();

    /// <summary>Opens this horse's stable. What it has won is shown first, which may lead to the great tree.</summary>
    public static IEnumerator<bool> OpenStable(string horse)
    {
        for (var steps = Go("MAIN_MENU"); steps.MoveNext();) yield return true;
        for (double deadline = Time.RealClock + Timeout; PayoffController.IsInPayoff && Time.RealClock < deadline;) yield return true;
        for (var steps = Go("MAIN_MENU"); steps.MoveNext();) yield return true;
        eCharacterId id = horse;
        if (Flow?.TriggerAction("GO_TO_STABLE", new() { ["RideDefinition"] = RideDefinition.CreateRide(id, new(id)) }) != true)
            Log.Error($"The stable cannot be opened from here: {Status}");
        else for (var steps = Go("STABLE"); steps.MoveNext();) yield return true;
    }

    /// <summary>From 0 (sunrise) to 1 (end of dawn).</summary>
    public static void ChangeHour(float ratio) => (Flow?.CurrentView as GameSceneView)?.m_Weather?.BeginAt(ratio);

    /// <summary>From now on, alternates this weather with fine weather.</summary>
    public static void ChangeWeather(string id)
    {
        if (Flow?.CurrentView is not GameSceneView { m_Weather: { } weather }) return;
        weather.UpdateWeatherFrequencyValues(new OrderedDictionary<string, WeatherFrequency> { ["FINE"] = new(new(1000, 1000), new()),
            [id] = new(new(1000, 1000), new()) });
        weather.CycleWeather();
    }

    static string? FindNextAction(FlowManager flow, string from, string to)
    {
        var firstActions = new Dictionary<string, string>();
        var queue = new Queue<string>([from]);
        while (queue.TryDequeue(out string? view))
        {
            foreach (var action in (flow.Views.GetValueOrDefault(view)?.Actions.Values ?? Enumerable.Empty<ActionNode>()).Concat(flow.FlowActions.Values))
            {
                if (action is not { Key: { } name, View: { Length: > 0 } next } || next == from || firstActions.ContainsKey(next)) continue;
                firstActions[next] = view == from ? name : firstActions[view];
                if (next == to) return firstActions[next];
                queue.Enqueue(next);
            }
        }
        return null;
    }

    /// <summary>Writes a saved value and makes everything read its values again.</summary>
    public static void Set(string key, string value)
    {
        var store = SaveManager.Instance;
        if (bool.TryParse(value, out bool flag)) store.Save(key, flag);
        else if (int.TryParse(value, CultureInfo.InvariantCulture, out int integer)) store.Save(key, integer);
        else if (float.TryParse(value, CultureInfo.InvariantCulture, out float number)) store.Save(key, number);
        else store.Save(key, value);
        store.Load();
    }
}
