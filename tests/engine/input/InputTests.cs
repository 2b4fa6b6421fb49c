namespace Velmora.Tests.Engine;

public class InputTests
{
    static void Send(InputKind kind, float x = 0, float y = 0, int code = 0) => InputQueue.Add(kind, code, new(x, y));
    static string Now => string.Join(" ", Input.Touches.ToArray().Select(it => $"{it.Finger}:{it.Phase}@{it.Position.X}"));

    [Fact]
    public void A_click_between_two_frames_begins_now_and_ends_next()
    {
        using var game = Headless.Start();
        Send(InputKind.ButtonDown, 10);
        Send(InputKind.ButtonUp, 10);
        game.Frame();
        Assert.Equal("0:Began@10", Now);
        Assert.True(Input.WentDown(0));
        game.Frame();
        Assert.Equal("0:Ended@10", Now);
        Assert.True(Input.WentUp(0));
        game.Frame();
        Assert.Equal("", Now);
    }

    [Fact]
    public void With_Ctrl_the_mouse_moves_a_second_finger()
    {
        using var game = Headless.Start();
        Send(InputKind.ButtonDown, 100);
        game.Frame();
        Send(InputKind.KeyDown, code: (int)Keys.Ctrl);
        Send(InputKind.MouseMove, 150);
        game.Frame();
        Assert.Equal("0:Stationary@100 1:Began@150", Now);
        Send(InputKind.MouseMove, 180);
        game.Frame();
        Assert.Equal("0:Stationary@100 1:Moved@180", Now);
        Send(InputKind.ButtonUp, 180);
        game.Frame();
        Assert.Equal("0:Ended@100 1:Ended@180", Now);
        game.Frame();
        Assert.Equal("", Now);
    }

    [Fact]
    public void Losing_the_focus_lets_everything_go()
    {
        using var game = Headless.Start();
        Send(InputKind.FingerDown, 5, code: 3);
        Send(InputKind.KeyDown, code: (int)Keys.Left);
        game.Frame();
        Input.LetGo();
        game.Frame();
        Assert.Equal("3:Canceled@5", Now);
        Assert.False(Input.IsDown(Keys.Left));
        game.Frame();
        Assert.Equal("", Now);
    }

    /// Hints wait for idle hands, and most of them hold a tablet.
    [Fact]
    public void A_thumb_that_rests_on_the_glass_is_idle_until_it_stirs()
    {
        using var game = Headless.Start();
        Send(InputKind.FingerDown, 10);
        game.Frame();
        Assert.False(Input.IsIdle);
        game.Seconds(3);
        Send(InputKind.FingerMove, 13);
        game.Frame();
        Assert.True(Input.IsIdle);
        Send(InputKind.FingerMove, 40);
        game.Frame();
        Assert.False(Input.IsIdle);
    }

    [Fact]
    public void Keys_show_both_edges_of_a_quick_press()
    {
        using var game = Headless.Start();
        Send(InputKind.KeyDown, code: (int)Keys.Escape);
        Send(InputKind.KeyUp, code: (int)Keys.Escape);
        game.Frame();
        Assert.Equal((true, true, false), (Input.IsDown(Keys.Escape), Input.WentDown(Keys.Escape), Input.WentUp(Keys.Escape)));
        game.Frame();
        Assert.Equal((false, false, true), (Input.IsDown(Keys.Escape), Input.WentDown(Keys.Escape), Input.WentUp(Keys.Escape)));
    }
}
