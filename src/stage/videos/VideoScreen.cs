using Engine.Canvases;
using Vorel.Audio;
using Vorel.Cameras;
using Vorel.UI;
using Vorel.Videos;

namespace Velmora.Stage;

/// <summary>The films and the screen that shows them.</summary>
sealed class VideoScreen : StageModule
{
    public const string Splash = "Videos/VorelSplashScreen", BriefSplash = "Videos/VorelSplashScreenBrief", Intro = "Videos/Intro", Clips = "Videos/Clips/";
    const int Width = 1280, Height = 720;
    const float SignAfter = 1.2f;

    /// <summary>All films lie on it.</summary>
    public const int Paper = 0xFFF8EC;

    public override void Register(Catalogue catalogue)
    {
        catalogue.Shape(IntroTree.Wood, () => IntroTree.MakeWood().Spare(0.01f).ToMesh());
        catalogue.Shape(IntroTree.Crown, () => IntroTree.MakeCrown().ToSceneryMesh(isFront: true));
        catalogue.Shape(IntroTree.Cloud, () => IntroTree.MakeCloud().Spare(0.035f).ToMesh());
        for (int i = 0; i < 10; i++)
        {
            int branch = i;
            catalogue.Shape($"Shapes/Videos/Flowers{i}", () => IntroTree.Flowers(branch).ToMesh());
        }
        SplashFilm.Register(catalogue);
        FilmLand.Register(catalogue);
        catalogue.Scene(IntroFilm.Scene, IntroFilm.Build);
        catalogue.Asset(Clips + VideoPlayerViewTelemetry.VideoNames.VorelIntro,
            () => Film(VideoPlayerViewTelemetry.VideoNames.VorelIntro, SplashFilm.Scene, SplashFilm.Length,
            (Sounds.Music("VlM_Jingle_Play"), 0.9f, 0.6f)));
        catalogue.Asset(Clips + VideoPlayerViewTelemetry.VideoNames.GameIntro,
            () => Film(VideoPlayerViewTelemetry.VideoNames.GameIntro, IntroFilm.Scene, IntroFilm.Length,
            [(Sounds.Music("VlM_Music_MM"), 0, 0.4f),
                .. IntroFilm.Lines.Select(line => (AudioManager.FindVO(line.line, true), line.at, 0.7f))]));
        catalogue.Asset(Clips + SplashFilm.Brief, () => Film(VideoPlayerViewTelemetry.VideoNames.VorelIntro, SplashFilm.Brief, SplashFilm.BriefLength,
            (Sounds.Music("VlM_Jingle_Play"), 0.1f, 0.6f)));
        catalogue.Asset(Splash, () => Resource(VideoPlayerViewTelemetry.VideoNames.VorelIntro));
        catalogue.Asset(BriefSplash, () => Resource(SplashFilm.Brief));
        catalogue.Asset(Intro, () => Resource(VideoPlayerViewTelemetry.VideoNames.GameIntro));
        catalogue.Scene("VideoPlayer", Build);
    }

    // Only the player's own language is mixed: nobody else's will be asked for.
    static Video Film(string name, string scene, float length, params (Sound? sound, float at, float volume)[] sounds)
    {
        string language = Languages.m_LanguageCodeMap.GetValueOrDefault(AudioManager.GetFallbackLocaleIdentifiers().FirstOrDefault() ?? "",
            Languages.ISO6392.ENG);
        var film = new Video(scene, length, Width, Height) { Name = name };
        film.Tracks.Add((language, Sound.Mix(name, length, [.. sounds.Where(it => it.sound != null).Select(it => (it.sound!, it.at, it.volume))])));
        return film;
    }

