using Vorel.Json;
using Vorel.Patterns.Singleton;

namespace Vorel.DeepLinks;

/// <summary>Receives the deep links that opened the program.</summary>
public class DeepLinkManager : SingletonComponent<DeepLinkManager>
{
    const string UrlKey = "url";

    bool _isInitialized;

    protected override void Initialize()
    {
        base.Initialize();
        if (_isInitialized) return;
        _isInitialized = true;
        Interop.NativeApp.SetListener(this);
    }

    public void OpenUri(string? text) => Handle(text);
    public void OnOpenUrl(string? text) => Handle(text);

    /// <summary>Accepts the link itself, or a JSON object that contains it.</summary>
    public static void Handle(string? text)
    {
        if (string.IsNullOrEmpty(text)) return;
        if (text.TrimStart().StartsWith('{') && text.TableFromJson() is { } table && table.ContainsKey(UrlKey)) text = table[UrlKey]?.ToString();
        DeepLinkHandler.HandleUri(text);
    }
}
