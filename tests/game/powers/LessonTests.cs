using System.Numerics;
using Engine;
using VelMora.Extensions;
using Vorel.Cameras;
using Vorel.Flow;
using Vorel.Pausing;
using Direction = Velmora.SwipeDetector.eSwipeDirection;

namespace Velmora.Tests.Game;

public class LessonTests
{
    static SegmentFTUXContext Lessons(RideFixture fixture) => fixture.Ride.Node.Find<SegmentFTUXContext>()!;

    [Fact]
    public void The_first_ride_waits_for_each_swipe_and_then_shows_the_meters()
    {
        using var fixture = RideFixture.First();
        var game = fixture.Game;
        int hearts = fixture.Context.PlayerHealth, rejectedCount = 0;
        Lessons(fixture).SwipeRejected += () => rejectedCount++;
        HashSet<eWeatherId> weathers = [];
        fixture.Ride.m_Weather!.m_OnWeatherChangedDelegate += weather => weathers.Add(weather);
        foreach (var (key, wrongKey, direction) in new[]
            { (Keys.Right, Keys.Left, Direction.RIGHT), (Keys.Left, Keys.Up, Direction.LEFT), (Keys.Up, Keys.Right, Direction.UP) })
        {
            game.Until(() => PauseManager.Instance.IsPaused, 20);
            game.Seconds(1);
            Assert.Equal(direction, Lessons(fixture).Hint!.RequestedSwipe);
            rejectedCount = 0;
            game.Press(wrongKey);
            game.Frame(5);
            Assert.True(PauseManager.Instance.IsPaused && rejectedCount > 0, "a wrong swipe continued the ride or got no response");
            PauseManager.Instance.Resume();                      // as when the window regains the focus
            game.Frame(2);
            Assert.True(PauseManager.Instance.IsPaused);
            game.Press(key);
            game.Frame(2);
            Assert.False(PauseManager.Instance.IsPaused);
        }
        game.Until(() => Time.Scale <= 0.5f, 20);
        Assert.Equal("PETAL_TUTORIAL_STATE", Lessons(fixture).CurrentState!.StateId);
        game.Until(() => Time.Scale >= 1, 12);
        game.Until(() => Lessons(fixture).CurrentState is { StateId: "EMBER_TUTORIAL_STATE" } && Time.Scale <= 0.5f, 20);
        game.Until(() => Lessons(fixture).CurrentState == null, 20);
        game.Seconds(2);
        Assert.Equal(1, Time.Scale);
        Assert.False(fixture.Rider.InputDisabled);
        Assert.Equal(hearts, fixture.Context.PlayerHealth);
        Assert.DoesNotContain(weathers, weather => weather != eWeatherId.FINE);
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void A_swipe_that_began_before_the_horse_stopped_counts()
    {
        using var fixture = RideFixture.First();
        Vector2 position = WholeGame.At(-500, -84);
        void Sweep() => Headless.MoveFinger(0, position += WholeGame.ToPixels(3, 0));
        Headless.Finger(0, true, position);
        for (; !PauseManager.Instance.IsPaused; fixture.Game.Frame()) Sweep();
        Sweep();
        fixture.Game.Frame(2);
        Assert.False(PauseManager.Instance.IsPaused);
    }

    [Fact]
    public void The_lesson_waits_behind_the_pause_menu_and_its_key_can_be_tapped()
    {
        using var fixture = RideFixture.First();
        var game = fixture.Game;
        game.Until(() => PauseManager.Instance.IsPaused, 20);
        game.Seconds(1);
        var ride = fixture.Ride;
        ride.m_GameScenePause.OnPauseButtonFired();
        game.Until(() => FlowManager.Instance.CurrentView is PausePopupView && !FlowManager.Instance.IsBusy, 10);
        game.Seconds(15);                                        // longer than the lesson waits for a child
        FlowManager.Instance.TriggerAction("CLOSE");
        fixture.WaitForRide();
        game.Seconds(1);
        Assert.True(PauseManager.Instance.IsPaused);

        var key = CameraManager.Instance.GUICamera!.WorldToScreen(ride.Node.FindTransform("Key")!.Position);
        game.Tap(key.X, key.Y);
        game.Frame(2);
        Assert.False(PauseManager.Instance.IsPaused);
    }

    [Fact]
    public void The_fairy_leaves_a_trail_where_she_flies()
    {
        using var fixture = RideFixture.First();
        fixture.Game.Until(() => PauseManager.Instance.IsPaused, 20);
        fixture.Game.Seconds(0.8f);
        var fairy = Lessons(fixture).Hint!.FairyGuide!.Node;
        var trail = fairy.Find<Particles>()!.Live.ToArray();
        Assert.NotEmpty(trail);
        Assert.All(trail, it => Assert.InRange(Vector3.Distance(it.Position, fairy.Position), 0, 400));
    }

    [Fact]
    public void The_lesson_shows_the_input_device_in_use()
    {
        using var fixture = RideFixture.First();
        fixture.Game.Until(() => PauseManager.Instance.IsPaused, 20);
        fixture.Game.Seconds(1);
        string ShownIcon()
        {
            fixture.Game.Frame(2);
            return fixture.Ride.Node.FindTransform("Key")!.Get<MeshRenderer>()!.SharedMaterial!.GetTexture("_MainTex")!.Name;
        }
        var corner = WholeGame.At(-492, 356);
        fixture.Game.Tap(corner.X, corner.Y);
        Assert.EndsWith("ButtonRight", ShownIcon());
        fixture.Game.Press(Keys.Digit4);
        Assert.EndsWith("KeyRight", ShownIcon());
        fixture.Game.Press(Keys.PadShoulderRight);
        Assert.EndsWith("StickRight", ShownIcon());
        fixture.Game.Tap(corner.X, corner.Y);
        Assert.EndsWith("ButtonRight", ShownIcon());
        Assert.True(PauseManager.Instance.IsPaused);
    }

    [Fact]
    public void The_lesson_continues_without_any_input()
    {
        using var fixture = RideFixture.First();
        fixture.Game.Until(() => Lessons(fixture).CurrentState == null, 120);
        fixture.Gallop(10);
        Assert.False(PauseManager.Instance.IsPaused);
        Assert.Empty(fixture.Game.Errors);
    }
}
