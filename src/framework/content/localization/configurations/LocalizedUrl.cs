using Vorel.Configurations.Json;
using Vorel.Core;
using Vorel.Localization.Services;

namespace Vorel.Localization.Configurations;

/// <summary>A URL for each language.</summary>
public class LocalizedUrl : UrlMap
{
    public LocalizedUrl() { }
    public LocalizedUrl(Hashtable? table) : base(table) { }

    public override string GetKey() => CoreServices.Get<ILocalizationService>()?.Locale?.ID ?? "";
}
