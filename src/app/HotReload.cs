using System.Reflection;
using System.Reflection.Metadata;
using Vorel.Cameras;
using Vorel.Flow;

[assembly: MetadataUpdateHandler(typeof(Velmora.App.HotReload))]

namespace Velmora.App;

/// <summary>Under ./try: recreates the top screen as soon as code is saved.
/// If a change cannot be applied to the running program, restarts it at the same screen.</summary>
static class HotReload
{
    const string ReloadActionKey = "AGAIN", ViewFile = "artifacts/try.txt";
    static readonly int iteration = int.TryParse(Environment.GetEnvironmentVariable("DOTNET_WATCH_ITERATION"), out int count) ? count : 0;  // 0 without ./try
    static HostOptions hostOptions = new();
    static bool isReloadPending, needsRestart;

    public static void Watch(HostOptions options)
    {
        hostOptions = options;
        if (iteration > 0) AppDomain.CurrentDomain.FirstChanceException += (_, it) =>
        {
            if (needsRestart || it.Exception.StackTrace?.Contains(nameof(MetadataUpdater)) != true) return;
            needsRestart = true;
            MainThread.Post(() =>
            {
                var notice = new Node("Notice");
                notice.Add<RestartNotice>();
                notice.Persist();
            });
        };
    }

    /// <summary>Returns the screen on which the previous run ended.</summary>
    public static string? TakeLastView()
    {
        if (iteration == 0 || !File.Exists(ViewFile)) return null;
        string view = File.ReadAllText(ViewFile);
        File.Delete(ViewFile);
        return iteration > 1 ? view : null;
    }

    // Once the program has ended, dotnet watch rebuilds and starts it as soon as a file is saved. So this touches one.
    static void Restart()
    {
        RememberView();
        System.Diagnostics.Process.Start("sh", ["-c", $"while kill -0 {Environment.ProcessId}; do sleep 0.5; done 2>&-; sleep 1; touch src/app/HotReload.cs"]);
        Host.Quit();
    }

    public static void RememberView()
    {
        if (iteration > 0 && FlowManager.Current is { CurrentView.Key: { } key }) File.WriteAllText(ViewFile, key);
    }

    sealed class RestartNotice : Component
    {
        readonly double end = Time.RealClock + 2;

        protected override void OnFrame()
        {
            if (Time.RealClock > end) Restart();
            var area = new Rect(0, Host.Height / 2 - 20, Host.Width, 40);
            DebugGui.Box(area, new(0.2f, 0.2f, 0.2f, 0.9f));
            DebugGui.Caption("This change needs a restart. Restarting ...", area);
        }
    }

    internal static void UpdateApplication(Type[]? changedTypes) => MainThread.Post(() =>
    {
        foreach (var type in changedTypes ?? []) ReinitializeStatics(type);
        CacheKeys.Invalidate();
        AssetRegistry.Fill(hostOptions.Stage);
        if (!isReloadPending) ReloadView();
    });

    // Reruns static initializers of plain classes of the stage. Otherwise their values, such as a horse's colors, would predate the change.
    static unsafe void ReinitializeStatics(Type type)
    {
        if (type is { TypeInitializer: { } initializer, Assembly: var assembly } && hostOptions.Stage.Any(it => it.GetType().Assembly == assembly)
            && type.Attributes.HasFlag(TypeAttributes.BeforeFieldInit) && !type.IsSubclassOf(typeof(EngineObject)))
            ((delegate*<void>)initializer.MethodHandle.GetFunctionPointer())();
    }

    static void ReloadView()
    {
        if (Views.StandaloneScene is { } scene)
        {
            Scenes.LoadNow(scene, additive: false);
            return;
        }
        isReloadPending = FlowManager.Current is { IsBusy: true };  // a screen that is still opening was created without the change
        if (isReloadPending) MainThread.Post(ReloadView);
        if (isReloadPending || FlowManager.Current is not { CurrentView: { Key: { } key } view } flow) return;

        // opens it as before: a popup stays above the screen below it
        var openingAction = flow.Views.Values.SelectMany(it => it.Actions.Values).Concat(flow.FlowActions.Values)
            .FirstOrDefault(it => it.Key == view.FromActionKey && it.View == key);
        flow.FlowActions[ReloadActionKey] =
            new(ReloadActionKey, key, loading: view is GameSceneView, popup: openingAction is { Popup: true }, reload: true, reposition: true,
            overlay: openingAction is { Overlay: true }, unstackAllPopup: false, unstackPreviousPopup: false, queue: false);
        FlowParameters parameters = new(view.OpeningParameters);
        parameters.Remove(ActionNode.ActionParam);
        parameters.Remove(ActionNode.FromParam);
        if (view is GameSceneView { CurrentRide: { } ride })
        {
            var newRide = RideDefinition.CreateRide(ride.CharacterId, ride.CharacterData, [FrameUpdateVariables.CurrentBiomeId],
                showIntroBiome: false, setFtux: false);
            newRide.LoopingSegments = ride.LoopingSegments;
            parameters[GameSceneView.PARAM_KEY_RIDE_DEFINITION] = newRide;
        }
        // for a moment the screen exists twice, so the old one's cameras give up their names to the new one's
        foreach (var camera in view.Node.Scene?.Roots.SelectMany(it => it.FindAll<ManagedCamera>()) ?? [])
        {
            CameraManager.Instance.UnregisterCamera(camera.CameraName);
            CameraManager.Instance.RegisterCamera(camera.CameraName += " before", camera._camera!, false);
        }
        flow.TriggerAction(ReloadActionKey, parameters);
    }
}
