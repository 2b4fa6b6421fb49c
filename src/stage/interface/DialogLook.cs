using Engine.Canvases;
using Vorel.Core;
using Vorel.Localization.Services;
using Vorel.UI;
using Vorel.UI.Views.Dialogs;

namespace Velmora.Stage;

/// <summary>Highlights the answer that changes nothing, and gives it the focus first.
/// "Time for a rest?" is shown to children too, on a panel like theirs: the moon quits, the arrow continues the game.</summary>
sealed class DialogLook : Component
{
    const string QuitMessageKey = "QUIT_CONFIRMATION_MESSAGE";
    const float BelowRibbon = -48, Gap = 110;

    [Stored] public DialogPromptView View = null!;
    bool isStyled;

    protected override void OnLateFrame()
    {
        if (isStyled || View._message is not { Text: { Length: > 0 } text } message) return;
        isStyled = true;
        View._cancelButton?.IsDefault = true;
        if (text != CoreServices.Get<ILocalizationService>()?.GetText(QuitMessageKey, ""))
        {
            if (View is not { Style: { } style, _cancelButton: { Node.Active: true } no, _confirmButton: { Node.Active: true } yes }) return;
            (no.BackgroundColors, no.ForegroundColors) = (Styles.Strong, Styles.StrongText);
            (yes.BackgroundColors, yes.ForegroundColors) = (style.ButtonColors, style.ButtonTextColors);
            return;
        }
        message.Font = Resources.LoadRequired<Font>("Fonts/VelmoraRound-Bold")!;
        message.FontSize = message.MaxFontSize = 31;
        message.Color = new(1, 1, 1);
        Node.FindChild("Paper")!.Get<VUIImage>()!.Color = default;
        var board = CanvasUi.Image(Node, "Board", "RestPanel", 0, BelowRibbon, atlas: InterfaceAtlas.Backgrounds).Node;
        board.Add<PreferredSize>().IgnoresLayout = true;
        (board.SiblingIndex, board.Layer) = (1, Node.Layer);
        ShowPicture(View._confirmButton!, "Rest", 1.3f);
        var play = View._cancelButton!;
        PayoffUi.AddPulse(ShowPicture(play, "Halo", 1.55f));
        ShowPicture(play, "Play", 1.55f);
        play.Node.SiblingIndex = play.Node.Parent!.Children.Length - 1;
        var answers = View._buttonsContainer!.Get<StackLayout>()!;
        (answers.Spacing, answers.Padding) = (Gap, new(0, -24, 0, 20));
    }

    static Node ShowPicture(VUIButton button, string spriteName, float size)
    {
        button._text!.Node.Active = false;
        var preferredSize = button.Node.Get<PreferredSize>()!;
        preferredSize.Width = preferredSize.Height = CanvasUi.MinTouchSize * size;
        var transparent = new Color(1, 1, 1, 0);
        button.BackgroundColors = new() { Normal = transparent, Hovered = transparent, Focused = transparent, Pressed = transparent, Disabled = transparent };
        var image = CanvasUi.Image(button.Node, "Picture", spriteName, atlas: InterfaceAtlas.Buttons).Node;
        image.LocalScale = new(size);
        image.Layer = button.Node.Layer;
        return image;
    }
}
