using Engine;
using TrophySystem;
using VelMora.Extensions;
using Vorel.Achievements;
using Vorel.Cameras;
using Vorel.Flow;
using Vorel.VorelNetwork.Hub.Button;

namespace Velmora.Tests.Game.Earned;

public sealed class OwedTests
{
    /// Who has won everything finds it standing there: in a game from before there was a list, and in one that notes what nobody knows.
    [Theory, InlineData(""), InlineData("Feast:NOBODY=0 Medal:LILY Growth=9 Comet=1")]
    public void Saved_games_of_other_versions_open_soundly(string owed)
    {
        using var play = new Play();
        Moments.All["menu"].Reach(play);
        foreach (var horse in eCharacterId.ALL)
        {
            foreach (var flower in CustomAchievementManager.Instance.GetAllAchievementsForCharacter(horse)) flower.IsCompleted = true;
            if (StoreExtensions.IsItemLocked(horse)) StoreExtensions.PurchaseCharacterWithEmbers(horse);
        }
        List<Trophy> all = [.. TrophyManager.Instance.GetEarnedTrophies(true), .. TrophyManager.Instance.GetEarnedTrophies(false)];
        foreach (var it in all) it.IsEarned = it.IsRevealed = it.IsCollected = true;
        CustomSaveManager.Instance.Owed = owed;
        play.Restart(isKilled: false);
        play.Until<View>();
        Assert.Contains(play.FindWayHome(), (string?[])[null, "never comes: Feast:NOBODY=0 Comet=1"]);
        Assert.All(((MainMenuView)Play.Top!).m_ScrollItemController.Horses, it => Assert.Equal(StableAssetController.GOLD_MEDAL_SPRITE_NAME, it.m_AssetController!.m_Medal!.CurrentSprite));
        play.Go("GO_TO_TROPHY_MENU", "TROPHY_MENU");
        Assert.True(((TrophyMenuView)Play.Top!).m_Shelf!.Node.ActiveInTree);                // all the medals, below the cup
        Assert.DoesNotContain(Assert.Single(Node.Everywhere<FinalVorelTrophy>()).m_Fireworks, it => it.IsPlaying);
        Assert.Empty(play.Errors);
    }

    [Fact]
    public void No_flower_opens_below_the_shelf()
    {
        using var play = new Play();
        Moments.All["won: the show"].Reach(play);
        play.Game.Until(() => VorelNetworkHubButtonManager.Current?.IsVorelNetworkHubButtonVisible() == true, 60);
        var corner = CameraManager.Instance.GUICamera!.ToScreen(Node.Everywhere<VorelNetworkHubButton>().Single().m_Button!.Node.Position);
        play.Game.Tap(corner.X, corner.Y);
        play.Wait(3);
        Assert.Equal("RIDE_END", Play.Top?.Key);
        play.Game.Press(Keys.Escape);
        play.Until<BudBloomView>();
        Assert.Empty(play.Errors);
    }
}
