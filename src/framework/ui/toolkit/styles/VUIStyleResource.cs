using Vorel.Attributes;
using Vorel.Colors;
using Vorel.Extensions;
using Vorel.Patterns.Singleton;
using ColorBlock = Engine.Canvases.Colors;

namespace Vorel.UI;

/// <summary>Three colours that a grey picture is drawn with.</summary>
[Record]
public struct GrayscaleColorBlock(Color baseColor, Color highlightColor, Color outlineColor)
{
    public static readonly GrayscaleColorBlock DefaultColorBlock = new(new(1, 1, 1), new(1, 1, 1), new(1, 1, 1));

    [Stored] public Color32 _baseColor = baseColor, _highlightColor = highlightColor, _outlineColor = outlineColor;

    public readonly Color32 BaseColor => _baseColor;
    public readonly Color32 HighlightColor => _highlightColor;
    public readonly Color32 OutlineColor => _outlineColor;
}

/// <summary>The colours of a family of screens.</summary>
public class VUIStyleResource : DataAsset
{
    public static class Defaults
    {
        public static readonly Color32 BackgroundColor = new(0, 0, 0), DisabledColor = new(128, 128, 128), NeutralColor = new(255, 255, 255),
            PrimaryColor = new(0, 0, 0);
        public static ColorBlock ButtonColors => new();
        public static ColorBlock ButtonTextColors =>
            new() { Normal = default, Highlighted = default, Pressed = default, Selected = default, Disabled = default, Multiplier = 0, Fade = 0 };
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

    /// <summary>Shared by all grey pictures of this style; none without its shader.</summary>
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
        var it = _grayscaleMaterial = new(GrayscaleShader) { Name = MaterialNames.Grayscale };
        it.SetKeyword(ShaderKeywords.UseGrayscaleColoring, true);
        it.SetKeyword(ShaderKeywords.UseCanvas, true);
        it.SetKeyword(ShaderKeywords.UseVertexColors, true);
        SetColor(it, PropertyNames.GrayscaleBaseColor, _grayscaleColors.BaseColor);
        SetColor(it, PropertyNames.GrayscaleHighlightColor, _grayscaleColors.HighlightColor);
        SetColor(it, PropertyNames.GrayscaleOutlineColor, _grayscaleColors.OutlineColor);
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
        (block.Normal, block.Highlighted, block.Pressed, block.Disabled) = (normal, highlighted, pressed, disabled);

    /// <summary>From the primary, neutral and disabled colours.</summary>
    public void GenerateColorSchemeFromPrimaryColor()
    {
        Color primary = _primaryColor, neutral = _neutralColor, disabled = _disabledColor, black = new(0, 0, 0);
        Color text = _textColor = _neutralColor.Invert();
        Fill(_buttonColors, neutral, neutral, Color.Mix(neutral, black, 0.1f), disabled);
        Fill(_buttonTextColors, text, primary.Lighten(0.25f), primary, Color.Mix(text, disabled, 0.5f));
        Fill(_toggleButtonColors, neutral, neutral, Color.Mix(neutral, primary, 0.5f), disabled);
        Fill(_toggleButtonTextColors, primary, primary.Lighten(0.25f), text, Color.Mix(primary, disabled, 0.5f));
        Color active = ToggleSwitchActiveColor.Darken(0.5f);
        Fill(_toggleSwitchColors, ToggleSwitchActiveColor, active, active, ToggleSwitchInactiveColor);
        FinishScheme();
    }

    /// <summary>For screens that are only watched and steered by a remote control.</summary>
    public void InitializeAppleTvColors()
    {
        Color primary = _primaryColor, neutral = _neutralColor, disabled = _disabledColor, black = new(0, 0, 0);
        Color text = _textColor = _neutralColor.Invert(), slightly = primary.Darken(DarkeningFactor * 0.25f), dark = primary.Darken(DarkeningFactor);
        Fill(_buttonColors, neutral, slightly, dark, disabled);
        Fill(_buttonTextColors, text, primary, neutral, disabled);
        Fill(_toggleButtonColors, neutral, slightly, dark, disabled);
        Fill(_toggleButtonTextColors, black, neutral, neutral, disabled);
        Fill(_toggleSwitchColors, ToggleSwitchActiveColor, ToggleSwitchInactiveColor.Darken(0.5f), ToggleSwitchActiveColor.Darken(0.5f),
            ToggleSwitchInactiveColor);
        FinishScheme();
    }

    void FinishScheme()
    {
        _grayscaleColors = new(_primaryColor, new(1, 1, 1), _primaryColor.Darken(DarkeningFactor));
        _backgroundColor = _primaryColor;
    }
}

/// <summary>The style of screens that bring none.</summary>
[ResourcePath("UI/VUIStyle")]
public class VUIStyle : ScriptableSingleton<VUIStyle>
{
    [Stored] public VUIStyleResource? _styleResource;
    public VUIStyleResource? Style => _styleResource;
}
