using Vorel.Flow;
using Vorel.Ratings;
using Vorel.TouchInput;
using Vorel.TouchInput.Components;
using Vorel.UI.Components;

namespace Velmora.Stage;

/// <summary>Asks for a rating on a screen of its own.</summary>
sealed class RateAppScene : StageModule
{
    const string Atlas = InterfaceAtlas.Backgrounds;

    public override void Register(AssetRegistry registry) => registry.AddScene("RateThisApp", () =>
    {
        var root = new Node("RateThisApp");
        var view = root.Add<CustomRateThisAppView>();
        root.Add<AgeGateReturnHandler>();
        Ui.CornerButton(root, "CloseButton", "Close", "CLOSE", -12);

        var card = new Node("Card", root) { LocalPosition = V(0, -14, 0) };
        Ui.Sprite(card, "Paper", "Card", atlas: Atlas);
        card.Add<BoxCollider>().Size = V(InterfaceAtlas.CardWidth, InterfaceAtlas.CardHeight, 1);
        card.Add<TouchBlocker>().Priority = TouchPriority.Interface4;
        Ui.LocalizedLabel(card, "Title", "RATE_APP_BTN", 0, 130, 540, 60, 24, z: -2);
        view.StarsContainer = new Node("Stars", card) { LocalPosition = V(0, 46, -2) };
        for (int i = 0; i < 5; i++) Ui.Sprite(view.StarsContainer, "Star", "Heart", (i - 2) * 80, 0).Node.LocalScale = V(0.7f, 0.7f, 1);
        view.Message = Ui.LocalizedLabel(card, "Message", "RATE_THIS_APP_MSG", 0, -20, 520, 90, 18, Styles.Quiet, isBold: false, isMultiline: true, z: -2).Node;
        view.NewPosition = V(0, 40, -2);
        // declining is as easy as accepting
        view.RemindLater = Answer("RemindLater", "CANCEL_BUTTON_MSG", "CLOSE", -140);
        Answer("RateButton", "RATE_THIS_APP_YES", CustomRateThisAppView.GoToAgeGate, 140);
        Ui.Finish(root);

        UIButton Answer(string name, string key, string action, float x)
        {
            var button = Ui.ActionButton(card, name, "Flat", action, x, -110, -2, Atlas, priority: TouchPriority.Interface2);
            Ui.LocalizedLabel(button.Node, "Words", key, 0, 0, 210, 60, 19, Paints.TextColor, z: -1);
            return button;
        }
    });
}

/// <summary>Continues to the store's page after the age gate.</summary>
sealed class AgeGateReturnHandler : ViewComponent
{
    public override void OnFocusGain() => CustomRateThisAppView.OnReturnFromRateThisAppAgeGate(true);
}
