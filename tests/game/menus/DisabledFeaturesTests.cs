using Engine;
using Vorel.Advertising;
using Vorel.Legal;
using Vorel.Legal.UI;
using Vorel.Ratings;
using Vorel.Saving;
using Vorel.VorelNetwork.Hub.Services;

namespace Velmora.Tests.Game;

/// Features that the shipped settings switch off still work, on their real screens.
public class DisabledFeaturesTests
{
    sealed class Notice : StageModule
    {
        public override void Register(AssetRegistry registry) => registry.AddAsset("Configs/LegalPopup", () => new TextAsset("""
            {"Enabled": true, "TitleKey": "LEGAL_TITLE", "MessageKey": "LEGAL_MESSAGE", "ShowCloseButton": false, "ESRB": "{\"Show\": false}",
             "Links": [{"Text": "SETTINGS_PRIVACY_POLICY_BUTTON", "URL": {"DEFAULT": "https://parents.invalid"}}]}
            """));
    }

    /// Opening a link does not confirm the notice.
    [Fact]
    public void The_legal_notice_waits_for_its_button()
    {
        using var fixture = new MenuFixture(new Notice());
        fixture.Game.Until(() => MenuFixture.IsIdleAt("LEGAL_PROMPT"), 60);
        fixture.Game.Seconds(1);
        fixture.Tap(Node.FindEverywhere<LegalLink>().First(it => it.Node.ActiveInTree).Node);
        fixture.Game.Until(() => MenuFixture.IsIdleAt("AGE_GATE"), 20);
        fixture.Game.Seconds(1);
        fixture.Game.Press(Keys.Escape);
        fixture.Game.Until(() => MenuFixture.IsIdleAt("LEGAL_PROMPT"), 20);
        fixture.Game.Seconds(2);
        Assert.True(MenuFixture.IsIdleAt("LEGAL_PROMPT"));
        Assert.False(SaveManager.Instance.ContainsKey(LegalRequirementsManager.SaveKeys.LastShownAppVersion));
        fixture.Tap(Node.FindByName("ConfirmButton")!);
        fixture.Game.Until(() => MenuFixture.IsIdleAt("LANDING_PAGE"), 20);
        Assert.False(LegalRequirementsManager.ShouldShowPopup());
    }

    [Fact]
    public void Rounds_are_counted_though_nobody_can_be_asked_for_a_rating()
    {
        using var fixture = MenuFixture.AtCarousel();
        var marketing = Node.FindEverywhere<MainMenuView>().Single().Marketing;
        for (int i = 0; i < 8; i++) marketing.OnPayoffComplete();
        fixture.Game.Seconds(1);
        Assert.Equal(8, RateThisAppManager.Instance.GameLoopsCompletedLifetime);
        Assert.True(MenuFixture.IsIdleAt("MAIN_MENU"));
    }

    [Theory]
    [InlineData("BIRTH_YEAR_GATE"), InlineData("MULTIPLICATION_GATE"), InlineData("SEQUENCE_GATE"), InlineData("YEARS_OLD_GATE"), InlineData("RATE_THIS_APP")]
    public void Each_legacy_challenge_opens_and_closes(string key)
    {
        using var fixture = MenuFixture.AtCarousel();
        fixture.Go("GO_TO_" + key, key);
        fixture.Game.Press(Keys.Escape);
        fixture.Arrive("MAIN_MENU");
        Assert.Empty(fixture.Game.Errors);
    }

    [Theory]
    [InlineData("INTRO"), InlineData("WARNING"), InlineData("AGE_GATE")]
    public void Steps_before_an_advertisement_return_to_the_menu_if_there_is_none(string step)
    {
        using var fixture = MenuFixture.AtCarousel();
        Assert.True(MenuFixture.Flow.TriggerAction("GO_TO_ADVERTISEMENT_" + step));
        fixture.Game.Until(() => MenuFixture.Flow.LastActiveViewKey == "ADVERTISEMENT_" + step, 20);
        fixture.Arrive("MAIN_MENU");
        Assert.Empty(fixture.Game.Errors);
    }

    [Fact]
    public void An_unrequested_advertisement_can_be_closed_at_once()
    {
        using var fixture = MenuFixture.AtCarousel();
        var configuration = AdvertisementHelper.GetAdServiceFromName("CROSSPROMO")!.Advertisement.Configuration!;
        configuration.AddLocation(AdConfig.AdEntry.Empty with { Location = "Pause", Type = nameof(AdConfig.AdType.Interstitial), Enabled = true,
            UnpaidFrequency = 1, PaidFrequency = 1 });
        AdvertisementHelper.ShowAdvertisement("Pause", 0, "", false);
        fixture.Game.Until(VorelNetworkHubAdService.MoreVorelHubIsShowing, 20);
        fixture.Game.Seconds(0.5f);
        fixture.Game.Press(Keys.Escape);
        fixture.Game.Until(() => !VorelNetworkHubAdService.MoreVorelHubIsShowing(), 5);
        Assert.True(MenuFixture.IsIdleAt("MAIN_MENU"));
    }
}
