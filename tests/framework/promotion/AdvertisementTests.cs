using Engine;
using Vorel.Advertising;
using Vorel.Configurations;
using Vorel.Ntp;
using Vorel.Saving;
using Result = Vorel.Advertising.AdWrapper.eShowInterstitialResult;

namespace Velmora.Tests.Framework.Promotion;

/// Whoever requests an ad is told the outcome, whatever happens to it.
public sealed class AdvertisementTests
{
    const string AlwaysShown = "'Enabled':true, 'UnpaidFrequency':1, 'PaidFrequency':1, 'Type':'Interstitial'";
    const string TwoLocations = $"{{'Location':'A', 'Id':'a', {AlwaysShown}}}, {{'Location':'B', 'Id':'b', {AlwaysShown}}}";

    static void Show(string location) => AdvertisementHelper.ShowAdvertisement(location, 0, "", false);

    [Fact]
    public void Requests_are_served_one_after_the_other()
    {
        using var fixture = AdvertisementFixture.Open(TwoLocations);
        Show("A");
        Show("B");
        fixture.Game.Seconds(1);
        Assert.Equal("load a, show a of NORTH", AdvertisementFixture.NewEvents);
        Assert.True(AdvertisementHelper.IsAttemptingToShowAd);
        FakeAdHandler.Current!.End();
        fixture.Game.Seconds(1);
        Assert.Equal("success, result, load b, show b of NORTH", AdvertisementFixture.NewEvents);
        FakeAdHandler.Current!.End(isSeen: false);
        fixture.Game.Seconds(1);
        Assert.Equal("failure, result", AdvertisementFixture.NewEvents);
        Assert.False(AdvertisementHelper.IsAttemptingToShowAd);
    }

    [Fact]
    public void If_a_network_has_no_ad_the_next_one_is_tried()
    {
        using var fixture = AdvertisementFixture.Open(TwoLocations, services: "'NORTH','SOUTH'");
        FakeAdHandler.HasNoAds = true;
        Show("A");
        fixture.Game.Seconds(1);
        Assert.Equal("load a, load a, failure, result", AdvertisementFixture.NewEvents);
        Show("NOWHERE");
        fixture.Game.Seconds(1);
        Assert.Equal("failure, result", AdvertisementFixture.NewEvents);
    }

    [Fact]
    public void Under_CYCLE_the_networks_take_turns()
    {
        using var fixture = AdvertisementFixture.Open(TwoLocations, services: "'NORTH','SOUTH'", helperSettings: ", 'PriorityType':'Cycle'");
        List<string> shown = [];
        for (int i = 0; i < 4; i++)
        {
            Show("A");
            fixture.Game.Seconds(1);
            shown.Add(FakeAdHandler.Events.Last().Split(' ')[^1]);
            FakeAdHandler.Current!.End();
            fixture.Game.Seconds(1);
        }
        Assert.Equal(["NORTH", "SOUTH", "NORTH", "SOUTH"], shown);
    }

    [Fact]
    public void An_advertisement_destroyed_with_its_scene_is_reported_as_failed()
    {
        using var fixture = AdvertisementFixture.Open(TwoLocations);
        Show("A");
        fixture.Game.Seconds(1);
        FakeAdHandler.Current!.DestroyNode();
        fixture.Game.Seconds(1);
        Assert.Equal("load a, show a of NORTH, failure, result", AdvertisementFixture.NewEvents);
        Show("B");
        fixture.Game.Seconds(1);
        Assert.Equal("load b, show b of NORTH", AdvertisementFixture.NewEvents);
    }

    [Theory]
    [InlineData(25)]
    [InlineData(-9000)]                                                                   // the clock was a year ahead and has been corrected
    public void Rewards_need_a_completed_advertisement_and_have_a_daily_limit(int hours)
    {
        using var fixture = AdvertisementFixture.Open("{'Location':'A', 'Id':'a', 'Enabled':true, 'UnpaidFrequency':1, 'Type':'Reward', 'MaxAdsPerDay':1}");
        foreach (bool isSeen in (bool[])[false, true])
        {
            AdvertisementHelper.ShowAdvertisement("A", 25, "", false);
            fixture.Game.Seconds(1);
            _ = AdvertisementFixture.NewEvents;
            FakeAdHandler.Current!.End(isSeen);
            fixture.Game.Seconds(1);
            Assert.Equal(isSeen ? "RewardSucces 25, success, result" : "RewardFailed 25, failure, result", AdvertisementFixture.NewEvents);
        }
        Assert.False(AdvertisementHelper.CanShowAdvertisement("A", false));
        Assert.Equal(Result.MAX_ADS_SHOWN_TODAY, fixture.NorthNetwork.CanShowInterstitial("A", "", 1, false));
        ValidatedTime.UtcTime += TimeSpan.FromHours(hours);
        Assert.True(AdvertisementHelper.CanShowAdvertisement("A", false));
    }

