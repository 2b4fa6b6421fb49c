using Engine.Canvases;
using Vorel.UI;
using Vorel.UI.Initialization;
using Vorel.UI.Navigation;
using Vorel.UI.Views;

namespace Velmora.Stage;

/// <summary>The colours of pages for grown-ups: sand and plum on warm paper.</summary>
sealed class Styles : StageModule
{
    public const int Plum = 0x6A4A6E, Sand = 0xEFE5D0, Page = 0xF4ECDA, Quiet = 0x8A7264, Grey = 0xDDD6CC;
    public const string EventSystem = "Prefabs/Interface/EventSystem";

    public override void Register(Catalogue catalogue)
    {
        catalogue.Asset(VUIView.DefaultStyleResourcePath, Make);
        catalogue.Asset("UI/VUIStyle", () =>
        {
            var all = DataAsset.Make<VUIStyle>();
            all._styleResource = Resources.Need<VUIStyleResource>(VUIView.DefaultStyleResourcePath);
            return all;
        });
        catalogue.Template(EventSystem, () =>
        {
            var node = new Node("DefaultEventSystem");
            var controller = node.Add<VUIEventSystemController>();
            controller.EventSystem = node.Add<VUIEventSystem>();
            controller._registerOnAwake = false;                    // it is the default, no screen's own
            node.Add<InitializeFirstSelected>();
            return node;
        });
    }

    public static VUIModuleSettings Settings()
    {
        var settings = DataAsset.Make<VUIModuleSettings>();
        settings._defaultEventSystemPrefab = Resources.Need<Node>(EventSystem);
        return settings;
    }

    static Color Of(int rgb) => Ink(Hex(rgb));

    public static Colors Block(int normal, int highlighted, int pressed, int disabled) => new()
    {
        Normal = Of(normal), Highlighted = Of(highlighted), Selected = Of(highlighted), Pressed = Of(pressed), Disabled = Of(disabled)
    };

    /// <summary>The one answer that matters.</summary>
    public static Colors Strong => Block(Plum, Brush.Tone(Plum, 0.12f), Brush.Tone(Plum, -0.25f), 0xB5A8B6);
    public static Colors Toggle => Block(Sand, Brush.Tone(Sand, 0.4f), Plum, Grey);
    public static Colors OnStrong => Block(0xFFFFFF, 0xFFFFFF, 0xF0E4F0, 0xFFFFFF);

    static VUIStyleResource Make()
    {
        var style = DataAsset.Make<VUIStyleResource>();
        (style.PrimaryColor, style.NeutralColor, style.DisabledColor) = (Of(Plum), Of(0xFFFFFF), Of(Grey));
        (style.TextColor, style.BackgroundColor) = (Of(Brush.Letters), Of(Page));
        style.ButtonColors = Block(Sand, Brush.Tone(Sand, 0.4f), Brush.Tone(Sand, -0.12f), Grey);
        style.ButtonTextColors = Block(Brush.Letters, Brush.Letters, Brush.Letters, 0xA89C94);
        style.ToggleButtonColors = Toggle;
        style.ToggleButtonTextColors = Block(Brush.Letters, Brush.Letters, 0xFFFFFF, 0xA89C94);
        style.ToggleSwitchColors = new() { Normal = style.ToggleSwitchActiveColor, Disabled = style.ToggleSwitchInactiveColor };
        style.GrayscaleColors = new(Of(Plum), Of(0xFFFFFF), Of(Brush.Tone(Plum, -0.5f)));
        style.GrayscaleShader = Shader.Find("grayscale");
        return style;
    }
}
