using System.Numerics;
using Engine;
using Velmora.Stage;

namespace Velmora.Tests.Pictures;

public class PortraitTests
{
    /// On the board, Lily used to be violet after a ride at night, and looked like another horse.
    [Fact]
    public void A_portrait_keeps_its_color_at_night()
    {
        using var game = Headless.Start(it =>
        {
            (it.WindowMode, it.Width, it.Height) = (WindowMode.Offscreen, 320, 200);
            it.Stage = [.. StageModule.Of(typeof(HorsePortrait).Assembly, includeFirst: false)];
        });
        var portrait = HorsePortrait.Make(new Node("Board"), 0, 0, 90);
        game.Frame(5);
        var day = AverageColor(portrait);
        (SceneEnvironment.SunLight, SceneEnvironment.AmbientLight) = (new(0.3f, 0.35f, 0.8f), new(0.1f, 0.1f, 0.4f));
        game.Frame(5);
        Assert.True(Vector3.Distance(day, AverageColor(portrait)) < 3, $"by day {day}, at night {AverageColor(portrait)}");
    }

    static Vector3 AverageColor(HorsePortrait it)
    {
        var pixels = ((RenderTexture)it.Window.Material.GetTexture("_MainTex")!).Pixels;
        return pixels.Aggregate(Vector3.Zero, (sum, p) => sum + new Vector3(p.R, p.G, p.B)) / pixels.Length;
    }
}
