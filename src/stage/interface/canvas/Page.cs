using Engine.Canvases;
using Vorel.UI;
using Vorel.UI.ButtonEffects;
using Vorel.UI.Utilities;
using Vorel.UI.Views;

namespace Velmora.Stage;

/// <summary>Pieces of canvas screens. Places are those of the 1024 x 768 design screen, from the middle of the parent, y up.</summary>
static class Page
{
    public const float Least = 88;                                  // small fingers need this much

    /// <summary>Gives a view its canvas: as wide as the window, with fingers kept from what lies behind, and keys of its own.</summary>
    public static Node Sheet(VUIView view)
    {
        var system = Sheet(view.Node);
        view._eventSystem = system;
        view._canvas = system._canvas!.Node.Get<VUICanvas>();
        return system._canvas.Node;
    }

    /// <summary>The same for other screens.</summary>
    public static VUIEventSystem Sheet(Node root)
    {
        var system = new Node(root.Name + "Taps", root).Add<VUIEventSystem>();

        var sheet = new Node("Canvas", root, rect: true);
        var canvas = system._canvas = sheet.Add<Canvas>();
        canvas.Kind = CanvasKind.Camera;
        canvas.Reference = new(1024, 768);
        canvas.Match = 1;
        sheet.Add<Group>();
        sheet.Add<VUICanvas>()._renderModeOnEnable = CanvasKind.Camera;
        sheet.Add<CanvasElementEvents>();
        sheet.Add<CanvasFocus>();

        var blocker = new Node("TouchBlocker", sheet, rect: true);
        blocker.Rect!.Fill();
        blocker.Add<BoxCollider>();
        blocker.Add<VUITouchBlocker>();
        return system;
    }

    public static Node Box(Node parent, string name, float x = 0, float y = 0, float width = 100, float height = 100)
    {
        var node = new Node(name, parent, rect: true);
        (node.Rect!.SizeDelta, node.Rect.AnchoredPosition) = (new(width, height), new(x, y));
        return node;
    }

    /// <summary>A piece of the whole sheet that keeps its distance to a corner or side: 0 to 1 from left to right, from bottom to top.</summary>
    public static T Hold<T>(this T piece, float right, float top) where T : Component
    {
        var rect = piece.Node.Rect!;
        var at = rect.AnchoredPosition - new Vector2((right - 0.5f) * 1024, (top - 0.5f) * 768);
        rect.AnchorMin = rect.AnchorMax = new(right, top);
        rect.AnchoredPosition = at;
        return piece;
    }

    public static Sprite Sprite(string name, string atlas = CanvasAtlas.Path) => Resources.Need<Sprite>($"{atlas}/{name}")!;

    /// <summary>In its own size unless one is given; without a sprite it is a plain colour.</summary>
    public static VUIImage Picture(Node parent, string name, string sprite, float x = 0, float y = 0, float width = 0, float height = 0, int ink = 0xFFFFFF,
        string atlas = CanvasAtlas.Path, bool takesTaps = false)
    {
        var it = sprite == "" ? null : Sprite(sprite, atlas);
        var image = Box(parent, name, x, y, width > 0 ? width : it?.Size.X ?? 0, height > 0 ? height : it?.Size.Y ?? 0).Add<VUIImage>();
        image.Sprite = it;
        image.Color = Ink(Hex(ink));
        image.TakesTaps = takesTaps;
        return image;
    }

    /// <summary>A picture of another game, with round corners.</summary>
    public static VUIImage Icon(Node parent, float x, float y, float width, float height = 0)
    {
        var frame = Box(parent, "Frame", x, y, width, height > 0 ? height : width);
        var hole = frame.Add<Window>();
        hole.IsRounded = true;
        hole.Radius = MathF.Min(width * 0.2f, 26);
        return Picture(frame, "Icon", "", 0, 0, width, height > 0 ? height : width);
    }

    /// <summary>size is the height of the capitals; the words shrink when they do not fit.</summary>
    public static VUIText Words(Node parent, string name, string text, float x, float y, float width, float height, float size, int ink = Brush.Letters,
        bool isBold = true, Anchor anchor = Anchor.Middle)
    {
        var words = Box(parent, name, x, y, width, height).Add<VUIText>();
        words.Font = Resources.Need<Font>(isBold ? "Fonts/VelmoraRound-Bold" : "Fonts/VelmoraRound-Regular")!;
        float em = MathF.Round(size / 0.7f);
        words.Text = text;
        words.Size = em;
        words.BestMax = em;
        words.BestMin = MathF.Min(em, 14);
        words.Anchor = anchor;
        words.Color = Ink(Hex(ink));
        words.TakesTaps = false;
        return words;
    }

    /// <summary>Whoever presses it hears so.</summary>
    public static T Feel<T>(Node node) where T : Choice, new()
    {
        var it = node.Add<T>();
        var sound = node.Add<SoundButtonEffect>();
        (sound.PressedSoundEffect, sound.ReleasedSoundEffect) = (Sounds.Of("UI_Down"), Sounds.Of("UI_Fire"));
        return it;
    }

