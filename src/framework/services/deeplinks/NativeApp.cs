namespace Vorel.DeepLinks.Interop;

/// <summary>Receives links that start the program. Forwards them to the latest listener's node, or stores the last one until there is a
/// listener.</summary>
public static class NativeApp
{
    static string? s_listenerName, pendingUrl;
    static NativeApp() => Statics.OnReset(() => (s_listenerName, pendingUrl) = (null, null));

    public static void SetListener(Component component)
    {
        ArgumentNullException.ThrowIfNull(component);
        s_listenerName = component.Node.Name;
        if (pendingUrl is not { } link) return;
        pendingUrl = null;
        Open(link);
    }

    public static void Open(string link)
    {
        if (s_listenerName is { } listener) MainThread.Post(() => MainThread.Send(listener, nameof(DeepLinkManager.OnOpenUrl), link));
        else pendingUrl = link;
    }
}
