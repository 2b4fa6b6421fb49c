using Vorel.UI.Components.Text;

namespace Vorel.Advertising;

/// <summary>Hides its node for players who have paid, or if the configuration says so.</summary>
public sealed class AdRemoval : Component
{
    protected override void OnCreated() => Check();
    protected override void OnFrame() => Check();

    void Check()
    {
        if (AdvertisementHelper.ShouldShowStoreBanner() || AdStoreInfo.IsPaidUser()) Node.Active = false;
    }
}

/// <summary>Explains how ads can be removed.</summary>
public sealed class AdStoreText : Component
{
    [Stored] public LocalizedText? _localizedText;

    protected override void OnCreated()
    {
        if ((_localizedText ?? Node.Get<LocalizedText>()) is not { } text) return;
        string overrideKey = AdvertisementHelper.RemoveAdsBannerOverrideKey();
        text.SetKey(overrideKey != "" ? overrideKey : AdvertisementHelper.CanToggleAdvertisement() ? "ADVERTISEMENT_TOGGLE_REMOVES_ADS"
            : "ADVERTISEMENT_REMOVES_ADS");
    }
}
