namespace Velmora;

/// <summary>Keeps the point that pushes the hair at the depth of the bone closest to the brush.</summary>
public class CharacterHairGroomingEffect : Component
{
    public const float DEFAULT_Z_OFFSET = 0.5f, DEFAULT_TOUCH_DEPTH = 0.2f;

    public static readonly IReadOnlyDictionary<eCharacterId, (float depth, float offset)> CHARACTER_CONTACT_PT_OFFSETS =
        new Dictionary<eCharacterId, (float, float)>
    {
        [eCharacterId.CRIMSON] = (0, 0.35f), [eCharacterId.MAPLE] = (0.2f, 0.2f), [eCharacterId.OAKHEART] = (0, 0.2f), [eCharacterId.ORCHID] = (0, 0.4f),
        [eCharacterId.ROSE] = (0.5f, 0.4f), [eCharacterId.STAR_FLOWER] = (0, -0.1f), [eCharacterId.THORN] = (-0.3f, 0.2f),
    };
    public static readonly IReadOnlyList<string> BONES = ["Bip001 Tail", "Bip001 Spine2", "Bip001 Neck", "Bip001 Neck1", "Bip001 Head"];

    float m_ZOffset = DEFAULT_Z_OFFSET, m_TouchDepth = DEFAULT_TOUCH_DEPTH;
    Node? m_TouchPt, m_FollowPt;
    List<Node>? m_Bones;

    public float TouchDepth => m_TouchDepth;

    public List<Node> Bones
    {
        get
        {
            if (m_Bones != null) return m_Bones;
            var all = (Node.Parent ?? Node).FindAll<Node>(includeInactive: true);           // neck and head are beside the pelvis, not below it
            return m_Bones = [.. BONES.Select(name => Array.Find(all, it => it.Name == name)).OfType<Node>().OrderBy(it => Array.IndexOf(all, it))];
        }
    }

    public void Initialize(eCharacterId characterId, Node touchPoint, Node contactPoint)
    {
        (m_TouchPt, m_FollowPt) = (touchPoint, contactPoint);
        if (CHARACTER_CONTACT_PT_OFFSETS.TryGetValue(characterId, out var own)) (m_TouchDepth, m_ZOffset) = own;
    }

    protected override void OnFrame()
    {
        if (m_TouchPt == null || m_FollowPt == null) return;
        var touch = m_TouchPt.Position;
        Node? closest = null;
        float min = float.MaxValue;
        foreach (var bone in Bones)
        {
            var offset = bone.Position - touch;
            if (offset.X * offset.X + offset.Y * offset.Y is var distance && distance < min) (closest, min) = (bone, distance);
        }
        if (closest == null) return;
        float z = closest.Position.Z;
        m_FollowPt.Position = touch with { Z = z + m_ZOffset * (z - touch.Z) };
    }
}
