using Engine;
using TrophySystem;
using VelMora.Extensions;
using Vorel.Achievements;
using Vorel.Cameras;
using Vorel.Flow;
using Vorel.TouchInput;
using Vorel.VorelNetwork.Hub.Button;

namespace Velmora.Tests.Game.Earned;

public sealed class PendingMomentsTests
{
    /// A player who has won everything must find it all in place, even if the saved game has no list of pending moments, or unknown ones.
    [Theory, InlineData(""), InlineData("Feast:NOBODY=0 Medal:LILY Growth=9 Comet=1")]
    public void Saved_games_of_other_versions_can_be_loaded(string savedMoments)
    {
        using var session = new PlaySession();
        Moments.All["menu"].Reach(session);
        foreach (var horse in eCharacterId.ALL)
        {
            foreach (var flower in CustomAchievementManager.Instance.GetAllAchievementsForCharacter(horse)) flower.IsCompleted = true;
            if (StoreExtensions.IsItemLocked(horse)) StoreExtensions.PurchaseCharacterWithEmbers(horse);
        }
        List<Trophy> all = [.. TrophyManager.Instance.GetEarnedTrophies(true), .. TrophyManager.Instance.GetEarnedTrophies(false)];
        foreach (var it in all) it.IsEarned = it.IsRevealed = it.IsCollected = true;
        CustomSaveManager.Instance.PendingMoments = savedMoments;
        session.Restart(isKilled: false);
        session.Until<View>();
        Assert.Contains(session.GoHome(), (string?[])[null, "never comes: Feast:NOBODY=0 Comet=1"]);
        Assert.All(((MainMenuView)PlaySession.Top!).m_ScrollItemController.Horses, it => Assert.Equal(StableAssetController.GOLD_MEDAL_SPRITE_NAME, it.m_AssetController!.m_Medal!.CurrentSprite));
        session.Go("GO_TO_TROPHY_MENU", "TROPHY_MENU");
        Assert.True(((TrophyMenuView)PlaySession.Top!).m_Shelf!.Node.ActiveInTree);         // all medals, below the cup
        Assert.DoesNotContain(Assert.Single(Node.FindEverywhere<FinalVorelTrophy>()).m_Fireworks, it => it.IsPlaying);
        Assert.Empty(session.Errors);
    }

    /// Some children are always called away right after a ride.
    [Theory, InlineData("flower flies home"), InlineData("record lost")]
    public void A_locked_horse_is_offered_even_if_the_window_is_closed_after_each_ride(string moment)
    {
        using var session = new PlaySession();
        Moments.All[moment].Reach(session);
        CustomSaveManager.Instance.CharacterUpsellCount = 4;
        session.Restart(isKilled: false);
        session.Go("GO_TO_MAIN_MENU", "MAIN_MENU");
        session.Until<StoreView>();
        Assert.Empty(SeenRecorder.StillPending);
    }

    [Fact]
    public void The_daily_present_comes_by_itself_after_all_else_that_was_due()
    {
        using var session = new PlaySession();
        Moments.OneTime["tree will grow"].Reach(session);
        CustomSaveManager.Instance.NextDailyRewardTime = Time.Utc.AddHours(-1);
        CustomSaveManager.Instance.CharacterUpsellCount = 4;
        session.Restart(isKilled: false);
        session.Until<LandingPageView>(1);
        var play = PlaySession.Buttons().Single(it => it.Name == "PlayButton").At;
        session.Game.Tap(play.X, play.Y);
        session.Game.Until(() => PlaySession.Top is StoreView, 120);
        PlaySession.Flow.TriggerAction("CLOSE");
        session.Game.Until(() => PlaySession.Top is DailyBonusPopupView, 60);
        Assert.Empty(SeenRecorder.StillPending);
    }

