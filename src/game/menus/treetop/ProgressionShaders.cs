// Components that recolor parts of a scene for each stage of the tree.
using VelMora.Extensions;
using Vorel.Colors;
using Vorel.Sprites;

namespace Velmora;

public class ApplyProgressionShader : Component
{
    public const string COLOR_BALANCE_SHADER = "Vorel Works/Color Ramp Desaturated Simple";

    [Stored] public Node? m_BaseTransform;
    [Stored] public List<string> m_TransformNames = [];
    [Stored] public bool m_UseVorelSprites = true;
    [Stored] public List<ColorRampResource> m_ColorRamps = [];
    readonly Dictionary<Material, Material> m_DuplicateMaterials = [];
    Texture? m_RampTex;
    int m_ProgressionState;

    public void Initialize(Node? baseTransform, int stateIndex)
    {
        if (baseTransform != null) m_BaseTransform = baseTransform;
        Initialize(stateIndex);
    }

    public void Initialize(int stateIndex)
    {
        m_ProgressionState = stateIndex;
        if (m_ProgressionState >= m_ColorRamps.Count || m_BaseTransform == null) return;
        m_RampTex = m_ColorRamps[m_ProgressionState].GetTexture();
        foreach (string name in m_TransformNames) RampMaterials.Duplicate(m_BaseTransform, name, m_UseVorelSprites, m_DuplicateMaterials);
        if (!RampMaterials.Apply(m_DuplicateMaterials.Values, COLOR_BALANCE_SHADER, m_RampTex))
            Log.Error("Could not find shader named: " + COLOR_BALANCE_SHADER);
    }
}

/// <summary>Older variant, with one color ramp texture per stage.</summary>
public class ApplyColorRamp : Component
{
    public const string COLOR_BALANCE_SHADER = "Vorel Works/Color Ramp Alpha";

    [Stored] public Node? m_BaseTransform;
    [Stored] public List<string> m_TransformNames = [];
    [Stored] public List<Texture> m_ColorBalanceValues = [];
    readonly Dictionary<Material, Material> m_DuplicateMaterials = [];
    int m_ProgressionState = -1;

    public void Initialize(int stateIndex)
    {
        if (stateIndex == m_ProgressionState) return;
        m_ProgressionState = stateIndex;
        if (m_ProgressionState >= m_ColorBalanceValues.Count || m_BaseTransform == null) return;
        foreach (string name in m_TransformNames) RampMaterials.Duplicate(m_BaseTransform, name, false, m_DuplicateMaterials);
        RampMaterials.Apply(m_DuplicateMaterials.Values, COLOR_BALANCE_SHADER, m_ColorBalanceValues[m_ProgressionState]);
    }

    public void ResetState(int state)
    {
        m_ProgressionState = state;
        if (state < 0 || state >= m_ColorBalanceValues.Count) return;
        foreach (var material in m_DuplicateMaterials.Values) material.Set(RampMaterials.Ramp, m_ColorBalanceValues[state]);
    }
}

static class RampMaterials
{
    public const string Ramp = "_RampTex";

    /// <summary>Gives the renderers copies of their materials, one copy per material. A copy that is met again is copied once more.</summary>
    public static void Duplicate(Node root, string name, bool sprites, Dictionary<Material, Material> copies)
    {
        List<Node>? parts = null;
        TransformExtensions.FindAllTransformsContainingName(name, root, ref parts);
        foreach (var part in parts ?? [])
        {
            if (part.Get<Renderer>() is null) continue;
            var renderer = sprites ? part.Find<VorelSprite>(includeInactive: true)?.MeshRenderer : part.Find<Renderer>(includeInactive: true);
            if (renderer is not { SharedMaterial: { } material }) continue;
            if (!copies.TryGetValue(material, out var copy)) copies.Add(material, copy = new Material(material));
            renderer.SharedMaterial = copy;
        }
    }

    public static bool Apply(IEnumerable<Material> copies, string shaderName, Texture? ramp)
    {
        if (Shader.Find(shaderName) is not { } shader) return false;
        foreach (var material in copies)
        {
            material.Shader = shader;
            material.Set(Ramp, ramp);
        }
        return true;
    }
}
