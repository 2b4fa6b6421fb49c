using Vorel.Flow;
using Vorel.Videos;

namespace Velmora.Stage;

/// <summary>The first scenes of the game: benchmark, the maker's logo, the intro video, and the choice of the first screen.</summary>
sealed class Launch : StageModule
{
    public override void Register(AssetRegistry registry)
    {
        registry.AddScene("Benchmark", () =>
        {
            var root = MakeTitleScene("Benchmark");
            var view = root.Add<Benchmark>();
            // Close enough that four fast cores without a graphics card pass, busy or not: they reach 60 frames per second in the game. Two do not.
            var camera = view.m_Camera = new Node("Measure", root) { LocalPosition = V(0, 0, -1.67f) }.Add<Camera>();
            camera.Enabled = false;
            camera.Near = 0.5f;
            camera.Far = 10;
            camera.Mask = Layers.Mask("Default");
            camera.Target = new(1280, 720);
            view.m_Material = new(Shader.Find("unlit")!);
            view.m_Material.Texture = Resources.LoadRequired<Texture>(TitleCard.TexturePath);
        });
        registry.AddScene("Splash", () =>
        {
            var view = CreateVideoView<SplashView>("Splash", VideoScreen.Splash);
            view.m_ShortVideo = Resources.LoadRequired<VideoResource>(VideoScreen.BriefSplash);
            var card = new Node("Card", view.Node);
            TitleCard.Show(card, -100);
            card.SetLayer(Layers.IndexOf("GUI"), includeChildren: true);
            card.Add<TitleCardFade>();
        });
        registry.AddScene("Intro", () => CreateVideoView<IntroVideoView>("Intro", VideoScreen.Intro));
        registry.AddScene("FirstRun", () => new Node("FirstRun").Add<FTUXTransitionView>());  // the last image stays until the next screen covers it
    }

    static T CreateVideoView<T>(string name, string video) where T : VideoView, new()
    {
        var view = new Node(name).Add<T>();
        view.Resource = Resources.LoadRequired<VideoResource>(video);
        return view;
    }

    /// <summary>Creates the root of a scene that shows only the title card until there is more to see.</summary>
    public static Node MakeTitleScene(string name)
    {
        var root = new Node(name);
        TitleCard.Show(root, 50);
        root.SetLayer(Layers.IndexOf("GUI"), includeChildren: true);
        return root;
    }
}

/// <summary>Fades out something from the previous scene, which would otherwise vanish with it.</summary>
sealed class FadeOutAndDestroy : Component
{
    protected override void OnFirstFrame() => Run(VelMora.Extensions.FadeExtensions.FadeRenderer(Node.FindAll<Renderer>(), 0, 0.4f, () => Destroy(Node)));
}

/// <summary>Fades out before the maker's logo. Returning players get no intro video: the card comes back until the next screen is ready.</summary>
sealed class TitleCardFade : Component
{
    const float ReappearAt = 0.82f;                                  // of the video

    protected override void OnFirstFrame() => Run(Fade());

    System.Collections.IEnumerator Fade()
    {
        var card = Node.FindAll<Renderer>();
        yield return VelMora.Extensions.FadeExtensions.FadeRenderer(card, 0, 0.4f);
        if (!FTUXTransitionView.HasStartedBefore)
        {
            yield return IntroVideo.Prepare();
            yield break;
        }
        while (FlowManager.Current?.CurrentView is not VideoPlayerView { Player.NormalizedTime: > ReappearAt }) yield return null;
        yield return VelMora.Extensions.FadeExtensions.FadeRenderer(card, 1, 0.3f);
    }
}

/// <summary>Creates the focus indicator for keys and gamepad, one for the whole run.</summary>
sealed class AddFocusIndicatorAction : Vorel.Initialization.ScriptableAction
{
    public override void Invoke() => Copy(Resources.LoadRequired<Node>(Prompt.Focus)!).Persist();
}

/// <summary>Redirects from views without a scene to the next one that has a scene.</summary>
sealed class RedirectViewsAction : Vorel.Initialization.ScriptableAction
{
    static readonly Dictionary<string, string> next = new()
    {
        ["INTRO"] = "LEGAL", ["LEGAL"] = "FTUX_TRANSITION", ["LANDING_PAGE"] = "FTUX_TRANSITION", ["TREETOP"] = "MAIN_MENU", ["STABLE"] = "GAME_SCENE",
        ["RIDE_END"] = "MAIN_MENU",
    };

    public override void Invoke() => FlowManager.Instance.RedirectAction += Redirect;

    static string? Redirect(ActionNode action)
    {
        string? key = action.View;
        while (!string.IsNullOrEmpty(key) && FlowManager.Instance.Views.GetValueOrDefault(key) is { Name: { } scene } && !Scenes.Has(scene))
            key = next.TryGetValue(key, out string? other) ? other : "NONE";
        return key;
    }
}
