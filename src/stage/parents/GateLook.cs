using Engine.Canvases;
using Vorel.AgeGates;
using Vorel.AgeGates.Challenges;
using Vorel.AgeGates.UI;
using Vorel.UI;

namespace Velmora.Stage;

/// <summary>Lays the card out for what is asked, with one box for each digit of the answer.</summary>
sealed class GateLook : Component
{
    enum Look { None, Question, TitleOnly, Pictures, PicturesOfGame }

    [Stored] public AgeGate Gate = null!;
    [Stored] public AgeGateViewUi Ui = null!;
    [Stored] public Row Column = null!;
    [Stored] public VUIImage Behind = null!;
    [Stored] public List<VUIText> Digits = [];
    Look look;
    string? typed;
    int count;

    protected override void OnFrame()
    {
        var now = !Ui.KeypadNumbers!.Active ? Ui.AppImage!.Node.Active ? Look.PicturesOfGame : Look.Pictures
            : Ui.ChallengePromptText!.Active ? Look.Question : Look.TitleOnly;
        if (now != look) Arrange(look = now);
        string text = Ui.Labels!.UserInput;
        int boxes = DigitsOf(Gate.Challenge);
        if (!ReferenceEquals(text, typed) || boxes != count) Show(typed = text, count = boxes);
    }

    public static int DigitsOf(AgeGateChallenge? question) => question switch
    {
        AccessCodeChallenge code => code.Length,
        { MaxInputLength: > 0 } it => it.MaxInputLength,
        IAnswerableChallenge it => it.Answer.Length,
        _ => 0
    };

    // A verdict stands where the boxes were.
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
        // over the shelf of other games the flow's own dusk is not seen
        Behind.Color = Ink(Hex(Prompt.Dusk), Node.Layer == Layers.Named("GUI") ? 0 : Prompt.Darkness);
        var title = Ui.Labels!.TitleText!;
        bool isBeside = look is Look.Question or Look.TitleOnly, isLeft = look != Look.Pictures;
        var (x, y, width, height) = look switch { Look.Pictures => (0, 130, 700, 110), Look.PicturesOfGame => (76, 130, 560, 130), _ => (-176, 150, 380, 100) };
        var place = Column.Node.Rect!;
        (place.AnchoredPosition, place.SizeDelta) = (new(x, y), new(width, height));
        Column.Align = isBeside ? Anchor.TopLeft : isLeft ? Anchor.Left : Anchor.Middle;
        title.Anchor = isLeft ? Anchor.TopLeft : Anchor.Middle;
        Ui.Labels._topTitleText!.Anchor = Ui.Labels._middleTitleText!.Anchor = isLeft ? Anchor.Left : Anchor.Middle;
        title.Size = title.BestMax = look switch { Look.Question => 25, Look.Pictures => 38, _ => 30 };
        title.Color = Ink(Hex(look == Look.Question ? Styles.Quiet : Brush.Letters));
        Ui.InputLayout!.Rect!.AnchoredPosition = new(0, look == Look.TitleOnly ? -6 : -62);
        Ui.LeavingAppDisclaimerText!.Anchor = isBeside ? Anchor.Left : Anchor.Middle;
    }
}
