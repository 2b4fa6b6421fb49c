using System.Reflection;
using System.Reflection.Metadata;
using Vorel.Cameras;
using Vorel.Flow;

[assembly: MetadataUpdateHandler(typeof(Velmora.App.Fresh))]

namespace Velmora.App;

/// <summary>Under ./try: as soon as code was saved, the screen on top is made anew. What the running program cannot take begins it anew, at the same screen.</summary>
static class Fresh
{
    const string Again = "AGAIN", Place = "artifacts/try.txt";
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
            Messages.Post(() =>
            {
                var notice = new Node("Notice");
                notice.Add<Notice>();
                notice.Persist();
            });
        };
    }

    /// <summary>The screen at which the start before this one was left.</summary>
    public static string? TakeLeft()
    {
        if (start == 0 || !File.Exists(Place)) return null;
        string left = File.ReadAllText(Place);
        File.Delete(Place);
        return start > 1 ? left : null;
    }

    // Once the program has ended, the next file that is saved builds and starts it.
    static void BeginAnew()
    {
        Leave();
        System.Diagnostics.Process.Start("sh", ["-c", $"while kill -0 {Environment.ProcessId}; do sleep 0.5; done 2>&-; sleep 1; touch src/app/Fresh.cs"]);
        Host.Quit();
    }

    public static void Leave()
    {
        if (start > 0 && FlowManager.Current is { CurrentView.Key: { } here }) File.WriteAllText(Place, here);
    }

    sealed class Notice : Component
    {
        readonly double end = Time.RealClock + 2;

        protected override void OnFrame()
        {
            if (Time.RealClock > end) BeginAnew();
            var place = new Area(0, Host.Height / 2 - 20, Host.Width, 40);
            DebugGui.Box(place, new(0.2f, 0.2f, 0.2f, 0.9f));
            DebugGui.Caption("This change needs a new start. It comes by itself ...", place);
        }
    }

    internal static void UpdateApplication(Type[]? changed) => Messages.Post(() =>
    {
        foreach (var type in changed ?? []) Refill(type);
        Makers.Forget();
        Catalogue.Fill(host.Stage);
        if (!isLate) Show();
    });

    // What simple classes of the stage hold from their start on, such as a horse's colours, is older than the change.
    static unsafe void Refill(Type type)
    {
        if (type is { TypeInitializer: { } first, Assembly: var home } && host.Stage.Any(it => it.GetType().Assembly == home)
            && type.Attributes.HasFlag(TypeAttributes.BeforeFieldInit) && !type.IsSubclassOf(typeof(EngineObject)))
            ((delegate*<void>)first.MethodHandle.GetFunctionPointer())();
    }

    static void Show()
    {
        if (Views.Alone is { } scene)
        {
            Scenes.LoadNow(scene, additive: false);
            return;
        }
        isLate = FlowManager.Current is { IsBusy: true };           // a screen that is just coming was made without the change
        if (isLate) Messages.Post(Show);
        if (isLate || FlowManager.Current is not { CurrentView: { Key: { } here } view } flow) return;

        // the same way as it came, a popup over what lies below
        var way = flow.Views.Values.SelectMany(it => it.Actions.Values).Concat(flow.FlowActions.Values)
            .FirstOrDefault(it => it.Key == view.FromActionKey && it.View == here);
        flow.FlowActions[Again] = new(Again, here, loading: view is GameSceneView, popup: way is { Popup: true }, reload: true, reposition: true,
            overlay: way is { Overlay: true }, unstackAllPopup: false, unstackPreviousPopup: false, queue: false);
        FlowParameters given = new(view.Given);
        given.Remove(ActionNode.ActionParam);
        given.Remove(ActionNode.FromParam);
        if (view is GameSceneView { CurrentRide: { } ride })
        {
            var next = RideDefinition.CreateRide(ride.CharacterId, ride.CharacterData, [FrameUpdateVariables.CurrentBiomeId],
                showIntroBiome: false, setFtux: false);
            next.LoopingSegments = ride.LoopingSegments;
            given[GameSceneView.PARAM_KEY_RIDE_DEFINITION] = next;
        }
        // for a moment there are two of the screen: the cameras of the old one leave their names to the new one
        foreach (var old in view.Node.Scene?.Roots.SelectMany(it => it.All<ManagedCamera>()) ?? [])
        {
            CameraManager.Instance.UnregisterCamera(old.CameraName);
            CameraManager.Instance.RegisterCamera(old.CameraName += " before", old._camera!, false);
        }
        flow.TriggerAction(Again, given);
    }
}
