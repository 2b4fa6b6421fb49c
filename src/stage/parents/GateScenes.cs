using Engine.Canvases;
using Vorel.AgeGates;
using Vorel.AgeGates.UI;
using Vorel.UI;
using Vorel.UI.Navigation;

namespace Velmora.Stage;

/// <summary>The age gate: a card on which a grown-up types numbers, or finds a shape or a T-shirt.</summary>
sealed class GateScenes : StageModule
{
    const int KeySize = 88, KeySpacing = 96, MaxDigits = 5;

    public override void Register(AssetRegistry registry)
    {
        // the same gate for two views; the second one belongs to the button for other games
        foreach (string name in (string[])["AgeGate", "MoreAppsGate"]) registry.AddScene(name, () => Build<AgeGate>(name));
        registry.AddScene("MixedAudienceGate", () => Build<MixedAudienceAgeGate>("MixedAudienceGate"));
        registry.AddAsset("Security/AccessCodeAgeGate", () =>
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
        var canvas = CanvasUi.AddCanvas(view);
        canvas.Add<FadeIn>();
        view.AgeGate = canvas.Add<T>();
        var ui = view.AgeGate._ageGateViewUI = canvas.Add<AgeGateViewUi>();
        ui._exitGateFailSFX = Sounds.Effect("UI_GateWrong");

        var backdrop = CanvasUi.Image(canvas, "FullScreenClose", "", takesTaps: true);
        backdrop.Color = default;
        backdrop.Node.Rect!.Fill();
        ui._fullScreenCloseButton = backdrop.Node.Add<VUIButton>();
        ui._fullScreenCloseButton.Neighbors.IsNone = true;

        var card = ui._background = CanvasUi.Box(canvas, "Background", 0, 0, 820, 0);
        (card.Rect!.AnchorMin, card.Rect.AnchorMax) = (new(0.5f, 0.156f), new(0.5f, 0.808f));
        CanvasUi.Image(card, "Paper", "Paper", takesTaps: true).Node.Rect!.Fill(-30, -30, -30, -30);

        var layout = card.Add<AgeGateLayout>();
        layout.Gate = view.AgeGate;
        layout.Ui = ui;
        layout.Backdrop = backdrop;
        AddTexts(card, ui, layout);
        ui._keypad = card.Add<AgeGateKeypad>();
        AddNumberKeys(card, ui);
        if (view.AgeGate is MixedAudienceAgeGate gate) TransferKeys(gate, ui._keypad);
        AddPictureKeys(canvas, card, ui);
        ui._closeButtonGraphic = TopLeftAnchor(canvas, "CloseButtonPlace");
        ui._closeButton = CanvasUi.RoundButton(ui._closeButtonGraphic, "CloseButton", "Close", 107, -57);

        var navigation = canvas.Add<AgeGateNavigationLayout>();
        navigation._closeButton = ui._closeButton;
        navigation._navigationGroups = [.. ((Node[])[ui._keypadNumbers!, ui._keypadShapes!, ui._keypadTShirt!]).Select(it => it.Add<NavigationGroup>())];
        CanvasUi.Finish(root);
    }

    // Same offset as some questions set themselves.
    static Node TopLeftAnchor(Node parent, string name)
    {
        var corner = CanvasUi.Box(parent, name, -25, -25, 0, 0);
        corner.Rect!.AnchorMin = corner.Rect.AnchorMax = new(0, 1);
        return corner;
    }

    static void AddTexts(Node card, AgeGateViewUi ui, AgeGateLayout layout)
    {
        var labels = ui._labels = card.Add<AgeGateLabels>();
        var heading = ui._titleText = CanvasUi.Box(card, "Heading");
        layout.Column = heading.Add<StackLayout>();
        layout.Column.IsVertical = true;
        layout.Column.Stretches = true;
        layout.Column.Spacing = 4;
        labels._topTitleText = CanvasUi.Label(heading, "TopTitle", "", 0, 0, 460, 30, 17, Styles.Quiet, isBold: false, alignment: Alignment.Left);
        labels._middleTitleText = CanvasUi.Label(heading, "MiddleTitle", "", 0, 0, 460, 30, 17, Styles.Quiet, isBold: false, alignment: Alignment.Left);
        labels._titleText = CanvasUi.Label(heading, "TitleText", "", 0, 0, 460, 44, 24, isBold: false);

        var message = ui._challengeMessage = CanvasUi.Box(card, "ChallengeMessage", -176, 0, 380, 300);
        labels._challengePromptText = CanvasUi.Label(message, "ChallengePromptText", "", 0, 46, 380, 124, 26, isBold: false, alignment: Alignment.TopLeft);
        ui._challengePromptText = labels._challengePromptText.Node;
        var input = ui._inputLayout = ui._userInputField = CanvasUi.Box(message, "InputLayout", 0, 0, 380, 74);
        for (int i = 0; i < MaxDigits; i++)
        {
            var box = CanvasUi.Image(input, $"Box{i}", "Field", i * 72 - 159, 0, 62, 74);
            layout.Digits.Add(CanvasUi.Label(box.Node, "Digit", "", 0, 0, 60, 60, 24));
        }
        labels._userInputText = CanvasUi.Label(input, "UserInput", "", 0, 0, 380, 74, 22, alignment: Alignment.Left);

        var note = CanvasUi.Box(card, "LeavingApp", 0, -198, 732, 34);
        labels._bottomTitleText = ui._leavingAppDisclaimerText = CanvasUi.Label(note, "Text", "", 0, 0, 732, 34, 13, Styles.Quiet, isBold: false);
    }

    static void AddNumberKeys(Node card, AgeGateViewUi ui)
    {
        var keys = ui._keypadNumbers = CanvasUi.Box(card, "KeypadNumbers", 230, 0, 3 * KeySpacing, 4 * KeySpacing);
        for (int digit = 0; digit < 10; digit++)
        {
            int column = digit == 0 ? 1 : (digit - 1) % 3, row = digit == 0 ? 3 : (digit - 1) / 3;
            var key = CanvasUi.Button<AgeGateKeypadButton>(keys, $"Key{digit}", $"{digit}", (column - 1) * KeySpacing, (1.5f - row) * KeySpacing, KeySize, KeySize);
            key._buttonNumber = digit;
            ui._keypad!._buttons.Add(key);
            ui._keypad._buttonDigitTexts.Add(key._text!);
        }
        ui._keypad!._resetInputButton = IconKey(keys, "Again", "again", -KeySpacing);
        ui._keypad._okButton = IconKey(keys, "Done", "check", KeySpacing);
    }

    // This gate controls its last two keys itself: "Done" gets its color once there is something to send.
    static void TransferKeys(MixedAudienceAgeGate gate, AgeGateKeypad keypad)
    {
        (gate._clearButton, gate._validateButton) = (keypad._resetInputButton, keypad._okButton);
        keypad._resetInputButton = keypad._okButton = null;
        gate._clearButton!.Node.Active = gate._validateButton!.Node.Active = true;
        var graphic = gate._validateButtonImage = (VUIImage)gate._validateButton.StateGraphic!;
        graphic.Color = ToColor(Hex(Styles.Gray));
        gate._validateButton.Sprites = new() { Normal = graphic.Sprite, Pressed = graphic.Sprite };
        gate._validatedCheckmarkSpriteUnpressed = gate._validatedCheckmarkSpritePressed = graphic.Sprite;
        gate._validatedCheckmarkSpritePressedColor = ToColor(Hex(Styles.Plum));
    }

    static VUIButton IconKey(Node keys, string name, string icon, float x)
    {
        var key = CanvasUi.Button(keys, name, "", x, -1.5f * KeySpacing, KeySize, KeySize, isStrong: icon == "check");
        CanvasUi.Image(key.Node, "Icon", "Icon-" + icon, color: icon == "check" ? 0xFFFFFF : Styles.Quiet);
        key.Node.Active = false;
        return key;
    }

    static void AddPictureKeys(Node canvas, Node card, AgeGateViewUi ui)
    {
        var shapes = ui._keypadShapes = CanvasUi.Box(card, "KeypadShapes", 0, -64, 700, 160);
        for (int i = 0; i < 4; i++)
        {
            var key = PictureKey(shapes, $"Shape{i}", (i - 1.5f) * 170, 148);
            key.StateGraphic!.Color = ToColor(Hex(0xDCCFB4));
            key.Node.Add<PressedButtonEffect>().VUIImage = CanvasUi.Image(key.Node, "Shape", "", width: 96, height: 96);
            ui._keypad!._buttons.Add(key);
        }
        var shirts = ui._keypadTShirt = CanvasUi.Box(card, "KeypadTShirt", 0, -62, 740, 230);
        for (int i = 0; i < 3; i++)
        {
            var key = PictureKey(shirts, $"Shirt{i}", (i - 1) * 242, 220);
            key.StateGraphic!.Color = default;
            key.Node.Add<ExitGateShirtGraphic>()._targetImage = CanvasUi.Image(key.Node, "Picture", "", width: 236, height: 236);
            ui._keypad!._buttons.Add(key);
        }

        ui._appImage = CanvasUi.Icon(card, -300, 130, 130);
        var exit = ui._exitGateContent = CanvasUi.Box(canvas, "ExitGateContent");
        exit.Rect!.Fill();
        ui._exitGateBackButton = CanvasUi.RoundButton(TopLeftAnchor(exit, "BackButtonPlace"), "BackButton", "Close", 107, -57);
        ui._exitGateAppImage = CanvasUi.Icon(exit, -300, 130, 130);
        var titleNode = CanvasUi.Box(exit, "Title", 56, 130, 520, 130);
        var column = titleNode.Add<StackLayout>();
        column.IsVertical = true;
        column.Stretches = true;
        column.Spacing = 6;
        column.Alignment = Alignment.Center;
        var title = ui._exitGateTitleText = titleNode.Add<ExitGateTitleText>();
        title._firstPartText = TitleLine(titleNode, "First");
        var end = CanvasUi.Box(titleNode, "End", 0, 0, 560, 44);
        var endColumn = end.Add<StackLayout>();                        // side by side they would break in the middle
        (endColumn.IsVertical, endColumn.Stretches, endColumn.Spacing) = (true, true, 6);
        (title._middlePart, title._endPart) = (TitleLine(end, "Middle"), TitleLine(end, "Last"));
        var rating = ui._exitGateESRBLogo = CanvasUi.Image(exit, "AgeRating", "Round", 342, 170, 72, 72, Styles.Sand).Node;
        CanvasUi.Image(rating, "Icon", "Icon-grown", color: Styles.Quiet);
        foreach (var hidden in (Node[])[shapes, shirts, exit, ui._exitGateAppImage.Node, ui._appImage.Node, titleNode, rating]) hidden.Active = false;
    }

    static VUIText TitleLine(Node parent, string name) => CanvasUi.Label(parent, name, "", 0, 0, 560, 44, 20, isBold: false, alignment: Alignment.Left);

    // The label holds the key's meaning and is invisible.
    static VUIButton PictureKey(Node parent, string name, float x, float size)
    {
        var key = CanvasUi.Button(parent, name, "", x, 0, size, size);
        EngineObject.Destroy(key.Node.Get<ButtonStyler>());
        key._isTextStyled = false;
        key._text!.Color = default;
        return key;
    }
}
