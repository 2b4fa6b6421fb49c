using System.Collections;
using Vorel.Pausing;

namespace Velmora;

/// <summary>One piece of hair: applies the file's settings to its cloth and freezes it during a pause.</summary>
[Requires(typeof(Hair))]
public partial class CharacterHairComponent : Component, IPausable
{
    public const string ARRAYLIST_ID_COEFFICIENTS = "Coefficients", MAX_DISTANCE_MODIFIER = "MaxDistanceModifier",
        HASH_KEY_STRETCHING = "Stretching", HASH_KEY_BENDING = "Bending",
        HASH_KEY_DAMPING = "Damping", HASH_KEY_WORLD_VELOCITY_SCALE = "WorldVelocityScale", HASH_KEY_WORLD_ACCELERATION_SCALE = "WorldAccelerationScale",
        HASH_KEY_USE_GRAVITY = "UseGravity", HASH_KEY_FRICTION = "Friction", HASH_KEY_COLLISION_MASS_SCALE = "CollisionMassScale",
        ARRAYLIST_ID_CAPSULE_COLLIDERS = "CapsuleColliders", ARRAYLIST_ID_SPHERE_COLLIDER_PAIRS = "SphereColliderPairs";

    const float PausedDamping = 1;

    [Stored] public float m_MaxDistanceModifier = 0.05f;
    [Stored] public Mesh? m_ClothMesh;

    Hair? m_Cloth;
    Node? m_RootBone;
    PausableComponent? m_PausableComponent;
    float? m_DampingOnPause;

    public Hair Cloth => m_Cloth ??= Node.Get<Hair>()!;
    public Node RootBone => m_RootBone ??= Node.Get<SkinRenderer>()?.RootBone ?? Node;
    public float MaxDistanceModifier { get => m_MaxDistanceModifier; set => m_MaxDistanceModifier = value; }
    public Mesh? ClothMesh => m_ClothMesh;

    protected override void OnFirstFrame() => m_PausableComponent = new(this);
    protected override void OnDestroyed() => m_PausableComponent?.Unregister();

    public bool Initialize()
    {
        ScaleMaxDistance(m_MaxDistanceModifier);
        Cloth.Enabled = true;
        return true;
    }

    /// <summary>Scales how far each point may move from its skinned position.</summary>
    public void ScaleMaxDistance(float factor) => Cloth.Coefficients = Array.ConvertAll(Cloth.Coefficients, it => (it.maxDistance * factor, it.maxDepth));

    public bool Initialize(string characterName, bool applyModifier) =>
        Initialize(characterName, CharacterHairManager.LoadImmediate(characterName)[Node.Name] as Hashtable, applyModifier);

    public bool Initialize(string characterName, Hashtable? hairData, bool applyModifier)
    {
        if (hairData == null) return false;
        Load(hairData, applyModifier);
        return true;
    }

    public void Load(Hashtable hairData, bool applyModifier)
    {
        Cloth.Enabled = false;
        if (Node.Get<SkinRenderer>()?.Mesh == null) return;
        if (hairData.ContainsKey(MAX_DISTANCE_MODIFIER)) m_MaxDistanceModifier = HairData.ToFloat(hairData[MAX_DISTANCE_MODIFIER]);
        if (hairData[ARRAYLIST_ID_COEFFICIENTS] is IList list) Cloth.Coefficients = ReadCoefficients(list, applyModifier ? m_MaxDistanceModifier : 1);

        HairData.Read(hairData, HASH_KEY_STRETCHING, ref Cloth.StretchingStiffness);
        HairData.Read(hairData, HASH_KEY_BENDING, ref Cloth.BendingStiffness);
        HairData.Read(hairData, HASH_KEY_DAMPING, ref Cloth.Damping);
        HairData.Read(hairData, HASH_KEY_WORLD_VELOCITY_SCALE, ref Cloth.VelocityScale);
        HairData.Read(hairData, HASH_KEY_WORLD_ACCELERATION_SCALE, ref Cloth.AccelerationScale);
        if (hairData[HASH_KEY_USE_GRAVITY] is bool hasGravity) Cloth.HasGravity = hasGravity;
        HairData.Read(hairData, HASH_KEY_FRICTION, ref Cloth.Friction);
        HairData.Read(hairData, HASH_KEY_COLLISION_MASS_SCALE, ref Cloth.CollisionMass);
        Cloth.Capsules = PopulateCapsuleColliders(hairData);
        Cloth.Spheres = PopulateSpherePairColliders(hairData);
    }

    (float maxDistance, float maxDepth)[] ReadCoefficients(IList list, float modifier)
    {
        var coefficients = new List<(float, float)>();
        for (int i = 0; i < list.Count && i < Cloth.Count; i++)
            if (list[i] is IList { Count: >= 2 } pair) coefficients.Add((HairData.ToFloat(pair[1]) * modifier, HairData.ToFloat(pair[0])));
        return [.. coefficients];
    }

    public void OnPause()
    {
        m_DampingOnPause = Cloth.Damping;
        Cloth.ResetMotion();
        Cloth.Damping = PausedDamping;
    }

    /// <summary>Hair created during the pause has no damping to restore.</summary>
    public void OnResume()
    {
        Cloth.Damping = m_DampingOnPause ?? Cloth.Damping;
        m_DampingOnPause = null;
    }
}
