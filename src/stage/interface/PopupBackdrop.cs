using Vorel.Cameras;

namespace Velmora.Stage;

/// <summary>Background of a popup: the last image of the screen below it and, in front of that, a blurred copy.</summary>
static class PopupBackdrop
{
    public const float BackdropZ = 60;

    public static void AddTo(Node root, InGamePopupView view)
    {
        (view.m_ScreenshotAnchor, view.m_ScreenshotRenderer, view.m_BlurRenderer, view.m_BlurCamera) = AddTo(root);
        var changer = view.m_BlurCamera.Node.Add<RuntimeBlurChanger>();
        changer.m_Blurrer = changer.Node.Add<BackdropBlur>();
        changer.m_Blurrer.Enabled = false;
    }

    /// <summary>The camera sees only the screenshot. The caller still has to add the blur effect.</summary>
    public static (Node anchor, Renderer sharp, Renderer blurred, CameraScreenshot screenshot) AddTo(Node root)
    {
        var anchor = new Node("Backdrop", root) { LocalPosition = V(0, 0, BackdropZ) };
        anchor.Add<StretchingBackdrop>();
        Renderer sharp = Quad(anchor, "Picture", 0), blurred = Quad(anchor, "Soft", -10);
        anchor.Add<CoveredWorldCulling>().ScreenshotRenderers = [sharp, blurred];
        var camera = new Node("BlurCamera", root) { LocalPosition = V(0, 0, BackdropZ - 5) }.Add<Camera>();
        camera.IsOrthographic = true;
        camera.Size = 384;
        camera.Near = 1;
        camera.Far = 10;
        camera.Mask = Layers.Mask("GUI");
        camera.Enabled = false;
        camera.Node.Add<LetterboxCamera>();
        var shot = camera.Node.Add<CameraScreenshot>();
        shot.m_Camera = camera;
        shot.m_Downscale = 4;
        return (anchor, sharp, blurred, shot);
    }

    /// <summary>Gets its texture later, and shows it unchanged.</summary>
    public static MeshRenderer Quad(Node parent, string name, float z)
    {
        var it = Ui.Quad(new(name, parent) { LocalPosition = V(0, 0, z) }, "Vorel Works/Unlit Transparent");
        return it;
    }
}

/// <summary>Keeps the window covered after a resize. The screenshot has the shape of the old window, including its bars.</summary>
sealed class StretchingBackdrop : Component
{
    Rect capturedViewport;

    protected override void OnCreated() => capturedViewport = CameraManager.Instance.GUICamera?.Viewport ?? new(0, 0, 1, 1);
    protected override void OnEnabled() => Host.Resized += FitWindow;
    protected override void OnDisabled() => Host.Resized -= FitWindow;

    void FitWindow()
    {
        if (CameraManager.Instance.GUICamera is not { } camera) return;
        var scale = Node.LocalScale;
        float factor = 2 * camera.Size * MathF.Max(camera.Aspect / (scale.X * capturedViewport.Width), 1 / (scale.Y * capturedViewport.Height));
        Node.LocalScale = scale with { X = scale.X * factor, Y = scale.Y * factor };
    }
}

/// <summary>Blurs the small screenshot: shrinks it to as little as a quarter, then enlarges it step by step. Soft enough for what lies behind a
/// panel, without visible blocks or bands.</summary>
sealed class BackdropBlur : PostEffect
{
    const int Steps = 2;
    const float MinHeight = 48;                                      // of the smallest step, whatever the window's size and shape

    readonly RenderTexture[] downsampled = new RenderTexture[Steps];
    readonly Material upsampling = new(Shader.Find("Velmora/Upscale")!) { Name = "Upscale" };

    protected override void Apply(RenderTexture from, RenderTexture? to)
    {
        var source = from;
        float visibleHeight = from.Height * Host.ViewportHeight / Host.Height, step = Math.Clamp(MathF.Pow(visibleHeight / MinHeight, 1f / Steps), 1, 2), scale = 1;
        for (int i = 0; i < Steps; i++)
        {
            scale /= step;
            downsampled[i] = RenderTexture.Rent(Math.Max(1, (int)(from.Width * scale)), Math.Max(1, (int)(from.Height * scale)));
            RenderTexture.Blit(source, source = downsampled[i]);
        }
        for (int i = Steps - 2; i >= 0; i--) RenderTexture.Blit(downsampled[i + 1], downsampled[i], upsampling);
        RenderTexture.Blit(downsampled[0], to, upsampling);
        foreach (var it in downsampled) it.Return();
    }
}

/// <summary>Stops drawing the world while its screenshot covers the whole window.</summary>
sealed class CoveredWorldCulling : Component
{
    [Stored] public Renderer[] ScreenshotRenderers = [];
    readonly List<Camera> culled = [];
    bool wasCovering;

    protected override void OnLateFrame()
    {
        bool covers = Array.Exists(ScreenshotRenderers, static it => it.IsLive && it.SharedMaterial is { Texture: not null, Tint.A: >= 1 });
        if (covers == wasCovering) return;
        if (covers) StopCameras();
        else Restore();
        wasCovering = covers;
    }

    // Skips cameras that a popup below has already stopped; that one will restart them.
    void StopCameras()
    {
        foreach (var camera in Camera.All)
        {
            if (camera.IsOccluded || camera.IsOrthographic || camera.Target != null || camera.Node.Scene == Node.Scene) continue;
            camera.IsOccluded = true;
            culled.Add(camera);
        }
    }

    protected override void OnDisabled()
    {
        Restore();
        wasCovering = false;
    }

    void Restore()
    {
        foreach (var camera in culled) camera.IsOccluded = false;
        culled.Clear();
    }
}
