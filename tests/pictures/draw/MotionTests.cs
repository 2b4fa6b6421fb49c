using System.Numerics;
using Engine;

namespace Velmora.Tests.Pictures;

/// Posed bones and swinging hair, as they are seen.
public class MotionTests
{
    /// Five pieces away from the bone, each 1 long, seen from both sides.
    internal static SkinRenderer Strip(Node bone, Vector3 along, Vector3 across)
    {
        var mesh = new Mesh
        {
            Points = [.. Enumerable.Range(0, 12).Select(i => along * (i / 2) + across * (i % 2 * 0.6f - 0.3f))],
            Triangles = [.. Enumerable.Range(0, 5).SelectMany(i => new[] { 0, 1, 3, 0, 3, 2, 0, 3, 1, 0, 2, 3 }.Select(corner => i * 2 + corner))],
            Normals = [.. Enumerable.Repeat(-Vector3.UnitZ, 12)],
            Skin = [.. Enumerable.Repeat((default(Vector4), new Vector4(1, 0, 0, 0)), 12)],
            Rest = [Matrix4x4.Identity],
        };
        mesh.Changed(MeshPart.All);
        var skin = new Node("Strip", bone.Parent).Add<SkinRenderer>();
        skin.Mesh = mesh;
        skin.Bones = [bone];
        skin.RootBone = bone;
        skin.SharedMaterial = new(Shader.Find("unlit")!);
        return skin;
    }

    [Fact]
    public void A_clip_turns_what_hangs_on_a_bone()
    {
        using var photo = new Photo();
        var top = new Node("Top") { LocalScale = new(16, 16, 16) };
        Strip(new Node("Bone", top), Vector3.UnitX, Vector3.UnitY);
        Assert.Equal(255, Photo.At(photo.Take(), 60, 0).R);
        var raise = new Clip("Raise", 0.5f, false);
        raise.Turn("Bone", (0, default), (0.5f, new(0, 0, 90)));
        top.Add<Animator>().Machine = new Machine().State("Raise", raise);
        photo.Game.Seconds(1);
        var seen = photo.Take();
        Assert.Equal((0, 255), (Photo.At(seen, 60, 0).R, Photo.At(seen, 0, 60).R));
    }

    [Fact]
    public void Hair_falls_from_its_roots()
    {
        using var photo = new Photo();
        var skin = Strip(new Node("Bone", new Node("Top") { LocalScale = new(16, 16, 16) }), -Vector3.UnitZ, Vector3.UnitX);
        Assert.Equal(0, Photo.At(photo.Take(), 0, -50).R);
        var hair = skin.Node.Add<Hair>();
        hair.Coefficients = [.. Enumerable.Range(0, 12).Select(i => (i < 2 ? 0 : 20f, 100f))];
        photo.Game.Seconds(4);
        Assert.Equal(255, Photo.At(photo.Take(), 0, -50).R);
    }
}
