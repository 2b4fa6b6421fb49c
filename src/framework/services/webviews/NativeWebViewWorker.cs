using Vorel.Debugging;

namespace Vorel.WebViews.Default;

/// <summary>Opens pages in the system's browser. That is a separate program, so the page is reported as closed at once.</summary>
public static class NativeWebViewWorker
{
    const string DebugTag = "WebView";

    static string s_domainWhitelist = "", s_domainBlacklist = "", s_currentUrl = "";
    static NativeWebViewWorker() => Statics.OnReset(() => (s_domainWhitelist, s_domainBlacklist, s_currentUrl) = ("", "", ""));

    public static void OpenURL(string url)
    {
        if (IsAllowed(url) && Web.Open(url)) s_currentUrl = url;
        else Devorel.LogError(DebugTag, $"Not opened: {url}");
        CloseView();
    }

    public static void CloseView() => MainThread.Post(static () =>
    {
        s_currentUrl = "";
        MainThread.Send(nameof(NativeWebViewManager), NativeWebViewManager.CallbackMethodName, nameof(NativeWebViewCallbackKey.Close));
    });

    public static void SetupDomainWhitelist(string domainWhitelist) => (s_domainWhitelist, s_domainBlacklist) = (domainWhitelist, "");
    public static void SetupDomainBlacklist(string domainBlacklist) => (s_domainWhitelist, s_domainBlacklist) = ("", domainBlacklist);

    /// <summary>Does nothing: the browser belongs to the family.</summary>
    public static void SetupPageLoadJavascript(string javascriptSource) => Devorel.Log(DebugTag, "Setting Page Load Javascript");
    public static void SetupAllowScrolling(bool allowScrolling) => Devorel.Log(DebugTag, "Setting Allow Scrolling");
    public static void SetupAllowZooming(bool allowZooming) => Devorel.Log(DebugTag, "Setting Allow Zooming");
    public static string GetCurrentURL() => s_currentUrl;

    // A domain includes its subdomains.
    static bool IsAllowed(string url)
    {
        if (!Uri.TryCreate(url, UriKind.Absolute, out var page)) return false;
        bool Matches(string domains) => domains.Split(',', StringSplitOptions.RemoveEmptyEntries).Any(it =>
            page.Host.Equals(it, StringComparison.OrdinalIgnoreCase) || page.Host.EndsWith("." + it, StringComparison.OrdinalIgnoreCase));
        return (s_domainWhitelist.Length == 0 || Matches(s_domainWhitelist)) && !Matches(s_domainBlacklist);
    }
}
