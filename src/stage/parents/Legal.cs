using Engine.Canvases;
using Vorel.Legal.UI;
using Vorel.Legal.Views;
using Vorel.UI;

namespace Velmora.Stage;

/// <summary>The launch step that shows the legal notice, and the notice itself.</summary>
sealed class Legal : StageModule
{
    public override void Register(AssetRegistry registry)
    {
        registry.AddScene("Legal", () =>
        {
            var root = new Node("Legal");
            root.Add<LegalView>();
            TitleCard.Show(root, 50);                               // stays visible behind the notice
            Ui.Finish(root);
        });
        registry.AddScene("LegalPrompt", () => Prompt.Build<LegalPromptView>("LegalPrompt", (view, card) =>
        {
            view._shouldCloseOnFocusGain = false;                   // a link opens the age gate, which takes the focus for a while
            // less dimmed: it is the first page that a child sees
            var overlay = view._overlay!.Get<VUIImage>()!;
            overlay.Color = overlay.Color with { A = 0.16f };
            view._message!.FontSize = view._message.MaxFontSize = 24;
            // above the buttons
            var links = view._linkParent = view._linkAnchor = CanvasUi.Box(card, "Links", 0, 0, 500, 44);
            links.SiblingIndex = card.Children.IndexOf(view._buttonsContainer!);
            var row = links.Add<StackLayout>();
            (row.Spacing, row.Alignment) = (30, Alignment.Center);
            var label = CanvasUi.Label(links, "Link", "", 0, 0, 200, 40, 16, Styles.Plum);
            label.IsHitTestable = true;
            var button = label.Node.Add<VUIButton>();
            button.StateGraphic = label;
            var linkEffect = label.Node.Add<OpenLinkButtonEffect>();
            linkEffect._text = label;
            var link = label.Node.Add<LegalLink>();
            link._text = label;
            link._buttonEffect = linkEffect;
            var underline = label.Node.Add<UnderlineResizer>();
            underline._text = label;
            underline._underlineRenderer = CanvasUi.Box(label.Node, "Underline", 0, -20, 0, 0).Add<Line>();
            underline._underlineRenderer.InWorldSpace = false;
            underline._underlineRenderer.StartWidth = 2;
            underline._underlineRenderer.EndWidth = 2;
            underline._underlineRenderer.StartColor = underline._underlineRenderer.EndColor = ToColor(Hex(Styles.Plum));
            label.Node.Active = false;
            view._linkPrefab = label.Node;
            view._confirmButton!.Node.Add<TelemetryEventButtonEffect>();

            var rating = view._esrbLogo = CanvasUi.Image(card, "AgeRating", "Round", 0, 0, 84, 84, Styles.Sand, takesTaps: true);
            (rating.Node.Rect!.AnchorMin, rating.Node.Rect.AnchorMax, rating.Node.Rect.AnchorOffset) = (new(1, 0), new(1, 0), new(-66, 88));
            rating.Node.Add<PreferredSize>().IgnoresLayout = true;
            CanvasUi.Image(rating.Node, "Icon", "Icon-grown", color: Styles.Quiet);
            rating.Node.Add<VUIButton>().StateGraphic = rating;
            rating.Node.Add<ESRBButtonEffect>();
        }));
    }
}
