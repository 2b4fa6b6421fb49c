using Engine.Canvases;
using Vorel.Core;

namespace Vorel.VorelNetwork;

/// <summary>Builds the full URL of an image from its name.</summary>
public static class UriExtensions
{
    static string? Pattern => CoreServices.Get<IVorelNetworkService>() == null ? null : VorelNetworkService.Configuration?.BaseUri;

    public static string BuildAssetUri(string assetName) => Pattern is { } pattern ? string.Format(CultureInfo.InvariantCulture, pattern, assetName) : "";

    public static void BuildAssetUri(ConfigURIs? config, List<string> uris)
    {
        if (config == null || Pattern == null) return;
        foreach (var it in config.Creatives) uris.Add(BuildAssetUri(it.URI ?? ""));
    }
}

public static class MathExtensions
{
    const double Factor = 100;

    public static double Truncate(double value) => Math.Truncate(value);

    /// <summary>Rounds the decimal representation; otherwise 2.345 would already be below its midpoint.</summary>
    public static float TruncateToTwoDecimals(float value) =>
        MathF.Abs(value) < 1e7f ? (float)Math.Round((decimal)value, 2, MidpointRounding.AwayFromZero) : value;

    public static float TruncateTwoDecimalsNoRounding(float value) => (float)(Math.Truncate(value * Factor) / Factor);
}

public static class GraphicExtensions
{
    public static Sprite SpriteFromTexture(Texture texture) => new(texture, 1);
}
