using Vorel.Cameras;
using Vorel.TouchInput;
using Vorel.UI.Components;
using Lost = Velmora.eStoryModeFailPayoffStateId;
using Won = Velmora.eStoryModeSuccessPayoffStateId;

namespace Velmora.Stage;

/// <summary>The steps that follow a ride, won or lost, and the white transition between their screens.</summary>
sealed class PayoffTemplates : StageModule
{
    public override void Register(AssetRegistry registry)
    {
        registry.AddTemplate("Prefabs/Payoffs/StoryModeSuccessPayoff", Success);
        registry.AddTemplate("Prefabs/Payoffs/StoryModeFailPayoff", Fail);
    }

    static T Make<T>(string name) where T : PayoffContext, new()
    {
        var root = new Node(name);
        var payoff = root.Add<T>();
        var white = new Node("White", root) { LocalScale = V(4000, 2000, 1) }.Add<MeshRenderer>();
        (white.Mesh, white.SharedMaterial, white.Order) = (Mesh.Quad, new Material(Shader.Find("overlay")!) { Name = "White" }, 2000);
        white.SharedMaterial.Tint = new(1, 1, 1, 0);
        payoff.m_WhiteRenderer = white;
        return payoff;
    }

    static Node Success()
    {
        var payoff = Make<StoryModeSuccessPayoffContext>("StoryModeSuccessPayoff");
        Node root = payoff.Node;
        payoff.AddState<StoryModeSuccessPayoffBreakAwayState>(Won.BREAK_AWAY_STATE).m_BreakawaySFX = Sounds.Effect("Ride_Breakaway");
        payoff.AddState<StoryModeSuccessDoubleEmbersState>(Won.DOUBLE_EMBERS_STATE);
        payoff.AddState<StoryModeSuccessPayoffLoadRideEndState>(Won.LOAD_RIDE_END_STATE);
        payoff.AddState<StoryModeSuccessPayoffRideEndState>(Won.RIDE_END_STATE);
        payoff.AddState<StoryModeSuccessPayoffLoadTreetopState>(Won.LOAD_TREETOP_STATE);
        payoff.AddState<StoryModeSuccessPayoffLoadTreetopDailyBonusState>(Won.LOAD_TREETOP_DAILY_BONUS_STATE);
        payoff.AddState<StoryModeSuccessDailyBonusState>(Won.DAILY_BONUS_STATE);
        payoff.AddState<StoryModeSuccessLoadMainMenuState>(Won.LOAD_MAIN_MENU_STATE);
        payoff.AddState<StoryModeSuccessPayoffBudBloomState>(Won.BUD_BLOOM_STATE);
        var branches = payoff.AddState<StoryModeSuccessNewBranchesState>(Won.NEW_BRANCHES_STATE);
        var branch = payoff.AddState<StoryModeSuccessPayoffBranchCompleteState>(Won.BRANCH_COMPLETE_STATE);
        var game = payoff.AddState<StoryModeSuccessPayoffGameCompleteState>(Won.GAME_COMPLETE_STATE);
        payoff.AddState<StoryModeSuccessPayoffTransitionToCarouselState>(Won.TRANSITION_TO_CAROUSEL_STATE);
        payoff.AddState<StoryModeSuccessPayoffStableProgressionState>(Won.STABLE_PROGRESSION_STATE);
        payoff.AddState<StoryModeSuccessScoreboardState>(Won.SCOREBOARD_STATE);
        payoff.AddState<StoryModeSuccessPayoffEndState>(Won.END_STATE);
        new Node("Voices", root).Add<PayoffVoiceoverEventHandler>().SubjectsList = [branches, branch, game];

        // a tap anywhere skips ahead, and still reaches whatever lies below
        var tapArea = new Node("SkipButton", root) { LocalPosition = V(0, 0, 100) };
        tapArea.Add<BoxCollider>().Size = V(4000, 2000, 1);
        payoff.m_SkipButton = tapArea.Add<UIButton>();
        payoff.m_SkipButton.SwallowsTouches = false;
        payoff.m_SkipButton._touchPriority = TouchPriority.Lowest;
        payoff.m_SkipButton.MuteSFX = true;
        var skipButton = Ui.Button(root, "SkipSign", "Next", 440, -312, -150, size: 72, priority: TouchPriority.Interface1);
        Ui.AnchorTo(skipButton.Node, Edge.Right);
        skipButton.Node.Active = false;
        var skipControl = tapArea.Add<PayoffSkipControl>();
        (skipControl.Payoff, skipControl.TapArea, skipControl.SkipButton) = (payoff, payoff.m_SkipButton, skipButton);
        Ui.Finish(root);
        return root;
    }

    static Node Fail()
    {
        var payoff = Make<StoryModeFailPayoffContext>("StoryModeFailPayoff");
        Node root = payoff.Node;
        payoff.AddState<StoryModeFailDoubleEmberState>(Lost.DOUBLE_EMBERS_STATE);
        var popup = payoff.AddState<StoryModeFailPopupState>(Lost.POPUP_STATE);
        popup.m_Screenshot = popup.Node.Add<CameraScreenshot>();
        popup.Node.Add<RideScreenshotCamera>().Screenshot = popup.m_Screenshot;
        payoff.AddState<StoryModeFailPayoffResetState>(Lost.RESET_STATE);
        payoff.AddState<StoryModeFailPayoffEndState>(Lost.END_STATE);
        Ui.Finish(root);
        return root;
    }
}

/// <summary>Takes the popup's backdrop from the road camera, which leaves out the HUD.</summary>
sealed class RideScreenshotCamera : Component
{
    [Stored] public CameraScreenshot Screenshot = null!;

    protected override void OnCreated()
    {
        if (CameraManager.Current is { } cameras && cameras.RegisteredKeys.Contains("PerspectiveCamera"))
            Screenshot.m_Camera = cameras["PerspectiveCamera"];
    }
}
