using Vorel.Extensions;
using Vorel.Saving;

namespace Vorel.Advertising;

public static class AdConfig
{
    public enum AdType { None, Interstitial, Video, Banner, Reward, HubButton }
    public enum eCurrencyType { None, Coins, Time }

    public static class Keys
    {
        public const string ENABLED = "Enabled", ID = "Id", ORIENTATION = "Orientation", CLOSE_BUTTON_TIMER = "CloseButtonTimer", TYPE = "Type",
            LOCATION_PREFIX = "LocationPrefix", LOCATION = "Location",
            PRIORITY = "Priority", IS_WHITE_LISTED = "IsWhiteListed", PAID_FREQUENCY = "PaidFrequency",
            UNPAID_FREQUENCY = "UnpaidFrequency", SECONDS_BETWEEN_INTERSTITIALS = "SecondsBetweenInterstitials", SHOW_CLOSE_BUTTON = "ShowCloseButton",
            CLOSE_AUTOMATICALLY = "CloseAutomatically", USE_BUMPER_PAGE = "UseBumperPage",
            CONFIG_LOCATION = "ConfigLocation", CAN_SMALL_CLICK = "CanSmallClick",
            REQUIRED_KEYS = "RequiredKeys", ENTRY_POINT = "EntryPoint", CURRENCY_VALUE = "CurrencyValue", CURRENCY_TYPE = "CurrencyType",
            MAX_ADS_PER_DAY = "MaxAdsPerDay", SHOW_REWARD_GATE = "ShowRewardGate";
    }

    /// <summary>An ad at a named location: how often, for whom, and which saved values it requires.</summary>
    public record struct AdEntry
    {
        static readonly Hashtable s_empty = [];

        public string? LocationPrefix, Location, Id, Type;
        public int Orientation, CloseButtonTimer, Priority;
        public bool UseAgeGate, ShowRewardGate, ShowExitGate, ShowCloseButton, CloseAutomatically, UseBumperPage;
        public int ConfigLocation;
        public bool CanSmallClick, IsWhiteListed;
        public int PaidFrequency, UnpaidFrequency, SecondsBetweenInterstitials;
        public bool Enabled;
        public string? EntryPoint;
        public Hashtable? RequiredKeys;
        public int CurrencyValue;
        public string? CurrencyType;
        public int MaxAdsPerDay;

        public static readonly AdEntry Empty = new()
        {
            LocationPrefix = "", Location = "Default", Id = "", Type = nameof(AdType.Video), CloseButtonTimer = 5, ShowRewardGate = true, ShowExitGate = true,
            ShowCloseButton = true, CloseAutomatically = true, ConfigLocation = 1,
            CanSmallClick = true, EntryPoint = "Default", RequiredKeys = s_empty, CurrencyType = "None",
        };

        public static AdEntry FromHashtable(Hashtable? table)
        {
            var entry = Empty;
            if (table == null) return entry;
            ReadText(Keys.LOCATION_PREFIX, ref entry.LocationPrefix);
            ReadText(Keys.LOCATION, ref entry.Location);
            ReadText(Keys.ID, ref entry.Id);
            ReadText(Keys.TYPE, ref entry.Type);
            ReadText(Keys.CURRENCY_TYPE, ref entry.CurrencyType);
            table.TryGetValue(Keys.ORIENTATION, ref entry.Orientation);
            table.TryGetValue(Keys.CLOSE_BUTTON_TIMER, ref entry.CloseButtonTimer);
            table.TryGetValue(Keys.PRIORITY, ref entry.Priority);
            table.TryGetValue(Keys.SHOW_REWARD_GATE, ref entry.ShowRewardGate);
            table.TryGetValue(Keys.SHOW_CLOSE_BUTTON, ref entry.ShowCloseButton);
            table.TryGetValue(Keys.CLOSE_AUTOMATICALLY, ref entry.CloseAutomatically);
            table.TryGetValue(Keys.USE_BUMPER_PAGE, ref entry.UseBumperPage);
            table.TryGetValue(Keys.CONFIG_LOCATION, ref entry.ConfigLocation);
            table.TryGetValue(Keys.CAN_SMALL_CLICK, ref entry.CanSmallClick);
            table.TryGetValue(Keys.IS_WHITE_LISTED, ref entry.IsWhiteListed);
            table.TryGetValue(Keys.PAID_FREQUENCY, ref entry.PaidFrequency);
            table.TryGetValue(Keys.UNPAID_FREQUENCY, ref entry.UnpaidFrequency);
            table.TryGetValue(Keys.SECONDS_BETWEEN_INTERSTITIALS, ref entry.SecondsBetweenInterstitials);
            table.TryGetValue(Keys.ENABLED, ref entry.Enabled);
            table.TryGetValue(Keys.CURRENCY_VALUE, ref entry.CurrencyValue);
            table.TryGetValue(Keys.MAX_ADS_PER_DAY, ref entry.MaxAdsPerDay);
            if (table.ContainsKey(Keys.REQUIRED_KEYS)) entry.RequiredKeys = table[Keys.REQUIRED_KEYS] as Hashtable;
            return entry;

            void ReadText(string key, ref string? value)
            {
                if (table.ContainsKey(key)) value = table[key] as string;
            }
        }

