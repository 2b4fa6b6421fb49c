using Vorel.TouchInput;

namespace Velmora.Stage;

/// The little break: the big green button goes on, beside it are a new start and the way home.
sealed class PauseScreen : StageModule
{
    const float Far = 60;

    public override void Register(Catalogue c) => c.Scene("PauseMenu", () =>
    {
        var root = new Node("PauseMenu");
        var view = root.Add<PausePopupView>();
        Backdrop(root, view);

        var panel = new Node("Panel", root);
        Ui.Picture(panel, "Paper", "Panel", atlas: InterfaceAtlas.Sheets).Node.LocalScale = V(1, 0.88f, 1);
        Ui.Picture(panel, "Ribbon", "Ribbon", 0, 182, -0.4f, InterfaceAtlas.Sheets);
        PayoffText.Rimmed(Ui.Localized(panel, "Title", "PAUSE_TITLE", 0, 190, 340, 50, 28, 0xFFFFFF, z: -0.8f).Node);
        PayoffPieces.Halo(Ui.Way(panel, "ResumeButton", "Play", "CLOSE", 0, -8, -1, size: 156, priority: TouchPriority.Interface2).Node);
        view.m_RestartButton = Ui.Button(panel, "RestartButton", "Again", -200, -20, -1, size: 100, priority: TouchPriority.Interface2);
        view.m_MainMenuButton = Ui.Button(panel, "MainMenuButton", "Home", 200, -20, -1, size: 100, priority: TouchPriority.Interface2);
        LostEmbers(panel);
        var close = Ui.Way(root, "CloseButton", "Close", "CLOSE", -430, 302, -1, size: 92, priority: TouchPriority.Interface2);
        Ui.Follow(close.Node, Edge.Left);
        Ui.Finish(root);
    });

    /// The last picture of the ride and, before it, the same one gone soft.
    static void Backdrop(Node root, PausePopupView view)
    {
        view.m_ScreenshotAnchor = new Node("Backdrop", root) { LocalPosition = V(0, 0, Far) };
        view.m_ScreenshotRenderer = Sheet("Picture", 0);
        view.m_BlurRenderer = Sheet("Soft", -10);

        // sees the picture alone
        var eye = new Node("BlurCamera", root) { LocalPosition = V(0, 0, Far - 5) }.Add<Camera>();
        (eye.IsFlat, eye.Size, eye.Near, eye.Far, eye.Mask, eye.Enabled) = (true, 384, 1, 10, Layers.Mask("GUI"), false);
        view.m_BlurCamera = eye.Node.Add<CameraScreenshot>();
        view.m_BlurCamera.m_Camera = eye;
        var changer = eye.Node.Add<RuntimeBlurChanger>();
        changer.m_Blurrer = eye.Node.Add<SoftPicture>();
        changer.m_Blurrer.Enabled = false;

        Renderer Sheet(string name, float z)
        {
            var it = new Node(name, view.m_ScreenshotAnchor) { LocalPosition = V(0, 0, z) }.Add<MeshRenderer>();
            (it.Mesh, it.SharedMaterial) = (Mesh.Quad, new Material(Shader.Find("Vorel Works/Unlit Transparent")!) { Name = name });
            return it;
        }
    }

    /// Going home leaves this ride's embers behind: a picture says so.
    static void LostEmbers(Node panel)
    {
        Ui.Picture(panel, "LostEmbers", "Ember", 200, -104, -1).Node.Add<PulseAlpha>();
        Ui.Picture(panel, "LostMark", "CloseGrey", 216, -116, -1.5f).Node.LocalScale = V(0.24f, 0.24f, 1);
    }
}

/// Halves the picture a few times and grows it again step by step: soft enough for what lies behind a panel, without a block to be seen.
sealed class SoftPicture : ImageEffect
{
    const int Steps = 4;

    readonly RenderTexture[] smaller = new RenderTexture[Steps];

    protected override void Apply(RenderTexture from, RenderTexture? to)
    {
        var last = from;
        for (int i = 0; i < Steps; i++)
        {
            smaller[i] = RenderTexture.Borrow(Math.Max(1, from.Width >> (i + 1)), Math.Max(1, from.Height >> (i + 1)));
            RenderTexture.Draw(last, last = smaller[i]);
        }
        for (int i = Steps - 2; i >= 0; i--) RenderTexture.Draw(smaller[i + 1], smaller[i]);
        RenderTexture.Draw(smaller[0], to);
        foreach (var it in smaller) it.Return();
    }
}
