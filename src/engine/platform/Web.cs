using System.Diagnostics;
using System.Net.NetworkInformation;

namespace Engine;

public enum WebResult { Running, Done, NoConnection, HttpError, BadData }

/// <summary>Receives a response in pieces; returning false aborts.</summary>
public interface IWebSink
{
    void SetLength(long bytes);
    bool Write(byte[] data, int count);
    void Complete();
}

public static class Web
{
    static bool? isReachable;
    static volatile bool hasNetwork = true;
    static Task? monitoring;

    static Web() => Statics.OnReset(() => (LocalHandler, isReachable, LastOpened) = (null, null, null));

    /// <summary>Responds in place of the network, unless it is null or returns null.</summary>
    public static Func<WebRequest, byte[]?>? LocalHandler { get; set; }

    /// <summary>As reported by the system, unless it was set. With a fixed time
    /// step nothing depends on the machine: there is always a network.</summary>
    public static bool IsReachable { get => isReachable ?? (Time.IsFixed || HasNetwork()); set => isReachable = value; }

    static bool HasNetwork()
    {
        StartMonitoring();
        monitoring!.Wait();
        return hasNetwork;
    }

    /// <summary>Asks the system on a worker thread: that takes longer than a frame.</summary>
    internal static void StartMonitoring() => monitoring ??= Task.Run(MonitorNetwork);

    static void MonitorNetwork()
    {
        try
        {
            NetworkChange.NetworkAvailabilityChanged += static (_, change) => hasNetwork = change.IsAvailable;
            hasNetwork = NetworkInterface.GetIsNetworkAvailable();
        }
        catch (Exception error) when (error is NetworkInformationException or PlatformNotSupportedException)
        {
            Log.Warning($"Network changes cannot be detected: {error.Message}");
        }
    }

    internal static string? LastOpened { get; private set; }                              // page or folder, for tests: nothing opens there

    /// <summary>Opens a page in the system's browser; only http and https.</summary>
    public static bool Open(string address)
    {
        if (!Uri.TryCreate(address, UriKind.Absolute, out var page) || page.Scheme is not ("http" or "https")) return false;
        return ShellExecute(page.AbsoluteUri);
    }

    /// <summary>Opens the player's data folder in the system's file manager.</summary>
    public static void OpenFolder() => ShellExecute(Host.OriginalDataFolder);

    static bool ShellExecute(string target)
    {
        LastOpened = target;
        if (Time.IsFixed) return true;
        try
        {
            using var process = Process.Start(new ProcessStartInfo(target) { UseShellExecute = true });
            return true;
        }
        catch (Exception error)
        {
            Log.Warning($"{target} cannot be opened: {error.Message}");
            return false;
        }
    }
}
