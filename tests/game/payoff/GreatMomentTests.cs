using Engine;
using TrophySystem;
using VelMora.Extensions;
using Vorel.Achievements;
using Vorel.Audio.Voiceovers;
using Vorel.Flow;

namespace Velmora.Tests.Game;

/// What a child plays for is first seen and heard. Then a voice comments on it, and the music goes on.
public sealed class GreatMomentTests
{
    const int Second = 100;                                         // in blocks of the mixer

    /// Records the level of each bus in each block.
    sealed class BusRecorder
    {
        readonly List<float[]> blocks = [];

        public BusRecorder() => AudioOutput.OnBusesMixed = tracks => blocks.Add([.. tracks.Select(track =>
        {
            double sum = 0;
            foreach (float it in track) sum += it * it;
            return (float)Math.Sqrt(sum / track.Length);
        })]);

        public int Now => blocks.Count;

        public float Level(Bus bus, int from, int to) => MathF.Sqrt(blocks[from..Math.Min(to, Now)].Average(it => it[(int)bus] * it[(int)bus]));

        public int FirstSound(Bus bus, int from) => blocks.FindIndex(from, it => it[(int)bus] > 0.01f);

        /// Returns the longest time without music or speech, in seconds.
        public float LongestSilence(int from)
        {
            int longest = 0, run = 0;
            for (int i = from; i < Now; i++)
            {
                run = blocks[i][(int)Bus.Music] < 0.004f && blocks[i][(int)Bus.Voice] < 0.004f ? run + 1 : 0;
                longest = Math.Max(longest, run);
            }
            return longest / (float)Second;
        }
    }

    static BudBloomView Bloom(RideFixture fixture, eCharacterId horse, bool isLast)
    {
        var achievements = CustomAchievementManager.Instance;
        foreach (var other in eCharacterId.ALL)
            while (isLast && other != horse && achievements.FindNextIncompleteAchievement(other) is { } flower) flower.IsCompleted = true;
        var ride = RideDefinition.CreateRide(horse, new(horse), null, true, false, true, false);
        ride.Achievement!.IsCompleted = true;
        PendingMoments.AddFlower(horse);
        PayoffController.StartPayoff(PayoffController.ePayoffType.STORY_MODE_SUCCESS_PAYOFF, ride, eBiomeId.DESERT, 0, 0, null, null, null, null,
            eStoryModeSuccessPayoffStateId.LOAD_TREETOP_STATE);
        fixture.Game.Until(() => FlowManager.Instance.CurrentView is BudBloomView { Branch: not null }, 20);
        return (BudBloomView)FlowManager.Instance.CurrentView!;
    }

    [Theory]
    [InlineData(1, false, "FLOWER_AWARDED"), InlineData(11, false, "COMPLETED_BRANCH"), InlineData(11, true, "OUTRO_1")]
    public void The_flower_opens_before_the_voice_starts_and_the_music_never_stops(int before, bool isLast, string linePrefix)
    {
        using var fixture = RideFixture.In(eBiomeId.DESERT, 2);
        var achievements = CustomAchievementManager.Instance;
        for (int i = 0; i < before; i++) achievements.FindNextIncompleteAchievement(eCharacterId.LILY)!.IsCompleted = true;
        List<string> said = [];
        VoiceoverManager.VoiceoverStarted += line => said.Add(line.Resource?.AudioClip?.Name ?? "");
        var page = Bloom(fixture, eCharacterId.LILY, isLast);
        var recorder = new BusRecorder();
        fixture.Game.Until(() => page.Branch!.m_BundleTransforms[before] is { Active: true, LocalScale.X: >= 1 }, 20);
        int openedAt = recorder.Now;
        fixture.Game.Until(() => said.Any(it => it.StartsWith(linePrefix, StringComparison.Ordinal)), 60);
        fixture.Game.Seconds(isLast ? 14 : 18);

        int spokenAt = recorder.FirstSound(Bus.Voice, 0);
        Assert.InRange(spokenAt - openedAt, Second, 30 * Second);
        Assert.InRange(recorder.Level(Bus.Music, openedAt - 2 * Second, openedAt + Second), 0.04f, 0.3f);    // menu music is at -24 dB
        Assert.InRange(recorder.Level(Bus.Effects, openedAt - 2 * Second, openedAt + Second), 0.04f, 0.3f);
        Assert.InRange(recorder.LongestSilence(0), 0, 1.2f);
        if (before == 11) Assert.InRange(recorder.Level(Bus.Music, spokenAt - 5 * Second, spokenAt - 2 * Second), 0.06f, 0.4f);  // its fanfare
        if (!isLast) return;
        for (int i = 3; i < 10; i++) Assert.InRange(recorder.Level(Bus.Effects, spokenAt - i * Second, spokenAt - (i - 1) * Second), 0.02f, 0.4f);  // fireworks
    }

    /// A dialog has opened meanwhile, and nobody closes it for a while.
    [Fact]
    public void The_home_button_appears_after_the_last_celebration_even_behind_a_dialog()
    {
        using var fixture = RideFixture.In(eBiomeId.DESERT, 2);
        while (CustomAchievementManager.Instance.GetNbRewardsEarned(eCharacterId.LILY) < 11) CustomAchievementManager.Instance.FindNextIncompleteAchievement(eCharacterId.LILY)!.IsCompleted = true;
        Bloom(fixture, eCharacterId.LILY, true);
        fixture.Game.Until(() => FlowManager.Instance.CurrentView is TreetopView it && it.m_FinalPayoffParticles[0].IsPlaying, 30);
        var tree = (TreetopView)FlowManager.Instance.CurrentView!;
        fixture.Game.Until(() => FlowManager.Instance.TriggerAction("GO_TO_AGE_GATE"), 10);
        fixture.Game.Until(() => !PendingMoments.Contains(eMoment.Finale, eCharacterId.LILY), 60);
        fixture.Game.Press(Keys.Escape);
        fixture.Game.Until(() => tree.CanLeave, 10);
    }

