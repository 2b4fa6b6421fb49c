namespace Velmora.Stage;

/// <summary>Skeleton of one horse as nodes, with the bind poses for its skinned meshes.</summary>
sealed class HorseRig
{
    /// <summary>Indexed by Bone. Animations pose Joints; SkinBones move the mesh. They differ only at belly and chest, which breathe.</summary>
    public readonly Node[] Joints = new Node[Bone.Count], SkinBones = new Node[Bone.Count];
    public readonly Matrix4x4[] InverseBindPoses = new Matrix4x4[Bone.Count];

    /// <summary>Rest rotation of the head. The game turns the head by its own axes: up points along the muzzle.</summary>
    public static readonly Quaternion HeadRotation = Maths.LookTo(-Vector3.UnitX, Vector3.UnitZ);
    public const float RootHeight = 1.12f;

    /// <summary>Builds the skeleton below `root`, a node at the horse's feet.</summary>
    public HorseRig(Node root, HorseModel horse)
    {
        var stature = horse.Breed.Stature;
        float Height() => stature.Deform(BaseSkeleton.RestPose[Bone.Root].position).Y;
        // The game expects every horse's root at the same height; this node makes up for longer or shorter legs.
        var stance = new Node("Stance", root) { LocalPosition = V(0, Height() - RootHeight, 0) };
        for (int i = 0; i < Bone.Count; i++)
        {
            var (parentIndex, at) = BaseSkeleton.RestPose[i];
            var parentNode = parentIndex < 0 ? stance : Joints[parentIndex];
            if (i is Bone.LidL or Bone.LidR or Bone.EyeL or Bone.EyeR) parentNode = GetOrCreateEyeSocket(horse, (i is Bone.LidL or Bone.EyeL) ? 0 : 1);
            var node = Joints[i] = SkinBones[i] = new Node(Bone.Names[i], parentNode);
            if (parentNode.Name.EndsWith("Socket", StringComparison.Ordinal)) continue;
            node.Position = stature.Deform(at);
            node.Rotation = i == Bone.Head ? HeadRotation : Quaternion.Identity;
        }
        SkinBones[Bone.Belly] = new Node("Belly", Joints[Bone.Belly]);
        SkinBones[Bone.Chest] = new Node("Ribs", Joints[Bone.Chest]);
        // Crumbs fall from here while it eats.
        new Node("Bip001 MouthEdgeRight", Joints[Bone.Jaw]) { Position = stature.Deform(horse.MouthPosition) };
        for (int i = 0; i < Bone.Count; i++) Matrix4x4.Invert(SkinBones[i].ToWorldMatrix, out InverseBindPoses[i]);
    }

    // Scaled node in which the eyeball is a unit sphere, so that lids and pupil only need to rotate.
    Node GetOrCreateEyeSocket(HorseModel horse, int side)
    {
        string name = side == 0 ? "L Socket" : "R Socket";
        foreach (var child in Joints[Bone.Head].Children)
            if (child.Name == name) return child;
        var stature = horse.Breed.Stature;
        var eye = horse.Eyes[side];
        var at = stature.Deform(eye.Center);
        Vector3 right = stature.Deform(eye.Center + eye.Right) - at, up = stature.Deform(eye.Center + eye.Up) - at,
            forward = stature.Deform(eye.Center + eye.Forward) - at;
        float mirror = Vector3.Dot(Vector3.Cross(up, forward), right) < 0 ? -1 : 1;
        return new Node(name, Joints[Bone.Head])
        {
            Position = at, Rotation = Maths.LookTo(forward, up), LocalScale = V(right.Length() * mirror, up.Length(), forward.Length()),
        };
    }
}
