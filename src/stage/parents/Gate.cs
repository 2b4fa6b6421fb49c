using Engine.Canvases;
using Vorel.AgeGates;
using Vorel.AgeGates.UI;
using Vorel.UI;
using Vorel.UI.Navigation;

namespace Velmora.Stage;

/// The card on which a grown-up types numbers, or finds a shape or a T-shirt.
sealed class Gate : StageModule
{
    const int Key = 84, Step = 90;

    public override void Register(Catalogue catalogue)
    {
        // two ways lead here; the second one belongs to the button of the other games
        foreach (string name in (string[])["AgeGate", "MoreAppsGate"]) catalogue.Scene(name, () => Build(name));
        catalogue.Asset("Security/AccessCodeAgeGate", () =>
        {
            var code = DataAsset.Make<AccessCodeAgeGate>();
            code._accessCode = "86139";
            return code;
        });
    }

    static void Build(string name)
    {
        var root = new Node(name);
        var view = root.Add<AgeGateView>();
        var sheet = Page.Sheet(view);
        view.AgeGate = sheet.Add<AgeGate>();
        var ui = view.AgeGate._ageGateViewUI = sheet.Add<AgeGateViewUi>();
        ui._exitGateFailSFX = Resources.Load<Sound>("Audio/SFX/UI_GateWrong");

        var behind = Page.Picture(sheet, "FullScreenClose", "", takesTaps: true);
        behind.Color = default;
        behind.Node.Rect!.Fill();
        ui._fullScreenCloseButton = behind.Node.Add<VUIButton>();
        ui._fullScreenCloseButton.Links.IsNone = true;

        var card = ui._background = Page.Box(sheet, "Background", 0, 0, 820, 0);
        (card.Rect!.AnchorMin, card.Rect.AnchorMax) = (new(0.5f, 0.16f), new(0.5f, 0.84f));
        Page.Picture(card, "Paper", "Paper", takesTaps: true).Node.Rect!.Fill(-30, -30, -30, -30);

        Texts(card, ui);
        ui._keypad = card.Add<AgeGateKeypad>();
        Numbers(card, ui);
        Pictures(card, ui);
        ui._closeButton = Page.Round(sheet, "CloseButton", "Close", -430, 302).Hold(0, 1);
        ui._closeButtonGraphic = ui._closeButton.Node;

        var links = sheet.Add<AgeGateNavigationLayout>();
        links._closeButton = ui._closeButton;
        links._navigationGroups = [.. ((Node[])[ui._keypadNumbers!, ui._keypadShapes!, ui._keypadTShirt!]).Select(it => it.Add<NavigationGroup>())];
        Page.Finish(root);
    }

    static void Texts(Node card, AgeGateViewUi ui)
    {
        var labels = ui._labels = card.Add<AgeGateLabels>();
        var heading = Page.Box(card, "Heading", 0, 172, 740, 120);
        var column = heading.Add<Row>();
        (column.IsVertical, column.Fills, column.Spacing, column.Align) = (true, true, 4, Anchor.Middle);
        labels._topTitleText = Page.Words(heading, "TopTitle", "", 0, 0, 740, 30, 17, Styles.Quiet, isBold: false);
        labels._middleTitleText = Page.Words(heading, "MiddleTitle", "", 0, 0, 740, 30, 17, Styles.Quiet, isBold: false);
        labels._titleText = Page.Words(heading, "TitleText", "", 0, 0, 740, 44, 24);
        ui._titleText = heading;

        var message = ui._challengeMessage = Page.Box(card, "ChallengeMessage", -176, 0, 400, 300);
        labels._challengePromptText = Page.Words(message, "ChallengePromptText", "", 0, 72, 410, 120, 22);
        ui._challengePromptText = labels._challengePromptText.Node;
        var input = ui._inputLayout = Page.Box(message, "InputLayout", 0, -42, 320, 78);
        Page.Picture(input, "Field", "Field", width: 320, height: 78);
        labels._userInputText = Page.Words(input, "UserInput", "", 0, 0, 296, 60, 30);
        ui._userInputField = input;

        var note = Page.Box(card, "LeavingApp", -176, -212, 400, 34);
        labels._bottomTitleText = ui._leavingAppDisclaimerText = Page.Words(note, "Text", "", 0, 0, 400, 34, 14, Styles.Quiet, isBold: false);
    }

