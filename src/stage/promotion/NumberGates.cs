using Vorel.Advertising.Views;
using Vorel.AgeGates.Legacy.Views;
using Vorel.TouchInput;
using Vorel.TouchInput.Components;
using Vorel.UI.Components.Text;

namespace Velmora.Stage;

/// <summary>The older gates, each for one kind of question, and the screens on which advertisements wait or ask.</summary>
sealed class NumberGates : StageModule
{
    const string Atlas = "Atlases/NumberGates";
    const int Wide = 820, High = 500, Key = 88, Step = 96, Left = -366, Column = 380;

    public override void Register(Catalogue catalogue)
    {
        AtlasMaker.Register(catalogue, Atlas, atlas =>
        {
            atlas.Add("Card", Wide + 60, High + 60, canvas => Frames.Paper(canvas, -Wide / 2, -High / 2, Wide, High));
            atlas.Add("Field", 62, 74, canvas =>
            {
                Frames.Flat(canvas, -31, -37, 62, 74, Frames.Rule);
                Frames.Flat(canvas, -29, -35, 58, 70, 0xFFFFFF);
            });
            foreach (var (face, tone) in ((string, float)[])[("Key", 0), ("KeyDown", -0.12f), ("KeyGrey", 0.5f)])
                atlas.Add(face, Key, Key, canvas => Frames.Flat(canvas, -Key / 2, -Key / 2, Key, Key, Brush.Tone(Styles.Sand, tone)));
        });
        Gate<BirthYearAgeGateView>(catalogue, "BirthYearGate", "AGEGATE_YOB");
        Gate<MultiplicationAgeGateView>(catalogue, "MultiplicationGate", "AGEGATE_MULTIPLICATION");
        Gate<SequenceAgeGateView>(catalogue, "SequenceGate", "AGEGATE_NUMBERS");
        Gate<YearsAgeOldGateView>(catalogue, "YearsOldGate", "AGEGATE_DISABLE_ADS");
        Gate<AdvertisementAgeGate>(catalogue, "AdvertisementAgeGate", "AGEGATE_YOB", (view, card) =>
        {
            view.m_AgeGateObject = card;
            view.m_MessageBox = Card(view.Node, "MessageBox");
            Ui.Localized(view.m_MessageBox, "Message", "AGEGATE_DISABLE_ADS", 0, 0, 700, 200, 27, isBold: false, isMultiline: true, z: -2);
            view.SubjectsList = [view.CloseButton!];
        });
        catalogue.Scene("AdvertisementIntro", () => Launch.Title("AdvertisementIntro").Add<AdvertisementIntroView>().m_ActionKey = "GO_TO_MAIN_MENU");
        catalogue.Scene("AdvertisementWarning", () => Launch.Title("AdvertisementWarning").Add<AdvertisementWarningView>());
    }

    static Node Card(Node root, string name)
    {
        var card = new Node(name, root) { LocalPosition = V(0, -14, 0) };
        Ui.Picture(card, "Paper", "Card", atlas: Atlas);
        card.Add<BoxCollider>().Size = V(Wide, High, 1);
        card.Add<TouchBlocker>().Priority = TouchPriority.Interface4;           // before the tap beside the card
        return card;
    }

    static void Gate<T>(Catalogue catalogue, string name, string question, Action<T, Node>? addMore = null)
        where T : NumberAgeGateView, new() => catalogue.Scene(name, () =>
    {
        var root = new Node(name);
        var view = root.Add<T>();
        view.FullScreenCloseButton = PayoffPieces.Beside(root, "Beside");
        view.CloseButton = Ui.Corner(root, "CloseButton", "Close", -12);
        view.CloseButton.ActionKey = "CLOSE";

        var card = Card(root, "Card");
        var answer = card.Add<DigitBoxes>();
        answer.View = view;
        answer.Question = Begin(Ui.Localized(card, "Question", question, Left, 198, Column, 84, 23, Styles.Quiet, isBold: false, isMultiline: true, z: -2), Anchor.TopLeft);
        view.CodeText = Begin(Ui.Label(card, "CodeText", "", Left, 100, Column, 90, 32, isBold: false, isMultiline: true, z: -2), Anchor.TopLeft);
        for (int i = 0; i < 4; i++)
        {
            var box = Ui.Picture(card, $"Box{i}", "Field", Left + 31 + i * 72, 0, -1, Atlas).Node;
            answer.Digits.Add(Ui.Label(box, "Digit", "", 0, 0, 60, 60, 29, z: -1).Node.Get<WorldText>()!);
        }
        view.InputText = Begin(Ui.Label(card, "InputText", "", Left, 0, Column, 60, 25, z: -2), Anchor.Left);
        view.LeavingNote = Begin(Ui.Localized(card, "LeavingNote", "AGEGATE_LEAVING_APP", Left, -198, Column, 34, 16, Styles.Quiet, isBold: false, z: -2), Anchor.Left).Node;
        for (int digit = 0; digit < 10; digit++)
        {
            int place = digit == 0 ? 10 : digit - 1;
            var key = Ui.Button(card, $"Key{digit}", "Key", 230 + (place % 3 - 1) * Step,
                (1.5f - place / 3) * Step, -2, Atlas, priority: TouchPriority.Interface2);
            key.UIButtonID = digit;
            Ui.Label(key.Node, "Digit", $"{digit}", 0, 0, 60, 60, 25, z: -1);
            view.NumberPadButtons.Add(key);
        }
        addMore?.Invoke(view, card);
        Ui.Finish(root);
    });

    // Everything on the left begins below each other.
    static WorldText Begin(BoundedText label, Anchor anchor)
    {
        var words = label.Node.Get<WorldText>()!;
        words.Anchor = anchor;
        return words;
    }
}
