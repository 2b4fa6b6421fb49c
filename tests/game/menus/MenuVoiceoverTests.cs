using Vorel.Audio.Voiceovers;
using Vorel.Flow;

namespace Velmora.Tests.Game;

public class MenuVoiceoverTests
{
    /// On a wide screen, the fairy has farther to fly.
    [Theory]
    [InlineData(1024, 768), InlineData(1280, 720)]
    public void Players_hear_that_there_are_more_horses_before_any_story(int width, int height)
    {
        using var game = WholeGame.Start(options => (options.Width, options.Height, options.Seed) = (width, height, 2));
        game.Until(() => FlowManager.Current?.CurrentView != null, 60);
        game.Until(() => FlowManager.Instance.CurrentView is GameSceneView || FlowManager.Instance.TriggerAction("GO_TO_GAME_SCENE"), 60);
        game.Until(() => FlowManager.Instance is { IsBusy: false, CurrentView: GameSceneView } && FrameUpdateVariables.Speed >= 5, 60);
        ((GameSceneView)FlowManager.Instance.CurrentView!).PlayerContext.SetCurrentState(ePlayerStateId.SUCCESSFULRUN_STATE);
        game.Until(() => !PayoffController.IsInPayoff && FlowManager.Instance is { IsBusy: false, CurrentView: MainMenuView }, 160);
        List<string> said = [];
        VoiceoverManager.VoiceoverStarted += line => said.Add(line.Resource!.Name);
        game.Seconds(25);
        Assert.Equal(["SELECT_HORSE_SWIPE", "LILY_BIO"], said.Where(it => it is "SELECT_HORSE_SWIPE" or "LILY_BIO"));
    }

    [Fact]
    public void Leaving_the_landing_page_stops_its_voice()
    {
        using var game = WholeGame.Start();
        game.Until(() => FlowManager.Current is { IsBusy: false, CurrentView: LandingPageView }, 60);
        game.Until(() => VoiceoverManager.Instance.IsPlaying, 30);
        FlowManager.Instance.TriggerAction("NEXT_ACTION");
        game.Until(() => FlowManager.Instance.CurrentView is not LandingPageView, 5);
        Assert.False(VoiceoverManager.Instance.IsPlaying);
    }
}
