using Vorel.TouchInput;
using Vorel.TouchInput.Components;
using Vorel.UI.Components;
using Vorel.UI.Views.Dialogs;

namespace Velmora.Stage;

/// The prompt for questions and notices, on plain paper, and the sheet that dims what lies behind popups.
sealed class Prompt : StageModule
{
    public const string Overlay = "Prefabs/Interface/Overlay", Focus = "Prefabs/Interface/Ladybird";

    public override void Register(Catalogue catalogue)
    {
        catalogue.Template(Overlay, () =>
        {
            var sheet = Dim("Overlay", 0.5f);
            sheet.Add<BoxCollider>().Size = Vector3.One;
            sheet.Add<TouchBlocker>();
            return sheet;
        });
        catalogue.Template(Focus, Ladybird.Template);
        catalogue.Scene("DialogPrompt", () =>
        {
            var root = new Node("DialogPrompt");
            var view = root.Add<DialogPromptView>();

            var behind = new Node("Background", root) { LocalPosition = new(0, 0, 0.5f) };
            behind.Add<BoxCollider>().Size = new(4000, 2000, 1);
            view._backgroundButton = behind.Add<UIButton>();
            view._backgroundButton._touchPriority = TouchPriority.Interface5;

            Ui.Picture(root, "Card", "Card", atlas: InterfaceAtlas.Sheets);
            view._title = Ui.Label(root, "Title", "", 0, 120, 520, 60, 26);
            view._titleContainer = view._title.Node;
            view._message = Ui.Label(root, "Message", "", 0, 20, 520, 130, 19, isBold: false, isMultiline: true);
            view._messageContainer = view._message.Node;

            var row = view._buttonsContainer = new Node("Buttons", root) { LocalPosition = new(0, -132, -0.2f) };
            view._cancelButton = Answer(row, "CancelButton", "Flat", Brush.Letters);
            view._confirmButton = Answer(row, "ConfirmButton", "FlatStrong", 0xFFFFFF);
            view._closeButton = Ui.Button(root, "CloseButton", "Close", -430, 302, -0.2f, priority: TouchPriority.Interface2);
            Ui.Follow(view._closeButton.Node, Edge.Left);
            Ui.Finish(root);
        });
    }

    static UIButton Answer(Node row, string name, string frame, int ink)
    {
        var button = Ui.Button(row, name, frame, atlas: InterfaceAtlas.Sheets, priority: TouchPriority.Interface2);
        Ui.Label(button.Node, "Label", "", 0, 0, InterfaceAtlas.FlatWidth - 30, 50, 19, ink);
        return button;
    }

    /// A sheet wider than the widest window.
    public static Node Dim(string name, float alpha)
    {
        var sheet = new Node(name) { LocalScale = new(4000, 2000, 1) };
        var face = sheet.Add<MeshRenderer>();
        face.Mesh = Mesh.Quad;
        face.SharedMaterial = new(Shader.Find("sprite")!);
        face.SharedMaterial.Set("_Color", Ink(Hex(0x2A1238), alpha));
        Ui.Finish(sheet);
        return sheet;
    }
}
