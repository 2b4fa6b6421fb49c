namespace Velmora;

/// <summary>In the stable the trail's sparks bounce off floor and walls.</summary>
public class StableCharacterBrushTrail : CharacterBrushTrail
{
    public const string COLLISION_PLANE_TAG = "ParticleCollisionPlane";

    Node[] m_ParticleCollisionPlanes = [];

    public override void Initialize(eCharacterId characterId, CharacterData? characterData)
    {
        m_ParticleCollisionPlanes = Node.FindByTag(COLLISION_PLANE_TAG);
        base.Initialize(characterId, characterData);
    }

    protected override void LoadBrushTrail()
    {
        base.LoadBrushTrail();
        if (m_BrushTrail == null) return;
        m_BrushTrail.Node.SetLayer(Node.Layer, includeChildren: true);                      // else it would be drawn behind the horse
        foreach (var system in m_BrushTrail.Node.FindAll<Particles>())
            if (system.Bounce > 0) system.CollisionPlanes = [.. m_ParticleCollisionPlanes];
    }
}
