using Engine;
using Velmora.Tests.Framework.Ui;
using Vorel.Advertising;
using Vorel.Advertising.Configurations;
using Vorel.Configurations;

namespace Velmora.Tests.Framework.Promotion;

sealed class FakeAdConfiguration : AdWrapperConfiguration
{
    public override string Key => "Places";
}

/// An ad network without a network: tests decide the outcome of each ad.
class FakeAdWrapper : AdWrapper
{
    public override void CreateInstance() => GetHandlerInstance<FakeAdHandler>();
    protected override AdWrapperConfiguration GetWrapperConfiguration() => DynamicConfiguration.Create<FakeAdConfiguration>();
}

sealed class FakeAdHandler : AdHandler
{
    public static readonly List<string> Events = [];
    public static FakeAdHandler? Current;
    public static bool HasNoAds;

    protected override void LoadInterstitialAd(string id) => Load(id);
    protected override void LoadRewardedAd(string id) => Load(id);

    void Load(string id)
    {
        Events.Add($"load {id}");
        if (HasNoAds) CacheFailed("none");
        else CacheSuccess("");
    }

    protected override void CallService()
    {
        base.CallService();
        Events.Add($"show {m_AdBeingProcessed.Id} of {m_Listener.AdInfo.ServiceName}");
        Current = this;
        m_Listener.SendServiceStatus(AdvertisementServiceStatus.AdDisplayed);
    }

    /// As if its scene had ended.
    public void DestroyNode() => Destroy(Node);

    public void End(bool isSeen = true)
    {
        Current = null;
        if (isSeen) AdShowSuccess(AdRewardInfo.RewardResult.RewardSucces);
        else AdShowFailed(AdRewardInfo.RewardResult.RewardFailed);
    }
}

/// A few screens and two ad networks.
sealed class AdvertisementFixture : FlowFixture
{
    [ThreadStatic] static string? servicesJson, locationsJson;

    AdvertisementFixture()
    {
        DataServerClient.IsOffline = true;
        Prefs.Set("VorelInternetReachability:NetworkStatus", 2);
        AdvertisementHelper.AreAdvertisementsEnabled = true;
        foreach (string name in (string[])["NORTH", "SOUTH"]) AdWrapper.RegisterService<FakeAdWrapper>(name);
        AdvertisementHelper.Initialize();
        AdvertisementHelper.OnAdSuccess += () => FakeAdHandler.Events.Add("success");
        AdvertisementHelper.OnAdFailure += () => FakeAdHandler.Events.Add("failure");
        AdvertisementHelper.OnAdResult += () => FakeAdHandler.Events.Add("result");
        AdvertisementHelper.OnAdRewardResult += (result, info) => FakeAdHandler.Events.Add($"{result} {info.Amount}");
    }

    public static AdvertisementFixture Open(string locations, string networkSettings = "", string services = "'NORTH'", string helperSettings = "")
    {
        FakeAdHandler.Current = null;
        FakeAdHandler.HasNoAds = false;
        FakeAdHandler.Events.Clear();
        servicesJson = $"{{'Enabled':true, 'ListOfAdServices':[{services}], 'CooldownIntervals':{{'0':0}} {helperSettings}}}".Replace('\'', '"');
        locationsJson = $"{{'Enabled':true, 'InterstitialsFirstRun':true, 'PreloadRequired':false, 'Locations':[{locations}] {networkSettings}}}".Replace('\'', '"');
        return new();
    }

    public override void Register(AssetRegistry registry)
    {
        base.Register(registry);
        registry.AddAsset("Configs/AdvertisementHelper", () => new TextAsset(servicesJson!));
        registry.AddAsset("Configs/Places", () => new TextAsset(locationsJson!));
    }

    public static string NewEvents
    {
        get
        {
            string text = string.Join(", ", FakeAdHandler.Events);
            FakeAdHandler.Events.Clear();
            return text;
        }
    }

    public AdWrapper NorthNetwork => AdvertisementHelper.GetAdServiceFromName("NORTH")!.Advertisement;
}
