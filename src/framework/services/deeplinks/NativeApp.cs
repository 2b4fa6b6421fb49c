namespace Vorel.DeepLinks.Interop;

/// <summary>Whoever started the program with a link hands it in here; the last listener's node is told, or the first one to come.</summary>
public static class NativeApp
{
    static string? s_listener, waiting;
    static NativeApp() => Statics.OnReset(() => (s_listener, waiting) = (null, null));

    public static void SetListener(Component component)
    {
        ArgumentNullException.ThrowIfNull(component);
        s_listener = component.Node.Name;
        if (waiting is not { } link) return;
        waiting = null;
        Open(link);
    }

    public static void Open(string link)
    {
        if (s_listener is { } listener) Messages.Post(() => Messages.Send(listener, nameof(DeepLinkManager.OnOpenUrl), link));
        else waiting = link;
    }
}
