using Vorel.Advertising.Views;
using Vorel.AgeGates.Legacy.Views;
using Vorel.TouchInput;
using Vorel.TouchInput.Components;

namespace Velmora.Stage;

/// <summary>The older gates, each for one kind of question, and the screens on which advertisements wait or ask.</summary>
sealed class NumberGates : StageModule
{
    const string Atlas = "Atlases/NumberGates";
    const int Wide = 820, High = 500, Key = 88, Step = 96, Left = -176, Column = 370;

    public override void Register(Catalogue catalogue)
    {
        AtlasMaker.Register(catalogue, Atlas, atlas =>
        {
            atlas.Add("Card", Wide + 60, High + 60, canvas => Frames.Paper(canvas, -Wide / 2, -High / 2, Wide, High));
            atlas.Add("Field", 260, 74, canvas => Frames.Flat(canvas, -130, -37, 260, 74, 0xFFFFFF));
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
        Ui.Localized(card, "Question", question, Left, 150, Column, 84, 22, Styles.Quiet, isBold: false, isMultiline: true, z: -2);
        view.CodeText = Ui.Label(card, "CodeText", "", Left, 58, Column, 90, 31, isBold: false, isMultiline: true, z: -2).Node.Get<WorldText>();
        Ui.Picture(card, "Field", "Field", Left, -62, -1, Atlas);
        view.InputText = Ui.Label(card, "InputText", "", Left, -62, 240, 60, 31, z: -2).Node.Get<WorldText>();
        view.LeavingNote = Ui.Localized(card, "LeavingNote", "AGEGATE_LEAVING_APP", Left, -198, Column, 34, 17, Styles.Quiet, isBold: false, z: -2).Node;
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
}