    // A sign leads on, as Escape does: nobody is made to watch. A tap on the film only brings it: who touches a horse wants to see it.
    static VideoResource Resource(string clip)
    {
        var film = DataAsset.Make<VideoResource>();
        var video = Resources.Need<Video>(Clips + clip)!;
        film.SetClip(video);
        film.AspectRatio = VideoFit.Outside;
        film.ViewsBeforeSkipEnabled = 0;
        film.UIControlsMask = VideoResourceControlFlags.SkipButton;
        film.SkipButtonSprite = Page.Sprite("Next", InterfaceAtlas.Buttons);
        film.SkipButtonSprite.Texture.Begin();                      // the first tap brings it
        (film.PauseButtonSprite, film.PlayButtonSprite) = (Page.Sprite("Pause", InterfaceAtlas.Buttons), Page.Sprite("Play", InterfaceAtlas.Buttons));
        film.IsUIVisibleOnPlaybackStart = video.Length > 2 * SignAfter;      // a brief one is over before somebody finds the sign
        // the last paper stays until the next screen is built: nothing to skip there
        (film.UIControlsShowDelay, film.UIControlsHideDelay) = (SignAfter, video.Length - SignAfter - 0.4f);
        return film;
    }

    static void Build()
    {
        var root = new Node("VideoPlayer");
        var view = root.Add<VideoPlayerView>();
        view.Player = Screen(root);

        var system = Page.Sheet(root);
        var sheet = system._canvas!.Node;
        var controls = view.Controls = sheet.Add<VideoPlayerControls>();
        var whole = Page.Picture(sheet, "FullscreenButton", "", takesTaps: true);
        whole.Color = default;
        whole.Node.Rect!.Fill();
        controls._fullscreenButton = Button(whole.Node.Add<VUIButton>(), whole);

        var skip = Page.Round(sheet, "SkipButton", "Next", 440, -312).Hold(1, 0);
        controls._skipButton = Button(skip, (Picture)skip.Target!);
        controls._skipButton._graphicFader = Fader(skip.Node, (Picture)skip.Target!);

        // for films that ask for them; until then nobody touches them
        var pause = Page.Round(sheet, "PauseButton", "Pause", -440, -312).Hold(-1, 0);
        controls._pauseButton = Button(pause, (Picture)pause.Target!);
        controls._pauseButton._graphicFader = Fader(pause.Node, (Picture)pause.Target!);
        var place = Page.Slider(sheet, "Place", 0, -312, 640, 0);
        controls._videoSlider = place.Node.Add<VideoPlayerSlider>();
        controls._videoSlider._slider = place;
        var touched = place.Node.Get<VUIImage>()!;
        touched.Sprite = new(new Texture(1, 1));                    // stays glass while the others fade in
        controls._videoSlider._graphicFader = Fader(place.Node, place._background!, place._fill!, place._handle!, touched);
        pause.Links.IsNone = place.Links.IsNone = true;             // keys would find them also unseen
        system.First = controls._skipButton._button;
        Page.Finish(root);
    }

    static VideoPlayerButton Button(VUIButton button, Picture face)
    {
        var it = button.Node.Add<VideoPlayerButton>();
        it._button = button;
        button.Target = face;
        return it;
    }

    static GraphicFader Fader(Node node, params Graphic[] pieces)
    {
        var fader = node.Add<GraphicFader>();
        fader._targetGraphics = pieces;
        fader._isVisibleOnAwake = false;
        return fader;
    }

    /// <summary>A sheet as large as the window and the player that fills it.</summary>
    public static VorelVideoPlayer Screen(Node root)
    {
        var node = new Node("Screen", root) { LocalPosition = new(0, 0, 0.5f) };
        var face = Ui.Quad(node, "unlit");
        face.SharedMaterial!.Tint = Ink(Hex(Paper));
        var target = node.Add<MeshRendererVideoTarget>();
        target.Renderer = face;
        var player = root.Add<VorelVideoPlayer>();
        player._player = root.Add<VideoPlayer>();
        player._videoTarget = target;
        player._audioTarget = root.Add<AudioManagerTarget>();
        node.Add<FillsWindow>().m_Target = target;
        return player;
    }
}

/// <summary>Keeps a film's sheet as large as the window, also when that changes.</summary>
sealed class FillsWindow : Component
{
    [Stored] public VideoTarget m_Target = null!;

    protected override void OnCreated() => Fill();
    protected override void OnEnabled() => Host.Resized += Fill;
    protected override void OnDisabled() => Host.Resized -= Fill;

    void Fill()
    {
        if (CameraManager.Instance.GUICamera is not { } camera) return;
        Node.LocalScale = new(camera.Size * 2 * camera.Aspect, camera.Size * 2, 1);
        if (m_Target.Size != default) m_Target.Resize(m_Target.Size, m_Target.AspectRatio);
    }
}
