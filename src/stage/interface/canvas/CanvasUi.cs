using Engine.Canvases;
using Vorel.UI;
using Vorel.UI.ButtonEffects;
using Vorel.UI.Utilities;
using Vorel.UI.Views;

namespace Velmora.Stage;

/// <summary>Builds elements of canvas screens. Positions are those of the 1024 x 768 design screen, from the center of the parent, y up.</summary>
static class CanvasUi
{
    public const float MinTouchSize = 88;                           // small fingers need this much

    /// <summary>Adds a canvas to a view: as wide as the window, with a blocker for touches behind it and its own event system.</summary>
    public static Node AddCanvas(VUIView view)
    {
        var system = AddCanvas(view.Node);
        view._eventSystem = system;
        view._canvas = system._canvas!.Node.Get<VUICanvas>();
        return system._canvas.Node;
    }

    /// <summary>The same for other screens.</summary>
    public static VUIEventSystem AddCanvas(Node root)
    {
        var system = new Node(root.Name + "Taps", root).Add<VUIEventSystem>();

        var node = new Node("Canvas", root, rect: true);
        var canvas = system._canvas = node.Add<Canvas>();
        canvas.Kind = CanvasKind.Camera;
        canvas.DesignSize = new(1024, 768);
        canvas.FitHeight = 1;
        node.Add<CanvasGroup>();
        node.Add<VUICanvas>()._renderModeOnEnable = CanvasKind.Camera;
        node.Add<CanvasElementEvents>();
        node.Add<CanvasFocusIndicator>();

        var blocker = new Node("TouchBlocker", node, rect: true);
        blocker.Rect!.Fill();
        blocker.Add<BoxCollider>();
        blocker.Add<VUITouchBlocker>();
        return system;
    }

    public static Node Box(Node parent, string name, float x = 0, float y = 0, float width = 100, float height = 100)
    {
        var node = new Node(name, parent, rect: true);
        (node.Rect!.ExtraSize, node.Rect.AnchorOffset) = (new(width, height), new(x, y));
        return node;
    }

    /// <summary>Keeps an element of a canvas at its distance to a corner or side: 0 to 1 from left to right, from bottom to top.</summary>
    public static T AnchorTo<T>(this T piece, float right, float top) where T : Component
    {
        var rect = piece.Node.Rect!;
        var offset = rect.AnchorOffset - new Vector2((right - 0.5f) * 1024, (top - 0.5f) * 768);
        rect.AnchorMin = rect.AnchorMax = new(right, top);
        rect.AnchorOffset = offset;
        return piece;
    }

    public static Sprite Sprite(string name, string atlas = CanvasAtlas.Path) => Resources.LoadRequired<Sprite>($"{atlas}/{name}")!;

    /// <summary>Has the sprite's size unless one is given; without a sprite it is a plain color.</summary>
    public static VUIImage Image(Node parent, string name, string sprite, float x = 0, float y = 0, float width = 0, float height = 0, int color = 0xFFFFFF,
        string atlas = CanvasAtlas.Path, bool takesTaps = false)
    {
        var it = sprite == "" ? null : Sprite(sprite, atlas);
        var image = Box(parent, name, x, y, width > 0 ? width : it?.Size.X ?? 0, height > 0 ? height : it?.Size.Y ?? 0).Add<VUIImage>();
        image.Sprite = it;
        image.Color = ToColor(Hex(color));
        image.IsHitTestable = takesTaps;
        return image;
    }

    /// <summary>The icon of another game, with rounded corners.</summary>
    public static VUIImage Icon(Node parent, float x, float y, float width, float height = 0)
    {
        var frame = Box(parent, "Frame", x, y, width, height > 0 ? height : width);
        var clip = frame.Add<ClipRect>();
        clip.IsRounded = true;
        clip.CornerRadius = MathF.Min(width * 0.2f, 26);
        return Image(frame, "Icon", "", 0, 0, width, height > 0 ? height : width);
    }

    /// <summary>size is the height of capital letters; the text shrinks if it does not fit.</summary>
    public static VUIText Label(Node parent, string name, string text, float x, float y, float width, float height, float size, int color = Paints.TextColor,
        bool isBold = true, Alignment alignment = Alignment.Center)
    {
        var label = Box(parent, name, x, y, width, height).Add<VUIText>();
        label.Font = Resources.LoadRequired<Font>(isBold ? "Fonts/VelmoraRound-Bold" : "Fonts/VelmoraRound-Regular")!;
        float em = MathF.Round(size / 0.7f);
        label.Text = text;
        label.FontSize = em;
        label.MaxFontSize = em;
        label.MinFontSize = MathF.Min(em, 14);
        label.Alignment = alignment;
        label.Color = ToColor(Hex(color));
        label.IsHitTestable = false;
        return label;
    }

    /// <summary>Adds a control with sounds for press and release.</summary>
    public static T AddControl<T>(Node node) where T : Control, new()
    {
        var it = node.Add<T>();
        var sound = node.Add<SoundButtonEffect>();
        (sound.PressedSoundEffect, sound.ReleasedSoundEffect) = (Sounds.Effect("UI_Down"), Sounds.Effect("UI_Fire"));
        return it;
    }

