using Vorel.Sprites;
using Vorel.TouchInput;
using Vorel.UI.Components;
using Vorel.UI.Components.Text;

namespace Velmora.Stage;

/// <summary>The side of the window that a piece keeps its distance to.</summary>
enum Edge { None, Left, Right }

/// <summary>Pieces of screens, ready to be placed: units of the 1024 x 768 screen, origin in the middle, y up; smaller z is nearer.</summary>
static class Ui
{
    const float HalfWidth = 512, Least = 84;                        // small fingers need this much
    const float LeftOf = -430, TopOf = 302;                         // the corner's button
    const float LetterHeight = 0.72f;                               // of a capital, in a line of height 1

    /// <summary>Everything on a screen must be on the layer of its camera: call this last.</summary>
    public static void Finish(Node screen) => screen.SetLayer(Layers.Named("GUI"), below: true);

    public static VorelSprite Picture(Node parent, string name, string frame, float x = 0, float y = 0, float z = 0, string atlas = InterfaceAtlas.Buttons)
    {
        var node = new Node(name, parent) { LocalPosition = new(x, y, z), Active = false };
        var sprite = node.Add<VorelSprite>();
        sprite._atlasData = Resources.Need<VorelSpriteAtlasData>(atlas);
        sprite._currentSprite = frame;
        node.Active = true;                          // in a scene that plays, it is painted now
        return sprite;
    }

    /// <summary>A flat sheet of the node's size, with the picture at this path.</summary>
    public static MeshRenderer Quad(Node node, string shader = "sprite", string? picture = null)
    {
        var it = node.Add<MeshRenderer>();
        it.Mesh = Mesh.Quad;
        it.SharedMaterial = new(Shader.Find(shader)!) { Name = node.Name };
        if (picture != null) it.SharedMaterial.Picture = Resources.Need<Texture>(picture);
        return it;
    }

    /// <summary>A button with a picture, sounds and a bounce. Popups use the priorities Interface1 to Interface5, so that they win over what lies
    /// below.</summary>
    public static UIButton Button(Node parent, string name, string frame, float x = 0, float y = 0, float z = 0, string atlas = InterfaceAtlas.Buttons,
        float size = 2 * InterfaceAtlas.Radius, TouchPriority priority = TouchPriority.Lowest) =>
        Button<UIButton>(parent, name, frame, x, y, z, atlas, size, priority);

    /// <summary>The same, leading somewhere.</summary>
    public static ActionUIButton Way(Node parent, string name, string frame, string action, float x = 0, float y = 0, float z = 0,
        string atlas = InterfaceAtlas.Buttons, float size = 2 * InterfaceAtlas.Radius, TouchPriority priority = TouchPriority.Lowest)
    {
        var button = Button<ActionUIButton>(parent, name, frame, x, y, z, atlas, size, priority);
        button.ActionKey = action;
        return button;
    }

    public static T Button<T>(Node parent, string name, string frame, float x, float y, float z, string atlas, float size,
        TouchPriority priority) where T : UIButton, new()
    {
        var sprite = Picture(parent, name, frame, x, y, z, atlas);
        var node = sprite.Node;
        bool isFlat = atlas == InterfaceAtlas.Sheets;
        float reach = 2 * InterfaceAtlas.Radius * MathF.Max(1, Least / size);       // a small picture is no small target
        node.Add<BoxCollider>().Size = isFlat ? new(InterfaceAtlas.FlatWidth, InterfaceAtlas.FlatHeight, 1) : new(reach, reach, 1);
        if (!isFlat) node.LocalScale = new(size / (2 * InterfaceAtlas.Radius));

        var button = node.Add<T>();
        button.Sprite = sprite;
        button.LeadsOn = frame is "Play" or "Go";
        (button.ButtonUpSpriteName, button.ButtonDownSpriteName, button.ButtonDisableSpriteName) = (frame, frame + "Down", frame + "Grey");
        button.ButtonDownSFX = Sounds.Of("UI_Down");
        button.ButtonFireSFX = Sounds.Of("UI_Fire");
        button._touchPriority = priority;
        node.Add<ButtonBounce>();
        node.Add<Grip>();
        return button;
    }

