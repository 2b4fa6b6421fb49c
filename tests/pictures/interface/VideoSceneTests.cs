using Engine;
using Velmora.Stage;
using Vorel.Videos;

namespace Velmora.Tests.Pictures.Interface;

public sealed class VideoSceneTests
{
    [Theory]
    [InlineData(VideoScreen.Splash, 3, 5)]
    [InlineData(VideoScreen.BriefSplash, 1.5f, 2.5f)]
    [InlineData(VideoScreen.Intro, 20, 25)]
    public void The_opening_videos_play_to_their_end_and_restore_the_lighting(string path, float atLeast, float atMost)
    {
        using var game = Headless.Start(options => options.Stage = StageModule.Of(typeof(Ui).Assembly));
        var resource = Resources.Load<VideoResource>(path)!;
        Assert.All(game.Errors, it => Assert.Contains("INTRO_", it));              // its voices are missing, as no language is set
        Assert.InRange(resource.Clip!.Length, atLeast, atMost);
        Assert.True(resource.IsSkippable);
        var before = (SceneEnvironment.SunDirection, SceneEnvironment.HasFog, SceneEnvironment.SunLight);
        var player = new Node("Cinema").Add<VorelVideoPlayer>();
        player.Enabled = false;
        player._player = player.Node.Add<VideoPlayer>();
        player.Enabled = true;
        bool isOver = false;
        player.PlaybackCompleted += _ => isOver = true;
        player.Play(resource);
        game.Until(() => isOver, resource.Clip.Length + 1);
        player.Stop();
        game.Frame(2);
        Assert.Equal(before, (SceneEnvironment.SunDirection, SceneEnvironment.HasFog, SceneEnvironment.SunLight));
        Assert.Equal(1, resource.ViewCount);
    }
}
