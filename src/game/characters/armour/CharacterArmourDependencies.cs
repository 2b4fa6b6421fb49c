using VelMora.Extensions;

namespace Velmora;

/// <summary>Shows some meshes only while a matching piece is worn, and others only while none is.</summary>
public class CharacterArmourDependencies : CharacterComponent
{
    /// <summary>An empty filter matches every piece.</summary>
    [Stored] public List<eArmourId.eEnhancement> m_Enhancements = [];
    [Stored] public List<string> m_BodyParts = [];
    [Stored] public List<string> m_MeshesWhenEquipped = [], m_MeshesWhenNotEquipped = [];

    readonly List<Node> m_MeshObjectsWhenEquipped = [], m_MeshObjectsWhenNotEquipped = [];

    public override void Initialize(eCharacterId characterId, CharacterData? characterData)
    {
        base.Initialize(characterId, characterData);
        InitializeMeshTransformLists();
        ToggleMeshes();
    }

    protected override void OnDataUpdated() => ToggleMeshes();

    void InitializeMeshTransformLists()
    {
        Find(m_MeshesWhenEquipped, m_MeshObjectsWhenEquipped);
        Find(m_MeshesWhenNotEquipped, m_MeshObjectsWhenNotEquipped);

        void Find(List<string> names, List<Node> into)
        {
            into.Clear();
            foreach (string name in names)
                if ((Node.Parent ?? Node).FindTransform(name, ignoreCase: true) is { } mesh) into.Add(mesh);
        }
    }

    public void ToggleMeshes()
    {
        bool isWorn = false;
        if (m_CharacterData != null)
            foreach (var piece in m_CharacterData.EquippedArmours)
                isWorn |= (m_Enhancements.Count == 0 || m_Enhancements.Contains(eArmourId.GetArmourEnhancement(piece)))
                    && (m_BodyParts.Count == 0 || m_BodyParts.Contains(eArmourId.GetBodyPart(piece)));
        ToggleMeshes(isWorn);
    }

    public void ToggleMeshes(bool isArmourEquipped)
    {
        foreach (var mesh in m_MeshObjectsWhenEquipped)
            mesh?.Active = isArmourEquipped;
        EnableDependentMeshes(!isArmourEquipped);
    }

    public void EnableDependentMeshes(bool isEnabled)
    {
        foreach (var mesh in m_MeshObjectsWhenNotEquipped)
            mesh?.Active = isEnabled;
    }
}
