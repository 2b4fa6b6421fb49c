using Vorel.Extensions;

namespace Velmora;

/// <summary>Gives the stable the colors of the horse that lives there.</summary>
public class StableBackgroundSetUp : Component
{
    public const string SOFT_PROPTERY = "_SoftTex", MULTIPLY_PROPTERY = "_MultiplyTex", RAMP_PROPTERY = "_RampTex",
        LEAVES_RAMP_TEXTURE_PATH = "Textures/Stable/LeavesOverlayRamp_{0}",
        SOFT_TEXTURE_PATH = "Textures/Stable/Soft Light_{0}", MULTIPLY_TEXTURE_PATH = "Textures/Stable/Multiply_{0}",
        BACKGROUND_OVERLAY_MATERIAL_PATH = "Materials/Stable/{0}/Stable_{0}_Background_Overlay",
        LEFTTREE_OVERLAY_MATERIAL_PATH = "Materials/Stable/{0}/Stable_{0}_Left_Tree_Overlay",
        RIGHTTREE_OVERLAY_MATERIAL_PATH = "Materials/Stable/{0}/Stable_{0}_Right_Tree_Overlay",
        WOOD_MATERIAL_PATH = "Materials/Stable/{0}/Wood", SKY_MATERIAL_PATH = "Materials/Stable/{0}/Sky", OWN_MESH_PATH = "Shapes/Stable/{0}/{1}";

    [Stored] public Renderer? m_CharacterBackGroundOverlay, m_LeftTreeOverlay,
        m_LeftTree, m_RightTreeOverlay, m_RightTree, m_RightTreeLeavesOverlay, m_LeftTreeLeavesOverlay,
        m_StableBackgroundGround, m_Middle;

    /// <summary>Each horse has its own version of these meshes, found by the node's name.</summary>
    [Stored] public List<MeshRenderer> m_OwnMeshes = [];

    /// <summary>Shows the sky behind the door.</summary>
    [Stored] public Camera? m_SkyCamera;

    public void Initialize(string characterId)
    {
        string horse = EnumExtensions.EnumToAssetName(characterId);
        Texture? Load(string path) => Resources.Load<Texture>(string.Format(path, horse));
        Texture? ramp = Load(LEAVES_RAMP_TEXTURE_PATH), soft = Load(SOFT_TEXTURE_PATH), multiply = Load(MULTIPLY_TEXTURE_PATH);
        foreach (var renderer in (Renderer?[])[m_StableBackgroundGround, m_RightTree, m_LeftTree, m_Middle]) SetTextures(renderer, soft, multiply, null);
        foreach (var renderer in (Renderer?[])[m_LeftTreeLeavesOverlay, m_RightTreeLeavesOverlay]) SetTextures(renderer, soft, multiply, ramp);
        SetMaterial(m_Middle, WOOD_MATERIAL_PATH, horse);
        SetMaterial(m_CharacterBackGroundOverlay, BACKGROUND_OVERLAY_MATERIAL_PATH, horse);
        SetMaterial(m_RightTreeOverlay, RIGHTTREE_OVERLAY_MATERIAL_PATH, horse);
        SetMaterial(m_LeftTreeOverlay, LEFTTREE_OVERLAY_MATERIAL_PATH, horse);
        foreach (var meshRenderer in m_OwnMeshes)
            if (Resources.Load<Mesh>(string.Format(OWN_MESH_PATH, horse, meshRenderer.Node.Name)) is { } mesh) meshRenderer.Mesh = mesh;
        m_SkyCamera?.Sky = Resources.Load<Material>(string.Format(SKY_MATERIAL_PATH, horse));
    }

    static void SetTextures(Renderer? renderer, Texture? soft, Texture? multiply, Texture? ramp)
    {
        if (renderer == null || renderer.SharedMaterial is not { } shared) return;
        var material = new Material(shared);
        if (material.Has(MULTIPLY_PROPTERY) && material.Has(SOFT_PROPTERY))
        {
            material.Set(MULTIPLY_PROPTERY, multiply);
            material.Set(SOFT_PROPTERY, soft);
        }
        if (ramp != null && material.Has(RAMP_PROPTERY)) material.Set(RAMP_PROPTERY, ramp);
        renderer.SharedMaterial = material;
    }

    static void SetMaterial(Renderer? renderer, string path, string horse)
    {
        if (renderer != null && Resources.Load<Material>(string.Format(path, horse)) is { } material) renderer.SharedMaterial = material;
    }
}
