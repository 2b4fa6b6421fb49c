using System.Numerics;
using Engine;

namespace Velmora.Tests.Pictures;

/// Posed bones and swinging hair, as rendered.
public class MotionTests
{
    /// A double-sided strip of five segments, each 1 long, that starts at the bone.
    internal static SkinRenderer CreateStrip(Node bone, Vector3 along, Vector3 across)
    {
        var mesh = new Mesh
        {
            Positions = [.. Enumerable.Range(0, 12).Select(i => along * (i / 2) + across * (i % 2 * 0.6f - 0.3f))],
            Indices = [.. Enumerable.Range(0, 5).SelectMany(i => new[] { 0, 1, 3, 0, 3, 2, 0, 3, 1, 0, 2, 3 }.Select(corner => i * 2 + corner))],
            Normals = [.. Enumerable.Repeat(-Vector3.UnitZ, 12)],
            Skin = [.. Enumerable.Repeat((default(Vector4), new Vector4(1, 0, 0, 0)), 12)],
            InverseBindPoses = [Matrix4x4.Identity],
        };
        mesh.MarkDirty(MeshAttributes.All);
        var skin = new Node("Strip", bone.Parent).Add<SkinRenderer>();
        skin.Mesh = mesh;
        skin.Bones = [bone];
        skin.RootBone = bone;
        skin.SharedMaterial = new(Shader.Find("unlit")!);
        return skin;
    }

    [Fact]
    public void A_clip_rotates_what_is_attached_to_a_bone()
    {
        using var fixture = new RenderFixture();
        var top = new Node("Top") { LocalScale = new(16, 16, 16) };
        CreateStrip(new Node("Bone", top), Vector3.UnitX, Vector3.UnitY);
        Assert.Equal(255, RenderFixture.Pixel(fixture.Capture(), 60, 0).R);
        var raise = new AnimationClip("Raise", 0.5f, false);
        raise.Rotate("Bone", (0, default), (0.5f, new(0, 0, 90)));
        top.Add<Animator>().StateMachine = new StateMachine().AddState("Raise", raise);
        fixture.Game.Seconds(1);
        var pixels = fixture.Capture();
        Assert.Equal((0, 255), (RenderFixture.Pixel(pixels, 60, 0).R, RenderFixture.Pixel(pixels, 0, 60).R));
    }

    [Fact]
    public void Hair_falls_from_its_roots()
    {
        using var fixture = new RenderFixture();
        var skin = CreateStrip(new Node("Bone", new Node("Top") { LocalScale = new(16, 16, 16) }), -Vector3.UnitZ, Vector3.UnitX);
        Assert.Equal(0, RenderFixture.Pixel(fixture.Capture(), 0, -50).R);
        var hair = skin.Node.Add<Hair>();
        hair.Coefficients = [.. Enumerable.Range(0, 12).Select(i => (i < 2 ? 0 : 20f, 100f))];
        fixture.Game.Seconds(4);
        Assert.Equal(255, RenderFixture.Pixel(fixture.Capture(), 0, -50).R);
    }
}