        public readonly bool CheckRequiredKeys()
        {
            foreach (DictionaryEntry pair in RequiredKeys ?? s_empty)
                if (pair.Key is not string key || !SaveManager.Instance.ContainsKey(key) || !IsSaved(key, pair.Value)) return false;
            return true;
        }

        static bool IsSaved(string key, object? value)
        {
            var store = SaveManager.Instance;
            if (value is string { Length: > 0 } expected && store.Load(key, "") == expected) return true;
            if (value is bool flag) return store.Load(key, !flag) == flag;
            string text = Convert.ToString(value, CultureInfo.InvariantCulture) ?? "";
            if (int.TryParse(text, NumberStyles.Any, CultureInfo.InvariantCulture, out int whole)) return store.Load(key, int.MinValue) == whole;
            return float.TryParse(text, NumberStyles.Any, CultureInfo.InvariantCulture, out float number) && store.Load(key, float.MinValue) == number;
        }

        public readonly List<KeyValuePair<string, object?>> ToList() =>
        [
            new(Keys.ENABLED, Enabled), new(Keys.LOCATION_PREFIX, LocationPrefix),
            new(Keys.LOCATION, Location), new(Keys.ID, Id), new(Keys.ORIENTATION, Orientation),
            new(Keys.CLOSE_BUTTON_TIMER, CloseButtonTimer), new(Keys.TYPE, Type),
            new(Keys.IS_WHITE_LISTED, IsWhiteListed), new(Keys.UNPAID_FREQUENCY, UnpaidFrequency),
            new(Keys.PAID_FREQUENCY, PaidFrequency), new(Keys.SECONDS_BETWEEN_INTERSTITIALS, SecondsBetweenInterstitials),
            new(Keys.SHOW_CLOSE_BUTTON, ShowCloseButton),
            new(Keys.CLOSE_AUTOMATICALLY, CloseAutomatically), new(Keys.USE_BUMPER_PAGE, UseBumperPage), new(Keys.CONFIG_LOCATION, ConfigLocation),
            new(Keys.CAN_SMALL_CLICK, CanSmallClick), new(Keys.PRIORITY, Priority), new(Keys.REQUIRED_KEYS, RequiredKeys), new(Keys.ENTRY_POINT, EntryPoint),
            new(Keys.CURRENCY_VALUE, CurrencyValue), new(Keys.CURRENCY_TYPE, CurrencyType),
            new(Keys.MAX_ADS_PER_DAY, MaxAdsPerDay), new(Keys.SHOW_REWARD_GATE, ShowRewardGate),
        ];

        public readonly Hashtable ToHashtable()
        {
            var table = new Json.JsonTable();
            foreach (var (key, value) in ToList()) table[key] = value;
            return table;
        }

        public static ArrayList JsonData() =>
        [
            new Json.JsonTable
            {
                [Keys.ENABLED] = Empty.Enabled, [Keys.ID] = Empty.Id, [Keys.LOCATION] = Empty.Location,
                [Keys.PAID_FREQUENCY] = Empty.PaidFrequency, [Keys.UNPAID_FREQUENCY] = Empty.UnpaidFrequency,
            }
        ];
    }
}
