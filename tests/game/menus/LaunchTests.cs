using System.Reflection;
using Engine;
using Velmora.Tests.Framework;
using Vorel.Audio;
using Vorel.Audio.Voiceovers;
using Vorel.Core;
using Vorel.Flow;
using Vorel.Hardware.Services;
using Vorel.Settings.Configurations;

namespace Velmora.Tests.Game;

/// The videos at the very first start.
public sealed class LaunchTests : IDisposable
{
    readonly Headless game = Headless.Start(options => options.Stage = StageModule.Of(Assembly.Load("Velmora.Stage"), includeFirst: true));

    public void Dispose() => game.Dispose();

    static string? View => FlowManager.Current is { IsBusy: false } flow ? flow.CurrentView?.Key : null;
    static bool IsVideoOf(string view) => View == "NATIVE_MOVIE_PLAYER" && FlowManager.Instance.IsViewOnTheStack(view);

    /// Otherwise the machine's speed would decide what stands beside the road, and a run could not be repeated.
    [Fact]
    public void A_forced_grade_skips_the_benchmark()
    {
        Benchmark.ForceGrade(0);
        game.Until(() => IsVideoOf("SPLASH"), 60);
        Assert.Equal(TieredOptimizationHelper.eDeviceClass.LOW_END_ANDROID, TieredOptimizationHelper.GetDeviceClass());
    }

    /// Until the benchmark has run, every machine counts as average. And whenever it has run, other programs may have used the processor.
    [Theory]
    [InlineData(null)]
    [InlineData(0)]
    [InlineData(1)]
    public void A_fast_machine_runs_at_60_fps_whatever_was_measured_before(int? measured)
    {
        long renders = 0;
        Benchmark.Clock = () => renders++ * Benchmark.SECOND / 2000;
        if (measured is { } grade) Prefs.Set(GameConstants.ANDROID_QUALITY_KEY, grade);
        game.Until(() => IsVideoOf("SPLASH"), 60);
        Assert.Equal(60, Time.TargetFrameRate);
    }

    [Fact]
    public void Escape_skips_a_video_and_a_stray_tap_does_not()
    {
        game.Until(() => IsVideoOf("SPLASH"), 60);
        game.Seconds(0.5f);
        game.Press(Keys.Escape);
        game.Until(() => IsVideoOf("INTRO"), 2);
        game.Seconds(0.5f);
        game.Tap(500, 300);
        game.Seconds(1);
        Assert.True(IsVideoOf("INTRO"));
        game.Tap(500, 300);
        game.Seconds(1);
        Assert.True(IsVideoOf("INTRO"));
        game.Tap(952, 72);                                                                // the skip icon
        game.Until(() => !FlowManager.Instance.IsViewOnTheStack("INTRO"), 3);
    }

    [Fact]
    public void The_landing_page_speaks_rarely_and_only_to_idle_players()
    {
        List<string> said = [];
        VoiceoverManager.VoiceoverStarted += line => said.Add(line.Resource!.Name);
        game.Until(() => IsVideoOf("SPLASH"), 60);
        game.Press(Keys.Escape);
        game.Until(() => IsVideoOf("INTRO"), 5);
        game.Press(Keys.Escape);
        game.Until(() => View == "LANDING_PAGE", 10);
        game.Seconds(18);
        Assert.Empty(said);
        game.Seconds(45);
        Assert.Equal(["FRONT_DOOR"], said);
        game.Press(Keys.Escape);                                                          // asks whether to quit
        game.Until(() => View == "DIALOG_PROMPT", 10);
        game.Seconds(60);
        Assert.Equal(["FRONT_DOOR"], said);
        game.Press(Keys.Escape);
        game.Until(() => View == "LANDING_PAGE", 10);
        UserPreferences.VoiceoversEnabled = false;
        for (int i = 0; i < 30; i++)
        {
            game.Seconds(1);
            Assert.False(AudioManager.Instance.IsVOSFXPlaying());
        }
    }

    /// Otherwise the start scene flashes up between two screens. Whatever a child does meanwhile, nothing may remain of the landing page.
    [Fact]
    public void The_landing_page_stays_until_the_next_screen_covers_it()
    {
        game.Until(() => IsVideoOf("SPLASH"), 60);
        game.Press(Keys.Escape);
        game.Until(() => IsVideoOf("INTRO"), 5);
        game.Press(Keys.Escape);
        game.Until(() => View == "LANDING_PAGE", 10);
        game.Seconds(1);
        game.Tap(702, 256);
        bool stays = false;
        for (int action = 0; View != "GAME_SCENE" && action < 4000; action++)
        {
            if (FlowManager.Instance.CurrentView?.Key == "FTUX_TRANSITION") stays |= FlowManager.Instance.IsViewOnTheStack("LANDING_PAGE");
            if (action % 5 == 0) game.Tap(702, 256);
            else if (action % 5 == 1) game.Press(Keys.Escape);
            else if (action % 5 == 2) Headless.Finger(1, action % 2 == 0, new(300, 400));
            else if (action % 5 == 3) Headless.Suspend(action % 2 == 0);
            else game.Frame();
        }
        Assert.True(stays);
        Assert.Equal("GAME_SCENE", View);
        Assert.All((string[])["LandingPage", "FirstRun"], it => Assert.Null(Node.FindByName(it)));
    }

    [Fact]
    public void A_full_disk_shows_a_message_until_there_is_space()
    {
        game.Until(() => IsVideoOf("SPLASH"), 60);
        CoreServices.Set<IHardwareService>(new FakeDisk(100_000));
        game.Press(Keys.Escape);
        game.Until(() => View == "DIALOG_PROMPT", 10);
        game.Seconds(3);
        Assert.Equal("DIALOG_PROMPT", View);
        CoreServices.Set<IHardwareService>(new FakeDisk());
        game.Until(() => IsVideoOf("INTRO"), 5);
    }
}
