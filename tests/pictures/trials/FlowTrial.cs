using Engine;
using Velmora.Stage;
using Vorel.Cameras;
using Vorel.Core;
using Vorel.Flow;
using Vorel.Localization.Services;
using Vorel.Platforms;
using Vorel.TouchInput;
using Vorel.UI.Components;
using Vorel.UI.Views.Dialogs;
using static Velmora.Stage.ProceduralMath;
using View = Vorel.Flow.View;

namespace Velmora.Tests.Pictures;

/// <summary>A few small screens that lead to each other, to try the flow and its widgets by hand.</summary>
sealed class FlowTrial : StageModule
{
    const string Document = """
        <flow>
          <action key="CLOSE"/>
          <action key="GO_TO_DIALOG_PROMPT" view="DIALOG_PROMPT" popup="true" overlay="false"/>
          <action key="HOME" view="TRIAL_HOME" loading="true" unstackAllPopup="true"/>
          <action key="RIDE" view="TRIAL_RIDE" loading="true" unstackAllPopup="true"/>
          <action key="REST" view="TRIAL_REST" popup="true"/>
          <action key="NOWHERE" view="TRIAL_LOST"/>
          <view key="TRIAL_HOME" name="TrialHome" exitsOnBack="true"/>
          <view key="TRIAL_RIDE" name="TrialRide" defaultAction="REST"/>
          <view key="TRIAL_REST" name="TrialRest" defaultAction="CLOSE"/>
          <view key="TRIAL_LOST" name="TrialLost"/>
          <view key="DIALOG_PROMPT" name="DialogPrompt" defaultAction="CLOSE"/>
        </flow>
        """;

    public override void Register(AssetRegistry registry)
    {
        registry.AddAsset("XML/FlowTrial", () => new TextAsset(Document));
        registry.AddTemplate("Prefabs/Trials/Cover", () => Prompt.MakeFullScreenQuad("Cover", 0).Add<TrialLoadingScreen>().Node);
        registry.AddScene("FlowTrial", () => new Node("FlowTrial").Add<TrialStart>());
        registry.AddScene("TrialHome", Home);
        registry.AddScene("TrialRide", Ride);
        registry.AddScene("TrialRest", Rest);
    }

    static Node CreateScreen(string name, int skyColor, int groundColor)
    {
        var root = new Node(name);
        root.Add<View>();
        var back = Prompt.MakeFullScreenQuad("Sky", 1);
        back.SetParent(root);
        back.LocalPosition = new(0, 0, 50);
        back.Get<MeshRenderer>()!.SharedMaterial!.Set("_Color", ToColor(Hex(skyColor)));
        var low = Prompt.MakeFullScreenQuad("Ground", 1);
        low.SetParent(root);
        low.LocalPosition = new(0, -1150, 49);
        low.Get<MeshRenderer>()!.SharedMaterial!.Set("_Color", ToColor(Hex(groundColor)));
        return root;
    }

    static void Home()
    {
        var root = CreateScreen("TrialHome", 0x86CEF6, 0x7DBB4A);
        root.Add<TrialHome>();
        Ui.CornerButton(root, "Rest", "Rest", "REST", priority: TouchPriority.Lowest);
        Ui.AnchorTo(Ui.ActionButton(root, "Lost", "Gift", "NOWHERE", 430, 302).Node, Edge.Right);
        Ui.AnchorTo(Ui.Button(root, "Ask", "GrownUps", -446, -318, size: 56).Node, Edge.Left);
        Ui.ActionButton(root, "Ride", "Play", "RIDE", 232, -226, size: 132);
        Ui.Button(root, "Locked", "Food", 80, -226).IsEnabled = false;

        var shelf = new Node("Shelf", root) { LocalPosition = new(-180, -40, 0) };
        Ui.Sprite(shelf, "Sheet", "Card", z: 1, atlas: InterfaceAtlas.Backgrounds);
        var panel = shelf.Add<UIPanel>();
        panel.HiddenPositionDiff = new(-900, 0, 0);
        panel.SfxShow = Resources.Load<Sound>("Audio/SFX/UI_PanelIn");
        panel.SfxHide = Resources.Load<Sound>("Audio/SFX/UI_PanelOut");
        Ui.Button(root, "Slide", "Next", 232, 60);

        Ui.Label(shelf, "Title", "Words that are much longer than their box shrink until they fit", 0, 170, 540, 40, 26);
        Ui.Label(shelf, "Story", "Others go on in the next line, as often as they need to, and shrink only when the box is full from top to bottom.",
            -150, 20, 240, 220, 20, isBold: false, isMultiline: true);

        var window = new Node("Window", shelf) { LocalPosition = new(150, -10, -0.2f) };
        window.Add<BoxCollider>().Size = new(220, 280, 1);
        var list = window.Add<ScrollableView>();
        var content = list.ScrollingObject = new Node("Content", window);
        content.Add<BoxCollider>().Size = new(220, 720, 1);
        string[] frames = ["Home", "Tree", "Trophy", "Armour", "Heart", "Gift"];
        for (int i = 0; i < frames.Length; i++)
            list.ButtonsToCancelOnMove.Add(Ui.Button(content, frames[i], frames[i], 0, 300 - i * 120, priority: TouchPriority.High));
        Ui.Finish(root);
    }

