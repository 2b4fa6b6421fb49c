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
    const string Again = "AGAIN", ViewFile = "artifacts/try.txt";
    static readonly int start = int.TryParse(Environment.GetEnvironmentVariable("DOTNET_WATCH_ITERATION"), out int count) ? count : 0;      // 0 without ./try
    static HostOptions host = new();
    static bool isLate, isRefused;

    public static void Watch(HostOptions options)
    {
        host = options;
        if (start > 0) AppDomain.CurrentDomain.FirstChanceException += (_, it) =>
        {
            if (isRefused || it.Exception.StackTrace?.Contains(nameof(MetadataUpdater)) != true) return;
            isRefused = true;
            MainThread.Post(() =>
            {
                var notice = new Node("Notice");
                notice.Add<Notice>();
                notice.Persist();
            });
        };
    }

    /// <summary>Returns the screen on which the previous run ended.</summary>
    public static string? TakeLastView()
    {
        if (start == 0 || !File.Exists(ViewFile)) return null;
        string left = File.ReadAllText(ViewFile);
        File.Delete(ViewFile);
        return start > 1 ? left : null;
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
        if (start > 0 && FlowManager.Current is { CurrentView.Key: { } here }) File.WriteAllText(ViewFile, here);
    }

    sealed class Notice : Component
    {
        readonly double end = Time.RealClock + 2;

        protected override void OnFrame()
        {
            if (Time.RealClock > end) Restart();
            var place = new Rect(0, Host.Height / 2 - 20, Host.Width, 40);
            DebugGui.Box(place, new(0.2f, 0.2f, 0.2f, 0.9f));
            DebugGui.Caption("This change needs a restart. Restarting ...", place);
        }
    }

    internal static void UpdateApplication(Type[]? changed) => MainThread.Post(() =>
    {
        foreach (var type in changed ?? []) ReinitializeStatics(type);
        CacheKeys.Invalidate();
        AssetRegistry.Fill(host.Stage);
        if (!isLate) ReloadView();
    });

    // Reruns static initializers of plain classes of the stage. Otherwise their values, such as a horse's colors, would predate the change.
    static unsafe void ReinitializeStatics(Type type)
    {
        if (type is { TypeInitializer: { } first, Assembly: var home } && host.Stage.Any(it => it.GetType().Assembly == home)
            && type.Attributes.HasFlag(TypeAttributes.BeforeFieldInit) && !type.IsSubclassOf(typeof(EngineObject)))
            ((delegate*<void>)first.MethodHandle.GetFunctionPointer())();
    }

    static void ReloadView()
    {
        if (Views.StandaloneScene is { } scene)
        {
            Scenes.LoadNow(scene, additive: false);
            return;
        }
        isLate = FlowManager.Current is { IsBusy: true };           // a screen that is still opening was created without the change
        if (isLate) MainThread.Post(ReloadView);
        if (isLate || FlowManager.Current is not { CurrentView: { Key: { } here } view } flow) return;

        // opens it as before: a popup stays above the screen below it
        var way = flow.Views.Values.SelectMany(it => it.Actions.Values).Concat(flow.FlowActions.Values)
            .FirstOrDefault(it => it.Key == view.FromActionKey && it.View == here);
        flow.FlowActions[Again] = new(Again, here, loading: view is GameSceneView, popup: way is { Popup: true }, reload: true, reposition: true,
            overlay: way is { Overlay: true }, unstackAllPopup: false, unstackPreviousPopup: false, queue: false);
        FlowParameters given = new(view.OpeningParameters);
        given.Remove(ActionNode.ActionParam);
        given.Remove(ActionNode.FromParam);
        if (view is GameSceneView { CurrentRide: { } ride })
        {
            var next = RideDefinition.CreateRide(ride.CharacterId, ride.CharacterData, [FrameUpdateVariables.CurrentBiomeId],
                showIntroBiome: false, setFtux: false);
            next.LoopingSegments = ride.LoopingSegments;
            given[GameSceneView.PARAM_KEY_RIDE_DEFINITION] = next;
        }
        // for a moment the screen exists twice, so the old one's cameras give up their names to the new one's
        foreach (var old in view.Node.Scene?.Roots.SelectMany(it => it.FindAll<ManagedCamera>()) ?? [])
        {
            CameraManager.Instance.UnregisterCamera(old.CameraName);
            CameraManager.Instance.RegisterCamera(old.CameraName += " before", old._camera!, false);
        }
        flow.TriggerAction(Again, given);
    }
}