    static void Numbers(Node card, AgeGateViewUi ui)
    {
        var keys = ui._keypadNumbers = Page.Box(card, "KeypadNumbers", 230, -56, 3 * Step, 4 * Step);
        for (int digit = 0; digit < 10; digit++)
        {
            int column = digit == 0 ? 1 : (digit - 1) % 3, row = digit == 0 ? 3 : (digit - 1) / 3;
            var key = Page.Button<AgeGateKeypadButton>(keys, $"Key{digit}", $"{digit}", (column - 1) * Step, (1.5f - row) * Step, Key, Key);
            key._buttonNumber = digit;
            ui._keypad!._buttons.Add(key);
            ui._keypad._buttonDigitTexts.Add(key._text!);
        }
        ui._keypad!._resetInputButton = Sign(keys, "Again", "again", -Step);
        ui._keypad._okButton = Sign(keys, "Done", "check", Step);
    }

    static VUIButton Sign(Node keys, string name, string icon, float x)
    {
        var key = Page.Button(keys, name, "", x, -1.5f * Step, Key, Key, isStrong: icon == "check");
        Page.Picture(key.Node, "Icon", "Icon-" + icon, ink: icon == "check" ? 0xFFFFFF : Styles.Quiet);
        key.Node.Active = false;
        return key;
    }

    static void Pictures(Node card, AgeGateViewUi ui)
    {
        var shapes = ui._keypadShapes = Page.Box(card, "KeypadShapes", 0, -50, 700, 160);
        for (int i = 0; i < 4; i++)
        {
            var key = PictureKey(shapes, $"Shape{i}", (i - 1.5f) * 170, 148, 0xDCCFB4);
            Page.Picture(key.Node, "Shape", "", width: 96, height: 96);
            ui._keypad!._buttons.Add(key);
        }
        var shirts = ui._keypadTShirt = Page.Box(card, "KeypadTShirt", 0, -60, 740, 230);
        for (int i = 0; i < 3; i++)
        {
            var key = PictureKey(shirts, $"Shirt{i}", (i - 1) * 242, 210, Frames.Sheet);
            key.Node.Add<ExitGateShirtGraphic>()._targetImage = Page.Picture(key.Node, "Picture", "", width: 200, height: 200);
            ui._keypad!._buttons.Add(key);
        }

        var exit = ui._exitGateContent = Page.Box(card, "ExitGateContent", 0, 0, 820, 520);
        ui._exitGateBackButton = Page.Round(exit, "BackButton", "Close", -350, 200);
        ui._exitGateAppImage = Page.Picture(exit, "AppImage", "", -230, 170, 120, 120);
        ui._appImage = Page.Picture(card, "AppImage", "", -330, 170, 110, 110);
        var words = Page.Box(exit, "Title", 90, 170, 500, 130);
        var column = words.Add<Row>();
        (column.IsVertical, column.Fills, column.Align) = (true, true, Anchor.Middle);
        var title = ui._exitGateTitleText = words.Add<ExitGateTitleText>();
        title._firstPartText = Page.Words(words, "First", "", 0, 0, 500, 40, 20);
        title._middlePart = Page.Words(words, "Middle", "", 0, 0, 500, 40, 18, Styles.Quiet);
        title._endPart = Page.Words(words, "End", "", 0, 0, 500, 40, 20);
        foreach (var hidden in (Node[])[shapes, shirts, exit, ui._exitGateAppImage.Node, ui._appImage.Node, words]) hidden.Active = false;
    }

    /// Its label holds what the key means and is not seen.
    static VUIButton PictureKey(Node parent, string name, float x, float size, int ink)
    {
        var key = Page.Button(parent, name, "", x, 0, size, size);
        key.Target!.Color = Ink(Hex(ink));
        EngineObject.Destroy(key.Node.Get<ButtonStyler>());
        key._isTextStyled = false;
        key._text!.Color = default;
        return key;
    }
}
