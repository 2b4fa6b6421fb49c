using Vorel.Cameras;
using Vorel.TouchInput;
using Vorel.UI.Components;
using Lost = Velmora.eStoryModeFailPayoffStateId;
using Won = Velmora.eStoryModeSuccessPayoffStateId;

namespace Velmora.Stage;

/// <summary>What follows a ride, won or lost: the steps, and the white between the screens.</summary>
sealed class PayoffTemplates : StageModule
{
    public override void Register(Catalogue c)
    {
        c.Template("Prefabs/Payoffs/StoryModeSuccessPayoff", Success);
        c.Template("Prefabs/Payoffs/StoryModeFailPayoff", Fail);
    }

    static T Make<T>(string name) where T : PayoffContext, new()
    {
        var root = new Node(name);
        var payoff = root.Add<T>();
        var white = new Node("White", root) { LocalScale = V(4000, 2000, 1) }.Add<MeshRenderer>();
        (white.Mesh, white.SharedMaterial, white.Order) = (Mesh.Quad, new Material(Shader.Find("cover")!) { Name = "White" }, 2000);
        white.SharedMaterial.Tint = new(1, 1, 1, 0);
        payoff.m_WhiteRenderer = white;
        return payoff;
    }

    static Node Success()
    {
        var payoff = Make<StoryModeSuccessPayoffContext>("StoryModeSuccessPayoff");
        Node root = payoff.Node;
        payoff.Step<StoryModeSuccessPayoffBreakAwayState>(Won.BREAK_AWAY_STATE).m_BreakawaySFX = Sounds.Of("Ride_Breakaway");
        payoff.Step<StoryModeSuccessDoubleEmbersState>(Won.DOUBLE_EMBERS_STATE);
        payoff.Step<StoryModeSuccessPayoffLoadRideEndState>(Won.LOAD_RIDE_END_STATE);
        payoff.Step<StoryModeSuccessPayoffRideEndState>(Won.RIDE_END_STATE);
        payoff.Step<StoryModeSuccessPayoffLoadTreetopState>(Won.LOAD_TREETOP_STATE);
        payoff.Step<StoryModeSuccessPayoffLoadTreetopDailyBonusState>(Won.LOAD_TREETOP_DAILY_BONUS_STATE);
        payoff.Step<StoryModeSuccessDailyBonusState>(Won.DAILY_BONUS_STATE);
        payoff.Step<StoryModeSuccessLoadMainMenuState>(Won.LOAD_MAIN_MENU_STATE);
        payoff.Step<StoryModeSuccessPayoffBudBloomState>(Won.BUD_BLOOM_STATE);
        var branches = payoff.Step<StoryModeSuccessNewBranchesState>(Won.NEW_BRANCHES_STATE);
        var branch = payoff.Step<StoryModeSuccessPayoffBranchCompleteState>(Won.BRANCH_COMPLETE_STATE);
        var game = payoff.Step<StoryModeSuccessPayoffGameCompleteState>(Won.GAME_COMPLETE_STATE);
        payoff.Step<StoryModeSuccessPayoffTransitionToCarouselState>(Won.TRANSITION_TO_CAROUSEL_STATE);
        payoff.Step<StoryModeSuccessPayoffStableProgressionState>(Won.STABLE_PROGRESSION_STATE);
        payoff.Step<StoryModeSuccessScoreboardState>(Won.SCOREBOARD_STATE);
        payoff.Step<StoryModeSuccessPayoffEndState>(Won.END_STATE);
        new Node("Voices", root).Add<PayoffVoiceoverEventHandler>().SubjectsList = [branches, branch, game];

        // a tap anywhere hurries the show; whatever lies below still gets it
        var skip = new Node("SkipButton", root) { LocalPosition = V(0, 0, 100) };
        skip.Add<BoxCollider>().Size = V(4000, 2000, 1);
        payoff.m_SkipButton = skip.Add<UIButton>();
        payoff.m_SkipButton.SwallowsTouches = false;
        payoff.m_SkipButton._touchPriority = TouchPriority.Lowest;
        payoff.m_SkipButton.MuteSFX = true;
        var sign = Ui.Button(root, "SkipSign", "Next", 440, -312, -150, size: 72, priority: TouchPriority.Interface1);
        Ui.Follow(sign.Node, Edge.Right);
        sign.Node.Active = false;
        var manners = skip.Add<Unhurried>();
        (manners.m_Payoff, manners.m_Skip, manners.m_Sign) = (payoff, payoff.m_SkipButton, sign);
        Ui.Finish(root);
        return root;
    }

    static Node Fail()
    {
        var payoff = Make<StoryModeFailPayoffContext>("StoryModeFailPayoff");
        Node root = payoff.Node;
        payoff.Step<StoryModeFailDoubleEmberState>(Lost.DOUBLE_EMBERS_STATE);
        var popup = payoff.Step<StoryModeFailPopupState>(Lost.POPUP_STATE);
        popup.m_Screenshot = popup.Node.Add<CameraScreenshot>();
        popup.Node.Add<RideLens>().m_Screenshot = popup.m_Screenshot;
        payoff.Step<StoryModeFailPayoffResetState>(Lost.RESET_STATE);
        payoff.Step<StoryModeFailPayoffEndState>(Lost.END_STATE);
        Ui.Finish(root);
        return root;
    }
}

/// <summary>The popup's backdrop is the road alone, without its signs.</summary>
sealed class RideLens : Component
{
    [Stored] public CameraScreenshot m_Screenshot = null!;

    protected override void OnCreated()
    {
        if (CameraManager.Current is { } cameras && cameras.RegisteredKeys.Contains("PerspectiveCamera"))
            m_Screenshot.m_Camera = cameras["PerspectiveCamera"];
    }
}
