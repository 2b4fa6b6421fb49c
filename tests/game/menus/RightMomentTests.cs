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
    public void A_film_for_a_handful_of_embers_is_not_offered()
    {
        using var play = new Play();
        Moments.All["too little to double"].Reach(play);
        Assert.IsType<RideEndView>(Play.Top);
    }

    /// The clock was first asked at the tree itself: the lock had been set before.
    [Fact]
    public void The_first_look_at_the_tree_finds_no_present()
    {
        using var play = new Play();
        Moments.All["menu"].Reach(play);
        CustomSaveManager.Instance.HasReceivedInternetTime = false;
        CustomSaveManager.Instance.NextDailyRewardTime = Time.Utc.AddMinutes(-5);
        play.Game.Until(() => Play.Flow.TriggerAction("GO_TO_TREETOP_BONUS"), 30);
        play.Until<TreetopView>();
        play.Wait(6);
        Assert.Equal("TREETOP", Play.Top?.Key);
    }

    /// Its film is still being fetched when the page opens.
    [Fact]
    public void The_second_present_is_there_and_its_film_can_be_asked_for()
    {
        using var play = new Play();
        Moments.All["film for a present"].Reach(play);
        Assert.True(Assert.IsType<DailyBonusPopupView>(Play.Top).IsFilmAsked);
    }

    /// Somebody left the feast. The great tree is not shown twice, with clouds between.
    [Fact]
    public void A_flower_that_waited_opens_at_once()
    {
        using var play = new Play();
        Moments.All["menu"].Reach(play);
        CustomAchievementManager.Instance.FindNextIncompleteAchievement(eCharacterId.LILY)!.IsCompleted = true;
        Owed.Note(eMoment.Feast, eCharacterId.LILY);
        play.Go("GO_TO_TROPHY_MENU", "TROPHY_MENU");
        play.Game.Until(() => Play.Flow.TriggerAction("GO_TO_MAIN_MENU"), 30);
        play.Game.Until(() => Play.Flow.IsViewOnTheStack("TREETOP"), 30);
        play.Wait(1);
        Assert.IsType<BudBloomView>(Play.Top);
    }

    /// Somebody looked at the page for parents while a flower opened.
    [Fact]
    public void The_first_trophy_waits_until_all_that_was_won_is_seen()
    {
        using var play = new Play();
        Moments.Onces["great ride"].Reach(play);
        play.Until<MainMenuView>(1.5f);
        play.Do("parents");
        play.Game.Until(() => AudioManager.Instance.NarratorAudioSource is { IsPlaying: true, Sound.Name: "FTUX_17_ACHIEVEMENTS" }, 60);
        Assert.Equal("", CustomSaveManager.Instance.Owed);
    }

    [Fact]
    public void A_story_ends_with_the_horse_that_tells_it_and_is_told_again()
    {
        using var play = new Play();
        Moments.All["menu"].Reach(play);
        bool Tells() => AudioManager.Instance.NarratorAudioSource is { IsPlaying: true, Sound.Name: "MINT_BIO" };
        play.Game.Press(Keys.Right);
        play.Game.Until(Tells, 30);
        play.Wait(0.5f);
        play.Game.Press(Keys.Right);
        play.Wait(1);
        Assert.False(Tells());
        play.Wait(7);
        play.Game.Press(Keys.Left);
        play.Game.Until(Tells, 30);
    }

    /// Small hands go from face to face.
    [Fact]
    public void Each_horse_at_the_tree_says_its_name_at_once()
    {
        using var play = new Play();
        Moments.All["tree"].Reach(play);
        play.Wait(2);
        foreach (var (spot, name) in ((string, string)[])[("Spot0", "LILY"), ("Spot1", "CRIMSON"), ("Spot2", "MAPLE")])
        {
            var at = Play.Buttons().Single(it => it.Name == spot).At;
            play.Game.Tap(at.X, at.Y);
            play.Wait(0.35f);
            Assert.Equal("CHARACTER_NAME_" + name, AudioManager.Instance.NarratorAudioSource is { IsPlaying: true, Sound: { } line } ? line.Name : "");
        }
    }

    [Fact]
    public void The_fairy_who_asks_to_be_tapped_stays_while_she_speaks()
    {
        using var play = new Play();
        Moments.All["tree"].Reach(play);
        var fairy = (TreetopFairyGuideBehaviour)((TreetopView)Play.Top!).m_FairyGuide!;
        bool Asks() => AudioManager.Instance.NarratorAudioSource is { IsPlaying: true, Sound.Name: "TREE_EXIT" };
        play.Game.Until(Asks, 40);
        Vector3 place = fairy.CurrentFairyPosition;
        float farthest = 0;
        while (Asks())
        {
            farthest = MathF.Max(farthest, Vector3.Distance(place, fairy.CurrentFairyPosition));
            play.Game.Frame();
        }
        Assert.InRange(farthest, 0, 40);
    }
}