    static void Shrinks(Node node)
    {
        var scale = node.Add<ScaleButtonEffect>();
        (scale._useScaleByFactor, scale._scaleByFactor) = (true, 0.94f);
    }

    /// <summary>A flat button in the colours of the style; a strong one stands out.</summary>
    public static VUIButton Button(Node parent, string name, string text, float x = 0, float y = 0, float width = 240, float height = Least,
        bool isStrong = false) =>
        Button<VUIButton>(parent, name, text, x, y, width, height, isStrong);

    public static T Button<T>(Node parent, string name, string text, float x = 0, float y = 0, float width = 240, float height = Least,
        bool isStrong = false) where T : VUIButton, new()
    {
        var face = Picture(parent, name, "Round", x, y, width, height, takesTaps: true);
        var node = face.Node;
        var wish = node.Add<Wish>();
        (wish.Width, wish.Height) = (width, height);
        var button = Feel<T>(node);
        Shrinks(node);
        button.Target = face;
        button.DefaultStyleMask = VUIStyleMask.Default;
        button._text = Words(node, "Label", text, 0, 0, width - 24, height - 16, 19);
        button._text.Node.Rect!.Fill(12, 8, 12, 8);
        button._text.Wraps = false;
        if (isStrong)
        {
            button._text.Color = new(1, 1, 1);
            button.BackgroundColors = Styles.Strong;
            button._textColors = Styles.OnStrong;
            return button;
        }
        var styler = node.Add<ButtonStyler>();
        styler._button = button;
        return button;
    }

    /// <summary>The button in the upper left corner, where one leaves a page.</summary>
    public static VUIButton Corner(Node sheet, string name, string frame) => Round(sheet, name, frame, -430, 302).Hold(0, 1);

    /// <summary>An enamel button in its golden ring.</summary>
    public static VUIButton Round(Node parent, string name, string frame, float x, float y, string? action = null)
    {
        var face = Picture(parent, name, frame, x, y, atlas: InterfaceAtlas.Buttons, takesTaps: true);
        var button = Feel<VUIButton>(face.Node);
        Shrinks(face.Node);
        button.Target = face;
        var down = Sprite(frame + "Down", InterfaceAtlas.Buttons);
        button.Faces = new() { Normal = face.Sprite, Highlighted = face.Sprite, Pressed = down, Disabled = Sprite(frame + "Grey", InterfaceAtlas.Buttons) };
        if (action != null) face.Node.Add<FlowButtonEffect>().Action = action;
        return button;
    }

    /// <summary>Stays in the strong colour while it is on.</summary>
    public static VUIToggleButton ToggleButton(Node parent, string name, string text, float x = 0, float y = 0, float width = 240, float height = Least) =>
        ToggleButton<VUIToggleButton>(parent, name, text, x, y, width, height);

    public static T ToggleButton<T>(Node parent, string name, string text, float x = 0, float y = 0, float width = 240,
        float height = Least) where T : VUIToggleButton, new()
    {
        var face = Picture(parent, name, "Round", x, y, width, height, takesTaps: true);
        var wish = face.Node.Add<Wish>();
        (wish.Width, wish.Height) = (width, height);
        var toggle = Feel<T>(face.Node);
        toggle.Target = face;
        toggle.Colors = Styles.Toggle;
        toggle._text = Words(face.Node, "Label", text, 0, 0, width - 24, height - 16, 19);
        toggle._text.Node.Rect!.Fill(12, 8, 12, 8);
        toggle._text.Color = new(1, 1, 1);
        return toggle;
    }

    /// <summary>The whole row is the switch: an icon, a word, and the knob at its right end.</summary>
    public static VUIToggleSwitch Switch(Node parent, string name, string icon, string text, float x = 0, float y = 0, float width = 760, bool isOn = false)
    {
        var row = RowOf(parent, name, icon, text, x, y, width);
        var toggle = Feel<VUIToggleSwitch>(row.Node);
        toggle._animationDuration = 0.15f;
        var ground = Picture(row.Node, "Switch", "Pill", width / 2 - 54, 0).Node;
        toggle._background = ground.Get<VUIImage>();
        toggle.Way = ground;
        float reach = (CanvasAtlas.SwitchWidth - CanvasAtlas.SwitchHeight) / 2f;
        (toggle._offPositionAnchor, toggle._onPositionAnchor) = (Box(ground, "Off", -reach, 0, 1, 1), Box(ground, "On", reach, 0, 1, 1));
        toggle._foreground = Picture(ground, "Knob", "Knob", -reach);
        toggle._stateIndicator = toggle._foreground.Node;
        toggle.Target = row;
        toggle.IsOn = isOn;
        return toggle;
    }

