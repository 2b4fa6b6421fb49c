using System.Numerics;
using Engine;
using Engine.Canvases;
using Vorel.Cameras;
using Vorel.Flow;
using Vorel.TouchInput;
using Vorel.UI;
using Vorel.UI.Components;
using Vorel.UI.Views.Dialogs;

namespace Velmora.Tests.Pictures;

/// The screens of FlowTrial, operated as a child would.
public class FlowTrialTests
{
    static Headless Start(int width = 1280, int height = 720)
    {
        var game = Headless.Start(options => (options.Stage, options.Width, options.Height) = (Trial.Stage, width, height));
        foreach (var root in Scenes.Loaded[0].Roots) EngineObject.Destroy(root);                // whichever scene comes first
        Scenes.LoadNow("FlowTrial");
        game.Until(() => FlowManager.Instance.CurrentView?.State == ViewStateId.Opened);
        RunUntilIdle(game);
        return game;
    }

    static void RunUntilIdle(Headless game)
    {
        game.Frame(2);
        game.Until(() => !FlowManager.Instance.IsBusy);
        game.Seconds(NavigationKeys.ReactionTime);                  // players look first
    }

    static void Tap(Headless game, string button)
    {
        var position = CameraManager.Instance.GUICamera!.WorldToScreen(FlowManager.Instance.CurrentView!.Node.FindAll<Node>()
            .First(it => it.Name == button).Position);
        game.Tap(position.X, position.Y);
        RunUntilIdle(game);
    }

    static string? CurrentKey => FlowManager.Instance.CurrentView?.Key;

    [Fact]
    public void Mouse_keys_and_gamepad_lead_everywhere()
    {
        using var game = Start();
        Tap(game, "Rest");
        Assert.Equal("TRIAL_REST", CurrentKey);
        Tap(game, "GoOn");
        Tap(game, "Ask");
        Assert.Equal("DIALOG_PROMPT", CurrentKey);
        Tap(game, "ConfirmButton");
        Assert.Equal("TRIAL_HOME", CurrentKey);

        foreach (var (press, back) in ((Keys, Keys)[])[(Keys.Return, Keys.Escape), (Keys.PadA, Keys.PadB)])
        {
            game.Seconds(1);
            game.Press(press);                                      // only shows the focus
            RunUntilIdle(game);
            Assert.Equal("TRIAL_HOME", CurrentKey);
            game.Seconds(1);                                        // long enough to see it
            game.Press(press);
            RunUntilIdle(game);
            Assert.Equal("TRIAL_RIDE", CurrentKey);
            game.Press(back);
            RunUntilIdle(game);
            Assert.Equal("TRIAL_REST", CurrentKey);
            game.Press(press);
            game.Press(Keys.Left);
            game.Press(press);
            RunUntilIdle(game);
            Assert.Equal("TRIAL_HOME", CurrentKey);
        }
    }

    [Fact]
    public void A_button_that_leads_nowhere_does_not_leave_the_screen()
    {
        using var game = Start();
        Tap(game, "Lost");
        RunUntilIdle(game);
        Assert.Single(game.Errors);
        Assert.Equal("TRIAL_HOME", CurrentKey);
        Tap(game, "Ride");
        Assert.Equal("TRIAL_RIDE", CurrentKey);
    }

    [Fact]
    public void A_prompt_shows_the_buttons_of_its_builder_and_raises_its_events()
    {
        using var game = Start();
        List<string> events = [];
        DialogBuilder dialog = new() { MessageText = "two\\nlines", ConfirmButtonText = "Yes" };
        dialog.FlowParameters["TITLE"] = "The caller's own";
        dialog.AddButton("Retry", () => events.Add("retry"));
        dialog.AddButton("Retry", () => events.Add("never"));
        dialog.AddButton("", () => events.Add("never"));
        dialog.Opened += () => events.Add("opened");
        dialog.Closed += () => events.Add("closed");
        dialog.Confirmed += () => events.Add("confirmed");
        dialog.ShowDialog();
        RunUntilIdle(game);

        var view = FlowManager.Instance.CurrentView!.Node;
        Assert.Equal(["The caller's own", "two\nlines", "Yes", "Retry"], view.FindAll<VUIText>().Select(label => label.Text));
        Assert.Equal(["Background", "ConfirmButton", "RetryButton", "CloseButton"], view.FindAll<VUIButton>().Select(button => button.Node.Name));
        Tap(game, "RetryButton");
        Tap(game, "ConfirmButton");
        Assert.Equal("DIALOG_PROMPT", CurrentKey);                  // only the callbacks decide
        Tap(game, "CloseButton");
        Assert.Equal("TRIAL_HOME", CurrentKey);
        Assert.Equal(["opened", "retry", "confirmed", "closed"], events);
    }

    [Fact]
    public void Arrows_lead_from_every_answer_to_the_close_button_and_back()
    {
        using var game = Start();
        DialogBuilder dialog = new() { TitleText = "?", ConfirmButtonText = "Yes", CancelButtonText = "No" };
        dialog.ShowDialog();
        RunUntilIdle(game);
        string? FocusedName() => InputDispatcher.Current!.Focused?.Name;
        List<string?> focused = [];
        foreach (var key in (Keys[])[Keys.Right, Keys.Right, Keys.Right, Keys.Up, Keys.PadDown, Keys.PadA])
        {
            game.Press(key);
            focused.Add(FocusedName());
        }
        Assert.Equal(["CancelButton", "ConfirmButton", "ConfirmButton", "CloseButton", "CancelButton", "CancelButton"], focused);
        game.Press(Keys.Up);
        game.Press(Keys.Return);
        RunUntilIdle(game);
        Assert.Equal("TRIAL_HOME", CurrentKey);
    }

