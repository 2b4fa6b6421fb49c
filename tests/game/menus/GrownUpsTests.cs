using Engine;
using Vorel.Advertising;
using Vorel.Legal;
using Vorel.Legal.UI;
using Vorel.Ratings;
using Vorel.Saving;
using Vorel.VorelNetwork.Hub.Services;

namespace Velmora.Tests.Game;

/// What the delivered settings switch off works through its real screens all the same.
public class GrownUpsTests
{
    sealed class Notice : StageModule
    {
        public override void Register(Catalogue catalogue) => catalogue.Asset("Configs/LegalPopup", () => new TextAsset("""
            {"Enabled": true, "TitleKey": "LEGAL_TITLE", "MessageKey": "LEGAL_MESSAGE", "ShowCloseButton": false, "ESRB": "{\"Show\": false}",
             "Links": [{"Text": "SETTINGS_PRIVACY_POLICY_BUTTON", "URL": {"DEFAULT": "https://parents.invalid"}}]}
            """));
    }

    /// Looking at a link confirms nothing.
    [Fact]
    public void The_legal_notice_waits_for_its_button()
    {
        using var visit = new HubVisit(new Notice());
        visit.Game.Until(() => HubVisit.Rests("LEGAL_PROMPT"), 60);
        visit.Game.Seconds(1);
        visit.Tap(Node.Everywhere<LegalLink>().First(it => it.Node.ActiveInTree).Node);
        visit.Game.Until(() => HubVisit.Rests("AGE_GATE"), 20);
        visit.Game.Seconds(1);
        visit.Game.Press(Keys.Escape);
        visit.Game.Until(() => HubVisit.Rests("LEGAL_PROMPT"), 20);
        visit.Game.Seconds(2);
        Assert.True(HubVisit.Rests("LEGAL_PROMPT"));
        Assert.False(SaveManager.Instance.ContainsKey(LegalRequirementsManager.SaveKeys.LastShownAppVersion));
        visit.Tap(Node.Named("ConfirmButton")!);
        visit.Game.Until(() => HubVisit.Rests("LANDING_PAGE"), 20);
        Assert.False(LegalRequirementsManager.ShouldShowPopup());
    }

    [Fact]
    public void Rounds_are_counted_though_nobody_can_be_asked_for_a_rating()
    {
        using var visit = HubVisit.AtTheDoors();
        var marketing = Node.Everywhere<MainMenuView>().Single().Marketing;
        for (int i = 0; i < 8; i++) marketing.OnPayoffComplete();
        visit.Game.Seconds(1);
        Assert.Equal(8, RateThisAppManager.Instance.GameLoopsCompletedLifetime);
        Assert.True(HubVisit.Rests("MAIN_MENU"));
    }

    [Theory]
    [InlineData("BIRTH_YEAR_GATE"), InlineData("MULTIPLICATION_GATE"), InlineData("SEQUENCE_GATE"), InlineData("YEARS_OLD_GATE"), InlineData("RATE_THIS_APP")]
    public void Each_older_question_opens_and_goes_again(string key)
    {
        using var visit = HubVisit.AtTheDoors();
        visit.Go("GO_TO_" + key, key);
        visit.Game.Press(Keys.Escape);
        visit.Arrive("MAIN_MENU");
        Assert.Empty(visit.Game.Errors);
    }

    [Theory]
    [InlineData("INTRO"), InlineData("WARNING"), InlineData("AGE_GATE")]
    public void Steps_before_advertisements_lead_on_while_there_are_none(string step)
    {
        using var visit = HubVisit.AtTheDoors();
        Assert.True(HubVisit.Flow.TriggerAction("GO_TO_ADVERTISEMENT_" + step));
        visit.Game.Until(() => HubVisit.Flow.LastActiveViewKey == "ADVERTISEMENT_" + step, 20);
        visit.Arrive("MAIN_MENU");
        Assert.Empty(visit.Game.Errors);
    }

    [Fact]
    public void An_advertisement_that_nobody_asked_for_can_be_closed_at_once()
    {
        using var visit = HubVisit.AtTheDoors();
        var places = AdvertisementHelper.GetAdServiceFromName("CROSSPROMO")!.Advertisement.Configuration!;
        places.AddLocation(AdConfig.AdEntry.Empty with { Location = "Pause", Type = nameof(AdConfig.AdType.Interstitial), Enabled = true,
            UnpaidFrequency = 1, PaidFrequency = 1 });
        AdvertisementHelper.ShowAdvertisement("Pause", 0, "", false);
        visit.Game.Until(VorelNetworkHubAdService.MoreVorelHubIsShowing, 20);
        visit.Game.Seconds(0.5f);
        visit.Game.Press(Keys.Escape);
        visit.Game.Until(() => !VorelNetworkHubAdService.MoreVorelHubIsShowing(), 5);
        Assert.True(HubVisit.Rests("MAIN_MENU"));
    }
}
