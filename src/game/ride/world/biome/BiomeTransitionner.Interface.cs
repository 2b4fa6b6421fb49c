using Vorel.Sprites;

namespace Velmora;

/// <summary>Whitens the UI together with the world. It is not faded out, as the dark sockets would show through the hearts.</summary>
public partial class BiomeTransitionner
{
    const string UI_SHADER_NAME = "Vorel Works/Unify Color Slider";

    static readonly Property SHADER_PROPERTY_COLOR = "_Color", SHADER_PROPERTY_RATIO = "_ColoredRatio",
        SHADER_PROPERTY_UNDERLAY_COLOR = "_UnderlayColor", SHADER_PROPERTY_OUTLINE_COLOR = "_OutlineColor";
    static readonly Color white = new(1, 1, 1);

    readonly record struct sTMPColors(Color TextColor, Color UnderlayColor, Color OutlineColor);

    [Stored] public List<Node> m_UIElements = [];
    [Stored] public List<string> m_IgnoredUIElements = [], m_KeepMaterialUIElements = [], m_IgnoredLayers = [];

    readonly List<Renderer> m_UIMeshRenderers = [];
    readonly Dictionary<Renderer, Color> m_KeepMaterialRenderers = [];
    readonly Dictionary<WorldText, sTMPColors> m_UITextMeshPro = [];

    void GetUIMeshRenderers()
    {
        var shader = Shader.Find(UI_SHADER_NAME);
        var copies = new Dictionary<Material, Material>();
        foreach (var element in m_UIElements)
            foreach (var renderer in element.FindAll<Renderer>(includeInactive: true))
            {
                string name = renderer.Node.Name;
                if (m_IgnoredUIElements.Contains(name) || m_IgnoredLayers.Contains(Layers.NameOf(renderer.Node.Layer))) continue;
                if (renderer is WorldText text)
                    m_UITextMeshPro[text] = new(text.Color, ColorOf(text, SHADER_PROPERTY_UNDERLAY_COLOR), ColorOf(text, SHADER_PROPERTY_OUTLINE_COLOR));
                else if (m_KeepMaterialUIElements.Contains(name)) m_KeepMaterialRenderers[renderer] = renderer.Material.GetColor(SHADER_PROPERTY_COLOR);
                else if (renderer.SharedMaterial is { } source)
                {
                    ReplaceMaterial(renderer, source);
                    renderer.Node.Get<VorelSprite>()?.CheckForOriginalMaterial();  // or a pressed button would get its old material back
                }
            }

        void ReplaceMaterial(Renderer renderer, Material source)
        {
            if (copies.TryGetValue(source, out var known)) renderer.SharedMaterial = known;
            if (known != null || shader == null) return;
            var copy = copies[source] = new Material(source) { Name = source.Name, Shader = shader };
            copy.Set(SHADER_PROPERTY_COLOR, white);
            copy.Set(SHADER_PROPERTY_RATIO, 0f);
            renderer.SharedMaterial = copy;
            m_UIMeshRenderers.Add(renderer);
        }
    }

    static Color ColorOf(WorldText text, Property property) => text.SharedMaterial?.GetColor(property) ?? default;

    void WhitenInterface(float ratio)
    {
        float clampedRatio = Math.Clamp(ratio, 0, 1);
        foreach (var renderer in m_UIMeshRenderers)
            if (renderer != null) renderer.SharedMaterial?.Set(SHADER_PROPERTY_RATIO, ratio);
        foreach (var (renderer, color) in m_KeepMaterialRenderers)
            if (renderer != null) renderer.Material.Set(SHADER_PROPERTY_COLOR, Whiten(color, clampedRatio));
        foreach (var (text, colors) in m_UITextMeshPro)
        {
            if (text == null) continue;
            text.Color = Whiten(colors.TextColor, clampedRatio);
            if (text.SharedMaterial is not { } material) continue;
            material.Set(SHADER_PROPERTY_UNDERLAY_COLOR, Whiten(colors.UnderlayColor, clampedRatio));
            material.Set(SHADER_PROPERTY_OUTLINE_COLOR, Whiten(colors.OutlineColor, clampedRatio));
        }
    }

    static Color Whiten(Color color, float ratio) => Color.Lerp(color, new(1, 1, 1), ratio);
}