    [Theory]
    [InlineData(1024, 768)]
    [InlineData(1280, 720)]
    [InlineData(1680, 720)]
    public void All_of_a_long_prompt_lies_on_its_card_and_in_the_window(int width, int height)
    {
        using var game = Start(width, height);
        DialogBuilder dialog = new()
        {
            TitleText = "A title that needs more than one line of the card", MessageText = "And a message.", ConfirmButtonText = "Yes", CancelButtonText = "No",
            ScrollMessageText = string.Join("\n", Enumerable.Repeat("A paragraph that goes on for quite a while, as they do where lawyers write.", 20))
        };
        dialog.AddButton("Later", () => { });
        dialog.ShowDialog();
        RunUntilIdle(game);
        var view = FlowManager.Instance.CurrentView!.Node;
        Vector3[] card = view.FindAll<Node>().First(it => it.Name == "Card").Rect!.Corners(), window = view.FindAll<Node>()
            .First(it => it.Name == "Canvas").Rect!.Corners();
        Assert.InRange(card[2].Y - card[0].Y, 400, window[2].Y - window[0].Y);
        foreach (var button in view.FindAll<VUIButton>().Where(it => it.Node.Parent!.Name == "Buttons"))
        {
            var corners = button.Node.Rect!.Corners();
            Assert.InRange(corners[0].X, card[0].X + 20, card[2].X);
            Assert.InRange(corners[2].X, card[0].X, card[2].X - 20);
            Assert.InRange(corners[0].Y, card[0].Y + 20, card[2].Y);
        }
        Assert.Equal(82, view.FindAll<Node>().First(it => it.Name == "CloseButton").Position.X - window[0].X, 0.5f);
    }

    /// Five fingers and all keys at once, for minutes.
    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    public void Nothing_that_a_hasty_child_does_stops_the_flow(int seed)
    {
        using var game = Start();
        var random = new Random(seed);
        var keys = Enum.GetValues<Keys>();
        HashSet<string?> visitedViews = [];
        var fingers = new Vector2[5];
        Vector2 RandomPosition(int finger) => fingers[finger] = new(random.Next(1280), random.Next(720));
        for (int i = 0; i < 6000; i++)
        {
            int finger = random.Next(5);
            switch (random.Next(6))
            {
                case 0 or 1: InputQueue.Add(InputKind.FingerDown, finger, RandomPosition(finger)); break;
                case 2: InputQueue.Add(InputKind.FingerMove, finger, RandomPosition(finger)); break;
                case 3: InputQueue.Add(InputKind.FingerUp, finger, fingers[finger]); break;
                case 4: InputQueue.Add(InputKind.KeyDown, (int)keys[random.Next(keys.Length)]); break;
                case 5: InputQueue.Add(InputKind.KeyUp, (int)keys[random.Next(keys.Length)]); break;
            }
            if (random.Next(3) > 0) game.Frame();
            visitedViews.Add(CurrentKey);
        }
        for (int finger = 0; finger < 5; finger++) InputQueue.Add(InputKind.FingerUp, finger, default);
        foreach (var key in keys) InputQueue.Add(InputKind.KeyUp, (int)key);
        RunUntilIdle(game);

        Assert.True(visitedViews.Count >= 4, string.Join(" ", visitedViews));
        Assert.All(game.Errors, error => Assert.Contains("TrialLost", error));
        Assert.True(TouchManager.Instance.IsHandlingTouches);
        Assert.True(CurrentKey == "TRIAL_RIDE" || FlowManager.Instance.TriggerAction("RIDE"));
        RunUntilIdle(game);
        Assert.Equal("TRIAL_RIDE", CurrentKey);
        Assert.Single(Node.FindEverywhere<Vorel.Flow.View>());
    }

    [Theory]
    [InlineData(1024, 768)]
    [InlineData(1280, 720)]
    [InlineData(1680, 720)]
    [InlineData(2560, 720)]
    [InlineData(720, 1280)]
    public void Corner_buttons_follow_the_aspect_ratio_of_the_window(int width, int height)
    {
        using var game = Start(width, height);
        var camera = CameraManager.Instance.GUICamera!;
        var corner = FlowManager.Instance.CurrentView!.Node.FindChild("Rest")!;
        foreach (var button in FlowManager.Instance.CurrentView.Node.FindAll<UIButton>())
        {
            if (button.Node.FindUp<ScrollableView>() != null) continue;
            var box = button.Node.Get<Collider>()!.Bounds;
            Assert.InRange(Math.Max(-box.Min.X, box.Max.X), 0, camera.Size * camera.Aspect);
            Assert.InRange(Math.Max(-box.Min.Y, box.Max.Y), 0, camera.Size);
        }
        Assert.Equal(-82, -camera.Size * camera.Aspect - corner.Position.X, 0.5f);
    }

    [Fact]
    public void Idle_screens_allocate_nothing()
    {
        using var game = Start();
        game.Frame(60);
        long MeasureAllocations()
        {
            long before = GC.GetAllocatedBytesForCurrentThread();
            game.Frame(200);
            return GC.GetAllocatedBytesForCurrentThread() - before;
        }
        Assert.Equal(0, Math.Min(MeasureAllocations(), Math.Min(MeasureAllocations(), MeasureAllocations())));  // a background service may allocate now and then
    }
}