    static void Ride()
    {
        var root = CreateScreen("TrialRide", 0xFFB28C, 0xE89A5E);
        Ui.CornerButton(root, "Pause", "Pause", "REST", priority: TouchPriority.Lowest);
        Ui.ActionButton(root, "Home", "Home", "HOME", 0, -200);
        Ui.Finish(root);
    }

    static void Rest()
    {
        var root = new Node("TrialRest");
        root.Add<View>();
        Ui.Sprite(root, "Panel", "Panel", atlas: InterfaceAtlas.Backgrounds);
        Ui.Label(root, "Title", "Time for a rest?", 0, 150, 350, 44, 26);
        Ui.ActionButton(root, "Home", "Home", "HOME", -160, 0, -0.2f, priority: TouchPriority.Interface2);
        Ui.ActionButton(root, "GoOn", "Play", "CLOSE", 0, 0, -0.2f, size: 132, priority: TouchPriority.Interface2);
        Ui.ActionButton(root, "Ride", "Again", "RIDE", 160, 0, -0.2f, priority: TouchPriority.Interface2);
        Ui.Finish(root);
    }
}

/// <summary>Starts the flow without the game's own start-up.</summary>
sealed class TrialStart : Component
{
    [Stored] public string Document = "XML/FlowTrial", First = "TRIAL_HOME";

    protected override void OnFirstFrame()
    {
        if (CoreServices.Get<ILocalizationService>() == null) CoreServices.Set<ILocalizationService>(new LocalizationService(null));
        CameraManager.Init();
        TouchManager.PrewarmInstance();
        var flow = FlowManager.Instance;
        flow.SetBackButton(BackButton.Create());
        flow.OverlayTemplate = Resources.Load<Node>(Prompt.Overlay);
        flow.LoadingScreenTemplate = Resources.Load<LoadingScreen>("Prefabs/Trials/Cover");
        flow.AppQuitConfirmationDialog = new AppQuitConfirmationDialog();
        Copy(Resources.Load<Node>(Prompt.Focus)!).Persist();
        flow.Launch(Document, First, useLoading: false);
    }
}

/// <summary>The buttons of the first screen that do more than open another one.</summary>
sealed class TrialHome : ViewComponent
{
    protected override void OnCreated()
    {
        base.OnCreated();
        var panel = Node.Find<UIPanel>()!;
        Node.FindChild("Slide")!.Get<UIButton>()!.ButtonFiredResponse += () => panel.Toggle(panel.IsHidden);
        Node.FindChild("Ask")!.Get<UIButton>()!.ButtonFiredResponse += Ask;
    }

    static void Ask()
    {
        DialogBuilder dialog = new() { TitleText = "Do you like the game?", MessageText = "A grown-up can leave a few kind words.", ConfirmButtonText = "Yes",
            CancelButtonText = "No" };
        dialog.Confirmed += DialogPromptView.CloseView;
        dialog.Cancelled += DialogPromptView.CloseView;
        dialog.ShowDialog();
    }
}

/// <summary>Fades to cream and back.</summary>
sealed class TrialLoadingScreen : LoadingScreen
{
    const float FadeTime = 0.2f;

    protected override void OnShowSequenceStarted() => Run(Fade(0, 1, OnShown));
    protected override void OnHidingSequenceStarted() => Run(Fade(1, 0, OnHidden));

    System.Collections.IEnumerator Fade(float from, float to, Action onDone)
    {
        var renderer = Node.Get<MeshRenderer>()!;
        for (float t = 0; t < 1; t += Time.RealDelta / FadeTime)
        {
            renderer.Material.Set("_Color", ToColor(Hex(Paints.Cream), Mix(from, to, t)));
            yield return null;
        }
        renderer.Material.Set("_Color", ToColor(Hex(Paints.Cream), to));
        onDone();
    }
}