    /// While the fairy flies around the stable, somebody turns the carousel. The medal must still turn to gold before the child's eyes.
    [Fact]
    public void A_swipe_does_not_take_the_medal_away()
    {
        using var fixture = RideFixture.In(eBiomeId.DESERT, 2);
        CarouselItemManager.LastSelectedCharacter = eCharacterId.LILY;
        var achievements = CustomAchievementManager.Instance;
        for (int i = 0; i < 11; i++) achievements.FindNextIncompleteAchievement(eCharacterId.LILY)!.IsCompleted = true;
        Bloom(fixture, eCharacterId.LILY, false);
        fixture.Game.Until(() => FlowManager.Instance is { IsBusy: false, CurrentView: MainMenuView }, 60);
        var carousel = ((MainMenuView)FlowManager.Instance.CurrentView!).m_ScrollItemController;
        var medal = carousel.Horses.Single(it => it.CharacterId == eCharacterId.LILY).m_AssetController!.m_Medal!;
        fixture.Game.Seconds(4);
        carousel.ScrollToNext();
        fixture.Game.Until(() => medal.CurrentSprite == StableAssetController.GOLD_MEDAL_SPRITE_NAME, 20);
        fixture.Game.Seconds(1);
        Assert.Equal("Lily", carousel.GetSelectedComponent()!.ItemID);
    }

    [Fact]
    public void A_bought_horse_gets_its_whole_fanfare_before_its_name_is_spoken()
    {
        using var fixture = MenuFixture.AtCarousel();
        CustomSaveManager.Instance.HasViewedStable = true;
        EmberManager.Instance.SetTotalEmbers(9000);
        fixture.Game.Seconds(4);
        ((MainMenuView)MenuFixture.Flow.CurrentView!).ShowHorse(eCharacterId.MINT);
        fixture.Arrive("STORE_POPUP");
        fixture.Game.Seconds(1);
        var recorder = new BusRecorder();
        fixture.Tap(((StoreView)MenuFixture.Flow.CurrentView!).m_StoreEmberButton.EmberButton.Node);
        fixture.Game.Until(() => !StoreExtensions.IsItemLocked(eCharacterId.MINT), 10);
        int boughtAt = recorder.Now;
        fixture.Game.Seconds(9);
        int spokenAt = recorder.FirstSound(Bus.Voice, boughtAt + Second / 2);
        Assert.InRange(spokenAt - boughtAt, 4.5f * Second, 8 * Second);
        Assert.InRange(recorder.Level(Bus.Music, boughtAt + Second, boughtAt + 4 * Second), 0.06f, 0.4f);
    }

    [Fact]
    public void The_great_cup_has_its_fanfare_and_fireworks()
    {
        using var fixture = MenuFixture.AtCarousel();
        Trophy[] all = [.. TrophyManager.Instance.GetEarnedTrophies(true), .. TrophyManager.Instance.GetEarnedTrophies(false)];
        foreach (var it in all) it.IsEarned = it.IsRevealed = it.IsCollected = true;
        PendingMoments.Add(eMoment.Cup);
        fixture.Game.Seconds(4);
        fixture.Go("GO_TO_TROPHY_MENU", "TROPHY_MENU");
        var recorder = new BusRecorder();
        fixture.Game.Seconds(6);
        Assert.InRange(recorder.Level(Bus.Music, Second, 4 * Second), 0.06f, 0.4f);
        Assert.InRange(recorder.Level(Bus.Effects, Second, 5 * Second), 0.02f, 0.4f);
        Assert.False(PendingMoments.Contains(eMoment.Cup));
    }

    /// A trophy was won, as on every first ride. A player who turns the carousel at once is not shown how to.
    [Theory]
    [InlineData(false), InlineData(true)]
    public void On_the_first_visit_every_horse_speaks_and_a_hint_shows_that_there_are_more(bool isQuick)
    {
        using var fixture = RideFixture.First(2);
        fixture.Gallop(5);
        fixture.Context.SetCurrentState(ePlayerStateId.SUCCESSFULRUN_STATE);
        List<string> said = [];
        VoiceoverManager.VoiceoverStarted += line =>
        {
            if (line.AudioSource?.Sound == line.Resource?.AudioClip) said.Add(line.Resource!.Name);
        };
        fixture.Game.Until(() => !PayoffController.IsInPayoff && FlowManager.Instance is { IsBusy: false, CurrentView: MainMenuView }, 160);
        var menu = (MainMenuView)FlowManager.Instance.CurrentView!;
        Assert.True(menu.HasTrophyHint);
        if (isQuick) menu.m_ScrollItemController.ScrollToNext();
        fixture.Game.Seconds(20);
        Assert.False(menu.HasTrophyHint);
        menu.m_ScrollItemController.ScrollToNext();
        fixture.Game.Seconds(12);
        string[] expected = ["FTUX_17_ACHIEVEMENTS", "SELECT_HORSE_SWIPE", "LILY_BIO"];               // the trophy first
        Assert.Equal(expected[..(isQuick ? 1 : 3)], said.Where(expected.Contains));
        Assert.Contains(said, line => line.StartsWith("CHARACTER_NAME_", StringComparison.Ordinal) && line != "CHARACTER_NAME_LILY");
        Assert.Contains(said, line => line.EndsWith("_BIO", StringComparison.Ordinal) && line != "LILY_BIO");
    }
}
