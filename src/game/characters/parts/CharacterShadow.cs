using VelMora.Extensions;

namespace Velmora;

/// <summary>Attaches the shadow to a node of the model.</summary>
public class CharacterShadow : CharacterComponent
{
    [Stored] public Node? m_Shadow;
    [Stored] public string m_TransformParentName = "";
    [Stored] public Vector3 m_LocalPosition, m_LocalRotation;

    public override void Initialize(eCharacterId characterId, CharacterData? characterData)
    {
        base.Initialize(characterId, characterData);
        if (m_Shadow == null || (Node.Parent ?? Node).FindTransform(m_TransformParentName) is not { } parent) return;
        m_Shadow.SetParent(parent);
        m_Shadow.LocalPosition = m_LocalPosition;
        m_Shadow.LocalAngles = m_LocalRotation;
    }
}
