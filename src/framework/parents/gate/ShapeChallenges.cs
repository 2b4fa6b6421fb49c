using Vorel.AgeGates.UI;
using Vorel.UI;

namespace Vorel.AgeGates.Challenges;

/// <summary>"Tap the gray circle."</summary>
public class ShapeChallenge : AgeGateChallenge, IAnswerableChallenge
{
    public enum Shapes { Triangle, Square, Circle, Heart }
    public enum Colours { Black, Grey, White }

    static readonly Color32 s_greyColor = new(153, 153, 153);
    readonly int _allShapesLength = Enum.GetValues<Shapes>().Length, _allColoursLength = Enum.GetValues<Colours>().Length;
    string _answer = "";

    public List<VUIButton> ShapeButtons = [];
    public string Answer => _answer;

    public ShapeChallenge(AgeGateViewUi? ui, Dictionary<string, object?>? challengeParameters)
    {
        AgeGateTelemetry.AddProperty(AgeGateTelemetry.GateType, "Shape");
        MoveToLayer(ui, challengeParameters);
        if (ui == null || this is ShapeImageChallenge) return;       // it sets up its own panel
        SetupUi(ui);
        SetupButtons(ui);
        Reset();
    }

    protected virtual void SetupUi(AgeGateViewUi ui)
    {
        ui.ShowOnly(ui.KeypadShapes);
        ui.SetBackgroundHeight(0.16f, 0.84f);
    }

    protected void SetupButtons(AgeGateViewUi ui) => ShapeButtons = ui.ActiveButtons();

    protected virtual string SetLocalizedShapeQuestion(string answer) => Text($"AGEGATE_SHAPE_{answer}");

    public override void Reset()
    {
        if (ShapeButtons.Count == 0) return;
        List<Shapes> shapes = [.. Enum.GetValues<Shapes>()];
        List<Colours> colors = [Colours.White, Colours.Grey, Colours.Black];
        int correctIndex = Rng.Range(0, ShapeButtons.Count);
        var color = (Colours)Rng.Range(0, _allColoursLength);
        var shape = (Shapes)Rng.Range(0, _allShapesLength);
        for (int i = 0; i < ShapeButtons.Count; i++)
        {
            string name = $"{color}{shape}";
            if (i == correctIndex) (_answer, _title) = (name, SetLocalizedShapeQuestion(name));
            SetupButton(ShapeButtons[i], name, shape, color);
            shapes.Remove(shape);
            colors.Remove(color);
            if (shapes.Count == 0) continue;
            color = colors.Count > 0 ? colors[Rng.Range(0, colors.Count)] : (Colours)Rng.Range(0, _allColoursLength);
            shape = shapes[Rng.Range(0, shapes.Count)];
        }
    }

    static void SetupButton(VUIButton button, string name, Shapes shape, Colours color)
    {
        if (button.Text is { } label) label.SetValue(name);
        if (button.Node.FindChild("Shape")?.Get<VUIImage>() is not { } image) return;
        image.SetTexture(Resources.Load<Texture>($"Sprites/{(Enum.IsDefined(shape) ? shape : Shapes.Triangle)}"));
        image.Color = color switch { Colours.Black => new(0, 0, 0), Colours.Grey => s_greyColor, _ => new(255, 255, 255) };
    }

    public override void Attempt(string value, Action<AgeGateChallengeResponse>? responseCallback)
    {
        if (_answer != "" && value != "") base.Attempt(value, responseCallback);
    }

    public override bool IsValidResponse(string input) => input == _answer;
}

/// <summary>The same challenge next to the image of the app to be opened.</summary>
public class ShapeImageChallenge : ShapeChallenge
{
    readonly Texture? _image, _mask;

    public ShapeImageChallenge(AgeGateViewUi? ui, Dictionary<string, object?>? challengeParameters) : base(ui, challengeParameters)
    {
        (_topTitle, _middleTitle) = (Text("AGEGATE_SHAPE_TITLE"), Text("AGEGATE_SHAPE_TITLE_2"));
        _image = challengeParameters?.GetValueOrDefault("IMAGE_SHAPE_GATE") as Texture;
        _mask = challengeParameters?.GetValueOrDefault("MASK_SHAPE_GATE") as Texture;
        if (challengeParameters?.GetValueOrDefault("MESSAGE_DISPLAY_DELAY_DURATION") is float delay) _messageDisplayDelayDuration = delay;
        if (ui == null) return;
        SetupImageUi(ui);
        SetupButtons(ui);
        Reset();
    }

    void SetupImageUi(AgeGateViewUi ui)
    {
        ui.ShowOnly(ui.KeypadShapes);
        AgeGateViewUi.Enable(ui.TitleBackground, false);
        AgeGateViewUi.SetAppImage(ui.AppImage, _image, _mask);
        Tint(ui.BackgroundGrayscaleImage, new(1, 1, 1));
        AgeGateViewUi.Enable(ui.KeypadBackground, true);
        Tint(ui.KeypadBackground, ui.StyleColor);
        if (ui.Labels is { } labels)
        {
            if (labels.TitleText != null) labels.TitleText.FontStyle = FontStyle.Bold;
            if (ui.LeavingAppDisclaimerText != null && labels.TopTitleText != null) ui.LeavingAppDisclaimerText.Color = labels.TopTitleText.Color;
        }
        ui.ShowLeavingAppDisclaimer = true;
        if (ui.RightTextVerticalLayout != null) ui.RightTextVerticalLayout.Alignment = Alignment.Center;
        if (ui.CloseButtonGraphic != null && ui.CloseButtonGraphic.Rect is { } close) close.AnchorOffset = new(-25, -25);
    }

    static void Tint(VUIGrayscaleImage? image, Color color)
    {
        if (image != null && image.SharedMaterial != null) image.Material.Set(VUIStyleResource.PropertyNames.GrayscaleBaseColor, color);
    }

    protected override string SetLocalizedShapeQuestion(string answer) => Text($"AGEGATE_SHAPE_{answer}_2");
}