    [Fact]
    public void No_flower_opens_below_the_cross_promotion_shelf()
    {
        using var session = new PlaySession();
        Moments.All["won: the show"].Reach(session);
        session.Game.Until(() => VorelNetworkHubButtonManager.Current?.IsVorelNetworkHubButtonVisible() == true, 60);
        var hubButton = CameraManager.Instance.GUICamera!.WorldToScreen(Node.FindEverywhere<VorelNetworkHubButton>().Single().m_Button!.Node.Position);
        session.Game.Tap(hubButton.X, hubButton.Y);
        session.Wait(3);
        Assert.Equal("RIDE_END", PlaySession.Top?.Key);
        session.Game.Press(Keys.Escape);
        session.Until<BudBloomView>();
        Assert.Empty(session.Errors);
    }

    /// Opening the parental gate and closing it at once interrupts the flower.
    /// It then starts over, and leftovers of the first attempt must not end it.
    [Fact]
    public void A_flower_that_restarts_opens_completely()
    {
        using var session = new PlaySession();
        Moments.OneTime["flower at home"].Reach(session);
        session.Wait(1);
        var settingsButton = PlaySession.Buttons().Single(it => it.Name == "SettingsButton").At;
        session.Game.Tap(settingsButton.X, settingsButton.Y);
        session.Game.Until(() => PlaySession.Top is not MainMenuView && !PlaySession.Flow.IsBusy, 10);
        session.Wait(0.7f);
        session.Game.Press(Keys.Escape);
        session.Game.Until(() => !PendingMoments.Contains(eMoment.Flower, eCharacterId.LILY), 20);
        for (int i = 0; i < 30; i++)
        {
            session.Game.Frame();
            Assert.DoesNotContain(Node.FindEverywhere<ProgressionVineRenderer>(), it => it.m_Camera is { Enabled: true });
        }
    }

    [Fact]
    public void A_new_horse_comes_out_only_once_even_if_the_cross_promotion_shelf_was_open()
    {
        using var session = new PlaySession();
        Moments.All["feast for a horse"].Reach(session);
        var unlockSequence = Node.FindEverywhere<LockableCarouselScrollDataItem>().Single(it => it.CharacterId == eCharacterId.MINT).m_UnlockSequence!;
        bool IsOpening() => !unlockSequence.m_Lock.Active && MathF.Abs(unlockSequence.m_Door.LocalAngles.Y) > 60;
        session.Game.Until(IsOpening, 10);
        var hubButton = CameraManager.Instance.GUICamera!.WorldToScreen(Node.FindEverywhere<VorelNetworkHubButton>().Single().m_Button!.Node.Position);
        session.Game.Tap(hubButton.X, hubButton.Y);
        session.Game.Until(() => TouchManager.Instance.IsFullyBlocked, 5);
        session.Game.Frame(2);
        session.Game.Press(Keys.Escape);
        session.Game.Until(() => unlockSequence.m_Lock.Active, 2);
        session.Game.Until(IsOpening, 10);
        session.Game.Until(() => !PendingMoments.Contains(eMoment.Door, eCharacterId.MINT) || unlockSequence.m_Lock.Active, 10);
        Assert.False(unlockSequence.m_Lock.Active, "the lock is back while the horse comes out");
    }

    [Fact]
    public void A_new_horse_that_was_ridden_at_once_does_not_get_its_lock_back()
    {
        using var session = new PlaySession();
        Moments.All["feast for a horse"].Reach(session);
        LockableCarouselScrollDataItem Horse() => Node.FindEverywhere<LockableCarouselScrollDataItem>().Single(it => it.CharacterId == eCharacterId.MINT);
        session.Game.Until(() => Horse().CanPlay, 10);
        Horse().m_StartGameButton.OnButtonFire();
        session.Until<StableView>(1);
        session.Go("GO_TO_MAIN_MENU", "MAIN_MENU");
        Assert.False(Horse().m_LockVisual!.Active);
        Assert.True(Horse().Behaviour!.Node.ActiveInTree);
    }
}
