using Vorel.Configurations.Filtering;
using Vorel.Downloads.Requests.Configurations;
using Vorel.Extensions;
using Vorel.Json;
using Vorel.VorelNetwork.Hub.Configurations;

namespace Vorel.VorelNetwork.Hub.Button;

public enum eAnimationType { Simple, Complex }

public sealed class ButtonType(string name, bool isUsed)
{
    public string Name { get; } = name;
    public bool IsUsed { get; set; } = isUsed;
}

public static class VorelNetworkHubButtonConfig
{
    /// <summary>Behavior of the button at one location.</summary>
    public record struct LocationEntry
    {
        public const string APP_CYCLE_TIME_IN_SECS = "AppCycleTimeInSecs",
            CYCLE_START_DELAY_IN_SECS = "CycleStartDelayInSecs", ENABLED_FOR_FREE_USER = "EnabledForFreeUser",
            ENABLED_FOR_PAID_USER = "EnabledForPaidUser", BUTTON_OFFSET_PERCENTAGE = "ButtonOffsetPercentage", BUTTON_TYPES = "ButtonTypes";

        public int AppCycleTimeInSecs, CycleStartDelayInSecs;
        public bool EnabledForFreeUser, EnabledForPaidUser;
        public string ButtonOffsetPercentage;
        public List<string> ButtonTypes;

        public static readonly LocationEntry Empty = new()
            { AppCycleTimeInSecs = 5, CycleStartDelayInSecs = 10, ButtonOffsetPercentage = "0,0", ButtonTypes = [nameof(eAnimationType.Complex)] };

        public static LocationEntry FromHashtable(Hashtable table)
        {
            var entry = Empty;
            entry.AppCycleTimeInSecs = GetInt(APP_CYCLE_TIME_IN_SECS, entry.AppCycleTimeInSecs);
            entry.CycleStartDelayInSecs = GetInt(CYCLE_START_DELAY_IN_SECS, entry.CycleStartDelayInSecs);
            entry.EnabledForFreeUser = table.GetValue(ENABLED_FOR_FREE_USER, false);
            entry.EnabledForPaidUser = table.GetValue(ENABLED_FOR_PAID_USER, false);
            entry.ButtonOffsetPercentage = table[BUTTON_OFFSET_PERCENTAGE] as string ?? entry.ButtonOffsetPercentage;
            if (table[BUTTON_TYPES] is ArrayList types) entry.ButtonTypes = [.. types.OfType<string>()];
            return entry;

            int GetInt(string key, int defaultValue) => (int)Math.Round(table.GetValue(key, (double)defaultValue));
        }
    }
}

/// <summary>Configures the hub button: its games, locations and animations.</summary>
public sealed class VorelNetworkHubButtonConfiguration : FilterableConfiguration
{
    public const string CONFIG_FILENAME = "VorelNetworkHubButton", LOCATION_MAIN_MENU = "MainMenu", LOCATION_INGAME = "InGame";

    public static class Keys
    {
        public const string ShowExitGate = "ShowExitGate", UseButtonAgeGate = "UseButtonAgeGate", StandardImageResolution = "StandardImageResolution",
            FetchFromServerInHours = "FetchFromServerInHours", ReprioritizeInstalledApps = "ReprioritizeInstalledApps",
            IconCountToReprioritizeInstalledApps = "IconCountToReprioritizeInstalledApps",
            MaxNbIconToShow = "MaxNbIconToShow", CycleType = "CycleType", Mask = "Mask",
            Outline = "Outline", Apps = "Apps", SimpleAnimations = "SimpleAnimations", ComplexAnimations = "ComplexAnimations", Locations = "Locations";
    }

    public static class Defaults
    {
        public const int StandardImageResolution = 128, FetchFromServerInHours = 24, IconCountToReprioritizeInstalledApps = 5;
        public const string SimpleAnimation = "Icon_Sparkle", ComplexAnimation = "Blurb_Wave";
    }

    /// <summary>The manager looks for tables and these are records, so a file without its own locations shows the button nowhere.</summary>
    public static readonly Hashtable LOCATIONS = new JsonTable
    {
        [LOCATION_MAIN_MENU] = VorelNetworkHubButtonConfig.LocationEntry.Empty, [LOCATION_INGAME] = VorelNetworkHubButtonConfig.LocationEntry.Empty,
    };

    public override string Key => CONFIG_FILENAME;
    public bool ShowExitGate { get; private set; } = true;
    public bool UseButtonAgeGate { get; private set; }
    public int StandardImageResolution { get; private set; }
    public int FetchFromServerInHours { get; private set; }
    public bool ReprioritizeInstalledApps { get; private set; }
    public int IconCountToReprioritizeInstalledApps { get; private set; }
    public int MaxNbIconToShow { get; private set; }
    public VorelNetworkHubCycle.eType CycleType { get; private set; }
    public string Mask { get; private set; } = "";
    public string Outline { get; private set; } = "";
    public List<string> Apps { get; private set; } = [];
    public List<ButtonType> SimpleAnimations { get; private set; } = [new(Defaults.SimpleAnimation, false)];
    public List<ButtonType> ComplexAnimations { get; private set; } = [new(Defaults.ComplexAnimation, false)];
    public Hashtable? Locations { get; private set; }
    public List<string> TextureUris { get; private set; } = [];

