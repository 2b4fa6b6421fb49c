using Engine;
using Vorel.Flow;
using Vorel.Pausing;

namespace Velmora.Tests.Framework.Ui;

/// Loading screens must always finish, as the flow waits for them.
public class LoadingScreenTests
{
    sealed class Animated : AnimatedLoadingScreen
    {
        public int Loops => NumberOfLoops;
    }

    static T Create<T>(Action<T>? configure = null, params (string name, float seconds)[] clips) where T : LoadingScreen, new()
    {
        var node = new Node("Cover") { Active = false };
        var player = node.Add<AnimationPlayer>();
        foreach (var (name, seconds) in clips) player.Clips.Add(new(name, seconds, name == "Cycle"));
        var screen = node.Add<T>();
        configure?.Invoke(screen);
        node.Active = true;
        return screen;
    }

    [Fact]
    public void An_animated_loading_screen_appears_loops_once_and_hides()
    {
        using var game = Headless.Start();
        var screen = Create<Animated>(null, ("Start", 0.2f), ("Cycle", 0.5f), ("End", 0.2f));
        List<string> events = [];
        screen.Show(() => events.Add($"shown {Time.Now:F1}"), null);
        screen.Show(() => events.Add("too"), null);
        screen.Hide(() => events.Add($"hidden {Time.Now:F1}"));
        game.Seconds(0.1f);
        PauseManager.Instance.Pause();
        game.Seconds(1);
        Assert.Empty(events);
        PauseManager.Instance.Resume();
        game.Seconds(1.2f);
        Assert.Equal(["shown 1.2", "too", "hidden 1.9"], events);
        Assert.Equal((false, false, 1), (screen.IsBusy, screen.Node.Active, screen.Loops));
    }

    [Theory]
    [InlineData("")]
    [InlineData("Start")]
    [InlineData("Start Cycle")]
    [InlineData("Cycle End")]
    public void A_missing_clip_is_skipped(string clips)
    {
        using var game = Headless.Start();
        var screen = Create<Animated>(null, [.. clips.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(name => (name, 0.1f))]);
        bool isHidden = false;
        screen.Show(null, null);
        game.Seconds(0.3f);
        Assert.False(screen.IsBusy);
        screen.Hide(() => isHidden = true);
        game.Seconds(0.5f);
        Assert.True(isHidden && !screen.IsBusy);
    }

    [Theory]
    [InlineData(LoadingScreenMode.Camera, false)]
    [InlineData(LoadingScreenMode.RenderTexture, true)]
    public void A_frozen_frame_stops_the_cameras_until_it_hides(LoadingScreenMode mode, bool isCameraEnabled)
    {
        using var game = Headless.Start();
        var camera = new Node("Eye").Add<Camera>();
        var screen = Create<ScreenBufferLoadingScreen>(it => it.CurrentMode = mode);
        screen.Show(null, null);
        Assert.True(screen.IsBusy);
        game.Frame(3);
        Assert.Equal((false, isCameraEnabled), (screen.IsBusy, camera.Enabled));
        screen.Hide(null);
        Assert.True(camera.Enabled && screen.Node.Active);
    }
}