    [Theory]
    [InlineData("", "", 1, Result.SUCCESS)]
    [InlineData("'UnpaidFrequency':3", "", 4, Result.FREQUENCY_CHECK_FAILED)]
    [InlineData("'UnpaidFrequency':3", "", 6, Result.SUCCESS)]
    [InlineData("'UnpaidFrequency':0", "", 6, Result.FREQUENCY_CHECK_FAILED)]
    [InlineData("'Enabled':false", "", 1, Result.NO_ADS_IN_LOCATION_ENABLED)]
    [InlineData("'LocationPrefix':'Night'", "Day", 1, Result.LOCATION_PREFIX_UNDEFINED)]
    [InlineData("'LocationPrefix':'Night'", "Night", 1, Result.SUCCESS)]
    [InlineData("'RequiredKeys':{'rides':3}", "", 1, Result.SUCCESS)]
    [InlineData("'RequiredKeys':{'rides':4}", "", 1, Result.REQUIRED_KEY_CHECK_FAILED)]
    [InlineData("'RequiredKeys':{'never':0}", "", 1, Result.REQUIRED_KEY_CHECK_FAILED)]
    public void A_location_respects_its_restrictions(string rule, string prefix, int attempt, Result expected)
    {
        using var fixture = AdvertisementFixture.Open($"{{'Location':'A', 'Enabled':true, 'UnpaidFrequency':1 {(rule == "" ? "" : "," + rule)}}}");
        SaveManager.Instance.Save("rides", 3);
        Assert.Equal(expected, fixture.NorthNetwork.CanShowInterstitial("A", prefix, attempt, false));
    }

    [Theory]
    [InlineData("'MinutesBeforeFirstAd':5", Result.SHOW_MINUTES_BEFORE_FIRST_AD_FAILED)]
    [InlineData("'InterstitialsFirstRun':false", Result.FIRST_LAUNCH_CHECK_FAILED)]
    [InlineData("'Enabled':false", Result.ADVERTISEMENT_DISABLED)]
    public void A_network_respects_its_restrictions(string rule, Result expected)
    {
        using var fixture = AdvertisementFixture.Open(TwoLocations, networkSettings: "," + rule);
        Assert.Equal(expected, fixture.NorthNetwork.CanShowInterstitial("A", "", 1, false));
    }

    [Fact]
    public void Advertisements_have_a_cooldown()
    {
        using var fixture = AdvertisementFixture.Open(TwoLocations, networkSettings: ", 'IgnoreTimeLocations':['B']",
            helperSettings: ", 'CooldownIntervals':{'0':60, '1000':5}");
        Show("A");
        fixture.Game.Seconds(1);
        FakeAdHandler.Current!.End();
        fixture.Game.Seconds(1);
        Assert.Equal(Result.GLOBAL_TIMER_FAILED, fixture.NorthNetwork.CanShowInterstitial("A", "", 1, false));
        Assert.Equal(Result.SUCCESS, fixture.NorthNetwork.CanShowInterstitial("B", "", 1, false));
        Assert.Equal(Result.SUCCESS, fixture.NorthNetwork.CanShowInterstitial("A", "", 1, true));
        var shown = fixture.Game.Now;
        foreach (int seconds in (int[])[60, -86400])
        {
            fixture.Game.Now = shown + TimeSpan.FromSeconds(seconds);
            Assert.Equal(Result.SUCCESS, fixture.NorthNetwork.CanShowInterstitial("A", "", 1, false));
        }
    }

    [Fact]
    public void Answers_about_age_survive_an_unknown_country()
    {
        using var game = Headless.Start();
        DataServerClient.IsOffline = true;
        var store = SaveManager.Instance;
        AdvertisementHelper.CheckCountryChange("FR");
        store.Save(AdvertisementHelper.BIRTHYEAR_SAVE_KEY, 1980);
        AdvertisementHelper.CheckCountryChange("XX");
        AdvertisementHelper.CheckCountryChange("");
        Assert.True(store.ContainsKey(AdvertisementHelper.BIRTHYEAR_SAVE_KEY));
        Assert.False(AdvertisementHelper.IsUnderage());
    }

    [Fact]
    public void Entries_keep_their_defaults_and_survive_a_round_trip()
    {
        using var game = Headless.Start();
        Assert.Equal(AdConfig.AdEntry.Empty, AdConfig.AdEntry.FromHashtable([]));
        var entry = AdConfig.AdEntry.Empty with { Location = "A", Type = "Reward", CurrencyValue = 7, Enabled = true, CanSmallClick = false };
        Assert.Equal(entry, AdConfig.AdEntry.FromHashtable(entry.ToHashtable()));
    }
}
