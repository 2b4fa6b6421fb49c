using Engine;
using Vorel.Flow;
using Vorel.Platforms;
using Vorel.TouchInput;

namespace Velmora.Tests.Framework.Ui;

/// A view that logs its phases and can delay or fail in each of them.
class RecordingView : View
{
    public static readonly List<string> Lines = [];
    public static Func<string, float> Delay = _ => 0;
    public static string FailingPhase = "";

    /// A view and the action that it triggers as soon as it has loaded: "Prompt CLOSE".
    public static string PendingAction = "";

    public static string Take()
    {
        string text = string.Join(" ", Lines);
        Lines.Clear();
        return text;
    }

    void LogPhase(string phase)
    {
        Lines.Add($"{Node.Name}.{phase}");
        if (FailingPhase == $"{Node.Name}.{phase}") throw new InvalidOperationException($"{FailingPhase} failed on purpose");
    }

    void TriggerPendingAction()
    {
        if (PendingAction.Split(' ') is not [var name, var action] || name != Node.Name) return;
        PendingAction = "";
        Assert.True(FlowManager.Instance.TriggerAction(action));
    }

    void RunPhase(string phase, Action onCompleted)
    {
        LogPhase(phase);
        float seconds = Delay(phase);
        if (seconds == 0) onCompleted();
        else Run(RunDelayed(seconds, onCompleted));
    }

    static System.Collections.IEnumerator RunDelayed(float seconds, Action onCompleted)
    {
        yield return Wait.Seconds(seconds);
        onCompleted();
    }

    public override void OnViewLoaded(FlowParameters? parameters) { base.OnViewLoaded(parameters); LogPhase("loaded"); TriggerPendingAction(); }
    public override void HandleAction(string? action, FlowParameters? parameters) { base.HandleAction(action, parameters); LogPhase("handle"); }
    protected override void StartOpeningSequence() => RunPhase("open", base.StartOpeningSequence);
    protected override void StartClosingSequence() => RunPhase("close", base.StartClosingSequence);
    protected override void StartFocusGainingSequence() => RunPhase("gain", base.StartFocusGainingSequence);
    protected override void StartFocusLosingSequence() => RunPhase("lose", base.StartFocusLosingSequence);
    protected override void OnViewOpened()
    {
        base.OnViewOpened();
        if (State != ViewStateId.Opened) Log.Error($"{Node.Name} was closed while it opened");
    }
    protected override void OnDestroyed() { base.OnDestroyed(); Lines.Add($"{Node.Name}.gone"); }
}

/// A loading screen that takes a moment.
class SlowLoadingScreen : LoadingScreen
{
    protected override void OnShowSequenceStarted() => Run(RunDelayed(OnShown));
    protected override void OnHidingSequenceStarted() => Run(RunDelayed(OnHidden));

    static System.Collections.IEnumerator RunDelayed(Action onCompleted)
    {
        yield return Wait.Seconds(0.1f);
        onCompleted();
    }
}

/// A few empty views that lead to each other, and the flow between them.
class FlowFixture : StageModule, IDisposable
{
    public const string Document = """
        <flow>
          <action key="CLOSE"/>
          <action key="HOME" view="HOME" unstackAllPopup="true"/>
          <action key="RIDE" view="RIDE" loading="true" unstackAllPopup="true"><parameter key="SPEED" type="float">1.5</parameter></action>
          <action key="AGAIN" view="RIDE" reload="true" loading="true" unstackAllPopup="true"/>
          <action key="PLAIN" view="RIDE"/>
          <action key="ASK" view="PROMPT" popup="true"/>
          <action key="TELL" view="NOTE" popup="true" queue="true"/>
          <action key="INSTEAD" view="NOTE" popup="true" unstackPreviousPopup="true"/>
          <action key="NOWHERE" view="LOST"/>
          <action key="LOST_POPUP" view="LOST" popup="true"/>
          <action key="UNKNOWN" view="NO_SUCH_VIEW"/>
          <view key="HOME" name="Home" exitsOnBack="true"/>
          <view key="RIDE" name="Ride" defaultAction="HOME"><parameter key="FROM" type="string">nobody</parameter></view>
          <view key="PROMPT" name="Prompt" base="POPUP"/>
          <view key="NOTE" name="Note" base="POPUP"/>
          <view key="LOST" name="NoSuchScene"/>
          <view key="POPUP" defaultAction="CLOSE"/>
        </flow>
        """;

    public readonly Headless Game;
    public FlowManager Flow => FlowManager.Instance;
    public RecordingView Top => (RecordingView)Flow.CurrentView!;

    public FlowFixture()
    {
        RecordingView.Take();
        RecordingView.Delay = _ => 0;
        RecordingView.FailingPhase = "";
        RecordingView.PendingAction = "";
        Game = Headless.Start(options => options.Stage = [this]);
        TouchManager.PrewarmInstance();
        Flow.SetBackButton(BackButton.Create());
        Flow.LoadingScreenTemplate = Resources.Load<LoadingScreen>("Cover");
        Flow.OverlayTemplate = Resources.Load<Node>("Overlay");
        Flow.Launch("XML/TestFlow", "HOME", useLoading: false);
        RunUntilIdle();
    }

    public override void Register(AssetRegistry registry)
    {
        registry.AddScene("Initialization", () => new Node("Start"));
        foreach (string name in (string[])["Home", "Ride", "Prompt", "Note"])
            registry.AddScene(name, () => new Node(name).Add<RecordingView>());
        registry.AddAsset("XML/TestFlow", () => new TextAsset(Document));
        registry.AddTemplate("Cover", () => new Node("Cover").Add<SlowLoadingScreen>().Node);
        registry.AddTemplate("Overlay", () => new Node("Overlay"));
    }

    /// Runs until the flow is idle.
    public void RunUntilIdle()
    {
        do
        {
            Game.Frame(2);
            Game.Until(() => !Flow.IsBusy, timeout: 20);
            Game.Frame(2);
        }
        while (Flow.IsBusy);                                    // runs queued actions as well
    }

    public bool Go(string action)
    {
        bool isTriggered = Flow.TriggerAction(action);
        RunUntilIdle();
        return isTriggered;
    }

    public string ViewKeys => string.Join(" ", Node.FindEverywhere<RecordingView>().Select(view => view.Key));
    public void Dispose() => Game.Dispose();
}
