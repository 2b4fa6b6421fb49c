using System.Numerics;
using Engine;
using Velmora.Stage;

namespace Velmora.Tests.Pictures;

public class PortraitTests
{
    /// Lily was violet on the board after a ride at night, and looked like another horse.
    [Fact]
    public void A_horse_in_a_round_window_keeps_its_colour_at_night()
    {
        using var game = Headless.Start(it =>
        {
            (it.Screen, it.Width, it.Height) = (Screen.Offscreen, 320, 200);
            it.Stage = [.. StageModule.Of(typeof(HorsePortrait).Assembly, starts: false)];
        });
        var portrait = HorsePortrait.Make(new Node("Board"), 0, 0, 90);
        game.Frame(5);
        var day = Colour(portrait);
        (Surroundings.Key, Surroundings.Shade) = (new(0.3f, 0.35f, 0.8f), new(0.1f, 0.1f, 0.4f));
        game.Frame(5);
        Assert.True(Vector3.Distance(day, Colour(portrait)) < 3, $"by day {day}, at night {Colour(portrait)}");
    }

    static Vector3 Colour(HorsePortrait it)
    {
        var picture = ((RenderTexture)it.m_Window.Material.Texture("_MainTex")!).Pixels;
        return picture.Aggregate(Vector3.Zero, (sum, p) => sum + new Vector3(p.R, p.G, p.B)) / picture.Length;
    }
}
