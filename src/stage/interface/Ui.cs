using Vorel.Sprites;
using Vorel.TouchInput;
using Vorel.UI.Components;
using Vorel.UI.Components.Text;

namespace Velmora.Stage;

/// <summary>The side of the window to which an element keeps its distance.</summary>
enum Edge { None, Left, Right }

/// <summary>Builds elements of screens: units of the 1024 x 768 screen, origin in the center, y up; smaller z is nearer.</summary>
static class Ui
{
    const float HalfWidth = 512, MinTouchSize = 84;                 // small fingers need this much
    const float CornerX = -430, CornerY = 302;                      // center of the corner button
    const float CapHeight = 0.72f;                                  // of a capital letter, in a line of height 1

    /// <summary>Puts everything on the layer of the screen's camera: call this last.</summary>
    public static void Finish(Node screen) => screen.SetLayer(Layers.IndexOf("GUI"), includeChildren: true);

    public static VorelSprite Sprite(Node parent, string name, string spriteName, float x = 0, float y = 0, float z = 0, string atlas = InterfaceAtlas.Buttons)
    {
        var node = new Node(name, parent) { LocalPosition = new(x, y, z), Active = false };
        var sprite = node.Add<VorelSprite>();
        sprite._atlasData = Resources.LoadRequired<VorelSpriteAtlasData>(atlas);
        sprite._currentSprite = spriteName;
        node.Active = true;                          // last: in an active scene this builds the sprite at once
        return sprite;
    }

    /// <summary>A quad of the node's size, with the texture at this path.</summary>
    public static MeshRenderer Quad(Node node, string shader = "sprite", string? texturePath = null)
    {
        var it = node.Add<MeshRenderer>();
        it.Mesh = Mesh.Quad;
        it.SharedMaterial = new(Shader.Find(shader)!) { Name = node.Name };
        if (texturePath != null) it.SharedMaterial.Texture = Resources.LoadRequired<Texture>(texturePath);
        return it;
    }

    /// <summary>A button with a sprite, sounds and a bounce. Popups use the priorities Interface1 to Interface5, to win over what lies
    /// below.</summary>
    public static UIButton Button(Node parent, string name, string spriteName, float x = 0, float y = 0, float z = 0, string atlas = InterfaceAtlas.Buttons,
        float size = 2 * InterfaceAtlas.Radius, TouchPriority priority = TouchPriority.Lowest) =>
        Button<UIButton>(parent, name, spriteName, x, y, z, atlas, size, priority);

    /// <summary>The same, with an action.</summary>
    public static ActionUIButton ActionButton(Node parent, string name, string spriteName, string action, float x = 0, float y = 0, float z = 0,
        string atlas = InterfaceAtlas.Buttons, float size = 2 * InterfaceAtlas.Radius, TouchPriority priority = TouchPriority.Lowest)
    {
        var button = Button<ActionUIButton>(parent, name, spriteName, x, y, z, atlas, size, priority);
        button.ActionKey = action;
        return button;
    }

    public static T Button<T>(Node parent, string name, string spriteName, float x, float y, float z, string atlas, float size,
        TouchPriority priority) where T : UIButton, new()
    {
        var sprite = Sprite(parent, name, spriteName, x, y, z, atlas);
        var node = sprite.Node;
        bool isFlat = atlas == InterfaceAtlas.Backgrounds;
        float hitSize = 2 * InterfaceAtlas.Radius * MathF.Max(1, MinTouchSize / size);  // small sprites keep a large hit area
        node.Add<BoxCollider>().Size = isFlat ? new(InterfaceAtlas.FlatWidth, InterfaceAtlas.FlatHeight, 1) : new(hitSize, hitSize, 1);
        if (!isFlat) node.LocalScale = new(size / (2 * InterfaceAtlas.Radius));

        var button = node.Add<T>();
        button.Sprite = sprite;
        button.IsDefault = spriteName is "Play" or "Go";
        (button.ButtonUpSpriteName, button.ButtonDownSpriteName, button.ButtonDisableSpriteName) = (spriteName, spriteName + "Down", spriteName + "Grey");
        button.ButtonDownSFX = Sounds.Effect("UI_Down");
        button.ButtonFireSFX = Sounds.Effect("UI_Fire");
        button._touchPriority = priority;
        node.Add<ButtonBounce>();
        node.Add<ButtonHitArea>();
        return button;
    }

