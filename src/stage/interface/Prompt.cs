using Engine.Canvases;
using Vorel.TouchInput.Components;
using Vorel.UI;
using Vorel.UI.ButtonEffects;
using Vorel.UI.Navigation;
using Vorel.UI.Views.Dialogs;

namespace Velmora.Stage;

/// <summary>The prompt for questions and notices, on plain paper, and the sheet that dims what lies behind popups.</summary>
sealed class Prompt : StageModule
{
    const float Width = 640, Tallest = 752, Margins = 90, Gap = 22;                 // of the card, in a screen 768 high
    public const int Dusk = 0x43205A;                                               // of an evening in spring, not of a cellar
    public const float Darkness = 0.42f;
    public const string Overlay = "Prefabs/Interface/Overlay", Focus = "Prefabs/Interface/Ladybird";

    public override void Register(Catalogue catalogue)
    {
        catalogue.Template(Overlay, () =>
        {
            var sheet = new Node("Overlay") { LocalScale = new(4000, 2000, 1) };
            SoftDusk.Add(sheet, Darkness);
            Ui.Finish(sheet);
            sheet.Add<BoxCollider>().Size = Vector3.One;
            sheet.Add<TouchBlocker>();
            return sheet;
        });
        catalogue.Template(Focus, Ladybird.Template);
        catalogue.Scene("DialogPrompt", () => Build<DialogPromptView>("DialogPrompt", (view, card) => card.Add<DialogLook>().m_View = view));
    }

    /// <summary>As high as what it says; what has nothing to say is hidden.</summary>
    public static void Build<T>(string name, Action<T, Node>? addMore = null) where T : DialogPromptView, new()
    {
        var root = new Node(name);
        var view = root.Add<T>();
        var sheet = Page.Sheet(view);
        sheet.Add<FadesIn>();

        var shade = Page.Picture(sheet, "Overlay", "", ink: Dusk);
        shade.Color = shade.Color with { A = Darkness };
        shade.Node.Rect!.Fill();
        view._overlay = shade.Node;

        var behind = Page.Picture(sheet, "Background", "", takesTaps: true);
        behind.Color = default;
        behind.Node.Rect!.Fill();
        view._backgroundButton = behind.Node.Add<VUIButton>();
        view._backgroundButton.Links.IsNone = true;
        behind.Node.Add<FlowButtonEffect>().Action = DialogPromptView.FlowActions.Close;

        var card = Page.Box(sheet, "Card", 0, 0, Width, 300);
        Column(card, Gap).Padding = new(46, 40, 46, 44);
        card.Add<Fit>().Height = true;
        var paper = Page.Picture(card, "Paper", "Paper", takesTaps: true);
        paper.Node.Rect!.Fill(-30, -30, -30, -30);
        paper.Node.Add<Wish>().IsFree = true;

        view._title = Page.Words(card, "Title", "", 0, 0, 500, 50, 25);
        view._titleContainer = view._title.Node;
        var message = view._messageContainer = Page.Box(card, "Message", 0, 0, 500, 50);
        Column(message, 16);
        view._message = Page.Words(message, "Text", "", 0, 0, 500, 50, 18, Styles.Quiet, isBold: false);

        var scroll = Page.Scroller(card, "Scroll", 0, 0, 500, Tallest, spacing: 2);
        scroll.Node.Add<UpTo>().m_Contents = scroll.Content!;
        view._scrollableMessageContainer = scroll.Node;
        var lines = scroll.Content!;
        lines.Get<Row>()!.Fills = true;
        var content = view._scrollableMessage = lines.Add<VUITextContent>();
        content._textAlignment = Anchor.TopLeft;
        content._fontData = new() { Font = Resources.Need<Font>("Fonts/VelmoraRound-Regular"), Size = 23 };
        (content._textPool, content._imagePool) = (Pool<VUITextPool>(card, "Texts"), Pool<VUIImagePool>(card, "Images"));
        content._textPool._color = Ink(Hex(Styles.Quiet));

        var row = view._buttonsContainer = Page.Box(card, "Buttons", 0, 0, 500, Page.Least);
        var answers = row.Add<Row>();
        (answers.Align, answers.Spacing) = (Anchor.Middle, 20);
        view._cancelButton = Page.Button(row, "CancelButton", "");
        view._confirmButton = Page.Button(row, "ConfirmButton", "OK", isStrong: true);           // for a key without words
        view._closeButton = Page.Corner(sheet, "CloseButton", "Close");

        addMore?.Invoke(view, card);
        var links = sheet.Add<DialogNavigationLayout>();
        (links._buttonNavigationGroup, links._closeButton) = (row.Add<NavigationGroup>(), view._closeButton);
        Page.Finish(root);
    }

    /// <summary>As high as its contents, so that they are seen whole; what finds no room beside title and buttons is pulled.</summary>
    sealed class UpTo : Component, IWishes
    {
        [Stored] public Node m_Contents = null!;

        float IWishes.Wish(int axis)
        {
            if (axis == 0) return -1;
            float room = Tallest - Margins;
            foreach (var other in Node.Parent!.Children)
                if (other != Node && other.Active && other.Get<Wish>() is not { IsFree: true }) room -= MathF.Max(Layout.WishOf(other, 1), 0) + Gap;
            return MathF.Min(Layout.WishOf(m_Contents, 1), room);
        }
    }

    static Row Column(Node node, float spacing)
    {
        var column = node.Add<Row>();
        column.IsVertical = true;
        column.Fills = true;
        column.Spacing = spacing;
        return column;
    }

    static T Pool<T>(Node card, string name) where T : Component, new()
    {
        var node = Page.Box(card, name, 0, 0, 0, 0);
        node.Add<Wish>().IsFree = true;
        return node.Add<T>();
    }

    /// <summary>A plain screen in one colour.</summary>
    public static Node Screen(string name, int ground)
    {
        var root = new Node(name);
        var back = Dim("Back", 1);
        back.SetParent(root);
        back.LocalPosition = new(0, 0, 50);
        back.Get<MeshRenderer>()!.SharedMaterial!.Tint = Ink(Hex(ground));
        return root;
    }

    /// <summary>A sheet wider than the widest window.</summary>
    public static Node Dim(string name, float alpha)
    {
        var sheet = new Node(name) { LocalScale = new(4000, 2000, 1) };
        var face = Ui.Quad(sheet);
        face.SharedMaterial!.Tint = Ink(Hex(Dusk), alpha);
        Ui.Finish(sheet);
        return sheet;
    }
}
