using Engine;
using Velmora.Tests.Framework.Ui;
using Vorel.Advertising;
using Vorel.Advertising.Configurations;
using Vorel.Configurations;

namespace Velmora.Tests.Framework.Promotion;

sealed class Places : AdWrapperConfiguration
{
    public override string Key => "Places";
}

/// A network without a network: tests say what comes of each advertisement.
class House : AdWrapper
{
    public override void CreateInstance() => GetHandlerInstance<Carrier>();
    protected override AdWrapperConfiguration GetWrapperConfiguration() => DynamicConfiguration.Create<Places>();
}

sealed class Carrier : AdHandler
{
    public static readonly List<string> Diary = [];
    public static Carrier? Current;
    public static bool IsEmpty;

    protected override void LoadInterstitialAd(string id) => Load(id);
    protected override void LoadRewardedAd(string id) => Load(id);

    void Load(string id)
    {
        Diary.Add($"load {id}");
        if (IsEmpty) CacheFailed("none");
        else CacheSuccess("");
    }

    protected override void CallService()
    {
        base.CallService();
        Diary.Add($"show {m_AdBeingProcessed.Id} of {m_Listener.AdInfo.ServiceName}");
        Current = this;
        m_Listener.SendServiceStatus(AdvertisementServiceStatus.AdDisplayed);
    }

    /// As when its scene ends.
    public void Vanish() => Destroy(Node);

    public void End(bool isSeen = true)
    {
        Current = null;
        if (isSeen) AdShowSuccess(AdRewardInfo.RewardResult.RewardSucces);
        else AdShowFailed(AdRewardInfo.RewardResult.RewardFailed);
    }
}

/// A few screens and two networks.
sealed class AdvertisementWorld : FlowWorld
{
    [ThreadStatic] static string? front, places;

    AdvertisementWorld()
    {
        DataServerClient.IsOffline = true;
        Prefs.Set("VorelInternetReachability:NetworkStatus", 2);
        AdvertisementHelper.AreAdvertisementsEnabled = true;
        foreach (string name in (string[])["NORTH", "SOUTH"]) AdWrapper.RegisterService<House>(name);
        AdvertisementHelper.Initialize();
        AdvertisementHelper.OnAdSuccess += () => Carrier.Diary.Add("success");
        AdvertisementHelper.OnAdFailure += () => Carrier.Diary.Add("failure");
        AdvertisementHelper.OnAdResult += () => Carrier.Diary.Add("result");
        AdvertisementHelper.OnAdRewardResult += (result, info) => Carrier.Diary.Add($"{result} {info.Amount}");
    }

    public static AdvertisementWorld Open(string locations, string more = "", string services = "'NORTH'", string rules = "")
    {
        Carrier.Current = null;
        Carrier.IsEmpty = false;
        Carrier.Diary.Clear();
        front = $"{{'Enabled':true, 'ListOfAdServices':[{services}], 'CooldownIntervals':{{'0':0}} {rules}}}".Replace('\'', '"');
        places = $"{{'Enabled':true, 'InterstitialsFirstRun':true, 'PreloadRequired':false, 'Locations':[{locations}] {more}}}".Replace('\'', '"');
        return new();
    }

    public override void Register(Catalogue catalogue)
    {
        base.Register(catalogue);
        catalogue.Asset("Configs/AdvertisementHelper", () => new TextAsset(front!));
        catalogue.Asset("Configs/Places", () => new TextAsset(places!));
    }

    public static string Told
    {
        get
        {
            string text = string.Join(", ", Carrier.Diary);
            Carrier.Diary.Clear();
            return text;
        }
    }

    public AdWrapper North => AdvertisementHelper.GetAdServiceFromName("NORTH")!.Advertisement;
}
