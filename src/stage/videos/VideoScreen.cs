using Engine.Canvases;
using Vorel.Audio;
using Vorel.Cameras;
using Vorel.UI;
using Vorel.Videos;

namespace Velmora.Stage;

/// <summary>The videos, and the screen that shows them.</summary>
sealed class VideoScreen : StageModule
{
    public const string Splash = "Videos/VorelSplashScreen", BriefSplash = "Videos/VorelSplashScreenBrief", Intro = "Videos/Intro", Clips = "Videos/Clips/";
    const int Width = 1280, Height = 720;
    const float SkipButtonDelay = 1.2f;

    /// <summary>Tints all videos, so that their white looks like paper.</summary>
    public const int PaperColor = 0xFFF8EC;

    public override void Register(AssetRegistry registry)
    {
        registry.AddMesh(GreatTree.Wood, () => GreatTree.MakeWood().Simplify(0.01f).ToMesh());
        registry.AddMesh(GreatTree.Crown, () => GreatTree.MakeCrown().ToSceneryMesh(isFront: true));
        registry.AddMesh(GreatTree.Cloud, () => GreatTree.MakeCloud().Simplify(0.035f).ToMesh());
        for (int i = 0; i < 10; i++)
        {
            int branch = i;
            registry.AddMesh($"Shapes/Videos/Flowers{i}", () => GreatTree.MakeFlowers(branch).ToMesh());
        }
        SplashVideo.Register(registry);
        VideoScenery.Register(registry);
        registry.AddScene(IntroVideo.Scene, IntroVideo.Build);
        registry.AddAsset(Clips + VideoPlayerViewTelemetry.VideoNames.VorelIntro,
            () => CreateVideo(VideoPlayerViewTelemetry.VideoNames.VorelIntro, SplashVideo.Scene, SplashVideo.Length,
            (Sounds.Music("VlM_Jingle_Play"), 0.9f, 0.6f)));
        registry.AddAsset(Clips + VideoPlayerViewTelemetry.VideoNames.GameIntro,
            () => CreateVideo(VideoPlayerViewTelemetry.VideoNames.GameIntro, IntroVideo.Scene, IntroVideo.Length,
            [(Sounds.Music("VlM_Music_MM"), 0, 0.4f),
                .. IntroVideo.Lines.Select(line => (AudioManager.FindVO(line.line, true), line.start, 0.7f))]));
        registry.AddAsset(Clips + SplashVideo.Brief, () => CreateVideo(VideoPlayerViewTelemetry.VideoNames.VorelIntro, SplashVideo.Brief, SplashVideo.BriefLength,
            (Sounds.Music("VlM_Jingle_Play"), 0.1f, 0.6f)));
        registry.AddAsset(Splash, () => CreateResource(VideoPlayerViewTelemetry.VideoNames.VorelIntro));
        registry.AddAsset(BriefSplash, () => CreateResource(SplashVideo.Brief));
        registry.AddAsset(Intro, () => CreateResource(VideoPlayerViewTelemetry.VideoNames.GameIntro));
        registry.AddScene("VideoPlayer", Build);
    }

    // Only mixes the player's own language, because no other will be asked for.
    static Video CreateVideo(string name, string scene, float length, params (Sound? sound, float start, float volume)[] sounds)
    {
        string language = Languages.m_LanguageCodeMap.GetValueOrDefault(AudioManager.GetFallbackLocaleIdentifiers().FirstOrDefault() ?? "",
            Languages.ISO6392.ENG);
        var video = new Video(scene, length, Width, Height) { Name = name };
        video.Tracks.Add((language, Sound.Mix(name, length, [.. sounds.Where(it => it.sound != null).Select(it => (it.sound!, it.start, it.volume))])));
        return video;
    }

    // A button skips the video, as Escape does. A tap on the video only shows the button, because a child who touches a horse wants to see it.
    static VideoResource CreateResource(string clip)
    {
        var resource = DataAsset.Make<VideoResource>();
        var video = Resources.LoadRequired<Video>(Clips + clip)!;
        resource.SetClip(video);
        resource.AspectRatio = VideoFit.Outside;
        resource.ViewsBeforeSkipEnabled = 0;
        resource.UIControlsMask = VideoResourceControlFlags.SkipButton;
        resource.SkipButtonSprite = CanvasUi.Sprite("Next", InterfaceAtlas.Buttons);
        resource.SkipButtonSprite.Texture.Preload();                // shown on the first tap
        (resource.PauseButtonSprite, resource.PlayButtonSprite) =
            (CanvasUi.Sprite("Pause", InterfaceAtlas.Buttons), CanvasUi.Sprite("Play", InterfaceAtlas.Buttons));
        resource.IsUIVisibleOnPlaybackStart = video.Length > 2 * SkipButtonDelay;  // a short video is over before anyone finds the button
        // the paper at the end stays until the next screen is built, so there is nothing to skip
        (resource.UIControlsShowDelay, resource.UIControlsHideDelay) = (SkipButtonDelay, video.Length - SkipButtonDelay - 0.4f);
        return resource;
    }

