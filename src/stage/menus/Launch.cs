using Vorel.Flow;
using Vorel.Videos;

namespace Velmora.Stage;

/// <summary>The first steps of the game: measure the machine, the maker's sign, the story, and on to the player's own place.</summary>
sealed class Launch : StageModule
{
    public override void Register(Catalogue c)
    {
        c.Scene("Benchmark", () =>
        {
            var root = Title("Benchmark");
            var view = root.Add<Benchmark>();
            // So near that four quick cores without a graphics card pass, busy with other things or not: they play at sixty pictures a second. Two do not.
            var camera = view.m_Camera = new Node("Measure", root) { LocalPosition = V(0, 0, -1.67f) }.Add<Camera>();
            camera.Enabled = false;
            camera.Near = 0.5f;
            camera.Far = 10;
            camera.Mask = Layers.Mask("Default");
            camera.Target = new(1280, 720);
            view.m_Material = new(Shader.Find("unlit")!);
            view.m_Material.Picture = Resources.Need<Texture>(TitleCard.Picture);
        });
        c.Scene("Splash", () =>
        {
            var view = Film<SplashView>("Splash", VideoScreen.Splash);
            view.m_Brief = Resources.Need<VideoResource>(VideoScreen.BriefSplash);
            var card = new Node("Card", view.Node);
            TitleCard.Show(card, -100);
            card.SetLayer(Layers.Named("GUI"), below: true);
            card.Add<GivesWay>();
        });
        c.Scene("Intro", () => Film<IntroVideoView>("Intro", VideoScreen.Intro));
        c.Scene("FirstRun", () => new Node("FirstRun").Add<FTUXTransitionView>());      // what was seen stays until the next screen covers it
    }

    static T Film<T>(string name, string film) where T : VideoView, new()
    {
        var view = new Node(name).Add<T>();
        view.Resource = Resources.Need<VideoResource>(film);
        return view;
    }

    /// <summary>The title card stays until there is more to see.</summary>
    public static Node Title(string name)
    {
        var root = new Node(name);
        TitleCard.Show(root, 50);
        root.SetLayer(Layers.Named("GUI"), below: true);
        return root;
    }
}

/// <summary>Was seen in the scene before, and does not vanish with it.</summary>
sealed class MeltsAway : Component
{
    protected override void OnFirstFrame() => Run(VelMora.Extensions.FadeExtensions.FadeRenderer(Node.All<Renderer>(), 0, 0.4f, () => Destroy(Node)));
}

/// <summary>Melts before the maker's sign. Who has played before sees no story after it: the card comes back, until the front door is built.</summary>
sealed class GivesWay : Component
{
    const float Late = 0.82f;                                        // of the film

    protected override void OnFirstFrame() => Run(Melt());

    System.Collections.IEnumerator Melt()
    {
        var card = Node.All<Renderer>();
        yield return VelMora.Extensions.FadeExtensions.FadeRenderer(card, 0, 0.4f);
        if (!FTUXTransitionView.HasStartedBefore)
        {
            yield return IntroFilm.Prepare();
            yield break;
        }
        while (FlowManager.Current?.CurrentView is not VideoPlayerView { Player.NormalizedTime: > Late }) yield return null;
        yield return VelMora.Extensions.FadeExtensions.FadeRenderer(card, 1, 0.3f);
    }
}

/// <summary>Keys and gamepad find every button: one guest for the whole run.</summary>
sealed class InvitesLadybird : Vorel.Initialization.ScriptableAction
{
    public override void Invoke() => Copy(Resources.Need<Node>(Prompt.Focus)!).Persist();
}

/// <summary>Leads past screens that are not there: whoever asks for one comes to the next that is.</summary>
sealed class Detours : Vorel.Initialization.ScriptableAction
{
    static readonly Dictionary<string, string> next = new()
    {
        ["INTRO"] = "LEGAL", ["LEGAL"] = "FTUX_TRANSITION", ["LANDING_PAGE"] = "FTUX_TRANSITION", ["TREETOP"] = "MAIN_MENU", ["STABLE"] = "GAME_SCENE",
        ["RIDE_END"] = "MAIN_MENU",
    };

    public override void Invoke() => FlowManager.Instance.RedirectAction += Pass;

    static string? Pass(ActionNode action)
    {
        string? key = action.View;
        while (!string.IsNullOrEmpty(key) && FlowManager.Instance.Views.GetValueOrDefault(key) is { Name: { } scene } && !Scenes.Has(scene))
            key = next.TryGetValue(key, out string? other) ? other : "NONE";
        return key;
    }
}
