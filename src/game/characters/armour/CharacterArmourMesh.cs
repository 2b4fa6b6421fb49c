using Vorel.Extensions;

namespace Velmora;

/// <summary>One armor piece: its meshes and its texture. All pieces of a body part share one material.</summary>
[Record]
public sealed class CharacterArmourMesh
{
    public const string RESOURCE_TEXTURE_PATH = "Textures/CharacterArmour/{0}/{0}ArmourTex_{1}";
    public const string ARMOUR_SHADER_NAME = "Vorel Works/Character/Armour", ARMOUR_FADE_SHADER_NAME = "Vorel Works/Character/Armour Fade";
    public const string ARMOUR_SHADER_TEXTURE_PROPERTY = "_MainTex", ARMOUR_SHADER_FADE_RATIO_PROPERTY = "_Ratio";

    [Stored] public string m_Id = "";
    [Stored] public string m_ArmourId = eArmourId.LILY_EMBER_BODY;
    [Stored] public string m_BodyPartId = eBodyPartId.HEAD;
    [Stored] public List<Renderer> m_Renderers = [];

    Material? m_SharedMaterial;
    string m_ArmourTexturePath = "";
    Texture? m_ArmourTexture;

    public CharacterArmourMesh() { }

    public CharacterArmourMesh(string id, eArmourId armourId, List<string> meshNames, List<Renderer> rootRenderers)
    {
        m_Id = id;
        m_ArmourId = armourId;
        m_BodyPartId = eArmourId.GetBodyPart(armourId);
        foreach (string name in meshNames)
            if (rootRenderers.Find(renderer => renderer.Node.Name == name) is { } found) m_Renderers.Add(found);
    }

    public eBodyPartId BodyPartId => m_BodyPartId;
    public List<Renderer> Renderers => m_Renderers;

    public void Initialize(ref Material? material)
    {
        foreach (var renderer in m_Renderers)
        {
            if (renderer == null) continue;
            if (material == null && renderer.SharedMaterial is { } template) material = new Material(template);
            renderer.SharedMaterial = material;
        }
        m_SharedMaterial = material;
        string horse = string.Join('_', m_ArmourId.Split('_')[..^2]);
        m_ArmourTexturePath = string.Format(RESOURCE_TEXTURE_PATH, horse.EnumToAssetName(), m_Id);
    }

    public void Refresh(List<eArmourId> equippedArmours)
    {
        if (m_SharedMaterial == null) return;
        if (equippedArmours.Contains(m_ArmourId)) Show();
        else if (m_ArmourTexture != null)
        {
            if (m_SharedMaterial.GetTexture(ARMOUR_SHADER_TEXTURE_PROPERTY) == m_ArmourTexture)
                m_SharedMaterial.Set(ARMOUR_SHADER_TEXTURE_PROPERTY, (Texture?)null);
            m_ArmourTexture = null;
        }
    }

    void Show()
    {
        if (m_ArmourTexture == null && m_ArmourTexturePath != "") m_ArmourTexture = Resources.Load<Texture>(m_ArmourTexturePath);
        if (m_ArmourTexture == null) return;
        m_SharedMaterial!.Set(ARMOUR_SHADER_TEXTURE_PROPERTY, m_ArmourTexture);
        foreach (var renderer in m_Renderers)
        {
            if (renderer == null) continue;
            renderer.Node.Active = true;
            renderer.SharedMaterial = m_SharedMaterial;
        }
    }

    public void UpdateFading(float ratio) => m_SharedMaterial?.Set(ARMOUR_SHADER_FADE_RATIO_PROPERTY, ratio);
    public void InitializeFading() => UseShader(ARMOUR_FADE_SHADER_NAME);
    public void OnArmoursShowing() => UseShader(ARMOUR_SHADER_NAME);

    void UseShader(string name)
    {
        if (m_SharedMaterial == null || m_SharedMaterial.Shader.Name == name) return;
        if (Shader.Find(name) is { } shader) m_SharedMaterial.Shader = shader;
    }

    public void Clean()
    {
        EngineObject.Destroy(m_SharedMaterial);
        if (m_ArmourTexture != null) Resources.Unload(m_ArmourTexture);
        m_SharedMaterial = null;
        m_ArmourTexture = null;
    }
}
