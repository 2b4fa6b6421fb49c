using Vorel.Flow;
using Vorel.Sprites;
using Vorel.TouchInput;

namespace Velmora.Stage;

/// <summary>The pause menu: a large green button to continue, with restart and home beside it.</summary>
sealed class PauseScreen : StageModule
{
    public override void Register(AssetRegistry registry) => registry.AddScene("PauseMenu", () =>
    {
        var root = new Node("PauseMenu");
        var view = root.Add<PausePopupView>();
        PopupBackdrop.AddTo(root, view);

        var panel = new Node("Panel", root);
        panel.Add<ScaleWithView>().View = view;
        Ui.Sprite(panel, "Paper", "Panel", atlas: InterfaceAtlas.Backgrounds).Node.LocalScale = V(1, 0.88f, 1);
        Ui.Sprite(panel, "Ribbon", "PauseRibbon", 0, 182, -0.4f, RideAtlas.Path);
        UiEffects.OutlinedText(Ui.LocalizedLabel(panel, "Title", "PAUSE_TITLE", 0, 190, 340, 50, 28, 0xFFFFFF, z: -0.8f).Node, 0x1E4A78);
        PayoffUi.Halo(Ui.ActionButton(panel, "ResumeButton", "Play", "CLOSE", 0, -8, -3, size: 156, priority: TouchPriority.Interface2).Node);
        view.m_RestartButton = Ui.Button(panel, "RestartButton", "Again", -200, -20, -1, size: 100, priority: TouchPriority.Interface2);
        view.m_MainMenuButton = Ui.Button(panel, "MainMenuButton", "Home", 200, -20, -1, size: 100, priority: TouchPriority.Interface2);
        view.m_LostEmbers = [LostEmbers(panel, -200), LostEmbers(panel, 200)];
        Ui.CornerButton(root, "CloseButton", "Close", "CLOSE", -1, TouchPriority.Interface2);
        Ui.Finish(root);
    });

    // Restarting and going home both lose the embers of this ride: a pulsing picture warns of it.
    static Node LostEmbers(Node panel, float x) => Ui.Sprite(panel, "LostEmbers", "EmberLost", x, -116, -1, RideAtlas.Path).Node.Add<AlphaPulse>().Node;
}

/// <summary>Scales the panel up as its view opens, and down as it closes.</summary>
sealed class ScaleWithView : Component
{
    const float Duration = 0.2f;

    [Stored] public View View = null!;
    float progress;

    protected override void OnFrame()
    {
        bool isLeaving = View.State is ViewStateId.Closing or ViewStateId.Closed;
        progress = Math.Clamp(progress + (isLeaving ? -1 : 1) * Time.RealDelta / Duration, 0, 1);
        Node.LocalScale = new(MathF.Max(0.01f, SmoothStep(0, 1, progress)));
    }
}

/// <summary>Pulses the opacity, even while the ride is paused.</summary>
sealed class AlphaPulse : Component
{
    const float Period = 2.4f, MinAlpha = 0.5f;
    float elapsed;

    protected override void OnFrame()
    {
        elapsed += Time.RealDelta;
        Node.Get<VorelSprite>()!.Alpha = Mix(MinAlpha, 1, 0.5f + 0.5f * MathF.Cos(elapsed / Period * MathF.Tau));
    }
}
