using Vorel.AgeGates.UI;
using Vorel.UI;

namespace Vorel.AgeGates.Challenges;

/// <summary>"Tap the T-shirt with the apple", asked before another app is opened.</summary>
public class ExitGateChallenge : AgeGateChallenge
{
    public enum ChallengeGraphic { Apple, Cloud, Flower, Heart, House, Leaf, Airplane, Star, Sun }

    public const int MaxRetries = 2, FirstAttempt = 0, SecondAttempt = 1;
    public const string NoAttempt = "NoAttempt";
    const float DimmedAlpha = 0.3f;

    public List<VUIButton> ChallengeButtons = [];
    public List<ExitGateShirtGraphic> ChallengeGraphics = [];
    public List<string> ConfiguredExitGateImages = [];
    protected readonly AgeGateViewUi? _ageGateUI;
    protected string _answer = "";

    public override int MaxRetryCount { get => MaxRetries; set => base.MaxRetryCount = value; }

    public ExitGateChallenge(AgeGateViewUi? ui, IEnumerable<string> configuredImages)
    {
        ConfiguredExitGateImages = [.. configuredImages];
        _ageGateUI = ui;
        if (ui == null) return;
        SetupUI(ui);
        if (this is ExitGateImageChallenge) return;                  // it sets up its own panel
        SetupButtons(ui);
        Reset();
    }

    protected virtual void SetupUI(AgeGateViewUi ui)
    {
        ShowShirts(ui);
        ui.SetBackgroundHeight(0.16f, 0.84f);
    }

    protected static void ShowShirts(AgeGateViewUi ui)
    {
        ui.ShowOnly(ui.KeypadTShirt);
        AgeGateViewUi.Show(ui.BackgroundGrayscaleImage?.Node, false);
        ui.ShowCloseButton = false;
        AgeGateViewUi.Show(ui.ExitGateContent, true);
    }

    protected void SetupButtons(AgeGateViewUi ui) => ChallengeButtons = ui.ActiveButtons();

    // Skips unknown names. If none are left, all images are used.
    List<ChallengeGraphic> Candidates()
    {
        List<ChallengeGraphic> all = [];
        foreach (string name in ConfiguredExitGateImages)
            if (Enum.TryParse(name, true, out ChallengeGraphic graphic) && Enum.IsDefined(graphic) && !all.Contains(graphic)) all.Add(graphic);
        return all.Count > 0 ? all : [.. Enum.GetValues<ChallengeGraphic>()];
    }

    public override void Reset()
    {
        if (ChallengeButtons.Count == 0 || ConfiguredExitGateImages.Count == 0) return;
        var candidates = Candidates();
        int correctIndex = Rng.Range(0, ChallengeButtons.Count);
        var graphic = candidates[Rng.Range(0, candidates.Count)];
        List<string> shown = [];
        ChallengeGraphics.Clear();
        for (int i = 0; i < ChallengeButtons.Count; i++)
        {
            if (i == correctIndex)
            {
                _answer = graphic.ToString();
                SetQuestion(_answer);
            }
            if (ChallengeButtons[i].Text is { } label) label.SetValue(graphic.ToString());
            if (ChallengeButtons[i].Node.Get<ExitGateShirtGraphic>() is { } shirt)
            {
                var texture = Resources.Load<Texture>($"Sprites/ExitGate/{graphic}");
                shirt.SetSprite(texture);
                ChallengeGraphics.Add(shirt);
                shown.Add(texture == null ? graphic.ToString() : texture.Name);
            }
            candidates.Remove(graphic);
            if (candidates.Count > 0) graphic = candidates[Rng.Range(0, candidates.Count)];
        }
        RecordAttempt(string.Join(',', shown));
    }

    void RecordAttempt(string shown)
    {
        if (_attemptsCount == FirstAttempt)
        {
            AgeGateTelemetry.AddProperty(AgeGateTelemetry.FirstAttemptCorrectAnswer, _answer);
            AgeGateTelemetry.AddProperty(AgeGateTelemetry.FirstAttemptImagesShown, shown);
        }
        else if (_attemptsCount != SecondAttempt) return;
        bool isFirst = _attemptsCount == FirstAttempt;
        AgeGateTelemetry.AddProperty(AgeGateTelemetry.SecondAttemptCorrectAnswer, isFirst ? NoAttempt : _answer);
        AgeGateTelemetry.AddProperty(AgeGateTelemetry.SecondAttemptImagesShown, isFirst ? NoAttempt : shown);
    }

    protected virtual void SetQuestion(string graphic) => _title = Text($"AGEGATE_TSHIRT_{graphic}");

    public override void Attempt(string value, Action<AgeGateChallengeResponse>? responseCallback)
    {
        if (_answer != "" && value != "") base.Attempt(value, responseCallback);
    }

    public override bool IsValidResponse(string input)
    {
        if (input != _answer && _ageGateUI != null) _ageGateUI.DoFailFeedback();
        foreach (var shirt in ChallengeGraphics) shirt.SetAlpha(DimmedAlpha);
        return input == _answer;
    }
}

/// <summary>The same challenge next to the image and the name of the app to be opened.</summary>
public class ExitGateImageChallenge : ExitGateChallenge
{
    readonly Texture? _image, _mask;
    readonly string _appName = "";
    ExitGateTitleText? _exitGateTitle;

    public ExitGateImageChallenge(AgeGateViewUi? ui, IEnumerable<string> configuredImages, Dictionary<string, object?>? challengeParameters)
        : base(ui, configuredImages)
    {
        AgeGateTelemetry.AddProperty(AgeGateTelemetry.GateType, "ExitShapeImage");
        _image = challengeParameters?.GetValueOrDefault("IMAGE_SHAPE_GATE") as Texture;
        _mask = challengeParameters?.GetValueOrDefault("MASK_SHAPE_GATE") as Texture;
        _appName = challengeParameters?.GetValueOrDefault("APP_NAME") as string ?? "";
        if (challengeParameters?.GetValueOrDefault("MESSAGE_DISPLAY_DELAY_DURATION") is float delay) _messageDisplayDelayDuration = delay;
        MoveToLayer(ui, challengeParameters);
        if (ui == null) return;
        SetupImageUI(ui);
        SetupButtons(ui);
        Reset();
    }

    protected override void SetupUI(AgeGateViewUi ui) => _exitGateTitle = ui.ExitGateTitle;

    void SetupImageUI(AgeGateViewUi ui)
    {
        ShowShirts(ui);
        AgeGateViewUi.Enable(ui.TitleBackground, false);
        AgeGateViewUi.SetAppImage(ui.ExitGateAppImage, _image, _mask);
        ui.ShowLeavingAppDisclaimer = false;
    }

    protected override void SetQuestion(string graphic)
    {
        if (_exitGateTitle == null) return;
        _exitGateTitle.SetText(Text("EXIT_GATE_TO_DOWNLOAD"), Text(_appName), Text("EXIT_GATE_TAP_THE_BLURB"),
            Text("EXIT_GATE_WITH") + Text($"EXIT_GATE_{graphic}"));
        _exitGateTitle.Node.Active = true;
    }

    public static void SetShowESRBLogoInExitGate(AgeGateViewUi ui, bool visible) => ui.ShowExitGateESRBLogo = visible;
}
