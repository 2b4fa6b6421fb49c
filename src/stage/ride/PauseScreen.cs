using Vorel.Flow;
using Vorel.Sprites;
using Vorel.TouchInput;

namespace Velmora.Stage;

/// <summary>The little break: the big green button goes on, beside it are a new start and the way home.</summary>
sealed class PauseScreen : StageModule
{
    public override void Register(Catalogue c) => c.Scene("PauseMenu", () =>
    {
        var root = new Node("PauseMenu");
        var view = root.Add<PausePopupView>();
        PopupBackdrop.Hang(root, view);

        var panel = new Node("Panel", root);
        panel.Add<ComesAndGoes>().m_View = view;
        Ui.Picture(panel, "Paper", "Panel", atlas: InterfaceAtlas.Sheets).Node.LocalScale = V(1, 0.88f, 1);
        Ui.Picture(panel, "Ribbon", "PauseRibbon", 0, 182, -0.4f, RideAtlas.Path);
        Signs.Rimmed(Ui.Localized(panel, "Title", "PAUSE_TITLE", 0, 190, 340, 50, 28, 0xFFFFFF, z: -0.8f).Node, 0x1E4A78);
        PayoffPieces.Halo(Ui.Way(panel, "ResumeButton", "Play", "CLOSE", 0, -8, -3, size: 156, priority: TouchPriority.Interface2).Node);
        view.m_RestartButton = Ui.Button(panel, "RestartButton", "Again", -200, -20, -1, size: 100, priority: TouchPriority.Interface2);
        view.m_MainMenuButton = Ui.Button(panel, "MainMenuButton", "Home", 200, -20, -1, size: 100, priority: TouchPriority.Interface2);
        view.m_LostEmbers = [LostEmbers(panel, -200), LostEmbers(panel, 200)];
        Ui.Corner(root, "CloseButton", "Close", "CLOSE", -1, TouchPriority.Interface2);
        Ui.Finish(root);
    });

    // Both ways off the road leave this ride's embers behind: a picture says so, again and again.
    static Node LostEmbers(Node panel, float x) => Ui.Picture(panel, "LostEmbers", "EmberLost", x, -116, -1, RideAtlas.Path).Node.Add<FadingSign>().Node;
}

/// <summary>The panel grows with its page and shrinks with it.</summary>
sealed class ComesAndGoes : Component
{
    const float Quick = 0.2f;

    [Stored] public View m_View = null!;
    float there;

    protected override void OnFrame()
    {
        bool isLeaving = m_View.State is ViewStateId.Closing or ViewStateId.Closed;
        there = Math.Clamp(there + (isLeaving ? -1 : 1) * Time.RealDelta / Quick, 0, 1);
        Node.LocalScale = new(MathF.Max(0.01f, Smooth(0, 1, there)));
    }
}

/// <summary>Comes and goes, also while the ride stands still.</summary>
sealed class FadingSign : Component
{
    const float Period = 2.4f, Faintest = 0.5f;
    float age;

    protected override void OnFrame()
    {
        age += Time.RealDelta;
        Node.Get<VorelSprite>()!.Alpha = Mix(Faintest, 1, 0.5f + 0.5f * MathF.Cos(age / Period * MathF.Tau));
    }
}
