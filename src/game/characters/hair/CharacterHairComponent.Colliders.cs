using System.Collections;
using VelMora.Extensions;
using Vorel.Json;

namespace Velmora;

/// <summary>Colliders on bones that keep the hair off the body; created once and shared by all pieces.</summary>
public partial class CharacterHairComponent
{
    const float EPSILON = 0.002f;

    static bool IsNear(Vector3 a, Vector3 b) => Vector3.Distance(a, b) <= EPSILON;
    static bool IsNear(float a, float b) => MathF.Abs(a - b) <= EPSILON;

    public struct sCapsuleColliderValues
    {
        public const string HASH_KEY_BONE = "Bone", HASH_KEY_COLLIDER_CENTER = "ColliderCenter", HASH_KEY_COLLIDER_RADIUS = "ColliderRadius",
            HASH_KEY_COLLIDER_HEIGHT = "ColliderHeight", HASH_KEY_COLLIDER_DIRECTION = "ColliderDirection";

        public string m_Bone = "";
        public Vector3 m_ColliderCenter;
        public float m_ColliderRadius, m_ColliderHeight;
        public int m_Direction;

        public sCapsuleColliderValues() { }

        public void Deserialize(Hashtable data)
        {
            HairData.Read(data, HASH_KEY_BONE, ref m_Bone);
            HairData.Read(data, HASH_KEY_COLLIDER_CENTER, ref m_ColliderCenter);
            HairData.Read(data, HASH_KEY_COLLIDER_RADIUS, ref m_ColliderRadius);
            HairData.Read(data, HASH_KEY_COLLIDER_HEIGHT, ref m_ColliderHeight);
            HairData.ReadAxis(data, HASH_KEY_COLLIDER_DIRECTION, ref m_Direction);
        }

        public readonly Hashtable Serialize() => new JsonTable
        {
            [HASH_KEY_BONE] = m_Bone, [HASH_KEY_COLLIDER_CENTER] = HairData.Text(m_ColliderCenter),
            [HASH_KEY_COLLIDER_RADIUS] = HairData.Text(m_ColliderRadius),
            [HASH_KEY_COLLIDER_HEIGHT] = HairData.Text(m_ColliderHeight), [HASH_KEY_COLLIDER_DIRECTION] = m_Direction.ToString(),
        };

        public readonly CapsuleCollider? FindMatch(Node bone)
        {
            foreach (var it in bone.Components)
                if (it is CapsuleCollider collider && IsEqual(collider)) return collider;
            return null;
        }

        public readonly bool IsEqual(CapsuleCollider collider) => collider.Axis == m_Direction && IsNear(collider.Center, m_ColliderCenter)
            && IsNear(collider.Radius, m_ColliderRadius) && IsNear(collider.Height, m_ColliderHeight);
    }

    public struct sSphereColliderPairValues
    {
        public const string HASH_KEY_BONE_01 = "FirstBone", HASH_KEY_COLLIDER_CENTER_01 = "FirstColliderCenter",
            HASH_KEY_COLLIDER_RADIUS_01 = "FirstColliderRadius",
            HASH_KEY_BONE_02 = "SecondBone", HASH_KEY_COLLIDER_CENTER_02 = "SecondColliderCenter", HASH_KEY_COLLIDER_RADIUS_02 = "SecondColliderRadius";

        public string m_Bone01 = "", m_Bone02 = "";
        public Vector3 m_ColliderCenter01, m_ColliderCenter02;
        public float m_ColliderRadius01, m_ColliderRadius02;

        public sSphereColliderPairValues() { }

        public void Deserialize(Hashtable data)
        {
            HairData.Read(data, HASH_KEY_BONE_01, ref m_Bone01);
            HairData.Read(data, HASH_KEY_COLLIDER_CENTER_01, ref m_ColliderCenter01);
            HairData.Read(data, HASH_KEY_COLLIDER_RADIUS_01, ref m_ColliderRadius01);
            HairData.Read(data, HASH_KEY_BONE_02, ref m_Bone02);
            HairData.Read(data, HASH_KEY_COLLIDER_CENTER_02, ref m_ColliderCenter02);
            HairData.Read(data, HASH_KEY_COLLIDER_RADIUS_02, ref m_ColliderRadius02);
        }

