using Engine.Canvases;
using Vorel.TouchInput.Components;
using Vorel.UI;
using Vorel.UI.ButtonEffects;
using Vorel.UI.Navigation;
using Vorel.UI.Views.Dialogs;

namespace Velmora.Stage;

/// <summary>Dialog for questions and notices on plain paper, and the overlay that dims what lies behind popups.</summary>
sealed class Prompt : StageModule
{
    const float Width = 640, MaxHeight = 752, Margins = 90, Gap = 22;               // of the card, in a screen 768 high
    public const int Dusk = 0x43205A;                                               // a warm violet, not black
    public const float DimAlpha = 0.42f;
    public const string Overlay = "Prefabs/Interface/Overlay", Focus = "Prefabs/Interface/Ladybird";

    public override void Register(AssetRegistry registry)
    {
        registry.AddTemplate(Overlay, () =>
        {
            var blocker = new Node("Overlay") { LocalScale = new(4000, 2000, 1) };
            DimOverlay.Add(blocker, DimAlpha);
            Ui.Finish(blocker);
            blocker.Add<BoxCollider>().Size = Vector3.One;
            blocker.Add<TouchBlocker>();
            return blocker;
        });
        registry.AddTemplate(Focus, FocusIndicator.Template);
        registry.AddScene("DialogPrompt", () => Build<DialogPromptView>("DialogPrompt", (view, card) => card.Add<DialogLook>().View = view));
    }

    /// <summary>The card is as high as its contents; empty parts are hidden.</summary>
    public static void Build<T>(string name, Action<T, Node>? addMore = null) where T : DialogPromptView, new()
    {
        var root = new Node(name);
        var view = root.Add<T>();
        var canvas = CanvasUi.AddCanvas(view);
        canvas.Add<FadeIn>();

        var shade = CanvasUi.Image(canvas, "Overlay", "", color: Dusk);
        shade.Color = shade.Color with { A = DimAlpha };
        shade.Node.Rect!.Fill();
        view._overlay = shade.Node;

        var background = CanvasUi.Image(canvas, "Background", "", takesTaps: true);
        background.Color = default;
        background.Node.Rect!.Fill();
        view._backgroundButton = background.Node.Add<VUIButton>();
        view._backgroundButton.Neighbors.IsNone = true;
        background.Node.Add<FlowButtonEffect>().Action = DialogPromptView.FlowActions.Close;

        var card = CanvasUi.Box(canvas, "Card", 0, 0, Width, 300);
        Column(card, Gap).Padding = new(46, 40, 46, 44);
        card.Add<AutoSize>().FitsHeight = true;
        var paper = CanvasUi.Image(card, "Paper", "Paper", takesTaps: true);
        paper.Node.Rect!.Fill(-30, -30, -30, -30);
        paper.Node.Add<PreferredSize>().IgnoresLayout = true;

        view._title = CanvasUi.Label(card, "Title", "", 0, 0, 500, 50, 25);
        view._titleContainer = view._title.Node;
        var message = view._messageContainer = CanvasUi.Box(card, "Message", 0, 0, 500, 50);
        Column(message, 16);
        view._message = CanvasUi.Label(message, "Text", "", 0, 0, 500, 50, 18, Styles.Quiet, isBold: false);

        var scroll = CanvasUi.ScrollView(card, "Scroll", 0, 0, 500, MaxHeight, spacing: 2);
        scroll.Node.Add<LimitedHeight>().Contents = scroll.Content!;
        view._scrollableMessageContainer = scroll.Node;
        var lines = scroll.Content!;
        lines.Get<StackLayout>()!.Stretches = true;
        var content = view._scrollableMessage = lines.Add<VUITextContent>();
        content._textAlignment = Alignment.TopLeft;
        content._fontData = new() { Font = Resources.LoadRequired<Font>("Fonts/VelmoraRound-Regular"), Size = 23 };
        (content._textPool, content._imagePool) = (Pool<VUITextPool>(card, "Texts"), Pool<VUIImagePool>(card, "Images"));
        content._textPool._color = ToColor(Hex(Styles.Quiet));

        var row = view._buttonsContainer = CanvasUi.Box(card, "Buttons", 0, 0, 500, CanvasUi.MinTouchSize);
        var answers = row.Add<StackLayout>();
        (answers.Alignment, answers.Spacing) = (Alignment.Center, 20);
        view._cancelButton = CanvasUi.Button(row, "CancelButton", "");
        view._confirmButton = CanvasUi.Button(row, "ConfirmButton", "OK", isStrong: true);       // for a text key without a text
        view._closeButton = CanvasUi.CornerButton(canvas, "CloseButton", "Close");

        addMore?.Invoke(view, card);
        var navigation = canvas.Add<DialogNavigationLayout>();
        (navigation._buttonNavigationGroup, navigation._closeButton) = (row.Add<NavigationGroup>(), view._closeButton);
        CanvasUi.Finish(root);
    }

    /// <summary>As high as its contents, so that all of them are visible; what does not fit beside title and buttons is scrolled.</summary>
    sealed class LimitedHeight : Component, IMeasurable
    {
        [Stored] public Node Contents = null!;

        float IMeasurable.GetPreferredSize(int axis)
        {
            if (axis == 0) return -1;
            float room = MaxHeight - Margins;
            foreach (var other in Node.Parent!.Children)
                if (other != Node && other.Active && other.Get<PreferredSize>() is not { IgnoresLayout: true })
                    room -= MathF.Max(Layout.GetPreferredSize(other, 1), 0) + Gap;
            return MathF.Min(Layout.GetPreferredSize(Contents, 1), room);
        }
    }

    static StackLayout Column(Node node, float spacing)
    {
        var column = node.Add<StackLayout>();
        column.IsVertical = true;
        column.Stretches = true;
        column.Spacing = spacing;
        return column;
    }

    static T Pool<T>(Node card, string name) where T : Component, new()
    {
        var node = CanvasUi.Box(card, name, 0, 0, 0, 0);
        node.Add<PreferredSize>().IgnoresLayout = true;
        return node.Add<T>();
    }

    /// <summary>A plain screen in a single color.</summary>
    public static Node Screen(string name, int color)
    {
        var root = new Node(name);
        var back = MakeFullScreenQuad("Back", 1);
        back.SetParent(root);
        back.LocalPosition = new(0, 0, 50);
        back.Get<MeshRenderer>()!.SharedMaterial!.Tint = ToColor(Hex(color));
        return root;
    }

    /// <summary>A quad wider than the widest window.</summary>
    public static Node MakeFullScreenQuad(string name, float alpha)
    {
        var node = new Node(name) { LocalScale = new(4000, 2000, 1) };
        var face = Ui.Quad(node);
        face.SharedMaterial!.Tint = ToColor(Hex(Dusk), alpha);
        Ui.Finish(node);
        return node;
    }
}
