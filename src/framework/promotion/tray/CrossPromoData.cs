using Vorel.Downloads.Requests.Configurations;
using Vorel.Extensions;

namespace Vorel.CrossPromo;

/// <summary>One game of the tray. Its details come from <see cref="VorelNetworkCreativesConfiguration"/>.</summary>
public sealed class CrossPromoAppData(string appAcronym)
{
    public string AppAcronym { get; } = appAcronym;
    public VorelNetworkCreativesConfiguration.AppMetadata? AppMetadata => VorelNetworkCreativesConfiguration.GetAppMetadata(AppAcronym);
    public string? StoreKey => AppMetadata?.StoreKey;
    public string? AppFullTitle => AppMetadata?.EndCardText;
    public string TrayIconImagePath => AppMetadata?.IconURI ?? "";
    public bool CheckUserInterest => AppMetadata?.CheckUserInterest ?? false;
    public void CalculateWeightedCreative() => AppMetadata?.IconURIInfo?.CalculateWeightedCreative();
}

public sealed class CrossPromoImageData(CrossPromoImageData.eDownloadResult result, string url, string filename)
{
    public enum eDownloadResult { NONE, SUCCESS, ERROR }

    public Texture? Image { get; set; }
    public eDownloadResult Result { get; set; } = result;
    public string Url { get; set; } = url;
    public string Filename { get; set; } = filename;
    public bool IsDownloading { get; set; }
    public bool IsQueued { get; set; }
}

/// <summary>Behavior of the tray at one location, with its display counters.</summary>
public sealed class CrossPromoLocation
{
    public enum FrequencyType { LAUNCHES, GAME_LOOPS }

    public static class Keys
    {
        public const string ENABLED = "Enabled", SKIP_UNTIL_SESSION_COUNT = "SkipUntilSessionCount", FREQUENCY_COUNT_TYPE = "FrequencyCountType",
            TRAY_CLOSED_UNTIL_COUNT = "TrayClosedUntilCount", TRAY_HIDDEN_UNTIL_COUNT = "TrayHiddenUntilCount", TRAY_OPEN_FREQUENCY = "TrayOpenFrequency",
            MAX_COUNT_OPEN = "MaxCountTrayOpenPerSession", MAX_COUNT_AVAILABLE = "MaxCountTrayAvailablePerSession",
            ALLOW_TRAY_TO_CLOSE = "AllowTrayToClose", TRAY_ORIENTATION = "TrayOrientation";
    }

    public static class Defaults
    {
        public const bool ENABLED = true, ALLOW_TRAY_TO_CLOSE = false, CHECK_USER_INTEREST = false;
        public const int TRAY_HIDDEN_UNTIL_COUNT = 2, TRAY_OPEN_FREQUENCY = 1;
    }

    public CrossPromoLocation(Hashtable? table = null)
    {
        table ??= [];
        Enabled = table.GetValue(Keys.ENABLED, Defaults.ENABLED);
        SkipUntilSessionCount = table.GetValue(Keys.SKIP_UNTIL_SESSION_COUNT, 0);
        FrequencyCountType = table.GetValue(Keys.FREQUENCY_COUNT_TYPE, FrequencyType.LAUNCHES);
        TrayClosedUntilCount = table.GetValue(Keys.TRAY_CLOSED_UNTIL_COUNT, 0);
        TrayHiddenUntilCount = table.GetValue(Keys.TRAY_HIDDEN_UNTIL_COUNT, Defaults.TRAY_HIDDEN_UNTIL_COUNT);
        TrayOpenFrequency = table.GetValue(Keys.TRAY_OPEN_FREQUENCY, Defaults.TRAY_OPEN_FREQUENCY);
        MaxCountOpen = table.GetValue(Keys.MAX_COUNT_OPEN, 0);
        MaxCountAvailable = table.GetValue(Keys.MAX_COUNT_AVAILABLE, 0);
        AllowTrayToClose = table.GetValue(Keys.ALLOW_TRAY_TO_CLOSE, Defaults.ALLOW_TRAY_TO_CLOSE);
        TrayOrientation = table.GetValue(Keys.TRAY_ORIENTATION, CrossPromoUI.eScreenPosition.BOTTOM);
    }

    public bool Enabled { get; }
    public int SkipUntilSessionCount { get; }
    public FrequencyType FrequencyCountType { get; }
    public int TrayClosedUntilCount { get; }
    public int TrayHiddenUntilCount { get; }
    public int TrayOpenFrequency { get; }
    public int MaxCountOpen { get; }
    public int MaxCountAvailable { get; }
    public bool AllowTrayToClose { get; }
    public CrossPromoUI.eScreenPosition TrayOrientation { get; }
    public int CurrentCountTrayStartedOpen { get; set; }
    public int CurrentCountTrayWasAvailable { get; set; }
    public bool TrayIsAvailable() => MaxCountAvailable == 0 || CurrentCountTrayWasAvailable < MaxCountAvailable;
    public bool TrayCanStartOpen() => MaxCountOpen == 0 || CurrentCountTrayStartedOpen < MaxCountOpen;
}
