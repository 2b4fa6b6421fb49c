using Engine.Canvases;
using Vorel.AgeGates;
using Vorel.AgeGates.UI;
using Vorel.UI;
using Vorel.UI.Navigation;

namespace Velmora.Stage;

/// <summary>The card on which a grown-up types numbers, or finds a shape or a T-shirt.</summary>
sealed class Gate : StageModule
{
    const int Key = 88, Step = 96, MostDigits = 5;

    public override void Register(Catalogue catalogue)
    {
        // two ways lead here; the second one belongs to the button of the other games
        foreach (string name in (string[])["AgeGate", "MoreAppsGate"]) catalogue.Scene(name, () => Build<AgeGate>(name));
        catalogue.Scene("MixedAudienceGate", () => Build<MixedAudienceAgeGate>("MixedAudienceGate"));
        catalogue.Asset("Security/AccessCodeAgeGate", () =>
        {
            var code = DataAsset.Make<AccessCodeAgeGate>();
            code._accessCode = "86139";
            return code;
        });
    }

    static void Build<T>(string name) where T : AgeGate, new()
    {
        var root = new Node(name);
        var view = root.Add<AgeGateView>();
        var sheet = Page.Sheet(view);
        sheet.Add<FadesIn>();
        view.AgeGate = sheet.Add<T>();
        var ui = view.AgeGate._ageGateViewUI = sheet.Add<AgeGateViewUi>();
        ui._exitGateFailSFX = Sounds.Of("UI_GateWrong");

        var behind = Page.Picture(sheet, "FullScreenClose", "", takesTaps: true);
        behind.Color = default;
        behind.Node.Rect!.Fill();
        ui._fullScreenCloseButton = behind.Node.Add<VUIButton>();
        ui._fullScreenCloseButton.Links.IsNone = true;

        var card = ui._background = Page.Box(sheet, "Background", 0, 0, 820, 0);
        (card.Rect!.AnchorMin, card.Rect.AnchorMax) = (new(0.5f, 0.156f), new(0.5f, 0.808f));
        Page.Picture(card, "Paper", "Paper", takesTaps: true).Node.Rect!.Fill(-30, -30, -30, -30);

        var look = card.Add<GateLook>();
        look.Gate = view.AgeGate;
        look.Ui = ui;
        look.Behind = behind;
        Texts(card, ui, look);
        ui._keypad = card.Add<AgeGateKeypad>();
        Numbers(card, ui);
        if (view.AgeGate is MixedAudienceAgeGate gate) GiveKeys(gate, ui._keypad);
        Pictures(sheet, card, ui);
        ui._closeButtonGraphic = Corner(sheet, "CloseButtonPlace");
        ui._closeButton = Page.Round(ui._closeButtonGraphic, "CloseButton", "Close", 107, -57);

        var links = sheet.Add<AgeGateNavigationLayout>();
        links._closeButton = ui._closeButton;
        links._navigationGroups = [.. ((Node[])[ui._keypadNumbers!, ui._keypadShapes!, ui._keypadTShirt!]).Select(it => it.Add<NavigationGroup>())];
        Page.Finish(root);
    }

    // Some questions put the close button here themselves.
    static Node Corner(Node sheet, string name)
    {
        var corner = Page.Box(sheet, name, -25, -25, 0, 0);
        corner.Rect!.AnchorMin = corner.Rect.AnchorMax = new(0, 1);
        return corner;
    }

    static void Texts(Node card, AgeGateViewUi ui, GateLook look)
    {
        var labels = ui._labels = card.Add<AgeGateLabels>();
        var heading = ui._titleText = Page.Box(card, "Heading");
        look.Column = heading.Add<Row>();
        look.Column.IsVertical = true;
        look.Column.Fills = true;
        look.Column.Spacing = 4;
        labels._topTitleText = Page.Words(heading, "TopTitle", "", 0, 0, 460, 30, 17, Styles.Quiet, isBold: false, anchor: Anchor.Left);
        labels._middleTitleText = Page.Words(heading, "MiddleTitle", "", 0, 0, 460, 30, 17, Styles.Quiet, isBold: false, anchor: Anchor.Left);
        labels._titleText = Page.Words(heading, "TitleText", "", 0, 0, 460, 44, 24, isBold: false);

        var message = ui._challengeMessage = Page.Box(card, "ChallengeMessage", -176, 0, 380, 300);
        labels._challengePromptText = Page.Words(message, "ChallengePromptText", "", 0, 46, 380, 124, 26, isBold: false, anchor: Anchor.TopLeft);
        ui._challengePromptText = labels._challengePromptText.Node;
        var input = ui._inputLayout = ui._userInputField = Page.Box(message, "InputLayout", 0, 0, 380, 74);
        for (int i = 0; i < MostDigits; i++)
        {
            var box = Page.Picture(input, $"Box{i}", "Field", i * 72 - 159, 0, 62, 74);
            look.Digits.Add(Page.Words(box.Node, "Digit", "", 0, 0, 60, 60, 24));
        }
        labels._userInputText = Page.Words(input, "UserInput", "", 0, 0, 380, 74, 22, anchor: Anchor.Left);

        var note = Page.Box(card, "LeavingApp", 0, -198, 732, 34);
        labels._bottomTitleText = ui._leavingAppDisclaimerText = Page.Words(note, "Text", "", 0, 0, 732, 34, 13, Styles.Quiet, isBold: false);
    }