    static void ShrinkOnPress(Node node)
    {
        var scale = node.Add<ScaleButtonEffect>();
        (scale._useScaleByFactor, scale._scaleByFactor) = (true, 0.94f);
    }

    /// <summary>A flat button in the colors of the style; a strong one stands out.</summary>
    public static VUIButton Button(Node parent, string name, string text, float x = 0, float y = 0, float width = 240, float height = MinTouchSize,
        bool isStrong = false) =>
        Button<VUIButton>(parent, name, text, x, y, width, height, isStrong);

    public static T Button<T>(Node parent, string name, string text, float x = 0, float y = 0, float width = 240, float height = MinTouchSize,
        bool isStrong = false) where T : VUIButton, new()
    {
        var face = Image(parent, name, "Round", x, y, width, height, takesTaps: true);
        var node = face.Node;
        var preferredSize = node.Add<PreferredSize>();
        (preferredSize.Width, preferredSize.Height) = (width, height);
        var button = AddControl<T>(node);
        ShrinkOnPress(node);
        button.StateGraphic = face;
        button.DefaultStyleMask = VUIStyleMask.Default;
        button._text = Label(node, "Label", text, 0, 0, width - 24, height - 16, 19);
        button._text.Node.Rect!.Fill(12, 8, 12, 8);
        button._text.Wraps = false;
        if (isStrong)
        {
            button._text.Color = new(1, 1, 1);
            button.BackgroundColors = Styles.Strong;
            button._textColors = Styles.StrongText;
            return button;
        }
        var styler = node.Add<ButtonStyler>();
        styler._button = button;
        return button;
    }

    /// <summary>The button in the upper left corner that leaves a page.</summary>
    public static VUIButton CornerButton(Node parent, string name, string spriteName) => RoundButton(parent, name, spriteName, -430, 302).AnchorTo(0, 1);

    /// <summary>An enamel button in its golden ring.</summary>
    public static VUIButton RoundButton(Node parent, string name, string spriteName, float x, float y, string? action = null)
    {
        var face = Image(parent, name, spriteName, x, y, atlas: InterfaceAtlas.Buttons, takesTaps: true);
        var button = AddControl<VUIButton>(face.Node);
        ShrinkOnPress(face.Node);
        button.StateGraphic = face;
        var down = Sprite(spriteName + "Down", InterfaceAtlas.Buttons);
        button.Sprites = new() { Normal = face.Sprite, Hovered = face.Sprite, Pressed = down, Disabled = Sprite(spriteName + "Grey", InterfaceAtlas.Buttons) };
        if (action != null) face.Node.Add<FlowButtonEffect>().Action = action;
        return button;
    }

    /// <summary>Keeps the strong color while it is on.</summary>
    public static VUIToggleButton ToggleButton(Node parent, string name, string text, float x = 0, float y = 0, float width = 240) =>
        ToggleButton<VUIToggleButton>(parent, name, text, x, y, width);

    public static T ToggleButton<T>(Node parent, string name, string text, float x = 0, float y = 0, float width = 240)
        where T : VUIToggleButton, new()
    {
        var face = Image(parent, name, "Round", x, y, width, MinTouchSize, takesTaps: true);
        var preferredSize = face.Node.Add<PreferredSize>();
        (preferredSize.Width, preferredSize.Height) = (width, MinTouchSize);
        var toggle = AddControl<T>(face.Node);
        toggle.StateGraphic = face;
        toggle.Colors = Styles.Toggle;
        toggle._text = Label(face.Node, "Label", text, 0, 0, width - 24, MinTouchSize - 16, 19);
        toggle._text.Node.Rect!.Fill(12, 8, 12, 8);
        toggle._text.Color = new(1, 1, 1);
        return toggle;
    }

    /// <summary>The whole row is the switch: an icon, a label, and the knob at the right end.</summary>
    public static VUIToggleSwitch Switch(Node parent, string name, string icon, string text, float x = 0, float y = 0, float width = 760, bool isOn = false)
    {
        var row = IconRow(parent, name, icon, text, x, y, width);
        var toggle = AddControl<VUIToggleSwitch>(row.Node);
        toggle._animationDuration = 0.15f;
        var track = Image(row.Node, "Switch", "Pill", width / 2 - 54, 0).Node;
        toggle._background = track.Get<VUIImage>();
        toggle.Track = track;
        float reach = (CanvasAtlas.SwitchWidth - CanvasAtlas.SwitchHeight) / 2f;
        (toggle._offPositionAnchor, toggle._onPositionAnchor) = (Box(track, "Off", -reach, 0, 1, 1), Box(track, "On", reach, 0, 1, 1));
        toggle._foreground = Image(track, "Knob", "Knob", -reach);
        toggle._stateIndicator = toggle._foreground.Node;
        toggle.StateGraphic = row;
        toggle.IsOn = isOn;
        return toggle;
    }

