namespace Velmora;

/// <summary>In the stable, where the horse stands, the trail's sparks float around it and bounce off floor and walls.</summary>
public class StableCharacterBrushTrail : CharacterBrushTrail
{
    public const string COLLISION_PLANE_TAG = "ParticleCollisionPlane";

    static readonly Vector3 bodyCenter = new(0, -0.2f, 0.7f), bodySize = new(1.2f, 1.8f, 2.6f);  // as seen from the pelvis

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
        {
            (system.Node.LocalPosition, system.BoxSize, system.Velocity) = (bodyCenter, bodySize, Vector3.Zero);
            if (system.Bounce > 0) system.CollisionPlanes = [.. m_ParticleCollisionPlanes];
        }
    }
}