    /// <summary>Lets a node slide between its position and one `away` from it, with sounds.</summary>
    public static T SlidingPanel<T>(Node node, Vector3 away, float seconds, bool isHidden = true) where T : UIPanel, new()
    {
        var it = node.Add<T>();
        (it.HiddenPositionDiff, it.AnimationDuration, it.ShouldHideOnStart) = (away, seconds, isHidden);
        (it.SfxShow, it.SfxHide) = (Sounds.Effect("UI_PanelIn"), Sounds.Effect("UI_PanelOut"));
        return it;
    }

    /// <summary>The button in the upper left corner that leaves a screen.</summary>
    public static UIButton CornerButton(Node root, string name, string spriteName, float z = 0, TouchPriority priority = TouchPriority.Interface1) =>
        CornerButton(Button(root, name, spriteName, CornerX, CornerY, z, priority: priority));

    /// <summary>The same, with an action.</summary>
    public static ActionUIButton CornerButton(Node root, string name, string spriteName, string action, float z = 0,
        TouchPriority priority = TouchPriority.Interface1) =>
        CornerButton(ActionButton(root, name, spriteName, action, CornerX, CornerY, z, priority: priority));

    static T CornerButton<T>(T button) where T : UIButton
    {
        AnchorTo(button.Node, Edge.Left);
        return button;
    }

    /// <summary>The ember counter in the upper right corner.</summary>
    public static T Embers<T>(Node root, float z = 0, string name = "Embers") where T : EmberUIController, new()
    {
        var node = new Node(name, root) { LocalPosition = new(324, 314, z) };
        AnchorTo(node, Edge.Right);
        return node.Add<T>();
    }

    public static EmberUIController Embers(Node root, float z = 0) => Embers<EmberUIController>(root, z);

    /// <summary>Text that shrinks until it fits the box. size is the height of capital letters.</summary>
    public static BoundedText Label(Node parent, string name, string text, float x, float y, float width, float height, float size,
        int color = Paints.TextColor, bool isBold = true, bool isMultiline = false, float z = -0.5f) =>
        Label<BoundedText>(parent, name, text, x, y, width, height, size, color, isBold, isMultiline, z);

    /// <summary>The same, with a localized text.</summary>
    public static LocalizedText LocalizedLabel(Node parent, string name, string key, float x, float y, float width, float height, float size,
        int color = Paints.TextColor, bool isBold = true, bool isMultiline = false, float z = -0.5f)
    {
        var label = Label<LocalizedText>(parent, name, "", x, y, width, height, size, color, isBold, isMultiline, z);
        label.LocalizedKey = key;
        label.Node.Add<LocalizedFontText>();                        // follows a change of language
        return label;
    }

    static T Label<T>(Node parent, string name, string text, float x, float y, float width, float height, float size, int color, bool isBold,
        bool isMultiline, float z)
        where T : BoundedText, new()
    {
        var node = new Node(name, parent) { LocalPosition = new(x, y, z) };
        var worldText = node.Add<WorldText>();
        worldText.Text = text;
        worldText.Alignment = Alignment.Center;
        worldText.FontSize = 10;
        worldText.Scale = size / CapHeight;
        worldText.Color = ToColor(Hex(color));
        worldText.Font = Resources.LoadRequired<Font>(isBold ? "Fonts/VelmoraRound-Bold" : "Fonts/VelmoraRound-Regular")!;
        node.Add<BoxCollider>().Size = new(width, height, 1);
        var label = node.Add<T>();
        label.IsMultiline = isMultiline;
        label.IgnoreTextColor = true;
        label.CharacterSizeMin = 8;
        label.MultilineCharacterSizeStep = 2;
        return label;
    }

    /// <summary>Keeps an element at its distance to one side of the window.</summary>
    public static void AnchorTo(Node piece, Edge edge)
    {
        if (edge == Edge.None) return;
        var anchor = piece.Add<RepositionToResizeCam>();
        anchor.RepositionAxis = RepositiontoResizeCamAxis.XOnly;
        anchor.TweakOffset = (edge == Edge.Left ? -HalfWidth : HalfWidth) - piece.LocalPosition.X;
    }
}
