using Engine.Canvases;
using Vorel.Core;
using Vorel.Localization.Services;
using Vorel.UI;
using Vorel.UI.Views.Dialogs;

namespace Velmora.Stage;

/// <summary>Of two answers the one that changes nothing stands out, and keys come to it first.
/// "Time for a rest?" is asked of children, too, on a board like theirs: the moon says good night, the arrow goes on playing.</summary>
sealed class DialogLook : Component
{
    const string Question = "QUIT_CONFIRMATION_MESSAGE";
    const float BelowRibbon = -48, Gap = 110;

    [Stored] public DialogPromptView m_View = null!;
    bool isDressed;

    protected override void OnLateFrame()
    {
        if (isDressed || m_View._message is not { Text: { Length: > 0 } words } message) return;
        isDressed = true;
        m_View._cancelButton?.LeadsOn = true;
        if (words != CoreServices.Get<ILocalizationService>()?.GetText(Question, ""))
        {
            if (m_View is not { Style: { } style, _cancelButton: { Node.Active: true } no, _confirmButton: { Node.Active: true } yes }) return;
            (no.BackgroundColors, no.ForegroundColors) = (Styles.Strong, Styles.OnStrong);
            (yes.BackgroundColors, yes.ForegroundColors) = (style.ButtonColors, style.ButtonTextColors);
            return;
        }
        message.Font = Resources.Need<Font>("Fonts/VelmoraRound-Bold")!;
        message.Size = message.BestMax = 31;
        message.Color = new(1, 1, 1);
        Node.Child("Paper")!.Get<VUIImage>()!.Color = default;
        var board = Page.Picture(Node, "Board", "RestPanel", 0, BelowRibbon, atlas: InterfaceAtlas.Sheets).Node;
        board.Add<Wish>().IsFree = true;
        (board.SiblingIndex, board.Layer) = (1, Node.Layer);
        Dress(m_View._confirmButton!, "Rest", 1.3f);
        var play = m_View._cancelButton!;
        PayoffPieces.Breathe(Dress(play, "Halo", 1.55f));
        Dress(play, "Play", 1.55f);
        play.Node.SiblingIndex = play.Node.Parent!.Children.Length - 1;
        var answers = m_View._buttonsContainer!.Get<Row>()!;
        (answers.Spacing, answers.Padding) = (Gap, new(0, -24, 0, 20));
    }

    static Node Dress(VUIButton button, string picture, float size)
    {
        button._text!.Node.Active = false;
        var wish = button.Node.Get<Wish>()!;
        wish.Width = wish.Height = Page.Least * size;
        var glass = new Color(1, 1, 1, 0);
        button.BackgroundColors = new() { Normal = glass, Highlighted = glass, Selected = glass, Pressed = glass, Disabled = glass };
        var face = Page.Picture(button.Node, "Picture", picture, atlas: InterfaceAtlas.Buttons).Node;
        face.LocalScale = new(size);
        face.Layer = button.Node.Layer;
        return face;
    }
}
