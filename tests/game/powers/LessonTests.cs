using System.Numerics;
using Engine;
using VelMora.Extensions;
using Vorel.Cameras;
using Vorel.Flow;
using Vorel.Pausing;
using Way = Velmora.SwipeDetector.eSwipeDirection;

namespace Velmora.Tests.Game;

public class LessonTests
{
    static SegmentFTUXContext Lessons(Saddle saddle) => saddle.Ride.Node.Find<SegmentFTUXContext>()!;

    [Fact]
    public void The_first_ride_waits_for_each_swipe_and_then_shows_the_meters()
    {
        using var saddle = Saddle.First();
        var game = saddle.Game;
        int hearts = saddle.State.PlayerHealth, refused = 0;
        Lessons(saddle).Refused += () => refused++;
        foreach (var (key, wrong, way) in new[] { (Keys.Right, Keys.Left, Way.RIGHT), (Keys.Left, Keys.Up, Way.LEFT), (Keys.Up, Keys.Right, Way.UP) })
        {
            game.Until(() => PauseManager.Instance.IsPaused, 20);
            game.Seconds(1);
            Assert.Equal(way, Lessons(saddle).Hint!.Asked);
            refused = 0;
            game.Press(wrong);
            game.Frame(5);
            Assert.True(PauseManager.Instance.IsPaused && refused > 0, "only the wanted swipe leads on, any other is answered");
            PauseManager.Instance.Resume();                      // as when the window comes back
            game.Frame(2);
            Assert.True(PauseManager.Instance.IsPaused);
            game.Press(key);
            game.Frame(2);
            Assert.False(PauseManager.Instance.IsPaused);
        }
        game.Until(() => Time.Scale <= 0.5f, 20);
        Assert.Equal("PETAL_TUTORIAL_STATE", Lessons(saddle).CurrentState!.StateId);
        game.Until(() => Time.Scale >= 1, 12);
        game.Until(() => Lessons(saddle).CurrentState is { StateId: "EMBER_TUTORIAL_STATE" } && Time.Scale <= 0.5f, 20);
        game.Until(() => Lessons(saddle).CurrentState == null, 20);
        game.Seconds(2);
        Assert.Equal(1, Time.Scale);
        Assert.False(saddle.Rider.InputDisabled);
        Assert.Equal(hearts, saddle.State.PlayerHealth);
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void A_sweep_that_began_before_the_horse_stopped_counts()
    {
        using var saddle = Saddle.First();
        Vector2 at = WholeGame.At(-500, -84);
        void Sweep() => Headless.Move(0, at += WholeGame.Way(3, 0));
        Headless.Finger(0, true, at);
        for (; !PauseManager.Instance.IsPaused; saddle.Game.Frame()) Sweep();
        Sweep();
        saddle.Game.Frame(2);
        Assert.False(PauseManager.Instance.IsPaused);
    }

    [Fact]
    public void The_lesson_rests_under_a_page_and_its_key_can_be_pressed()
    {
        using var saddle = Saddle.First();
        var game = saddle.Game;
        game.Until(() => PauseManager.Instance.IsPaused, 20);
        game.Seconds(1);
        var ride = saddle.Ride;
        ride.m_GameScenePause.OnPauseButtonFired();
        game.Until(() => FlowManager.Instance.CurrentView is PausePopupView && !FlowManager.Instance.IsBusy, 10);
        game.Seconds(15);                                        // longer than the lesson waits for a child
        FlowManager.Instance.TriggerAction("CLOSE");
        saddle.WaitForRide();
        game.Seconds(1);
        Assert.True(PauseManager.Instance.IsPaused);

        var key = CameraManager.Instance.GUICamera!.ToScreen(ride.Node.FindTransform("Key")!.Position);
        game.Tap(key.X, key.Y);
        game.Frame(2);
        Assert.False(PauseManager.Instance.IsPaused);
    }

    [Fact]
    public void The_lesson_shows_what_the_child_has_in_hand()
    {
        using var saddle = Saddle.First();
        saddle.Game.Until(() => PauseManager.Instance.IsPaused, 20);
        saddle.Game.Seconds(1);
        string Shown()
        {
            saddle.Game.Frame(2);
            return saddle.Ride.Node.FindTransform("Key")!.Get<MeshRenderer>()!.SharedMaterial!.Texture("_MainTex")!.Name;
        }
        var corner = WholeGame.At(-492, 356);
        saddle.Game.Tap(corner.X, corner.Y);
        Assert.EndsWith("ButtonRight", Shown());
        saddle.Game.Press(Keys.Digit4);
        Assert.EndsWith("KeyRight", Shown());
        saddle.Game.Press(Keys.PadShoulderRight);
        Assert.EndsWith("StickRight", Shown());
        saddle.Game.Tap(corner.X, corner.Y);
        Assert.EndsWith("ButtonRight", Shown());
        Assert.True(PauseManager.Instance.IsPaused);
    }

    [Fact]
    public void A_child_that_only_watches_is_taken_along()
    {
        using var saddle = Saddle.First();
        saddle.Game.Until(() => Lessons(saddle).CurrentState == null, 120);
        saddle.Gallop(10);
        Assert.False(PauseManager.Instance.IsPaused);
        Assert.Empty(saddle.Game.Errors);
    }
}
