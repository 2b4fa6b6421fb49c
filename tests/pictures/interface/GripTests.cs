using System.Numerics;
using Engine;
using Velmora.Stage;
using Vorel.Cameras;

namespace Velmora.Tests.Pictures;

/// Small fingers slip when they tap, and two thumbs tap side by side.
public sealed class GripTests : IDisposable
{
    const float Radius = InterfaceAtlas.Radius, Apart = 2 * Radius + 10;

    readonly Headless game = Headless.Start(options => options.Stage = Trial.Stage);
    readonly List<string> pressed = [];

    public GripTests()
    {
        foreach (var root in Scenes.Loaded[0].Roots) EngineObject.Destroy(root);
        Trial.Begin();
        var screen = new Node("Screen");
        for (int i = 0; i < 2; i++)
        {
            string name = "AB"[i..(i + 1)];
            Ui.Button(screen, name, "Home", i * Apart).ButtonFiredResponse += () => pressed.Add(name);
        }
        Ui.Finish(screen);
        game.Frame(3);
    }

    public void Dispose() => game.Dispose();

    static Vector2 Seen(float x)
    {
        var place = CameraManager.Instance.GUICamera!.ToScreen(new(x, 0, 0));
        return new(place.X, place.Y);
    }

    [Theory]
    [InlineData(3 - Radius, -35 - Radius, "A")]
    [InlineData(3 - Radius, -45 - Radius, "")]                     // taken back
    [InlineData(-5 - Radius, 5 - Radius, "")]                      // begun beside it
    [InlineData(Radius - 3, Apart - Radius + 15, "A")]             // over to its neighbour
    public void A_tap_may_slip_over_the_rim(float from, float to, string answers)
    {
        game.Drag(Seen(from), Seen(to), 0.2f);
        game.Seconds(0.5f);
        game.Tap(Seen(-5 - Radius).X, Seen(0).Y);                   // nobody holds it any more
        Assert.Equal(answers, string.Concat(pressed));
    }

    [Theory, InlineData(0, 1), InlineData(1, 0)]
    public void The_button_beside_one_that_is_held_answers_another_thumb(int held, int other)
    {
        float rim = other * Apart + (held - other) * (Radius - 3);
        Headless.Finger(0, true, Seen(held * Apart));
        game.Frame(2);
        Headless.Move(0, Seen(held * Apart + 2));
        game.Frame(10);
        Headless.Finger(1, true, Seen(rim));
        game.Frame(2);
        Headless.Finger(1, false, Seen(rim));
        game.Frame(2);
        Assert.Equal("AB"[other..(other + 1)], string.Concat(pressed));
    }
}
