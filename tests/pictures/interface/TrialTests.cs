using Engine;
using Vorel.Analytics.Debugging;
using Vorel.Animations.Interpolation;
using Vorel.Core;
using Vorel.Localization.Locales;
using Vorel.Localization.Services;
using Vorel.Pausing;
using Vorel.Sprites;

namespace Velmora.Tests.Pictures;

/// Each small screen shows what its parts do.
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

    static string Words(string node) => Node.Named(node)!.Get<WorldText>()!.Text;

    [Fact]
    public void Labels_follow_the_language()
    {
        using var game = Open("TextsTrial");
        string before = Words("CONFIRM_BUTTON_MSG");
        CoreServices.Get<ILocalizationService>()!.Locale = Locale.Parse("de")!;
        game.Frame(2);
        Assert.Equal(("Yes", "Ja", "Only English has this line."), (before, Words("CONFIRM_BUTTON_MSG"), Words("TRIAL_FALLBACK")));
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void Boxes_glide_and_stand_still_in_a_pause()
    {
        using var game = Open("TweenTrial");
        Node[] boxes = [.. Enum.GetNames<InterpolationEaseInOutType>().Select(it => Node.Named(it)!)];
        Assert.All(boxes, it => Assert.True(it.LocalPosition.X > TweenTrialView.Left));
        game.Press(Keys.Space);
        Assert.True(PauseManager.Instance.IsPaused);
        float[] before = [.. boxes.Select(it => it.LocalPosition.X)];
        game.Seconds(0.5f);
        Assert.Equal(before, boxes.Select(it => it.LocalPosition.X));
    }

    [Fact]
    public void Pictures_of_an_atlas_can_be_leafed_through_tinted_and_played()
    {
        using var game = Open("AtlasTrial");
        var large = Node.Named("Large")!.Get<VorelSprite>()!;
        string? before = large.CurrentSprite;
        foreach (var key in (Keys[])[Keys.Right, Keys.Up, Keys.Down]) game.Press(key);
        Assert.NotEqual(before, large.CurrentSprite);
        Assert.Equal(0.75f, large.Alpha, 0.01f);
        game.Seconds(2);
        Assert.NotEqual("", Words("Events"));
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void The_machine_is_known_and_reports_are_listed()
    {
        using var game = Open("ServicesTrial");
        var console = TelemetryConsole.Open(Resources.Load<Node>("Prefabs/TelemetryConsole")!);
        game.Seconds(0.6f);
        for (int i = 0; i < ServicesTrialView.Lines; i++) Assert.NotEqual("", Words($"Line{i}"));
        game.Press(Keys.Space);                                     // something takes its time
        game.Press(Keys.Space);
        Assert.True(console.Exists);
        InputQueue.Add(InputKind.FingerDown, 3, new(Host.Width / 2f, Host.Height / 2f));
        game.Frame();                                               // on the list: it presses there and nowhere else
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
        Assert.NotNull(Node.Named("Curved"));
        Assert.Empty(game.Errors);
    }
}
