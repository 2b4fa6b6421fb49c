using System.Numerics;
using Engine;
using Velmora.Stage;
using Vorel.Cameras;

namespace Velmora.Tests.Pictures;

/// Small fingers slip when they tap, and two thumbs tap side by side.
public sealed class ButtonHitAreaTests : IDisposable
{
    const float Radius = InterfaceAtlas.Radius, Spacing = 2 * Radius + 10;

    readonly Headless game = Headless.Start(options => options.Stage = Trial.Stage);
    readonly List<string> pressed = [];

    public ButtonHitAreaTests()
    {
        foreach (var root in Scenes.Loaded[0].Roots) EngineObject.Destroy(root);
        Trial.Begin();
        var screen = new Node("Screen");
        for (int i = 0; i < 2; i++)
        {
            string name = "AB"[i..(i + 1)];
            Ui.Button(screen, name, "Home", i * Spacing).ButtonFiredResponse += () => pressed.Add(name);
        }
        Ui.Finish(screen);
        game.Frame(3);
    }

    public void Dispose() => game.Dispose();

    static Vector2 ToScreen(float x)
    {
        var position = CameraManager.Instance.GUICamera!.WorldToScreen(new(x, 0, 0));
        return new(position.X, position.Y);
    }

    [Theory]
    [InlineData(3 - Radius, -35 - Radius, "A")]
    [InlineData(3 - Radius, -45 - Radius, "")]                     // slipped too far, which cancels it
    [InlineData(-5 - Radius, 5 - Radius, "")]                      // started beside it
    [InlineData(Radius - 3, Spacing - Radius + 15, "A")]           // onto its neighbor
    public void A_tap_may_slide_slightly_over_the_edge(float from, float to, string expected)
    {
        game.Drag(ToScreen(from), ToScreen(to), 0.2f);
        game.Seconds(0.5f);
        game.Tap(ToScreen(-5 - Radius).X, ToScreen(0).Y);           // its hit area is only larger while a finger holds it
        Assert.Equal(expected, string.Concat(pressed));
    }

    [Theory, InlineData(0, 1), InlineData(1, 0)]
    public void A_button_responds_to_one_thumb_while_another_holds_its_neighbor(int held, int other)
    {
        float rim = other * Spacing + (held - other) * (Radius - 3);
        Headless.Finger(0, true, ToScreen(held * Spacing));
        game.Frame(2);
        Headless.MoveFinger(0, ToScreen(held * Spacing + 2));
        game.Frame(10);
        Headless.Finger(1, true, ToScreen(rim));
        game.Frame(2);
        Headless.Finger(1, false, ToScreen(rim));
        game.Frame(2);
        Assert.Equal("AB"[other..(other + 1)], string.Concat(pressed));
    }
}
