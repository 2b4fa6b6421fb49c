using Engine.Canvases;
using Vorel.AgeGates;
using Vorel.AgeGates.Challenges;
using Vorel.AgeGates.UI;
using Vorel.UI;

namespace Velmora.Stage;

/// <summary>Lays out the card for the current question, with one box for each digit of the answer.</summary>
sealed class AgeGateLayout : Component
{
    enum Look { None, Question, TitleOnly, Pictures, PicturesWithAppIcon }

    [Stored] public AgeGate Gate = null!;
    [Stored] public AgeGateViewUi Ui = null!;
    [Stored] public StackLayout Column = null!;
    [Stored] public VUIImage Backdrop = null!;
    [Stored] public List<VUIText> Digits = [];
    Look look;
    string? shownText;
    int boxCount;

    protected override void OnFrame()
    {
        var now = !Ui.KeypadNumbers!.Active ? Ui.AppImage!.Node.Active ? Look.PicturesWithAppIcon : Look.Pictures
            : Ui.ChallengePromptText!.Active ? Look.Question : Look.TitleOnly;
        if (now != look) Arrange(look = now);
        string text = Ui.Labels!.UserInput;
        int boxes = DigitCount(Gate.Challenge);
        if (!ReferenceEquals(text, shownText) || boxes != boxCount) Show(shownText = text, boxCount = boxes);
    }

    public static int DigitCount(AgeGateChallenge? question) => question switch
    {
        AccessCodeChallenge code => code.Length,
        { MaxInputLength: > 0 } it => it.MaxInputLength,
        IAnswerableChallenge it => it.Answer.Length,
        _ => 0
    };

    // The result is shown in place of the boxes.
    void Show(string text, int boxes)
    {
        bool isTyped = text == Gate.GetUserInput() || text == Gate.GetLocalizedUserInput();
        Ui.Labels!._userInputText!.Enabled = !isTyped;
        for (int i = 0; i < Digits.Count; i++)
        {
            Digits[i].Node.Parent!.Active = isTyped && i < boxes;
            Digits[i].Text = isTyped && i < text.Length ? text[i].ToString() : "";
        }
    }

    void Arrange(Look look)
    {
        // over the page of other games the flow's own overlay is not visible
        Backdrop.Color = ToColor(Hex(Prompt.Dusk), Node.Layer == Layers.IndexOf("GUI") ? 0 : Prompt.DimAlpha);
        var title = Ui.Labels!.TitleText!;
        bool isBeside = look is Look.Question or Look.TitleOnly, isLeft = look != Look.Pictures;
        var (x, y, width, height) = look switch { Look.Pictures => (0, 130, 700, 110), Look.PicturesWithAppIcon => (76, 130, 560, 130), _ => (-176, 150, 380, 100) };
        var rect = Column.Node.Rect!;
        (rect.AnchorOffset, rect.ExtraSize) = (new(x, y), new(width, height));
        Column.Alignment = isBeside ? Alignment.TopLeft : isLeft ? Alignment.Left : Alignment.Center;
        title.Alignment = isLeft ? Alignment.TopLeft : Alignment.Center;
        Ui.Labels._topTitleText!.Alignment = Ui.Labels._middleTitleText!.Alignment = isLeft ? Alignment.Left : Alignment.Center;
        title.FontSize = title.MaxFontSize = look switch { Look.Question => 25, Look.Pictures => 38, _ => 30 };
        title.Color = ToColor(Hex(look == Look.Question ? Styles.Quiet : Paints.TextColor));
        Ui.InputLayout!.Rect!.AnchorOffset = new(0, look == Look.TitleOnly ? -6 : -62);
        Ui.LeavingAppDisclaimerText!.Alignment = isBeside ? Alignment.Left : Alignment.Center;
    }
}
