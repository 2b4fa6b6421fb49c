using System.Text.RegularExpressions;
using Vorel.Ratings.Configurations;

namespace Vorel.Ratings.Distribution;

/// <summary>An app store: its product page for the game, and its way to ask for a rating.</summary>
public abstract class AppDistributionPlatform
{
    static RateThisAppConfiguration? currentConfiguration;
    static AppDistributionPlatform() => Statics.OnReset(() => currentConfiguration = null);

    public string BaseProductPageUri { get; init; } = "";

    public static AppDistributionPlatform Create(RateThisAppConfiguration configuration)
    {
        ArgumentNullException.ThrowIfNull(configuration);
        currentConfiguration = configuration;
        return new GooglePlay { BaseProductPageUri = configuration.Url };
    }

    public abstract void OpenProductPage(string appIdentifier, Dictionary<string, string>? parameters);
    public abstract void TriggerRating();

    public static string? ToQueryString(IReadOnlyDictionary<string, string>? parameters) => parameters == null ? null
        : parameters.Count == 0 ? "" : "?" + string.Join('&', parameters.Select(it => $"{it.Key}={it.Value}"));

    public static void ShowPrompt() => new RateThisAppDialogBuilder { UseAgeGate = currentConfiguration?.UseAgeGate ?? true }.Show();

    private protected void Open(string key, string appIdentifier, Dictionary<string, string>? parameters)
    {
        ArgumentNullException.ThrowIfNull(appIdentifier);
        parameters ??= [];
        parameters[key] = appIdentifier;
        if (BaseProductPageUri == "") Log.Warning("No store URL is configured, so no page was opened");
        else Web.Open(BaseProductPageUri + ToQueryString(parameters));
    }
}

/// <summary>The platform used here. Desktops have no in-store review, so the game shows its own dialog.</summary>
public class GooglePlay : AppDistributionPlatform
{
    public override void OpenProductPage(string appIdentifier, Dictionary<string, string>? parameters) => Open("id", appIdentifier, parameters);

    public override void TriggerRating()
    {
        RateThisAppManager.LogRating();
        ShowPrompt();
    }
}

public class AmazonAppStore : AppDistributionPlatform
{
    public override void OpenProductPage(string appIdentifier, Dictionary<string, string>? parameters) => Open("p", appIdentifier, parameters);
    public override void TriggerRating() => ShowPrompt();
}

/// <summary>Looks up the numeric ID of the product page first.</summary>
public partial class AppleAppStore : AppDistributionPlatform
{
    const float ReopenDelay = 0.5f;
    readonly HashSet<string> opening = [];

    [GeneratedRegex("\"trackId\":(?<TrackID>\\d+)")]
    private static partial Regex TrackId { get; }

    public string LookupUri { get; init; } = "https://lookup.invalid/lookup";
    public override void TriggerRating() => ShowPrompt();

    public override void OpenProductPage(string appIdentifier, Dictionary<string, string>? parameters)
    {
        ArgumentNullException.ThrowIfNull(appIdentifier);
        if (!opening.Add(appIdentifier)) Log.Warning("Cannot open " + appIdentifier + " product page due to it already opening or being open.");
        else if (RateThisAppManager.Current is { } manager) manager.Run(LookUp(appIdentifier, parameters ?? []));
        else opening.Remove(appIdentifier);
    }

    IEnumerator LookUp(string appIdentifier, Dictionary<string, string> parameters)
    {
        parameters["bundleId"] = appIdentifier;
        string query = ToQueryString(parameters)!;
        WebRequest request = new("GET", LookupUri + query);
        request.Send();
        yield return request;
        if (request.Result == WebResult.Done && TrackId.Match(System.Text.Encoding.UTF8.GetString(request.Data)) is { Success: true } found)
        {
            Web.Open(BaseProductPageUri + found.Groups["TrackID"].Value + query);
            yield return Wait.Seconds(ReopenDelay);
        }
        opening.Remove(appIdentifier);
    }
}
