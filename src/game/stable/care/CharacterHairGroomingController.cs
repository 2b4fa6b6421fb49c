using VelMora.Extensions;

namespace Velmora;

/// <summary>Combing: mane and tail give way to the brush, and bits of straw fall out of them.</summary>
public class CharacterHairGroomingController : Component, ITieredOptimization
{
    public const string GROOMING_ROOT = "Bip001 Pelvis";
    public const float BENDING_STIFFNESS_MODIFIER = 0.5f;
    const float BrushRadius = 0.08f;

    public static readonly IReadOnlyDictionary<eCharacterId, Dictionary<string, int>> CHARACTER_HAIR_DEBRIS_COUNT =
        new Dictionary<eCharacterId, Dictionary<string, int>>
    {
        [eCharacterId.CRIMSON] = new() { ["Crimson_Hair"] = 8, ["Crimson_HairFront"] = 3, ["Crimson_Tail"] = 10 },
        [eCharacterId.LILY] = new() { ["Lilly_Hair"] = 18, ["Lilly_Tail"] = 12 },
        [eCharacterId.MAPLE] = new() { ["Maple_Hair"] = 10, ["Maple_Tail"] = 8 },
        [eCharacterId.OAKHEART] = new() { ["Oakheart_Tail"] = 12 },
        [eCharacterId.ORCHID] = new() { ["Orchid_Hair"] = 6, ["Orchid_Tail"] = 10 },
        [eCharacterId.ROSE] = new() { ["Rose_mane"] = 24, ["Rose_maneArmor"] = 24, ["Rose_Tail"] = 15 },
        [eCharacterId.STAR_FLOWER] = new() { ["StarFlower_mane"] = 5, ["StarFlower_Tail"] = 12 },
        [eCharacterId.THORN] = new() { ["ThronHair"] = 3, ["ThornTail"] = 8 },
        [eCharacterId.VIOLET] = new() { ["Loft007"] = 15, ["Violet Tail"] = 6 },
    };

    [Stored] public Node m_TouchPoint = null!;                                              // the finger, in the horse's space
    [Stored] public CapsuleCollider m_ContactPoint = null!;                                 // what pushes the hair
    [Stored] public Camera m_CharacterCamera = null!;
    [Stored] public GroomingDebrisTrigger? m_DebrisParticles;
    [Stored] public Collider? m_DebrisTrigger;                                              // on while the brush is held
    readonly List<VertexParticleHandler> m_VertexParticles = [];
    CharacterHairComponent[] m_HairComponents = [];
    float m_DefaultTouchDepth;
    bool m_IsLowEndAndroid;

    public void HighEndOptimization() { }
    public void MidEndOptimization() { }
    public void LowEndOptimization() { }
    public void LowEndAndroidOptimization() => m_IsLowEndAndroid = true;

    public void Initialize(eCharacterId characterId, float cleanliness)
    {
        TieredOptimizationHelper.Optimize(this);
        m_HairComponents = Node.FindAll<CharacterHairComponent>(includeInactive: true);
        m_DefaultTouchDepth = m_TouchPoint.Position.Z;
        if (Node.FindTransform(GROOMING_ROOT) is { } pelvis)
        {
            var effect = pelvis.Add<CharacterHairGroomingEffect>();
            effect.Initialize(characterId, m_TouchPoint, m_ContactPoint.Node);
            m_DefaultTouchDepth = m_TouchPoint.Parent == null ? effect.TouchDepth : m_TouchPoint.Parent.Position.Z + effect.TouchDepth;
        }
        var counts = CHARACTER_HAIR_DEBRIS_COUNT.GetValueOrDefault(characterId);
        if (!m_IsLowEndAndroid)
            foreach (var hair in m_HairComponents)
            {
                hair.Cloth.BendingStiffness = Math.Clamp(hair.Cloth.BendingStiffness + BENDING_STIFFNESS_MODIFIER, 0, 1);
                if (m_DebrisParticles != null && counts != null && counts.TryGetValue(hair.Node.Name, out int max))
                    m_VertexParticles.Add(new(hair, m_DebrisParticles, max, cleanliness, m_DebrisTrigger));
            }
        m_DebrisTrigger?.Enabled = false;
    }

    public void SetEnabled(bool enable)
    {
        if (m_IsLowEndAndroid) return;
        foreach (var hair in m_HairComponents)
        {
            if (hair == null) continue;
            var others = hair.Cloth.Capsules.Where(it => it != m_ContactPoint);
            hair.Cloth.Capsules = enable ? [.. others, m_ContactPoint] : [.. others];
        }
        foreach (var handler in m_VertexParticles) handler.Pause(!enable);
        m_DebrisTrigger?.Enabled = enable;
    }

    /// <summary>Mane and tail are as dusty as the head, so they are brushed with it. Hair on the horse's far side is not hit.</summary>
    public CharacterChannelDirtController? RaycastHair(Ray ray) => Array.Exists(m_HairComponents, hair => hair != null && IsHit(hair, ray))
        ? Array.Find(Node.FindAll<CharacterChannelDirtController>(), it => it.BodyPart == eBodyPartId.HEAD) : null;

    static bool IsHit(CharacterHairComponent hair, Ray ray)
    {
        var origin = hair.RootBone.ToLocal(ray.Origin);
        var direction = (hair.RootBone.ToLocal(ray.Origin + ray.Direction) - origin).Normalized();
        foreach (var point in hair.Cloth.Points)
            if (point.X * origin.X >= 0 && Vector3.Cross(point - origin, direction).Length() < BrushRadius) return true;
        return false;
    }

    public void Reposition(Vector3 screenPosition)
    {
        var position = m_CharacterCamera.ScreenToWorld(screenPosition with { Z = m_DefaultTouchDepth - m_CharacterCamera.Node.Position.Z });
        m_TouchPoint.Position = position with { Z = m_DefaultTouchDepth };
    }

    protected override void OnLateFrame()
    {
        if (m_IsLowEndAndroid) return;
        for (int i = 0; i < m_VertexParticles.Count; i++) m_VertexParticles[i].Follow();
    }

    public void ForceFinish()
    {
        foreach (var handler in m_VertexParticles) handler.ForceFinish();
    }

    public void ResetDebug()
    {
        foreach (var handler in m_VertexParticles) handler.Initialize(0);
    }
}
