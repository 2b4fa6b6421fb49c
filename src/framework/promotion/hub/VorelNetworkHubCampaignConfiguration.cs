using Vorel.Configurations.Filtering;
using Vorel.Downloads.Requests.Configurations;
using Vorel.Extensions;
using Vorel.Json;
using Vorel.Saving;

namespace Vorel.VorelNetwork.Hub.Configurations;

public static class VorelNetworkHubCycle
{
    public enum eType { NoCycle, SessionCycle, ResumeCycle }

    public static eType CycleType(string? text) => Enum.TryParse(text, ignoreCase: true, out eType type) && Enum.IsDefined(type) ? type : eType.NoCycle;
}

/// <summary>Which games are promoted where, and in which order.</summary>
public sealed class VorelNetworkHubCampaignConfiguration : FilterableConfiguration
{
    bool m_RePrioritizeInstalledApps = true, m_ShowInstalledApps;

    public override string Key => "VorelNetworkHubCampaign";
    public List<LocationEntry> Locations { get; private set; } = [];

    public LocationEntry? GetLocationByType(string type) => Locations.Find(it => it.Type == type);
    public static VorelNetworkCreativesConfiguration.AppMetadata? GetAppMetadata(string appName) => VorelNetworkCreativesConfiguration.GetAppMetadata(appName);

    public override void LoadFromJsonFile(JsonFile? file)
    {
        if (!ContainsContent(file)) return;
        var values = file!.Values;
        m_RePrioritizeInstalledApps = values.GetValue("ReprioritizeInstalledApps", true);
        m_ShowInstalledApps = values.GetValue("ShowInstalledApps", false);
        Locations = [];
        foreach (DictionaryEntry it in values.GetValue<Hashtable>("Campaigns") ?? [])
        {
            if (it is not { Key: string name, Value: Hashtable table } || !VorelNetworkDistributionUtility.IsAppAvailable(name)) continue;
            var campaign = LocationEntry.FromHashtable(table, this);
            campaign.Type = name;
            campaign.LoadAppCyclePosition();
            Locations.Add(campaign);
        }
    }

    /// <summary>Moves games that the player already has to the end, or removes them.</summary>
    public static void FilterApps(List<string> apps, VorelNetworkHubCampaignConfiguration config)
    {
        foreach (string app in apps.ToArray())
        {
            bool isOwned = AppFilter.IsAppInstalled(app);
            if ((isOwned && !config.m_ShowInstalledApps) || !VorelNetworkDistributionUtility.IsAppAvailable(app)) apps.Remove(app);
            else if (isOwned && config.m_RePrioritizeInstalledApps)
            {
                apps.Remove(app);
                apps.Add(app);
            }
        }
    }

    /// <summary>One campaign. Saving its cycle position also moves on to the next game.</summary>
    public sealed class LocationEntry
    {
        public const string CAMPAIGN_INDEX_SAVE_KEY = "{0}_VOREL_NETWORK_CAMPAIGN_INDEX";

        public List<string> Apps = [], Locations = [];
        public string Type = "";
        public int MaxNbIconToShow;
        string m_CycleType = nameof(VorelNetworkHubCycle.eType.ResumeCycle);

        public int AppIndex { get; private set; }
        public bool SuppressExitGate { get; private set; }

        string SaveKey => Type + CAMPAIGN_INDEX_SAVE_KEY[3..];
        VorelNetworkHubCycle.eType Cycle => VorelNetworkHubCycle.CycleType(m_CycleType);

        public static LocationEntry FromHashtable(Hashtable table, VorelNetworkHubCampaignConfiguration config)
        {
            var campaign = new LocationEntry
            {
                Locations = [.. (table["Locations"] as ArrayList ?? []).OfType<string>()], MaxNbIconToShow = table.GetValue("MaxNbIconToShow", 0),
                m_CycleType = table.GetValue("CycleType", nameof(VorelNetworkHubCycle.eType.ResumeCycle)) ?? "",
                SuppressExitGate = table.GetValue("SuppressExitGateOnSuccess", true),
            };
            if (!table.ContainsKey("Apps")) return campaign;
            campaign.Apps = table["Apps"] is ArrayList apps ? [.. apps.OfType<string>()] : ["Default"];
            FilterApps(campaign.Apps, config);
            if (campaign.MaxNbIconToShow != 0) campaign.Apps = [.. campaign.Apps.Take(campaign.MaxNbIconToShow)];
            return campaign;
        }

        public void LoadAppCyclePosition()
        {
            AppIndex = Cycle == VorelNetworkHubCycle.eType.ResumeCycle ? SaveManager.Instance.Load(SaveKey, AppIndex) : 0;
            if (AppIndex < 0 || AppIndex >= Apps.Count) AppIndex = 0;
        }

        public void SaveAppCyclePosition()
        {
            if (Cycle == VorelNetworkHubCycle.eType.NoCycle) AppIndex = 0;
            else SetNextIndex();
            if (Cycle == VorelNetworkHubCycle.eType.ResumeCycle) SaveManager.Instance.Save(SaveKey, AppIndex, true);
        }

        public void SetNextIndex() => AppIndex = Apps.Count == 0 ? AppIndex + 1 : (AppIndex + 1) % Apps.Count;

        public string GetApp()
        {
            if (AppIndex >= Apps.Count) AppIndex = 0;
            return Apps[AppIndex];
        }
    }
}
