using System.Numerics;
using Velmora.Stage;

namespace Velmora.Tests.Pictures;

public class GaitTests
{
    /// While a hoof is down it must go backward as fast as the way does, or the horse skates.
    [Theory, InlineData("Walk", 3), InlineData("Trot", 6), InlineData("Gallop", 12)]
    public void Hooves_do_not_slide(string name, float speed)
    {
        var gait = (Gait)typeof(Gait).GetField(name)!.GetValue(null)!;
        var pose = new HorsePose { Gait = gait };
        const int steps = 240;
        for (int leg = 0; leg < 4; leg++)
        {
            var way = new Vector3[steps + 1];
            for (int i = 0; i <= steps; i++)
            {
                pose.Phase = i % steps / (float)steps;
                way[i] = Sole(pose.Solve(), Bone.ForeL + leg * 3 + 2);
            }
            Assert.True(way.Min(at => at.Y) > -0.02f, $"{name}: leg {leg} sinks in");
            var down = Enumerable.Range(0, steps).Where(i => way[i].Y < 0.035f && way[i + 1].Y < 0.035f).Select(i => (way[i].Z - way[i + 1].Z) * steps * gait.Hz).Order().ToArray();
            Assert.InRange(down[down.Length / 2], speed * 0.8f, speed * 1.2f);
        }
    }

    static Vector3 Sole(HorsePose pose, int bone)
    {
        var place = V(0, -CommonBody.Rest[bone].at.Y, 0.03f);
        for (; bone >= 0; bone = CommonBody.Rest[bone].parent)
        {
            var (parent, at) = CommonBody.Rest[bone];
            place = Vector3.Transform(place, pose.Turns[bone]) + at - (parent < 0 ? default : CommonBody.Rest[parent].at);
        }
        return place + V(0, pose.Rise, 0);
    }

    static Vector3 V(float x, float y, float z) => new(x, y, z);
}