    /// <summary>Makes a node slide between its place and one away from it, and be heard.</summary>
    public static T Sliding<T>(Node node, Vector3 away, float seconds, bool isHidden = true) where T : UIPanel, new()
    {
        var it = node.Add<T>();
        (it.HiddenPositionDiff, it.AnimationDuration, it.ShouldHideOnStart) = (away, seconds, isHidden);
        (it.SfxShow, it.SfxHide) = (Sounds.Of("UI_PanelIn"), Sounds.Of("UI_PanelOut"));
        return it;
    }

    /// <summary>The button in the upper left corner, where one leaves a screen.</summary>
    public static UIButton Corner(Node root, string name, string frame, float z = 0, TouchPriority priority = TouchPriority.Interface1) =>
        Corner(Button(root, name, frame, LeftOf, TopOf, z, priority: priority));

    /// <summary>The same, leading somewhere.</summary>
    public static ActionUIButton Corner(Node root, string name, string frame, string action, float z = 0, TouchPriority priority = TouchPriority.Interface1) =>
        Corner(Way(root, name, frame, action, LeftOf, TopOf, z, priority: priority));

    static T Corner<T>(T button) where T : UIButton
    {
        Follow(button.Node, Edge.Left);
        return button;
    }

    /// <summary>The purse in the upper right corner.</summary>
    public static T Embers<T>(Node root, float z = 0, string name = "Embers") where T : EmberUIController, new()
    {
        var node = new Node(name, root) { LocalPosition = new(324, 314, z) };
        Follow(node, Edge.Right);
        return node.Add<T>();
    }

    public static EmberUIController Embers(Node root, float z = 0) => Embers<EmberUIController>(root, z);

    /// <summary>Words that shrink until they fit the box. size is the height of the capitals.</summary>
    public static BoundedText Label(Node parent, string name, string text, float x, float y, float width, float height, float size,
        int ink = Brush.Letters, bool isBold = true, bool isMultiline = false, float z = -0.5f) =>
        Label<BoundedText>(parent, name, text, x, y, width, height, size, ink, isBold, isMultiline, z);

    /// <summary>The same, from the string tables.</summary>
    public static LocalizedText Localized(Node parent, string name, string key, float x, float y, float width, float height, float size,
        int ink = Brush.Letters, bool isBold = true, bool isMultiline = false, float z = -0.5f)
    {
        var label = Label<LocalizedText>(parent, name, "", x, y, width, height, size, ink, isBold, isMultiline, z);
        label.LocalizedKey = key;
        label.Node.Add<LocalizedFontText>();                        // follows a change of language
        return label;
    }

    static T Label<T>(Node parent, string name, string text, float x, float y, float width, float height, float size, int ink, bool isBold,
        bool isMultiline, float z)
        where T : BoundedText, new()
    {
        var node = new Node(name, parent) { LocalPosition = new(x, y, z) };
        var words = node.Add<WorldText>();
        words.Text = text;
        words.Anchor = Anchor.Middle;
        words.FontSize = 10;
        words.Size = size / LetterHeight;
        words.Color = Ink(Hex(ink));
        words.Font = Resources.Need<Font>(isBold ? "Fonts/VelmoraRound-Bold" : "Fonts/VelmoraRound-Regular")!;
        node.Add<BoxCollider>().Size = new(width, height, 1);
        var label = node.Add<T>();
        label.IsMultiline = isMultiline;
        label.IgnoreTextColor = true;
        label.CharacterSizeMin = 8;
        label.MultilineCharacterSizeStep = 2;
        return label;
    }

    /// <summary>Lets a piece follow its side of the window.</summary>
    public static void Follow(Node piece, Edge edge)
    {
        if (edge == Edge.None) return;
        var place = piece.Add<RepositionToResizeCam>();
        place.RepositionAxis = RepositiontoResizeCamAxis.XOnly;
        place.TweakOffset = (edge == Edge.Left ? -HalfWidth : HalfWidth) - piece.LocalPosition.X;
    }
}
