using Engine;
using TrophySystem;
using VelMora.Extensions;
using Vorel.Achievements;
using Vorel.Cameras;
using Vorel.Flow;
using Vorel.TouchInput;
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

    /// A gate that is closed at once breaks it off; then it begins anew, and what is left of the first time must not end it.
    [Fact]
    public void A_flower_that_begins_anew_opens_to_its_end()
    {
        using var play = new Play();
        Moments.Onces["flower at home"].Reach(play);
        play.Wait(1);
        var parents = Play.Buttons().Single(it => it.Name == "SettingsButton").At;
        play.Game.Tap(parents.X, parents.Y);
        play.Game.Until(() => Play.Top is not MainMenuView && !Play.Flow.IsBusy, 10);
        play.Wait(0.7f);
        play.Game.Press(Keys.Escape);
        play.Game.Until(() => !Owed.Is(eMoment.Flower, eCharacterId.LILY), 20);
        for (int i = 0; i < 30; i++)
        {
            play.Game.Frame();
            Assert.DoesNotContain(Node.Everywhere<ProgressionVineRenderer>(), it => it.m_Camera is { Enabled: true });
        }
    }

    [Fact]
    public void A_new_horse_comes_out_only_once_though_the_shelf_was_open()
    {
        using var play = new Play();
        Moments.All["feast for a horse"].Reach(play);
        var feast = Node.Everywhere<LockableCarouselScrollDataItem>().Single(it => it.CharacterId == eCharacterId.MINT).m_Feast!;
        bool IsOpening() => !feast.m_Lock.Active && MathF.Abs(feast.m_Door.LocalAngles.Y) > 60;
        play.Game.Until(IsOpening, 10);
        var corner = CameraManager.Instance.GUICamera!.ToScreen(Node.Everywhere<VorelNetworkHubButton>().Single().m_Button!.Node.Position);
        play.Game.Tap(corner.X, corner.Y);
        play.Game.Until(() => TouchManager.Instance.IsFeltByNobody, 5);
        play.Game.Frame(2);
        play.Game.Press(Keys.Escape);
        play.Game.Until(() => feast.m_Lock.Active, 2);
        play.Game.Until(IsOpening, 10);
        play.Game.Until(() => !Owed.Is(eMoment.Door, eCharacterId.MINT) || feast.m_Lock.Active, 10);
        Assert.False(feast.m_Lock.Active, "the lock is back while the horse comes out");
    }

    [Fact]
    public void A_new_horse_that_was_taken_for_a_ride_at_once_has_no_lock_again()
    {
        using var play = new Play();
        Moments.All["feast for a horse"].Reach(play);
        LockableCarouselScrollDataItem Horse() => Node.Everywhere<LockableCarouselScrollDataItem>().Single(it => it.CharacterId == eCharacterId.MINT);
        play.Game.Until(() => Horse().CanPlay, 10);
        Horse().m_StartGameButton.OnButtonFire();
        play.Until<StableView>(1);
        play.Go("GO_TO_MAIN_MENU", "MAIN_MENU");
        Assert.False(Horse().m_LockVisual!.Active);
        Assert.True(Horse().Behaviour!.Node.ActiveInTree);
    }
}
