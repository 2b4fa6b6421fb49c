using Engine.Canvases;
using Vorel.UI;
using Vorel.UI.Initialization;
using Vorel.UI.Navigation;
using Vorel.UI.Views;

namespace Velmora.Stage;

/// <summary>Colors of the pages for grown-ups: sand and plum on warm paper.</summary>
sealed class Styles : StageModule
{
    public const int Plum = 0x6A4A6E, Sand = 0xEFE5D0, Page = 0xF4ECDA, Quiet = 0x8A7264, Gray = 0xDDD6CC;
    public const string EventSystem = "Prefabs/Interface/EventSystem";

    public override void Register(AssetRegistry registry)
    {
        registry.AddAsset(VUIView.DefaultStyleResourcePath, Make);
        registry.AddAsset("UI/VUIStyle", () =>
        {
            var style = DataAsset.Make<VUIStyle>();
            style._styleResource = Resources.LoadRequired<VUIStyleResource>(VUIView.DefaultStyleResourcePath);
            return style;
        });
        registry.AddTemplate(EventSystem, () =>
        {
            var node = new Node("DefaultEventSystem");
            var controller = node.Add<VUIEventSystemController>();
            controller.EventSystem = node.Add<VUIEventSystem>();
            controller._registerOnAwake = false;                    // registered as the default one instead, not for a screen
            node.Add<InitializeFirstSelected>();
            return node;
        });
    }

    public static VUIModuleSettings Settings()
    {
        var settings = DataAsset.Make<VUIModuleSettings>();
        settings._defaultEventSystemPrefab = Resources.LoadRequired<Node>(EventSystem);
        return settings;
    }

    static Color FromRgb(int rgb) => ToColor(Hex(rgb));

    public static StateColors MakeColors(int normal, int highlighted, int pressed, int disabled) => new()
    {
        Normal = FromRgb(normal), Hovered = FromRgb(highlighted), Focused = FromRgb(highlighted), Pressed = FromRgb(pressed), Disabled = FromRgb(disabled)
    };

    /// <summary>For the button that should stand out.</summary>
    public static StateColors Strong => MakeColors(Plum, Paints.Lighten(Plum, 0.12f), Paints.Lighten(Plum, -0.25f), 0xB5A8B6);
    public static StateColors Toggle => MakeColors(Sand, Paints.Lighten(Sand, 0.4f), Plum, Gray);
    public static StateColors StrongText => MakeColors(0xFFFFFF, 0xFFFFFF, 0xF0E4F0, 0xFFFFFF);

    static VUIStyleResource Make()
    {
        var style = DataAsset.Make<VUIStyleResource>();
        (style.PrimaryColor, style.NeutralColor, style.DisabledColor) = (FromRgb(Plum), FromRgb(0xFFFFFF), FromRgb(Gray));
        (style.TextColor, style.BackgroundColor) = (FromRgb(Paints.TextColor), FromRgb(Page));
        style.ButtonColors = MakeColors(Sand, Paints.Lighten(Sand, 0.4f), Paints.Lighten(Sand, -0.12f), Gray);
        style.ButtonTextColors = MakeColors(Paints.TextColor, Paints.TextColor, Paints.TextColor, 0xA89C94);
        style.ToggleButtonColors = Toggle;
        style.ToggleButtonTextColors = MakeColors(Paints.TextColor, Paints.TextColor, 0xFFFFFF, 0xA89C94);
        style.ToggleSwitchColors = new() { Normal = style.ToggleSwitchActiveColor, Disabled = style.ToggleSwitchInactiveColor };
        style.GrayscaleColors = new(FromRgb(Plum), FromRgb(0xFFFFFF), FromRgb(Paints.Lighten(Plum, -0.5f)));
        style.GrayscaleShader = Shader.Find("grayscale");
        return style;
    }
}
