using Vorel.Flow;
using Vorel.Ratings;
using Vorel.TouchInput;
using Vorel.TouchInput.Components;
using Vorel.UI.Components;

namespace Velmora.Stage;

/// <summary>The question for a few kind words on a screen of its own.</summary>
sealed class Rating : StageModule
{
    const string Atlas = InterfaceAtlas.Sheets;

    public override void Register(Catalogue catalogue) => catalogue.Scene("RateThisApp", () =>
    {
        var root = new Node("RateThisApp");
        var view = root.Add<CustomRateThisAppView>();
        root.Add<ReturnsFromTheGate>();
        Ui.Corner(root, "CloseButton", "Close", "CLOSE", -12);

        var card = new Node("Card", root) { LocalPosition = V(0, -14, 0) };
        Ui.Picture(card, "Paper", "Card", atlas: Atlas);
        card.Add<BoxCollider>().Size = V(InterfaceAtlas.CardWidth, InterfaceAtlas.CardHeight, 1);
        card.Add<TouchBlocker>().Priority = TouchPriority.Interface4;
        Ui.Localized(card, "Title", "RATE_APP_BTN", 0, 130, 540, 60, 24, z: -2);
        view.StarsContainer = new Node("Stars", card) { LocalPosition = V(0, 46, -2) };
        for (int i = 0; i < 5; i++) Ui.Picture(view.StarsContainer, "Star", "Heart", (i - 2) * 80, 0).Node.LocalScale = V(0.7f, 0.7f, 1);
        view.Message = Ui.Localized(card, "Message", "RATE_THIS_APP_MSG", 0, -20, 520, 90, 18, Styles.Quiet, isBold: false, isMultiline: true, z: -2).Node;
        view.NewPosition = V(0, 40, -2);
        // no is as easy as yes
        view.RemindLater = Answer("RemindLater", "CANCEL_BUTTON_MSG", "CLOSE", -140);
        Answer("RateButton", "RATE_THIS_APP_YES", CustomRateThisAppView.GoToAgeGate, 140);
        Ui.Finish(root);

        UIButton Answer(string name, string words, string action, float x)
        {
            var button = Ui.Way(card, name, "Flat", action, x, -110, -2, Atlas, priority: TouchPriority.Interface2);
            Ui.Localized(button.Node, "Words", words, 0, 0, 210, 60, 19, Brush.Letters, z: -1);
            return button;
        }
    });
}

/// <summary>Behind the gate lies the store's page.</summary>
sealed class ReturnsFromTheGate : ViewComponent
{
    public override void OnFocusGain() => CustomRateThisAppView.OnReturnFromRateThisAppAgeGate(true);
}
