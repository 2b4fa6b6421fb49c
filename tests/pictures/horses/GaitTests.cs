using System.Numerics;
using Engine;
using Velmora.Stage;

namespace Velmora.Tests.Pictures;

public class GaitTests
{
    /// While a hoof is on the ground it must move backwards as fast as the road does, or the horse skates.
    [Theory, InlineData("Walk", 3), InlineData("Trot", 6), InlineData("Gallop", 12)]
    [InlineData("Swift", 15 / InGameCharacterBehaviour.MAX_ANIMATOR_SPEED), InlineData("Race", 28 / InGameCharacterBehaviour.MAX_ANIMATOR_SPEED)]
    public void Hooves_do_not_slide(string name, float speed)
    {
        var gait = (Gait)typeof(Gait).GetField(name)!.GetValue(null)!;
        var pose = new HorsePose { Gait = gait };
        const int steps = 240;
        for (int leg = 0; leg < 4; leg++)
        {
            var positions = new Vector3[steps + 1];
            for (int i = 0; i <= steps; i++)
            {
                pose.Phase = i % steps / (float)steps;
                positions[i] = HoofPosition(pose.Solve(), Bone.ForeL + leg * 3 + 2);
            }
            Assert.True(positions.Min(at => at.Y) > -0.02f, $"{name}: leg {leg} sinks in");
            float[] groundSpeeds = Enumerable.Range(0, steps).Where(i => positions[i].Y < 0.035f && positions[i + 1].Y < 0.035f)
                .Select(i => (positions[i].Z - positions[i + 1].Z) * steps * gait.Hz).Order().ToArray();
            Assert.InRange(groundSpeeds[groundSpeeds.Length / 2], speed * 0.8f, speed * 1.2f);
        }
    }

    /// Whatever moves follow each other, head and croup never jump between two frames.
    [Fact]
    public void Animations_blend_without_jumps()
    {
        using var game = Headless.Start(options => (options.Stage, options.FixedStep) = ([new HorseTemplates()], 1 / 60.0));
        var node = EngineObject.Copy(Resources.Load<Node>("Prefabs/Characters/InGame/VioletInGame")!);
        var data = new CharacterData();
        data.Initialize("VIOLET");
        node.Get<CharacterBehaviour>()!.Initialize("VIOLET", data);
        var animator = node.Get<Animator>()!;
        Node[] trunk = [.. new[] { "Bip001 Head", "Bip001 Pelvis" }.Select(name => node.FindChild("Root")!.FindAll<Node>().First(it => it.Name == name))];
        game.Frame(60);
        Watch("speeding up", 4, part => animator.Set("Speed", 28 * part));
        animator.Trigger("JumpStart");
        Watch("leap", 0.7f);
        animator.Trigger("JumpLand");
        Watch("landing", 0.2f);
        animator.Set("Direction", 2.6f);
        animator.Trigger("ChangeLanes");
        Watch("lane", 0.3f);
        animator.Set("IsSliding", true);
        Watch("slide", 0.8f);
        animator.Trigger("JumpStart");
        Watch("trying to jump", 0.2f);
        Assert.True(animator.GetState().Is("Jump"));
        Watch("sliding on", 0.5f);
        Assert.True(animator.GetState().Is("Slide"));
        animator.Set("IsSliding", false);
        Watch("up again", 0.3f);
        animator.Trigger("Collision");
        Watch("stumble", 1.5f);
        Watch("slowing down", 3, part => animator.Set("Speed", 28 * (1 - part)));

        void Watch(string what, float seconds, Action<float>? each = null)
        {
            for (int i = 0; i < seconds * 60; i++)
            {
                var before = trunk.Select(it => it.Position).ToArray();
                each?.Invoke(i / (seconds * 60));
                game.Frame();
                for (int k = 0; k < trunk.Length; k++)
                    Assert.True((trunk[k].Position - before[k]).Length() < 0.115f,
                        $"{what}, frame {i}: {trunk[k].Name} jumps from {before[k]} to {trunk[k].Position}");
            }
        }
    }

    static Vector3 HoofPosition(HorsePose pose, int bone)
    {
        var position = V(0, -BaseSkeleton.RestPose[bone].position.Y, 0.03f);
        for (; bone >= 0; bone = BaseSkeleton.RestPose[bone].parent)
        {
            var (parent, at) = BaseSkeleton.RestPose[bone];
            position = Vector3.Transform(position, pose.Rotations[bone]) + at - (parent < 0 ? default : BaseSkeleton.RestPose[parent].position);
        }
        return position + V(0, pose.RootOffset, 0);
    }

    static Vector3 V(float x, float y, float z) => new(x, y, z);
}
