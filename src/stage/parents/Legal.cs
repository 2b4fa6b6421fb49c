using Engine.Canvases;
using Vorel.Legal.UI;
using Vorel.Legal.Views;
using Vorel.UI;

namespace Velmora.Stage;

/// <summary>The step of the launch that shows the legal notice, and the notice.</summary>
sealed class Legal : StageModule
{
    public override void Register(Catalogue catalogue)
    {
        catalogue.Scene("Legal", () =>
        {
            var root = new Node("Legal");
            root.Add<LegalView>();
            TitleCard.Show(root, 50);                               // goes on behind the notice
            Ui.Finish(root);
        });
        catalogue.Scene("LegalPrompt", () => Prompt.Build<LegalPromptView>("LegalPrompt", (view, card) =>
        {
            view._shouldCloseOnFocusGain = false;                   // a link opens the gate, which takes the focus for a while
            // the first page that a child sees: the morning stays bright
            var dusk = view._overlay!.Get<VUIImage>()!;
            dusk.Color = dusk.Color with { A = 0.16f };
            view._message!.Size = view._message.BestMax = 24;
            // above the buttons
            var links = view._linkParent = view._linkAnchor = Page.Box(card, "Links", 0, 0, 500, 44);
            links.SiblingIndex = card.Children.IndexOf(view._buttonsContainer!);
            var row = links.Add<Row>();
            (row.Spacing, row.Align) = (30, Anchor.Middle);
            var words = Page.Words(links, "Link", "", 0, 0, 200, 40, 16, Styles.Plum);
            words.TakesTaps = true;
            var button = words.Node.Add<VUIButton>();
            button.Target = words;
            var open = words.Node.Add<OpenLinkButtonEffect>();
            open._text = words;
            var link = words.Node.Add<LegalLink>();
            link._text = words;
            link._buttonEffect = open;
            var line = words.Node.Add<UnderlineResizer>();
            line._text = words;
            line._underlineRenderer = Page.Box(words.Node, "Underline", 0, -20, 0, 0).Add<Line>();
            line._underlineRenderer.InWorld = false;
            line._underlineRenderer.StartWidth = 2;
            line._underlineRenderer.EndWidth = 2;
            line._underlineRenderer.StartColor = line._underlineRenderer.EndColor = Ink(Hex(Styles.Plum));
            words.Node.Active = false;
            view._linkPrefab = words.Node;
            view._confirmButton!.Node.Add<TelemetryEventButtonEffect>();

            var rating = view._esrbLogo = Page.Picture(card, "AgeRating", "Round", 0, 0, 84, 84, Styles.Sand, takesTaps: true);
            (rating.Node.Rect!.AnchorMin, rating.Node.Rect.AnchorMax, rating.Node.Rect.AnchoredPosition) = (new(1, 0), new(1, 0), new(-66, 88));
            rating.Node.Add<Wish>().IsFree = true;
            Page.Picture(rating.Node, "Icon", "Icon-grown", ink: Styles.Quiet);
            rating.Node.Add<VUIButton>().Target = rating;
            rating.Node.Add<ESRBButtonEffect>();
        }));
    }
}