        public readonly Hashtable Serialize() => new JsonTable
        {
            [HASH_KEY_BONE_01] = m_Bone01, [HASH_KEY_COLLIDER_CENTER_01] = HairData.Text(m_ColliderCenter01),
            [HASH_KEY_COLLIDER_RADIUS_01] = HairData.Text(m_ColliderRadius01),
            [HASH_KEY_BONE_02] = m_Bone02, [HASH_KEY_COLLIDER_CENTER_02] = HairData.Text(m_ColliderCenter02),
            [HASH_KEY_COLLIDER_RADIUS_02] = HairData.Text(m_ColliderRadius02),
        };

        /// <summary>Finds one sphere of the pair; boneName selects which.</summary>
        public readonly SphereCollider? FindMatch(Node bone, string boneName)
        {
            foreach (var it in bone.Components)
                if (it is SphereCollider collider && IsEqual(collider, boneName)) return collider;
            return null;
        }

        public readonly SphereCollider? FindMatch(Node bone) => FindMatch(bone, m_Bone01) ?? FindMatch(bone, m_Bone02);

        public readonly bool IsEqual(SphereCollider collider, string boneName) =>
            boneName == m_Bone01 ? IsNear(collider.Center, m_ColliderCenter01) && IsNear(collider.Radius, m_ColliderRadius01)
            : boneName == m_Bone02 && IsNear(collider.Center, m_ColliderCenter02) && IsNear(collider.Radius, m_ColliderRadius02);

        public readonly bool IsEqual(SphereCollider collider) => IsEqual(collider, m_Bone01) || IsEqual(collider, m_Bone02);
    }

    Node? FindBone(string name) => (Node.Parent ?? Node).FindTransform(name, exactMatch: false);

    public CapsuleCollider[] PopulateCapsuleColliders(Hashtable hairData)
    {
        var colliders = new List<CapsuleCollider>();
        var values = new sCapsuleColliderValues();
        foreach (object? entry in hairData[ARRAYLIST_ID_CAPSULE_COLLIDERS] as IList ?? Array.Empty<object>())
        {
            if (entry is not Hashtable data) continue;
            values.Deserialize(data);
            if (FindBone(values.m_Bone) is not { } bone) continue;
            if (values.FindMatch(bone) is not { } collider)
            {
                collider = bone.Add<CapsuleCollider>();
                collider.Center = values.m_ColliderCenter;
                collider.Radius = values.m_ColliderRadius;
                collider.Height = values.m_ColliderHeight;
                collider.Axis = values.m_Direction;
            }
            colliders.Add(collider);
        }
        return [.. colliders];
    }

    public (SphereCollider first, SphereCollider? second)[] PopulateSpherePairColliders(Hashtable hairData)
    {
        var pairs = new List<(SphereCollider, SphereCollider?)>();
        var values = new sSphereColliderPairValues();
        foreach (object? entry in hairData[ARRAYLIST_ID_SPHERE_COLLIDER_PAIRS] as IList ?? Array.Empty<object>())
        {
            if (entry is not Hashtable data) continue;
            values.Deserialize(data);
            if (FindBone(values.m_Bone01) is not { } first || FindBone(values.m_Bone02) is not { } second) continue;
            pairs.Add((values.FindMatch(first, values.m_Bone01) ?? CreateSphere(first, values.m_ColliderCenter01, values.m_ColliderRadius01),
                values.FindMatch(second, values.m_Bone02) ?? CreateSphere(second, values.m_ColliderCenter02, values.m_ColliderRadius02)));
        }
        return [.. pairs];
    }

    static SphereCollider CreateSphere(Node bone, Vector3 center, float radius)
    {
        var collider = bone.Add<SphereCollider>();
        collider.Center = center;
        collider.Radius = radius;
        return collider;
    }
}
