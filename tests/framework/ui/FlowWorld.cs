using Engine;
using Vorel.Flow;
using Vorel.Platforms;
using Vorel.TouchInput;

namespace Velmora.Tests.Framework.Ui;

/// A screen that writes down its phases and may take its time, or fail, in each of them.
class Page : View
{
    public static readonly List<string> Diary = [];
    public static Func<string, float> Delay = _ => 0;
    public static string Fails = "";

    /// An action that a screen triggers as soon as it is loaded: "Prompt CLOSE".
    public static string Leaves = "";

    public static string Take()
    {
        string text = string.Join(" ", Diary);
        Diary.Clear();
        return text;
    }

    void Note(string phase)
    {
        Diary.Add($"{Node.Name}.{phase}");
        if (Fails == $"{Node.Name}.{phase}") throw new InvalidOperationException($"{Fails} failed on purpose");
    }

    void MoveOn()
    {
        if (Leaves.Split(' ') is not [var name, var action] || name != Node.Name) return;
        Leaves = "";
        Assert.True(FlowManager.Instance.TriggerAction(action));
    }

    void Soon(string phase, Action end)
    {
        Note(phase);
        float seconds = Delay(phase);
        if (seconds == 0) end();
        else Run(Later(seconds, end));
    }

    static System.Collections.IEnumerator Later(float seconds, Action end)
    {
        yield return Wait.Seconds(seconds);
        end();
    }

    public override void OnViewLoaded(FlowParameters? parameters) { base.OnViewLoaded(parameters); Note("loaded"); MoveOn(); }
    public override void HandleAction(string? action, FlowParameters? parameters) { base.HandleAction(action, parameters); Note("handle"); }
    protected override void StartOpeningSequence() => Soon("open", base.StartOpeningSequence);
    protected override void StartClosingSequence() => Soon("close", base.StartClosingSequence);
    protected override void StartFocusGainingSequence() => Soon("gain", base.StartFocusGainingSequence);
    protected override void StartFocusLosingSequence() => Soon("lose", base.StartFocusLosingSequence);
    protected override void OnViewOpened()
    {
        base.OnViewOpened();
        if (State != ViewStateId.Opened) Log.Error($"{Node.Name} had to go in the middle of its opening");
    }
    protected override void OnDestroyed() { base.OnDestroyed(); Diary.Add($"{Node.Name}.gone"); }
}

/// A cover that stays for a moment.
class SlowCover : LoadingScreen
{
    protected override void OnShowSequenceStarted() => Run(Later(OnShown));
    protected override void OnHidingSequenceStarted() => Run(Later(OnHidden));

    static System.Collections.IEnumerator Later(Action end)
    {
        yield return Wait.Seconds(0.1f);
        end();
    }
}

/// Rooms without walls: a few screens that lead to each other, and the flow between them.
class FlowWorld : StageModule, IDisposable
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
    public Page Top => (Page)Flow.CurrentView!;

    public FlowWorld(string document = Document)
    {
        Page.Take();
        Page.Delay = _ => 0;
        Page.Fails = "";
        Page.Leaves = "";
        this.document = document;
        Game = Headless.Start(options => options.Stage = [this]);
        TouchManager.PrewarmInstance();
        Flow.SetBackButton(BackButton.Create());
        Flow.LoadingScreenTemplate = Resources.Load<LoadingScreen>("Cover");
        Flow.OverlayTemplate = Resources.Load<Node>("Overlay");
        Flow.Launch("XML/TestFlow", "HOME", useLoading: false);
        Rest();
    }

    readonly string document;

    public override void Register(Catalogue catalogue)
    {
        catalogue.Scene("Initialization", () => new Node("Start"));
        foreach (string name in (string[])["Home", "Ride", "Prompt", "Note"])
            catalogue.Scene(name, () => new Node(name).Add<Page>());
        catalogue.Asset("XML/TestFlow", () => new TextAsset(document));
        catalogue.Template("Cover", () => new Node("Cover").Add<SlowCover>().Node);
        catalogue.Template("Overlay", () => new Node("Overlay"));
    }

    /// Until the flow has come to rest.
    public void Rest()
    {
        do
        {
            Game.Frame(2);
            Game.Until(() => !Flow.IsBusy, atMost: 20);
            Game.Frame(2);
        }
        while (Flow.IsBusy);                                    // what had waited for its turn
    }

    public bool Go(string action, FlowParameters? parameters = null)
    {
        bool isOn = Flow.TriggerAction(action, parameters);
        Rest();
        return isOn;
    }

    public string Screens => string.Join(" ", Node.Everywhere<Page>().Select(page => page.Key));
    public void Dispose() => Game.Dispose();
}