    static void Numbers(Node card, AgeGateViewUi ui)
    {
        var keys = ui._keypadNumbers = Page.Box(card, "KeypadNumbers", 230, 0, 3 * Step, 4 * Step);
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

    // This gate looks after its last two keys itself: "done" takes on its colour once there is something to send.
    static void GiveKeys(MixedAudienceAgeGate gate, AgeGateKeypad keypad)
    {
        (gate._clearButton, gate._validateButton) = (keypad._resetInputButton, keypad._okButton);
        keypad._resetInputButton = keypad._okButton = null;
        gate._clearButton!.Node.Active = gate._validateButton!.Node.Active = true;
        var face = gate._validateButtonImage = (VUIImage)gate._validateButton.Target!;
        face.Color = Ink(Hex(Styles.Grey));
        gate._validateButton.Faces = new() { Normal = face.Sprite, Pressed = face.Sprite };
        gate._validatedCheckmarkSpriteUnpressed = gate._validatedCheckmarkSpritePressed = face.Sprite;
        gate._validatedCheckmarkSpritePressedColor = Ink(Hex(Styles.Plum));
    }

    static VUIButton Sign(Node keys, string name, string icon, float x)
    {
        var key = Page.Button(keys, name, "", x, -1.5f * Step, Key, Key, isStrong: icon == "check");
        Page.Picture(key.Node, "Icon", "Icon-" + icon, ink: icon == "check" ? 0xFFFFFF : Styles.Quiet);
        key.Node.Active = false;
        return key;
    }

    static void Pictures(Node sheet, Node card, AgeGateViewUi ui)
    {
        var shapes = ui._keypadShapes = Page.Box(card, "KeypadShapes", 0, -64, 700, 160);
        for (int i = 0; i < 4; i++)
        {
            var key = PictureKey(shapes, $"Shape{i}", (i - 1.5f) * 170, 148);
            key.Target!.Color = Ink(Hex(0xDCCFB4));
            key.Node.Add<PressedButtonEffect>().VUIImage = Page.Picture(key.Node, "Shape", "", width: 96, height: 96);
            ui._keypad!._buttons.Add(key);
        }
        var shirts = ui._keypadTShirt = Page.Box(card, "KeypadTShirt", 0, -62, 740, 230);
        for (int i = 0; i < 3; i++)
        {
            var key = PictureKey(shirts, $"Shirt{i}", (i - 1) * 242, 220);
            key.Target!.Color = default;
            key.Node.Add<ExitGateShirtGraphic>()._targetImage = Page.Picture(key.Node, "Picture", "", width: 236, height: 236);
            ui._keypad!._buttons.Add(key);
        }

        ui._appImage = Page.Icon(card, -300, 130, 130);
        var exit = ui._exitGateContent = Page.Box(sheet, "ExitGateContent");
        exit.Rect!.Fill();
        ui._exitGateBackButton = Page.Round(Corner(exit, "BackButtonPlace"), "BackButton", "Close", 107, -57);
        ui._exitGateAppImage = Page.Icon(exit, -300, 130, 130);
        var words = Page.Box(exit, "Title", 56, 130, 520, 130);
        var column = words.Add<Row>();
        column.IsVertical = true;
        column.Fills = true;
        column.Spacing = 6;
        column.Align = Anchor.Middle;
        var title = ui._exitGateTitleText = words.Add<ExitGateTitleText>();
        title._firstPartText = Part(words, "First");
        var end = Page.Box(words, "End", 0, 0, 560, 44);
        var ending = end.Add<Row>();                                   // beside each other they would break in the middle
        (ending.IsVertical, ending.Fills, ending.Spacing) = (true, true, 6);
        (title._middlePart, title._endPart) = (Part(end, "Middle"), Part(end, "Last"));
        var rating = ui._exitGateESRBLogo = Page.Picture(exit, "AgeRating", "Round", 342, 170, 72, 72, Styles.Sand).Node;
        Page.Picture(rating, "Icon", "Icon-grown", ink: Styles.Quiet);
        foreach (var hidden in (Node[])[shapes, shirts, exit, ui._exitGateAppImage.Node, ui._appImage.Node, words, rating]) hidden.Active = false;
    }

    static VUIText Part(Node parent, string name) => Page.Words(parent, name, "", 0, 0, 560, 44, 20, isBold: false, anchor: Anchor.Left);

    // Its label holds what the key means and is not seen.
    static VUIButton PictureKey(Node parent, string name, float x, float size)
    {
        var key = Page.Button(parent, name, "", x, 0, size, size);
        EngineObject.Destroy(key.Node.Get<ButtonStyler>());
        key._isTextStyled = false;
        key._text!.Color = default;
        return key;
    }
}
