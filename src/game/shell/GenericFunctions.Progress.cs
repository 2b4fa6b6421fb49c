using System.Collections;
using Vorel.Configurations;

namespace Velmora;

/// <summary>Configured lists, and the interval of the daily reward.</summary>
public static partial class GenericFunctions
{
    public const string DAILY_REWARD_INTERVAL_MINUTES_KEY = "Daily_RewardIntervalMinutes";
    public const float DAILY_REWARD_INTERVAL_DEFAULT_MINUTES = 1440;

    public static ArrayList? GetConfigurationArrayList(string key, ArrayList? defaultValue) =>
        ConfigurationManager.Instance.GetValue(key, defaultValue);

    public static void IncrementDailyRewardTime(DateTime currentTime) => CustomSaveManager.Instance.NextDailyRewardTime =
        currentTime.AddMinutes(DailyRewardMinutes);

    public static float DailyRewardMinutes =>
        DataParser.GetSetting(DAILY_REWARD_INTERVAL_MINUTES_KEY, DAILY_REWARD_INTERVAL_DEFAULT_MINUTES);
}
