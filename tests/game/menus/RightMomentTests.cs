using System.Numerics;
using Engine;
using Velmora.Tests.Game.Earned;
using Vorel.Achievements;
using Vorel.Audio;

namespace Velmora.Tests.Game;

/// Nothing is offered or said where it makes no sense.
public class RightMomentTests
{
    [Fact]
    public void No_video_ad_is_offered_for_a_handful_of_embers()
    {
        using var session = new PlaySession();
        Moments.All["too little to double"].Reach(session);
        Assert.IsType<RideEndView>(PlaySession.Top);
    }

    /// The clock is first queried at the tree itself, and the lock was set before that.
    [Fact]
    public void The_first_visit_to_the_tree_shows_no_daily_reward()
    {
        using var session = new PlaySession();
        Moments.All["menu"].Reach(session);
        CustomSaveManager.Instance.HasReceivedInternetTime = false;
        CustomSaveManager.Instance.NextDailyRewardTime = Time.Utc.AddMinutes(-5);
        session.Game.Until(() => PlaySession.Flow.TriggerAction("GO_TO_TREETOP_BONUS"), 30);
        session.Until<TreetopView>();
        session.Wait(6);
        Assert.Equal("TREETOP", PlaySession.Top?.Key);
    }

    /// Its ad is still loading when the page opens.
    [Fact]
    public void The_second_daily_reward_can_be_requested_before_its_ad_has_loaded()
    {
        using var session = new PlaySession();
        Moments.All["video for a present"].Reach(session);
        Assert.True(Assert.IsType<DailyBonusPopupView>(PlaySession.Top).IsAdRequested);
    }

    /// The player has left the celebration. The great tree must not be shown twice, with clouds in between.
    [Fact]
    public void A_pending_flower_opens_at_once()
    {
        using var session = new PlaySession();
        Moments.All["menu"].Reach(session);
        CustomAchievementManager.Instance.FindNextIncompleteAchievement(eCharacterId.LILY)!.IsCompleted = true;
        PendingMoments.Add(eMoment.Feast, eCharacterId.LILY);
        session.Go("GO_TO_TROPHY_MENU", "TROPHY_MENU");
        session.Game.Until(() => PlaySession.Flow.TriggerAction("GO_TO_MAIN_MENU"), 30);
        session.Game.Until(() => PlaySession.Flow.IsViewOnTheStack("TREETOP"), 30);
        session.Wait(1);
        Assert.IsType<BudBloomView>(PlaySession.Top);
    }

    /// The player visited the parents' page while a flower was opening.
    [Fact]
    public void The_first_trophy_waits_until_every_prize_has_been_shown()
    {
        using var session = new PlaySession();
        Moments.OneTime["great ride"].Reach(session);
        session.Until<MainMenuView>(1.5f);
        session.Do("parents");
        session.Game.Until(() => AudioManager.Instance.NarratorAudioSource is { IsPlaying: true, Sound.Name: "FTUX_17_ACHIEVEMENTS" }, 60);
        Assert.Equal("", CustomSaveManager.Instance.PendingMoments);
    }

    [Fact]
    public void A_story_stops_when_its_horse_leaves_and_restarts_when_it_returns()
    {
        using var session = new PlaySession();
        Moments.All["menu"].Reach(session);
        bool Tells() => AudioManager.Instance.NarratorAudioSource is { IsPlaying: true, Sound.Name: "MINT_BIO" };
        session.Game.Press(Keys.Right);
        session.Game.Until(Tells, 30);
        session.Wait(0.5f);
        session.Game.Press(Keys.Right);
        session.Wait(1);
        Assert.False(Tells());
        session.Wait(7);
        session.Game.Press(Keys.Left);
        session.Game.Until(Tells, 30);
    }

    /// Small hands go quickly from one portrait to the next.
    [Fact]
    public void Each_horse_at_the_tree_says_its_name_at_once()
    {
        using var session = new PlaySession();
        Moments.All["tree"].Reach(session);
        session.Wait(2);
        foreach (var (spot, name) in ((string, string)[])[("Spot0", "LILY"), ("Spot1", "CRIMSON"), ("Spot2", "MAPLE")])
        {
            var position = PlaySession.Buttons().Single(it => it.Name == spot).At;
            session.Game.Tap(position.X, position.Y);
            session.Wait(0.35f);
            Assert.Equal("CHARACTER_NAME_" + name, AudioManager.Instance.NarratorAudioSource is { IsPlaying: true, Sound: { } line } ? line.Name : "");
        }
    }

    /// The tree grows, and its branches with it.
    [Fact]
    public void The_lights_of_a_full_branch_run_along_its_flowers()
    {
        using var session = new PlaySession();
        Moments.All["tree"].Reach(session);
        var tree = ((TreetopView)PlaySession.Top!).TreetopController;
        foreach (var branch in tree.VFXController.m_BranchCompleteVFX!.m_BranchFXs)
        {
            var path = branch.TrailFXs[0].m_Paths[0];
            path.PreCalculatePoints();
            foreach (Vector3 flower in tree.CharacterTreeComponents[branch.m_CharacterId].Values.Select(it => it.FlowerPosition))
                Assert.InRange(path.PathWorldPoints.Min(it => (new Vector2(it.X, it.Y) - new Vector2(flower.X, flower.Y)).Length()), 0, 0.6f);
        }
    }

    [Fact]
    public void The_fairy_who_asks_to_be_tapped_stays_while_she_speaks()
    {
        using var session = new PlaySession();
        Moments.All["tree"].Reach(session);
        var fairy = (TreetopFairyGuideBehaviour)((TreetopView)PlaySession.Top!).m_FairyGuide!;
        bool Asks() => AudioManager.Instance.NarratorAudioSource is { IsPlaying: true, Sound.Name: "TREE_EXIT" };
        session.Game.Until(Asks, 40);
        Vector3 position = fairy.CurrentFairyPosition;
        float farthest = 0;
        while (Asks())
        {
            farthest = MathF.Max(farthest, Vector3.Distance(position, fairy.CurrentFairyPosition));
            session.Game.Frame();
        }
        Assert.InRange(farthest, 0, 40);
    }
}
