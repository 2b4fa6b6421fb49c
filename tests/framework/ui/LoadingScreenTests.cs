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

    static T Create<T>(Action<T>? set = null, params (string name, float seconds)[] clips) where T : LoadingScreen, new()
    {
        var node = new Node("Cover") { Active = false };
        var player = node.Add<AnimationPlayer>();
        foreach (var (name, seconds) in clips) player.Clips.Add(new(name, seconds, name == "Cycle"));
        var cover = node.Add<T>();
        set?.Invoke(cover);
        node.Active = true;
        return cover;
    }

    [Fact]
    public void An_animated_loading_screen_appears_loops_once_and_hides()
    {
        using var game = Headless.Start();
        var cover = Create<Animated>(null, ("Start", 0.2f), ("Cycle", 0.5f), ("End", 0.2f));
        List<string> told = [];
        cover.Show(() => told.Add($"shown {Time.Now:F1}"), null);
        cover.Show(() => told.Add("too"), null);
        cover.Hide(() => told.Add($"hidden {Time.Now:F1}"));
        game.Seconds(0.1f);
        PauseManager.Instance.Pause();
        game.Seconds(1);
        Assert.Empty(told);
        PauseManager.Instance.Resume();
        game.Seconds(1.2f);
        Assert.Equal(["shown 1.2", "too", "hidden 1.9"], told);
        Assert.Equal((false, false, 1), (cover.IsBusy, cover.Node.Active, cover.Loops));
    }

    [Theory]
    [InlineData("")]
    [InlineData("Start")]
    [InlineData("Start Cycle")]
    [InlineData("Cycle End")]
    public void A_missing_clip_is_over_at_once(string clips)
    {
        using var game = Headless.Start();
        var cover = Create<Animated>(null, [.. clips.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(name => (name, 0.1f))]);
        bool isHidden = false;
        cover.Show(null, null);
        game.Seconds(0.3f);
        Assert.False(cover.IsBusy);
        cover.Hide(() => isHidden = true);
        game.Seconds(0.5f);
        Assert.True(isHidden && !cover.IsBusy);
    }

    [Theory]
    [InlineData(LoadingScreenMode.Camera, false)]
    [InlineData(LoadingScreenMode.RenderTexture, true)]
    public void A_frozen_frame_stops_the_cameras_until_it_hides(LoadingScreenMode mode, bool goesOn)
    {
        using var game = Headless.Start();
        var camera = new Node("Eye").Add<Camera>();
        var cover = Create<ScreenBufferLoadingScreen>(it => it.CurrentMode = mode);
        cover.Show(null, null);
        Assert.True(cover.IsBusy);
        game.Frame(3);
        Assert.Equal((false, goesOn), (cover.IsBusy, camera.Enabled));
        cover.Hide(null);
        Assert.True(camera.Enabled && cover.Node.Active);
    }
}
