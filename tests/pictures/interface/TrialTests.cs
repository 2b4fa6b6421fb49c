using Engine;
using Vorel.Analytics.Debugging;
using Vorel.Animations.Interpolation;
using Vorel.Core;
using Vorel.Localization.Locales;
using Vorel.Localization.Services;
using Vorel.Pausing;
using Vorel.Sprites;

namespace Velmora.Tests.Pictures;

/// Each small screen shows what its components do.
public class TrialTests
{
    static Headless Open(string scene)
    {
        var game = Headless.Start(options => options.Stage = Trial.Stage);
        foreach (var root in Scenes.Loaded[0].Roots) EngineObject.Destroy(root);
        Scenes.LoadNow(scene);
        game.Seconds(0.6f);
        return game;
    }

    static string TextOf(string node) => Node.FindByName(node)!.Get<WorldText>()!.Text;

    [Fact]
    public void Labels_follow_the_language()
    {
        using var game = Open("TextsTrial");
        string before = TextOf("CONFIRM_BUTTON_MSG");
        CoreServices.Get<ILocalizationService>()!.Locale = Locale.Parse("de")!;
        game.Frame(2);
        Assert.Equal(("Yes", "Ja", "Only English has this line."), (before, TextOf("CONFIRM_BUTTON_MSG"), TextOf("TRIAL_FALLBACK")));
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void Boxes_slide_and_stop_during_a_pause()
    {
        using var game = Open("TweenTrial");
        Node[] boxes = [.. Enum.GetNames<InterpolationEaseInOutType>().Select(it => Node.FindByName(it)!)];
        Assert.All(boxes, it => Assert.True(it.LocalPosition.X > TweenTrialView.Left));
        game.Press(Keys.Space);
        Assert.True(PauseManager.Instance.IsPaused);
        float[] before = [.. boxes.Select(it => it.LocalPosition.X)];
        game.Seconds(0.5f);
        Assert.Equal(before, boxes.Select(it => it.LocalPosition.X));
    }

    [Fact]
    public void Sprites_of_an_atlas_can_be_switched_tinted_and_animated()
    {
        using var game = Open("AtlasTrial");
        var large = Node.FindByName("Large")!.Get<VorelSprite>()!;
        string? before = large.CurrentSprite;
        foreach (var key in (Keys[])[Keys.Right, Keys.Up, Keys.Down]) game.Press(key);
        Assert.NotEqual(before, large.CurrentSprite);
        Assert.Equal(0.75f, large.Alpha, 0.01f);
        game.Seconds(2);
        Assert.NotEqual("", TextOf("Events"));
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void The_device_is_described_and_telemetry_events_are_listed()
    {
        using var game = Open("ServicesTrial");
        var console = TelemetryConsole.Open(Resources.Load<Node>("Prefabs/TelemetryConsole")!);
        game.Seconds(0.6f);
        for (int i = 0; i < ServicesTrialView.LineCount; i++) Assert.NotEqual("", TextOf($"Line{i}"));
        game.Press(Keys.Space);                                     // starts something that takes a while
        game.Press(Keys.Space);
        Assert.True(console.Exists);
        InputQueue.Add(InputKind.FingerDown, 3, new(Host.Width / 2f, Host.Height / 2f));
        game.Frame();                                               // on the list, so the press affects nothing else
        Assert.Equal((0, true), (Input.Touches.Length, Input.IsDown(0)));
        InputQueue.Add(InputKind.FingerUp, 3, new(Host.Width / 2f, Host.Height / 2f));
        game.Frame();
        Assert.False(Input.IsDown(0));
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void Every_control_of_a_page_is_there()
    {
        using var game = Open("PageTrial");
        Assert.NotNull(Node.FindByName("Curved"));
        Assert.Empty(game.Errors);
    }
}
