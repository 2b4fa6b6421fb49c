using Vorel.Attributes;
using Vorel.Colors;
using Vorel.Extensions;
using Vorel.Patterns.Singleton;
using ColorBlock = Engine.Canvases.StateColors;

namespace Vorel.UI;

/// <summary>Three colors for drawing a grayscale image.</summary>
[Record]
public struct GrayscaleColorBlock(Color baseColor, Color highlightColor, Color outlineColor)
{
    public static readonly GrayscaleColorBlock DefaultColorBlock = new(new(1, 1, 1), new(1, 1, 1), new(1, 1, 1));

    [Stored] public Color32 _baseColor = baseColor, _highlightColor = highlightColor, _outlineColor = outlineColor;

    public readonly Color32 BaseColor => _baseColor;
    public readonly Color32 HighlightColor => _highlightColor;
    public readonly Color32 OutlineColor => _outlineColor;
}

/// <summary>The colors shared by a group of views.</summary>
public class VUIStyleResource : DataAsset
{
    public static class Defaults
    {
        public static readonly Color32 BackgroundColor = new(0, 0, 0), DisabledColor = new(128, 128, 128), NeutralColor = new(255, 255, 255),
            PrimaryColor = new(0, 0, 0);
        public static ColorBlock ButtonColors => new();
        public static ColorBlock ButtonTextColors =>
            new() { Normal = default, Hovered = default, Pressed = default, Focused = default, Disabled = default, Multiplier = 0, FadeDuration = 0 };
        public static ColorBlock ToggleButtonColors => new();
        public static ColorBlock ToggleButtonTextColors => ButtonTextColors;
        public static ColorBlock ToggleSwitchColors => new();
    }

    public static class PropertyNames
    {
        public const string GrayscaleBaseColor = "_GrayscaleBaseColor", GrayscaleHighlightColor = "_GrayscaleHighlightColor",
            GrayscaleOutlineColor = "_GrayscaleOutlineColor";
    }

    public static class ShaderKeywords
    {
        public const string UseGrayscaleColoring = "USE_GRAYSCALE_COLORING", UseVertexColors = "USE_VERTEX_COLORS", UseCanvas = "USE_CANVAS";
    }

    public static class MaterialNames
    {
        public const string Grayscale = "Grayscale";
    }

    [Stored] public Color32 _primaryColor = Defaults.PrimaryColor, _neutralColor = Defaults.NeutralColor, _disabledColor = Defaults.DisabledColor,
        _textColor = new(0, 0, 0);
    [Stored] public float DarkeningFactor = 0.5f;
    [Stored] public Color32 _backgroundColor = Defaults.BackgroundColor;
    [Stored] public ColorBlock _buttonColors = Defaults.ButtonColors, _buttonTextColors = Defaults.ButtonTextColors;
    [Stored] public ColorBlock _toggleButtonColors = Defaults.ToggleButtonColors, _toggleButtonTextColors = Defaults.ToggleButtonTextColors;
    [Stored] public ColorBlock _toggleSwitchColors = Defaults.ToggleSwitchColors;
    [Stored] public Color32 ToggleSwitchActiveColor = new(57, 185, 126), ToggleSwitchInactiveColor = new(213, 217, 218);
    [Stored] public GrayscaleColorBlock _grayscaleColors = GrayscaleColorBlock.DefaultColorBlock;
    [Stored] public Shader? GrayscaleShader;
    Material? _grayscaleMaterial;

    public Color32 PrimaryColor { get => _primaryColor; set => _primaryColor = value; }
    public Color32 NeutralColor { get => _neutralColor; set => _neutralColor = value; }
    public Color32 DisabledColor { get => _disabledColor; set => _disabledColor = value; }
    public Color32 TextColor { get => _textColor; set => _textColor = value; }
    public Color32 BackgroundColor { get => _backgroundColor; set => _backgroundColor = value; }
    public ColorBlock ButtonColors { get => _buttonColors; set => _buttonColors = value; }
    public ColorBlock ButtonTextColors { get => _buttonTextColors; set => _buttonTextColors = value; }
    public ColorBlock ToggleButtonColors { get => _toggleButtonColors; set => _toggleButtonColors = value; }
    public ColorBlock ToggleButtonTextColors { get => _toggleButtonTextColors; set => _toggleButtonTextColors = value; }
    public ColorBlock ToggleSwitchColors { get => _toggleSwitchColors; set => _toggleSwitchColors = value; }
    public GrayscaleColorBlock GrayscaleColors { get => _grayscaleColors; set => _grayscaleColors = value; }

