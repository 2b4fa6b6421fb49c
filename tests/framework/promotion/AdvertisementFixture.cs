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
    public static readonly List<string> Lines = [];
    public static FakeAdHandler? Current;
    public static bool HasNoAds;

    protected override void LoadInterstitialAd(string id) => Load(id);
    protected override void LoadRewardedAd(string id) => Load(id);

    void Load(string id)
    {
        Lines.Add($"load {id}");
        if (HasNoAds) CacheFailed("none");
        else CacheSuccess("");
    }

    protected override void CallService()
    {
        base.CallService();
        Lines.Add($"show {m_AdBeingProcessed.Id} of {m_Listener.AdInfo.ServiceName}");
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
        AdvertisementHelper.OnAdSuccess += () => FakeAdHandler.Lines.Add("success");
        AdvertisementHelper.OnAdFailure += () => FakeAdHandler.Lines.Add("failure");
        AdvertisementHelper.OnAdResult += () => FakeAdHandler.Lines.Add("result");
        AdvertisementHelper.OnAdRewardResult += (result, info) => FakeAdHandler.Lines.Add($"{result} {info.Amount}");
    }

    public static AdvertisementFixture Open(string locations, string more = "", string services = "'NORTH'", string rules = "")
    {
        FakeAdHandler.Current = null;
        FakeAdHandler.HasNoAds = false;
        FakeAdHandler.Lines.Clear();
        servicesJson = $"{{'Enabled':true, 'ListOfAdServices':[{services}], 'CooldownIntervals':{{'0':0}} {rules}}}".Replace('\'', '"');
        locationsJson = $"{{'Enabled':true, 'InterstitialsFirstRun':true, 'PreloadRequired':false, 'Locations':[{locations}] {more}}}".Replace('\'', '"');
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
            string text = string.Join(", ", FakeAdHandler.Lines);
            FakeAdHandler.Lines.Clear();
            return text;
        }
    }

    public AdWrapper NorthNetwork => AdvertisementHelper.GetAdServiceFromName("NORTH")!.Advertisement;
}