    /// <summary>White, with an icon and a word on the left.</summary>
    public static VUIImage RowOf(Node parent, string name, string icon, string text, float x, float y, float width, float height = 84)
    {
        var row = Picture(parent, name, "Round", x, y, width, height, takesTaps: true);
        row.Color = new(1, 1, 1, 0.85f);
        var wish = row.Node.Add<Wish>();
        (wish.Width, wish.Height) = (width, height);
        Picture(row.Node, "Icon", "Icon-" + icon, -width / 2 + 42, 0, ink: Styles.Quiet);
        Words(row.Node, "Label", text, -12, 0, width - 196, height, 18, anchor: Anchor.Left);
        return row;
    }

    public static VUISlider Slider(Node parent, string name, float x, float y, float width, float value)
    {
        // higher than the line: fingers are large
        var touch = Picture(parent, name, "", x, y, width + 44, 60, takesTaps: true);
        touch.Color = new(1, 1, 1, 0);
        var slider = touch.Node.Add<VUISlider>();
        slider._background = Picture(touch.Node, "Line", "Line", 0, 0, width, 12, Styles.Grey);
        var way = slider._background.Node;
        slider._fill = Picture(way, "Fill", "Line", 0, 0, 0, 12, 0x39B97E);
        (slider._fill.Node.Rect!.AnchorMin, slider._fill.Node.Rect.AnchorMax, slider._fill.Node.Rect.SizeDelta) = (new(0, 0.5f), new(1, 0.5f), new(0, 12));
        slider._handle = Picture(way, "Handle", "Knob", 0, 0, 62, 62);
        (slider._handle.Node.Rect!.AnchorMin, slider._handle.Node.Rect.AnchorMax) = (new(0, 0.5f), new(0, 0.5f));
        slider.Filling = slider._fill.Node;
        slider.Handle = slider._handle.Node;
        slider.Target = slider._handle;
        slider.Value = value;
        return slider;
    }

    public static DropDown DropDown(Node parent, string name, float x, float y, float width, params string[] options)
    {
        var face = Picture(parent, name, "Field", x, y, width, 64, takesTaps: true);
        var drop = face.Node.Add<DropDown>();
        drop.Target = face;
        drop.Options.AddRange(options);
        drop.Caption = Words(face.Node, "Caption", options[0], -16, 0, width - 80, 50, 17, anchor: Anchor.Left);
        Picture(face.Node, "Arrow", "Open", width / 2 - 30, 0, ink: Styles.Quiet);

        var list = Picture(face.Node, "List", "Field", 0, -38, width, 64, takesTaps: true).Node;
        list.Rect!.Pivot = new(0.5f, 1);
        var rows = list.Add<Row>();
        rows.IsVertical = true;
        rows.Fills = true;
        rows.Padding = new(8);
        rows.Spacing = 4;
        list.Add<Fit>().Height = true;
        drop.List = list;
        drop.Item = Button(list, "Item", "", width: width - 16, height: 56);
        return drop;
    }

    /// <summary>A window with a long list behind it. Fill the content; it grows by itself.</summary>
    public static VUIScrollRect Scroller(Node parent, string name, float x, float y, float width, float height, float spacing = 8)
    {
        var view = Box(parent, name, x, y, width, height);
        var ground = view.Add<VUIImage>();                          // lets the empty parts be pulled too
        ground.Color = new(1, 1, 1, 0);
        view.Add<VUIRectMask2D>();
        var scroll = view.Add<VUIScrollRect>();
        var content = scroll.Content = Box(view, "Content", 0, 0, width, height);
        (content.Rect!.AnchorMin, content.Rect.AnchorMax, content.Rect.Pivot) = (new(0, 1), new(1, 1), new(0.5f, 1));
        (content.Rect.SizeDelta, content.Rect.AnchoredPosition) = (new(0, height), default);
        var row = content.Add<Row>();
        row.IsVertical = true;
        row.Spacing = spacing;
        row.Align = Anchor.Top;
        content.Add<Fit>().Height = true;
        return scroll;
    }

    /// <summary>Everything must be on the layer of the camera: call this last.
    /// The configuration "VorelUI" names a button by its screen and its own name: "DialogPrompt.Background".</summary>
    public static void Finish(Node screen)
    {
        foreach (var effect in screen.All<VUIButtonEffect>(inactive: true)) effect.ConfigID = $"{screen.Name}.{effect.Node.Name}";
        Ui.Finish(screen);
    }
}

/// <summary>A page that comes over a screen does not stand there from one frame to the next.</summary>
sealed class FadesIn : Component
{
    const float Seconds = 0.15f;

    protected override void OnCreated() => Node.Get<Group>()!.Alpha = 0;

    protected override void OnFrame()
    {
        var sheet = Node.Get<Group>()!;
        sheet.Alpha = MathF.Min(1, sheet.Alpha + Time.RealDelta / Seconds);
        Enabled = sheet.Alpha < 1;
    }
}