    /// <summary>Shared by all grayscale images of this style. Null if its shader is missing.</summary>
    public Material? GrayscaleMaterial { get => _grayscaleMaterial; set => _grayscaleMaterial = value; }

    public static bool ShouldStyleBackground(VUIStyleMask mask) => (mask & VUIStyleMask.Background) != 0;
    public static bool ShouldStyleText(VUIStyleMask mask) => (mask & VUIStyleMask.Text) != 0;

    protected override void OnCreated() => CreateMaterials();
    protected override void OnEnabled() => CreateMaterials();
    protected override void OnDisabled() => DestroyMaterials();

    void CreateMaterials()
    {
        if (GrayscaleShader == null) return;
        DestroyMaterials();
        var material = _grayscaleMaterial = new(GrayscaleShader) { Name = MaterialNames.Grayscale };
        material.SetKeyword(ShaderKeywords.UseGrayscaleColoring, true);
        material.SetKeyword(ShaderKeywords.UseCanvas, true);
        material.SetKeyword(ShaderKeywords.UseVertexColors, true);
        SetColor(material, PropertyNames.GrayscaleBaseColor, _grayscaleColors.BaseColor);
        SetColor(material, PropertyNames.GrayscaleHighlightColor, _grayscaleColors.HighlightColor);
        SetColor(material, PropertyNames.GrayscaleOutlineColor, _grayscaleColors.OutlineColor);
    }

    void DestroyMaterials()
    {
        if (_grayscaleMaterial != null) Destroy(_grayscaleMaterial);
        _grayscaleMaterial = null;
    }

    public static void SetColor(Material? material, string propertyName, Color color)
    {
        if (material != null && material.Has(propertyName)) material.Set(propertyName, color);
    }

    static void Fill(ColorBlock block, Color normal, Color highlighted, Color pressed, Color disabled) =>
        (block.Normal, block.Hovered, block.Pressed, block.Disabled) = (normal, highlighted, pressed, disabled);

    /// <summary>Derives all colors from the primary, neutral and disabled ones.</summary>
    public void GenerateColorSchemeFromPrimaryColor()
    {
        Color primary = _primaryColor, neutral = _neutralColor, disabled = _disabledColor, black = new(0, 0, 0);
        Color text = _textColor = _neutralColor.Invert();
        Fill(_buttonColors, neutral, neutral, Color.Lerp(neutral, black, 0.1f), disabled);
        Fill(_buttonTextColors, text, primary.Lighten(0.25f), primary, Color.Lerp(text, disabled, 0.5f));
        Fill(_toggleButtonColors, neutral, neutral, Color.Lerp(neutral, primary, 0.5f), disabled);
        Fill(_toggleButtonTextColors, primary, primary.Lighten(0.25f), text, Color.Lerp(primary, disabled, 0.5f));
        Color active = ToggleSwitchActiveColor.Darken(0.5f);
        Fill(_toggleSwitchColors, ToggleSwitchActiveColor, active, active, ToggleSwitchInactiveColor);
        UpdateDerivedColors();
    }

    /// <summary>For TV screens, which are operated by remote control.</summary>
    public void InitializeAppleTvColors()
    {
        Color primary = _primaryColor, neutral = _neutralColor, disabled = _disabledColor, black = new(0, 0, 0);
        Color text = _textColor = _neutralColor.Invert(), slightlyDark = primary.Darken(DarkeningFactor * 0.25f), dark = primary.Darken(DarkeningFactor);
        Fill(_buttonColors, neutral, slightlyDark, dark, disabled);
        Fill(_buttonTextColors, text, primary, neutral, disabled);
        Fill(_toggleButtonColors, neutral, slightlyDark, dark, disabled);
        Fill(_toggleButtonTextColors, black, neutral, neutral, disabled);
        Fill(_toggleSwitchColors, ToggleSwitchActiveColor, ToggleSwitchInactiveColor.Darken(0.5f), ToggleSwitchActiveColor.Darken(0.5f),
            ToggleSwitchInactiveColor);
        UpdateDerivedColors();
    }

    void UpdateDerivedColors()
    {
        _grayscaleColors = new(_primaryColor, new(1, 1, 1), _primaryColor.Darken(DarkeningFactor));
        _backgroundColor = _primaryColor;
    }
}

/// <summary>The default style of views.</summary>
[ResourcePath("UI/VUIStyle")]
public class VUIStyle : ScriptableSingleton<VUIStyle>
{
    [Stored] public VUIStyleResource? _styleResource;
    public VUIStyleResource? Style => _styleResource;
}
