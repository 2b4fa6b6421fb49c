using Engine;
using Velmora.Stage;
using Vorel.Videos;

namespace Velmora.Tests.Pictures.Interface;

public sealed class FilmTests
{
    [Theory]
    [InlineData(VideoScreen.Splash, 3, 5)]
    [InlineData(VideoScreen.BriefSplash, 1.5f, 2.5f)]
    [InlineData(VideoScreen.Intro, 20, 25)]
    public void The_films_at_the_start_run_to_their_end_and_leave_the_light_as_it_was(string path, float atLeast, float atMost)
    {
        using var game = Headless.Start(options => options.Stage = StageModule.Of(typeof(Ui).Assembly));
        var film = Resources.Load<VideoResource>(path)!;
        Assert.All(game.Errors, it => Assert.Contains("INTRO_", it));              // nobody has chosen a language for its voices
        Assert.InRange(film.Clip!.Length, atLeast, atMost);
        Assert.True(film.IsSkippable);
        var before = (Surroundings.Sun, Surroundings.Fog, Surroundings.Key);
        var player = new Node("Cinema").Add<VorelVideoPlayer>();
        player.Enabled = false;
        player._player = player.Node.Add<VideoPlayer>();
        player.Enabled = true;
        bool isOver = false;
        player.PlaybackCompleted += _ => isOver = true;
        player.Play(film);
        game.Until(() => isOver, film.Clip.Length + 1);
        player.Stop();
        game.Frame(2);
        Assert.Equal(before, (Surroundings.Sun, Surroundings.Fog, Surroundings.Key));
        Assert.Equal(1, film.ViewCount);
    }
}
