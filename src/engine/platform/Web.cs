using System.Diagnostics;
using System.Net.NetworkInformation;

namespace Engine;

public enum WebResult { Running, Done, NoConnection, Refused, BadData }

/// <summary>Takes an answer in pieces; false aborts.</summary>
public interface IWebSink
{
    void Length(long bytes);
    bool Take(byte[] data, int count);
    void Complete();
}

public static class Web
{
    static bool? isReachable;
    static volatile bool hasNetwork = true;
    static Task? watching;

    static Web() => Statics.OnReset(() => (Local, isReachable, Opened) = (null, null, null));

    /// <summary>Answers in place of the network; null: the network is asked.</summary>
    public static Func<WebRequest, byte[]?>? Local { get; set; }

    /// <summary>As the system says, unless it was set. In equal steps nothing depends on the machine: then there is a network.</summary>
    public static bool IsReachable { get => isReachable ?? (Time.IsFixed || HasNetwork()); set => isReachable = value; }

    static bool HasNetwork()
    {
        Watch();
        watching!.Wait();
        return hasNetwork;
    }

    /// <summary>Asking the system takes longer than a frame: a worker does it.</summary>
    internal static void Watch() => watching ??= Task.Run(LookAtNetwork);

    static void LookAtNetwork()
    {
        try
        {
            NetworkChange.NetworkAvailabilityChanged += static (_, change) => hasNetwork = change.IsAvailable;
            hasNetwork = NetworkInterface.GetIsNetworkAvailable();
        }
        catch (Exception error) when (error is NetworkInformationException or PlatformNotSupportedException)
        {
            Log.Warning($"The network is not watched: {error.Message}");
        }
    }

    internal static string? Opened { get; private set; }                                  // the last page or folder, for tests: nothing opens there

    /// <summary>In the system's browser; only http and https.</summary>
    public static bool Open(string address)
    {
        if (!Uri.TryCreate(address, UriKind.Absolute, out var page) || page.Scheme is not ("http" or "https")) return false;
        return Show(page.AbsoluteUri);
    }

    /// <summary>The folder of the player's data, in the system's file manager.</summary>
    public static void OpenFolder() => Show(Host.HomeFolder);

    static bool Show(string place)
    {
        Opened = place;
        if (Time.IsFixed) return true;
        try
        {
            using var other = Process.Start(new ProcessStartInfo(place) { UseShellExecute = true });
            return true;
        }
        catch (Exception error)
        {
            Log.Warning($"Nothing opened {place}: {error.Message}");
            return false;
        }
    }
}
