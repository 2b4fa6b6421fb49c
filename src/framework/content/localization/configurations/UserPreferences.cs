using Vorel.Localization.Locales;
using Vorel.Saving;

namespace Vorel.Localization.Configurations;

/// <summary>Stores the language chosen by the player.</summary>
public class UserPreferences
{
    public static class Keys
    {
        public static readonly string PreferredLocale = Format(nameof(PreferredLocale));

        public static string Format(string key)
        {
            ArgumentNullException.ThrowIfNull(key);
            return typeof(UserPreferences).FullName + "." + key;
        }
    }

    public Locale? PreferredLocale { get => Load(Keys.PreferredLocale, null); set => Save(Keys.PreferredLocale, value); }

    public static Locale? Load(string key, Locale? defaultValue)
    {
        ArgumentNullException.ThrowIfNull(key);
        string? id = SaveManager.Current?.Load(key, "");
        return string.IsNullOrEmpty(id) ? defaultValue : Locale.Parse(id);
    }

    public static void Save(string key, Locale? value)
    {
        ArgumentNullException.ThrowIfNull(key);
        SaveManager.Current?.Save(key, value?.ID ?? "", true);
    }
}