    /// <summary>A white row with an icon and a label on the left.</summary>
    public static VUIImage IconRow(Node parent, string name, string icon, string text, float x, float y, float width, float height = 84)
    {
        var row = Image(parent, name, "Round", x, y, width, height, takesTaps: true);
        row.Color = new(1, 1, 1, 0.85f);
        var preferredSize = row.Node.Add<PreferredSize>();
        (preferredSize.Width, preferredSize.Height) = (width, height);
        Image(row.Node, "Icon", "Icon-" + icon, -width / 2 + 42, 0, color: Styles.Quiet);
        Label(row.Node, "Label", text, -12, 0, width - 196, height, 18, alignment: Alignment.Left);
        return row;
    }

    public static VUISlider Slider(Node parent, string name, float x, float y, float width, float value)
    {
        // taller than the line, for fingers
        var touch = Image(parent, name, "", x, y, width + 44, 60, takesTaps: true);
        touch.Color = new(1, 1, 1, 0);
        var slider = touch.Node.Add<VUISlider>();
        slider._background = Image(touch.Node, "Line", "Line", 0, 0, width, 12, Styles.Gray);
        var track = slider._background.Node;
        slider._fill = Image(track, "Fill", "Line", 0, 0, 0, 12, 0x39B97E);
        (slider._fill.Node.Rect!.AnchorMin, slider._fill.Node.Rect.AnchorMax, slider._fill.Node.Rect.ExtraSize) = (new(0, 0.5f), new(1, 0.5f), new(0, 12));
        slider._handle = Image(track, "Handle", "Knob", 0, 0, 62, 62);
        (slider._handle.Node.Rect!.AnchorMin, slider._handle.Node.Rect.AnchorMax) = (new(0, 0.5f), new(0, 0.5f));
        slider.Fill = slider._fill.Node;
        slider.Handle = slider._handle.Node;
        slider.StateGraphic = slider._handle;
        slider.Value = value;
        return slider;
    }

    public static DropDown DropDown(Node parent, string name, float x, float y, float width, params string[] options)
    {
        var face = Image(parent, name, "Field", x, y, width, 64, takesTaps: true);
        var drop = face.Node.Add<DropDown>();
        drop.StateGraphic = face;
        drop.Options.AddRange(options);
        drop.Caption = Label(face.Node, "Caption", options[0], -16, 0, width - 80, 50, 17, alignment: Alignment.Left);
        Image(face.Node, "Arrow", "Open", width / 2 - 30, 0, color: Styles.Quiet);

        var list = Image(face.Node, "List", "Field", 0, -38, width, 64, takesTaps: true).Node;
        list.Rect!.Pivot = new(0.5f, 1);
        var rows = list.Add<StackLayout>();
        rows.IsVertical = true;
        rows.Stretches = true;
        rows.Padding = new(8);
        rows.Spacing = 4;
        list.Add<AutoSize>().FitsHeight = true;
        drop.List = list;
        drop.Item = Button(list, "Item", "", width: width - 16, height: 56);
        return drop;
    }

    /// <summary>A scrolling list. Fill Content; it grows by itself.</summary>
    public static VUIScrollRect ScrollView(Node parent, string name, float x, float y, float width, float height, float spacing = 8)
    {
        var view = Box(parent, name, x, y, width, height);
        var background = view.Add<VUIImage>();                      // makes empty areas draggable too
        background.Color = new(1, 1, 1, 0);
        view.Add<VUIRectMask2D>();
        var scroll = view.Add<VUIScrollRect>();
        var content = scroll.Content = Box(view, "Content", 0, 0, width, height);
        (content.Rect!.AnchorMin, content.Rect.AnchorMax, content.Rect.Pivot) = (new(0, 1), new(1, 1), new(0.5f, 1));
        (content.Rect.ExtraSize, content.Rect.AnchorOffset) = (new(0, height), default);
        var layout = content.Add<StackLayout>();
        layout.IsVertical = true;
        layout.Spacing = spacing;
        layout.Alignment = Alignment.Top;
        content.Add<AutoSize>().FitsHeight = true;
        return scroll;
    }

    /// <summary>Puts everything on the camera's layer: call this last.
    /// The configuration "VorelUI" names a button by its screen and its own name: "DialogPrompt.Background".</summary>
    public static void Finish(Node screen)
    {
        foreach (var effect in screen.FindAll<VUIButtonEffect>(includeInactive: true)) effect.ConfigID = $"{screen.Name}.{effect.Node.Name}";
        Ui.Finish(screen);
    }
}

/// <summary>Fades in a page that opens over a screen.</summary>
sealed class FadeIn : Component
{
    const float Seconds = 0.15f;

    protected override void OnCreated() => Node.Get<CanvasGroup>()!.Alpha = 0;

    protected override void OnFrame()
    {
        var group = Node.Get<CanvasGroup>()!;
        group.Alpha = MathF.Min(1, group.Alpha + Time.RealDelta / Seconds);
        Enabled = group.Alpha < 1;
    }
}
