using System.Diagnostics;

namespace Engine;

public enum WebResult { Running, Done, NoConnection, Refused, BadData }

/// Takes an answer in pieces; false aborts.
public interface IWebSink
{
    void Length(long bytes);
    bool Take(byte[] data, int count);
    void Complete();
}

public static class Web
{
    static Web() => Statics.OnReset(() => (Local, IsReachable, Opened) = (null, true, null));

    /// Answers in place of the network; null: the network is asked.
    public static Func<WebRequest, byte[]?>? Local { get; set; }
    public static bool IsReachable { get; set; } = true;

    internal static string? Opened { get; private set; }                                  // the last page, for tests: nothing opens there

    /// In the system's browser; only http and https.
    public static bool Open(string address)
    {
        if (!Uri.TryCreate(address, UriKind.Absolute, out var page) || page.Scheme is not ("http" or "https")) return false;
        Opened = page.AbsoluteUri;
        if (Time.IsFixed) return true;
        try
        {
            using var browser = Process.Start(new ProcessStartInfo(page.AbsoluteUri) { UseShellExecute = true });
            return true;
        }
        catch (Exception error)
        {
            Log.Warning($"No browser opened: {error.Message}");
            return false;
        }
    }
}