    static void Build()
    {
        var root = new Node("VideoPlayer");
        var view = root.Add<VideoPlayerView>();
        view.Player = AddPlayer(root);

        var system = CanvasUi.AddCanvas(root);
        var canvas = system._canvas!.Node;
        var controls = view.Controls = canvas.Add<VideoPlayerControls>();
        var fullscreen = CanvasUi.Image(canvas, "FullscreenButton", "", takesTaps: true);
        fullscreen.Color = default;
        fullscreen.Node.Rect!.Fill();
        controls._fullscreenButton = Button(fullscreen.Node.Add<VUIButton>(), fullscreen);

        var skip = CanvasUi.RoundButton(canvas, "SkipButton", "Next", 440, -312).AnchorTo(1, 0);
        controls._skipButton = Button(skip, (Image)skip.StateGraphic!);
        controls._skipButton._graphicFader = Fader(skip.Node, (Image)skip.StateGraphic!);

        // only for videos that ask for them
        var pause = CanvasUi.RoundButton(canvas, "PauseButton", "Pause", -440, -312).AnchorTo(0, 0);
        controls._pauseButton = Button(pause, (Image)pause.StateGraphic!);
        controls._pauseButton._graphicFader = Fader(pause.Node, (Image)pause.StateGraphic!);
        var slider = CanvasUi.Slider(canvas, "Place", 0, -312, 640, 0);
        controls._videoSlider = slider.Node.Add<VideoPlayerSlider>();
        controls._videoSlider._slider = slider;
        var touchArea = slider.Node.Get<VUIImage>()!;
        touchArea.Sprite = new(new Texture(1, 1));                  // stays transparent while the others fade in
        controls._videoSlider._graphicFader = Fader(slider.Node, slider._background!, slider._fill!, slider._handle!, touchArea);
        pause.Neighbors.IsNone = slider.Neighbors.IsNone = true;    // keyboard focus would find them even when hidden
        system.InitialFocus = controls._skipButton._button;
        CanvasUi.Finish(root);
    }

    static VideoPlayerButton Button(VUIButton button, Image graphic)
    {
        var control = button.Node.Add<VideoPlayerButton>();
        control._button = button;
        button.StateGraphic = graphic;
        return control;
    }

    static GraphicFader Fader(Node node, params Graphic[] graphics)
    {
        var fader = node.Add<GraphicFader>();
        fader._targetGraphics = graphics;
        fader._isVisibleOnAwake = false;
        return fader;
    }

    /// <summary>A quad as large as the window, and the player that fills it.</summary>
    public static VorelVideoPlayer AddPlayer(Node root)
    {
        var node = new Node("Screen", root) { LocalPosition = new(0, 0, 0.5f) };
        var renderer = Ui.Quad(node, "unlit");
        renderer.SharedMaterial!.Tint = ToColor(Hex(PaperColor));
        var target = node.Add<MeshRendererVideoTarget>();
        target.Renderer = renderer;
        var player = root.Add<VorelVideoPlayer>();
        player._player = root.Add<VideoPlayer>();
        player._videoTarget = target;
        player._audioTarget = root.Add<AudioManagerTarget>();
        node.Add<FillWindow>().Target = target;
        return player;
    }
}

/// <summary>Keeps the quad of a video as large as the window, even when that is resized.</summary>
sealed class FillWindow : Component
{
    [Stored] public VideoTarget Target = null!;

    protected override void OnCreated() => Fill();
    protected override void OnEnabled() => Host.Resized += Fill;
    protected override void OnDisabled() => Host.Resized -= Fill;

    void Fill()
    {
        if (CameraManager.Instance.GUICamera is not { } camera) return;
        Node.LocalScale = new(camera.Size * 2 * camera.Aspect, camera.Size * 2, 1);
        if (Target.Size != default) Target.Resize(Target.Size, Target.AspectRatio);
    }
}
