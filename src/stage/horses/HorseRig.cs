namespace Velmora.Stage;

/// <summary>The skeleton of one horse as nodes, and what its skins need to know of it.</summary>
sealed class HorseRig
{
    /// <summary>By number, see Bone. Posed are the joints; Skin are the nodes that move the skin: the same, but for eyes and breathing ribs.</summary>
    public readonly Node[] Posed = new Node[Bone.Count], Skin = new Node[Bone.Count];
    public readonly Matrix4x4[] Rest = new Matrix4x4[Bone.Count];

    /// <summary>The game turns the head by its axes: up is where the muzzle points.</summary>
    public static readonly Quaternion HeadTurn = Maths.Looking(-Vector3.UnitX, Vector3.UnitZ);
    public const float RootHeight = 1.12f;

    /// <summary>Hangs the skeleton under a node that stands at the horse's feet.</summary>
    public HorseRig(Node home, HorseModel horse)
    {
        var stature = horse.Breed.Stature;
        float Height() => stature.Fit(CommonBody.Rest[Bone.Root].at).Y;
        // The game expects every horse's root at the same height; what its legs add or lack lies below it.
        var stance = new Node("Stance", home) { LocalPosition = V(0, Height() - RootHeight, 0) };
        for (int i = 0; i < Bone.Count; i++)
        {
            var (parent, at) = CommonBody.Rest[i];
            var above = parent < 0 ? stance : Posed[parent];
            if (i is Bone.LidL or Bone.LidR or Bone.EyeL or Bone.EyeR) above = Socket(horse, (i is Bone.LidL or Bone.EyeL) ? 0 : 1);
            var node = Posed[i] = Skin[i] = new Node(Bone.Names[i], above);
            if (above.Name.EndsWith("Socket", StringComparison.Ordinal)) continue;
            node.Position = stature.Fit(at);
            node.Rotation = i == Bone.Head ? HeadTurn : Quaternion.Identity;
        }
        Skin[Bone.Belly] = new Node("Belly", Posed[Bone.Belly]);
        Skin[Bone.Chest] = new Node("Ribs", Posed[Bone.Chest]);
        // Crumbs fall from here while it eats.
        new Node("Bip001 MouthEdgeRight", Posed[Bone.Jaw]) { Position = stature.Fit(horse.Lips) };
        for (int i = 0; i < Bone.Count; i++) Matrix4x4.Invert(Skin[i].ToWorldMatrix, out Rest[i]);
    }

    // A stretched space in which the eye is a plain ball: lids and pupil only need to turn in it.
    Node Socket(HorseModel horse, int side)
    {
        string name = side == 0 ? "L Socket" : "R Socket";
        foreach (var child in Posed[Bone.Head].Children)
            if (child.Name == name) return child;
        var stature = horse.Breed.Stature;
        var eye = horse.Eyes[side];
        var at = stature.Fit(eye.At);
        Vector3 right = stature.Fit(eye.At + eye.Right) - at, up = stature.Fit(eye.At + eye.Up) - at, ahead = stature.Fit(eye.At + eye.Ahead) - at;
        float mirror = Vector3.Dot(Vector3.Cross(up, ahead), right) < 0 ? -1 : 1;
        return new Node(name, Posed[Bone.Head])
        {
            Position = at, Rotation = Maths.Looking(ahead, up), LocalScale = V(right.Length() * mirror, up.Length(), ahead.Length()),
        };
    }
}
