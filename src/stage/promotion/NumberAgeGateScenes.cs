using Vorel.Advertising.Views;
using Vorel.AgeGates.Legacy.Views;
using Vorel.TouchInput;
using Vorel.TouchInput.Components;
using Vorel.UI.Components.Text;

namespace Velmora.Stage;

/// <summary>The older age gates, one for each kind of question, and the screens that wait for an ad or ask an adult first.</summary>
sealed class NumberAgeGateScenes : StageModule
{
    const string Atlas = "Atlases/NumberGates";
    const int Width = 820, Height = 500, KeySize = 88, KeySpacing = 96, Left = -366, ColumnWidth = 380;

    public override void Register(AssetRegistry registry)
    {
        AtlasMaker.Register(registry, Atlas, atlas =>
        {
            atlas.Add("Card", Width + 60, Height + 60, canvas => Panels.Paper(canvas, -Width / 2, -Height / 2, Width, Height));
            atlas.Add("Field", 62, 74, canvas =>
            {
                Panels.FlatButton(canvas, -31, -37, 62, 74, Panels.PaperLineColor);
                Panels.FlatButton(canvas, -29, -35, 58, 70, 0xFFFFFF);
            });
            foreach (var (sprite, tone) in ((string, float)[])[("Key", 0), ("KeyDown", -0.12f), ("KeyGrey", 0.5f)])
                atlas.Add(sprite, KeySize, KeySize,
                    canvas => Panels.FlatButton(canvas, -KeySize / 2, -KeySize / 2, KeySize, KeySize, Paints.Lighten(Styles.Sand, tone)));
        });
        AddGate<BirthYearAgeGateView>(registry, "BirthYearGate", "AGEGATE_YOB");
        AddGate<MultiplicationAgeGateView>(registry, "MultiplicationGate", "AGEGATE_MULTIPLICATION");
        AddGate<SequenceAgeGateView>(registry, "SequenceGate", "AGEGATE_NUMBERS");
        AddGate<YearsAgeOldGateView>(registry, "YearsOldGate", "AGEGATE_DISABLE_ADS");
        AddGate<AdvertisementAgeGate>(registry, "AdvertisementAgeGate", "AGEGATE_YOB", (view, card) =>
        {
            view.m_AgeGateObject = card;
            view.m_MessageBox = Card(view.Node, "MessageBox");
            Ui.LocalizedLabel(view.m_MessageBox, "Message", "AGEGATE_DISABLE_ADS", 0, 0, 700, 200, 27, isBold: false, isMultiline: true, z: -2);
            view.SubjectsList = [view.CloseButton!];
        });
        registry.AddScene("AdvertisementIntro", () => Launch.MakeTitleScene("AdvertisementIntro").Add<AdvertisementIntroView>().m_ActionKey = "GO_TO_MAIN_MENU");
        registry.AddScene("AdvertisementWarning", () => Launch.MakeTitleScene("AdvertisementWarning").Add<AdvertisementWarningView>());
    }

    static Node Card(Node root, string name)
    {
        var card = new Node(name, root) { LocalPosition = V(0, -14, 0) };
        Ui.Sprite(card, "Paper", "Card", atlas: Atlas);
        card.Add<BoxCollider>().Size = V(Width, Height, 1);
        card.Add<TouchBlocker>().Priority = TouchPriority.Interface4;           // takes priority over a tap outside the card
        return card;
    }

    static void AddGate<T>(AssetRegistry registry, string name, string question, Action<T, Node>? addMore = null)
        where T : NumberAgeGateView, new() => registry.AddScene(name, () =>
    {
        var root = new Node(name);
        var view = root.Add<T>();
        view.FullScreenCloseButton = PayoffUi.AddOutsideButton(root, "Beside");
        view.CloseButton = Ui.CornerButton(root, "CloseButton", "Close", -12);
        view.CloseButton.ActionKey = "CLOSE";

        var card = Card(root, "Card");
        var answer = card.Add<DigitBoxes>();
        answer.View = view;
        answer.Question = AlignText(Ui.LocalizedLabel(card, "Question", question, Left, 198, ColumnWidth, 84, 23, Styles.Quiet, isBold: false,
            isMultiline: true, z: -2), Alignment.TopLeft);
        view.CodeText = AlignText(Ui.Label(card, "CodeText", "", Left, 100, ColumnWidth, 90, 32, isBold: false, isMultiline: true, z: -2), Alignment.TopLeft);
        for (int i = 0; i < 4; i++)
        {
            var box = Ui.Sprite(card, $"Box{i}", "Field", Left + 31 + i * 72, 0, -1, Atlas).Node;
            answer.Digits.Add(Ui.Label(box, "Digit", "", 0, 0, 60, 60, 29, z: -1).Node.Get<WorldText>()!);
        }
        view.InputText = AlignText(Ui.Label(card, "InputText", "", Left, 0, ColumnWidth, 60, 25, z: -2), Alignment.Left);
        view.LeavingNote = AlignText(Ui.LocalizedLabel(card, "LeavingNote", "AGEGATE_LEAVING_APP", Left, -198, ColumnWidth, 34, 16, Styles.Quiet, isBold: false,
            z: -2), Alignment.Left).Node;
        for (int digit = 0; digit < 10; digit++)
        {
            int cell = digit == 0 ? 10 : digit - 1;
            var key = Ui.Button(card, $"Key{digit}", "Key", 230 + (cell % 3 - 1) * KeySpacing,
                (1.5f - cell / 3) * KeySpacing, -2, Atlas, priority: TouchPriority.Interface2);
            key.UIButtonID = digit;
            Ui.Label(key.Node, "Digit", $"{digit}", 0, 0, 60, 60, 25, z: -1);
            view.NumberPadButtons.Add(key);
        }
        addMore?.Invoke(view, card);
        Ui.Finish(root);
    });

    // For the texts in the left column.
    static WorldText AlignText(BoundedText label, Alignment anchor)
    {
        var text = label.Node.Get<WorldText>()!;
        text.Alignment = anchor;
        return text;
    }
}
