using System.Collections;
using VelMora.Extensions;
using Vorel.Types.Coroutines;

namespace Velmora;

/// <summary>Shows exactly the pieces that the horse wears, and fades them out while the horse is brushed.</summary>
public class CharacterArmour : CharacterComponent
{
    public const string CHARACTER_ROOT_TRANSFORM = "Root", SHADER_PROPERTY_UNIFY_RATIO = "_UnifyRatio";

    /// <summary>The model's mesh names for one armor set.</summary>
    [Record]
    public sealed class ArmourGroup
    {
        [Stored] public eArmourId.eEnhancement m_Enhancement;
        [Stored] public List<string> m_HeadMeshes = [], m_BodyMeshes = [], m_LegMeshes = [];

        Dictionary<eBodyPartId, List<string>>? m_Associations;

        public bool IsArmourGroupForEnhancement(eArmourId.eEnhancement enhancement) => m_Enhancement == enhancement;

        public List<string> GetMeshNamesForBodyPart(eBodyPartId bodyPart)
        {
            PopulateAssociations();
            return m_Associations!.GetValueOrDefault(bodyPart) ?? [];
        }

        public void PopulateAssociations() => m_Associations ??= new()
        {
            [eBodyPartId.HEAD] = m_HeadMeshes, [eBodyPartId.BODY] = m_BodyMeshes, [eBodyPartId.LEGS] = m_LegMeshes,
        };
    }

    [Stored] public List<ArmourGroup> m_ArmourGroups = [];
    [Stored] public List<CharacterArmourMesh> m_Armours = [];
    [Stored] public List<Node> m_AllArmourMeshes = [];
    [Stored] public CharacterArmourDependencies? m_CharacterArmourDependencies;

    StoppableCoroutine? m_FadingCoroutine;
    float m_CurrentFadeRatio = 1;

    public override void Initialize(eCharacterId characterId, CharacterData? characterData)
    {
        base.Initialize(characterId, characterData);
        var materials = new Dictionary<eBodyPartId, Material?>();
        foreach (var piece in m_Armours)
        {
            var material = materials.GetValueOrDefault(piece.BodyPartId);
            piece.Initialize(ref material);
            materials[piece.BodyPartId] = material;
        }
        ToggleArmours();
    }

    protected override void OnDataUpdated() => ToggleArmours();

    public void ToggleArmours()
    {
        foreach (var mesh in m_AllArmourMeshes)
            mesh?.Active = false;
        if (m_CharacterData == null) return;
        foreach (var piece in m_Armours) piece.Refresh(m_CharacterData.EquippedArmours);
    }

    public void FadeArmours(bool isFadingIn, float fadeSpeed, bool toggleDependentMeshes)
    {
        m_FadingCoroutine?.Stop();
        m_FadingCoroutine = this.StartStoppableCoroutine(
            isFadingIn ? FadeArmoursIn(fadeSpeed, toggleDependentMeshes) : FadeArmoursOut(fadeSpeed, toggleDependentMeshes), true);
    }

    IEnumerator FadeArmoursOut(float fadeSpeed, bool toggleDependentMeshes)
    {
        foreach (var piece in m_Armours) piece.InitializeFading();
        while (m_CurrentFadeRatio > 0)
        {
            SetFadeRatio(m_CurrentFadeRatio - fadeSpeed * Time.Delta);
            yield return null;
        }
        if (toggleDependentMeshes) m_CharacterArmourDependencies?.EnableDependentMeshes(true);
        m_FadingCoroutine = null;
    }

    IEnumerator FadeArmoursIn(float fadeSpeed, bool toggleDependentMeshes)
    {
        while (m_CurrentFadeRatio < 1)
        {
            SetFadeRatio(m_CurrentFadeRatio + fadeSpeed * Time.Delta);
            yield return null;
        }
        if (toggleDependentMeshes) m_CharacterArmourDependencies?.EnableDependentMeshes(false);
        foreach (var piece in m_Armours) piece.OnArmoursShowing();
        m_FadingCoroutine = null;
    }

    void SetFadeRatio(float ratio)
    {
        m_CurrentFadeRatio = Math.Clamp(ratio, 0, 1);
        foreach (var piece in m_Armours) piece.UpdateFading(m_CurrentFadeRatio);
    }

    public IEnumerator UnifyArmorColor(List<Material> materials, float startRatio, float targetRatio, float time)
    {
        for (float t = 0; t < 1; t += Time.Delta / time)
        {
            foreach (var material in materials) material.Set(SHADER_PROPERTY_UNIFY_RATIO, Maths.Lerp(startRatio, targetRatio, t));
            yield return null;
        }
        foreach (var material in materials) material.Set(SHADER_PROPERTY_UNIFY_RATIO, targetRatio);
    }

    public override void EditorSetup(eCharacterId characterId)
    {
        if ((Node.Parent ?? Node).FindTransform(CHARACTER_ROOT_TRANSFORM) is not { } root) return;
        var renderers = new List<Renderer>();
        foreach (var child in root.Children)
            if (child.Get<Renderer>() is { } renderer) renderers.Add(renderer);

        foreach (var armourId in eArmourId.GetCharacterArmours(characterId))
        {
            int group = m_ArmourGroups.FindIndex(it => it.IsArmourGroupForEnhancement(eArmourId.GetArmourEnhancement(armourId)));
            if (group < 0) continue;
            var piece = new CharacterArmourMesh($"{group + 1:00}", armourId,
                m_ArmourGroups[group].GetMeshNamesForBodyPart(eArmourId.GetBodyPart(armourId)), renderers);
            m_Armours.Add(piece);
            foreach (var renderer in piece.Renderers)
                if (!m_AllArmourMeshes.Contains(renderer.Node)) m_AllArmourMeshes.Add(renderer.Node);
        }
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        foreach (var piece in m_Armours) piece.Clean();
    }
}
