using Vorel.Debugging;

namespace Vorel.Platforms.Distribution;

/// <summary>Opens a program's store page.</summary>
public interface IDistributionService
{
    void OpenProductPage(string appIdentifier, OrderedDictionary<string, List<string>>? parameters = null);
}

public abstract class DistributionService : IDistributionService
{
    protected abstract string Address { get; }
    protected abstract string IdentifierKey { get; }

    /// <summary>The identifier overrides one given in `parameters`.</summary>
    public void OpenProductPage(string appIdentifier, OrderedDictionary<string, List<string>>? parameters = null)
    {
        ArgumentNullException.ThrowIfNull(appIdentifier);
        OrderedDictionary<string, List<string>> all = parameters == null ? [] : new(parameters);
        all[IdentifierKey] = [appIdentifier];
        string page = $"{Address}?{ToQueryString(all)}";
        if (!Web.Open(page)) Devorel.LogError(nameof(DistributionService), $"Not opened: {page}");
    }

    public static string ToQueryString(OrderedDictionary<string, List<string>> parameters)
    {
        ArgumentNullException.ThrowIfNull(parameters);
        return string.Join('&', parameters.SelectMany(it => it.Value.Select(value => $"{Uri.EscapeDataString(it.Key)}={Uri.EscapeDataString(value)}")));
    }
}

public class GoogleDistributionService : DistributionService
{
    protected override string Address => "https://play.google.com/store/apps/details";
    protected override string IdentifierKey => "id";
}

public class AmazonDistributionService : DistributionService
{
    protected override string Address => "https://www.amazon.com/gp/mas/dl/android";
    protected override string IdentifierKey => "p";
}
