using Vorel.Core;
using Vorel.Localization.Services;
using Vorel.Platforms.Distribution;
using Vorel.Saving;

namespace Vorel.Initialization.Launch.Analytics;

/// <summary>The locations of the device and its store, as far as known.</summary>
public static class TelemetryLocationInfo
{
    const string StoreLocationPrePurchase = "TelemetryLocationInfo_StoreLocation_PrePurchase";
    const string Editor = "Editor", Unknown = "Unknown";

    static Action? s_infoChanged;
    static TelemetryLocationInfo() => Statics.OnReset(() => s_infoChanged = null);

    /// <summary>Each handler is added only once.</summary>
    public static event Action InfoChanged { add => s_infoChanged = s_infoChanged - value + value; remove => s_infoChanged -= value; }

    public static string? DeviceLocation => GetNativeCountryCode();
    public static string StoreLocation => GetStoreLocation();

    public static void Initialize()
    {
        StoreLocale.Changed -= OnStoreLocaleChanged;
        StoreLocale.Changed += OnStoreLocaleChanged;
        OnStoreLocaleChanged(StoreLocale.Current);
    }

    /// <summary>Returns null if the region has no code.</summary>
    public static string? GetNativeCountryCode()
    {
        if (Host.IsEditor) return Editor;
        return CoreServices.Get<ILocalizationService>()?.SystemLocale is { } locale ? locale.Region.GetTag() : Unknown;
    }

    public static string GetStoreLocation() => GetPrePurchaseStoreLocation("") is { Length: > 0 } saved ? saved : StoreLocale.Current.CurrencyCode;
    public static string GetPrePurchaseStoreLocation(string defaultValue) => Load(StoreLocationPrePurchase, defaultValue);

    public static void SetPrePurchaseStoreLocation(string location)
    {
        Save(StoreLocationPrePurchase, location);
        s_infoChanged?.Invoke();
    }

    public static string Load(string key, string defaultValue) => SaveManager.Instance.Load(key, defaultValue);

    public static void Save(string? key, string? value)
    {
        if (string.IsNullOrEmpty(key) || string.IsNullOrEmpty(value)) return;
        SaveManager.Instance.Save(key, value);
        SaveManager.Instance.RequestSave();
    }

    static void OnStoreLocaleChanged(StoreLocale? locale)
    {
        if (!string.IsNullOrEmpty(locale?.CurrencyCode)) SetPrePurchaseStoreLocation(locale.CurrencyCode);
    }
}
