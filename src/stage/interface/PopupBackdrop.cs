using Vorel.Cameras;

namespace Velmora.Stage;

/// <summary>What lies behind a popup: the last picture of the screen below it and, before that, the same picture gone soft.</summary>
static class PopupBackdrop
{
    public const float Far = 60;

    public static void Hang(Node root, InGamePopupView view)
    {
        (view.m_ScreenshotAnchor, view.m_ScreenshotRenderer, view.m_BlurRenderer, view.m_BlurCamera) = Hang(root);
        var changer = view.m_BlurCamera.Node.Add<RuntimeBlurChanger>();
        changer.m_Blurrer = changer.Node.Add<SoftPicture>();
        changer.m_Blurrer.Enabled = false;
    }

    /// <summary>The camera sees the picture alone. It still lacks the effect that softens what it sees.</summary>
    public static (Node anchor, Renderer sharp, Renderer soft, CameraScreenshot eye) Hang(Node root)
    {
        var anchor = new Node("Backdrop", root) { LocalPosition = V(0, 0, Far) };
        anchor.Add<StretchingBackdrop>();
        Renderer sharp = Sheet(anchor, "Picture", 0), soft = Sheet(anchor, "Soft", -10);
        anchor.Add<RestingWorld>().m_Sheets = [sharp, soft];
        var eye = new Node("BlurCamera", root) { LocalPosition = V(0, 0, Far - 5) }.Add<Camera>();
        eye.IsFlat = true;
        eye.Size = 384;
        eye.Near = 1;
        eye.Far = 10;
        eye.Mask = Layers.Mask("GUI");
        eye.Enabled = false;
        eye.Node.Add<FittingCamera>();
        var shot = eye.Node.Add<CameraScreenshot>();
        shot.m_Camera = eye;
        shot.m_Part = 4;
        return (anchor, sharp, soft, shot);
    }

    /// <summary>A picture that is given later, as it is.</summary>
    public static MeshRenderer Sheet(Node parent, string name, float z)
    {
        var it = Ui.Quad(new(name, parent) { LocalPosition = V(0, 0, z) }, "Vorel Works/Unlit Transparent");
        return it;
    }
}

/// <summary>The picture has the shape of the window it was taken in, with its bars. What is seen of it grows to cover another one.</summary>
sealed class StretchingBackdrop : Component
{
    Area seen;

    protected override void OnCreated() => seen = CameraManager.Instance.GUICamera?.Viewport ?? new(0, 0, 1, 1);
    protected override void OnEnabled() => Host.Resized += Cover;
    protected override void OnDisabled() => Host.Resized -= Cover;

    void Cover()
    {
        if (CameraManager.Instance.GUICamera is not { } camera) return;
        var scale = Node.LocalScale;
        float k = 2 * camera.Size * MathF.Max(camera.Aspect / (scale.X * seen.Width), 1 / (scale.Y * seen.Height));
        Node.LocalScale = scale with { X = scale.X * k, Y = scale.Y * k };
    }
}

/// <summary>Makes the picture, which is small already, up to a quarter as large, and grows it again step by step: soft enough for what lies behind a panel, without a block or a
/// band to be seen.</summary>
sealed class SoftPicture : ImageEffect
{
    const int Steps = 2;
    const float Least = 48;                                          // high is the smallest, whatever the window's size and shape

    readonly RenderTexture[] smaller = new RenderTexture[Steps];
    readonly Material growing = new(Shader.Find("Velmora/Growing")!) { Name = "Growing" };

    protected override void Apply(RenderTexture from, RenderTexture? to)
    {
        var last = from;
        float seen = from.Height * Host.PictureHeight / Host.Height, step = Math.Clamp(MathF.Pow(seen / Least, 1f / Steps), 1, 2), part = 1;
        for (int i = 0; i < Steps; i++)
        {
            part /= step;
            smaller[i] = RenderTexture.Borrow(Math.Max(1, (int)(from.Width * part)), Math.Max(1, (int)(from.Height * part)));
            RenderTexture.Draw(last, last = smaller[i]);
        }
        for (int i = Steps - 2; i >= 0; i--) RenderTexture.Draw(smaller[i + 1], smaller[i], growing);
        RenderTexture.Draw(smaller[0], to, growing);
        foreach (var it in smaller) it.Return();
    }
}

/// <summary>Nobody draws the world while its picture covers the whole window.</summary>
sealed class RestingWorld : Component
{
    [Stored] public Renderer[] m_Sheets = [];
    readonly List<Camera> resting = [];
    bool wasCovering;

    protected override void OnLateFrame()
    {
        bool covers = Array.Exists(m_Sheets, static it => it.IsLive && it.SharedMaterial is { Picture: not null, Tint.A: >= 1 });
        if (covers == wasCovering) return;
        if (covers) Cover();
        else Wake();
        wasCovering = covers;
    }

    // A popup below may have seen to it already, and will wake them.
    void Cover()
    {
        foreach (var camera in Camera.All)
        {
            if (camera.IsCovered || camera.IsFlat || camera.Target != null || camera.Node.Scene == Node.Scene) continue;
            camera.IsCovered = true;
            resting.Add(camera);
        }
    }

    protected override void OnDisabled()
    {
        Wake();
        wasCovering = false;
    }

    void Wake()
    {
        foreach (var camera in resting) camera.IsCovered = false;
        resting.Clear();
    }
}