    public override void LoadFromJsonFile(JsonFile? file)
    {
        if (!ContainsContent(file)) return;
        var values = file!.Values;
        ShowExitGate = values.GetValue(Keys.ShowExitGate, true);
        UseButtonAgeGate = values.GetValue(Keys.UseButtonAgeGate, false);
        StandardImageResolution = values.GetValue(Keys.StandardImageResolution, Defaults.StandardImageResolution);
        FetchFromServerInHours = Math.Max(1, values.GetValue(Keys.FetchFromServerInHours, Defaults.FetchFromServerInHours));
        ReprioritizeInstalledApps = values.GetValue(Keys.ReprioritizeInstalledApps, true);
        IconCountToReprioritizeInstalledApps = values.GetValue(Keys.IconCountToReprioritizeInstalledApps, Defaults.IconCountToReprioritizeInstalledApps);
        MaxNbIconToShow = values.GetValue(Keys.MaxNbIconToShow, 0);
        CycleType = VorelNetworkHubCycle.CycleType(values.GetValue(Keys.CycleType, ""));
        Mask = values.GetValue(Keys.Mask, "") ?? "";
        Outline = values.GetValue(Keys.Outline, "") ?? "";
        if (values[Keys.Apps] is ArrayList apps) Apps = Filter([.. apps.Cast<object?>().Select(it => it?.ToString() ?? "")]);
        SimpleAnimations = ReadButtonTypes(values, Keys.SimpleAnimations) ?? SimpleAnimations;
        ComplexAnimations = ReadButtonTypes(values, Keys.ComplexAnimations) ?? ComplexAnimations;
        Locations = values.GetValue<Hashtable>(Keys.Locations) ?? LOCATIONS;
        TextureUris = GetRemoteTextureUris(Apps, Mask, Outline);
    }

    static List<ButtonType>? ReadButtonTypes(Hashtable values, string key) =>
        values[key] is ArrayList names ? [.. names.OfType<string>().Select(it => new ButtonType(it, false))] : null;

    internal static string CodeOf(string app) => app.Split('_')[0];

    List<string> Filter(List<string> apps)
    {
        if (ReprioritizeInstalledApps)
        {
            string installed = UserActivity.ListOfInstalledApps();
            var owned = apps.FindAll(it => installed.Contains(CodeOf(it), StringComparison.Ordinal));
            apps.RemoveAll(owned.Contains);
            if (apps.Count < IconCountToReprioritizeInstalledApps) apps.AddRange(owned);
        }
        apps.RemoveAll(it => !VorelNetworkDistributionUtility.IsAppAvailable(it));
        return MaxNbIconToShow == 0 ? apps : [.. apps.Take(MaxNbIconToShow)];
    }

    public override void ApplyOverrides(JsonFile? file, Hashtable? overrides)
    {
        base.ApplyOverrides(file, overrides);
        if (Locations is { Count: 0 }) VorelNetworkHubButtonManager.Current?.RemoveVorelNetworkHubButton(true);
    }

    public static List<VorelNetworkHubButtonConfig.LocationEntry> GetLocationEntries(Hashtable hashtable)
    {
        ArgumentNullException.ThrowIfNull(hashtable);
        return [.. hashtable.Values.OfType<Hashtable>().Select(VorelNetworkHubButtonConfig.LocationEntry.FromHashtable)];
    }

    public static List<string> GetRemoteTextureUris(IList<string> apps, string maskPath, string outlinePath)
    {
        ArgumentNullException.ThrowIfNull(apps);
        List<string> uris = [];
        foreach (string app in apps)
        {
            UriExtensions.BuildAssetUri(VorelNetworkCreativesConfiguration.GetAppMetadata(app)?.IconURIInfo, uris);
            if (!string.IsNullOrEmpty(maskPath)) uris.Add(UriExtensions.BuildAssetUri(maskPath));
            if (!string.IsNullOrEmpty(outlinePath)) uris.Add(UriExtensions.BuildAssetUri(outlinePath));
        }
        return uris;
    }

    /// <summary>Each call may pick another image of the game.</summary>
    public static string ExpandIconName(string app)
    {
        var icons = VorelNetworkCreativesConfiguration.GetAppMetadata(app)?.IconURIInfo;
        icons?.CalculateWeightedCreative();
        return icons?.WeightSelectedURI ?? "";
    }
}
