using Vorel.Debugging;

namespace Vorel.Authentication.Legacy;

/// <summary>A type of device, and how it recognizes that it belongs to the publisher.</summary>
public interface IDevice
{
    bool IsInternal { get; set; }
    bool UseNetworkValidation { get; }
    string Name { get; }
    void Log(string message);
}

/// <summary>Internal if a tester's preference is set, or if the device name contains the publisher's keyword.</summary>
public class DesktopDevice(string internalKeyword = "") : IDevice
{
    const string InternalKey = nameof(DesktopDevice) + ".IsInternal";

    public bool IsInternal
    {
        get => Prefs.GetInt(InternalKey) == 1 || (internalKeyword.Length > 0 && Name.Contains(internalKeyword, StringComparison.OrdinalIgnoreCase));
        set => Prefs.Set(InternalKey, value ? 1 : 0);
    }

    public bool UseNetworkValidation => true;
    public string Name => Environment.MachineName;
    public void Log(string message) => Devorel.Log(nameof(DesktopDevice), message);
    public override string ToString() => $"{nameof(DesktopDevice)} (Name=\"{Name}\", IsInternal={IsInternal})";
}

/// <summary>The current device. If its own information is not enough, requests a file that exists only in the publisher's network.</summary>
public static class Device
{
    static IDevice? s_currentDevice = new DesktopDevice();
    static bool s_isConnectedToInternalNetwork;
    static NetworkFileRequest? s_fileRequest;
    static InternalNetwork s_network = new();

    static Device() => Statics.OnReset(() =>
    {
        s_currentDevice = new DesktopDevice();
        s_isConnectedToInternalNetwork = false;
        s_fileRequest = null;
        s_network = new();
        FileRequestComplete = null;
    });

    public static event Action? FileRequestComplete;

    public static bool IsInternal
    {
        get => s_currentDevice is { } device && (device.IsInternal || (device.UseNetworkValidation && s_isConnectedToInternalNetwork));
        set { if (s_currentDevice is { } device) device.IsInternal = value; }
    }

    internal static void Configure(IDevice? device, InternalNetwork network) => (s_currentDevice, s_network) = (device, network);

    /// <summary>Sends one request at a time, and none after a positive answer.</summary>
    public static void UpdateStatus()
    {
        if (s_currentDevice is not { } device) return;
        LogStatus(device);
        if (s_fileRequest != null) return;
        if (s_isConnectedToInternalNetwork || !device.UseNetworkValidation)
        {
            FileRequestComplete?.Invoke();
            return;
        }
        s_fileRequest = new(s_network);
        s_fileRequest.RequestComplete += OnNetworkFileRequestCompleted;
        s_fileRequest.Send();
    }

    static void OnNetworkFileRequestCompleted(bool success)
    {
        if (s_currentDevice is { } device) LogStatus(device);
        (s_fileRequest, s_isConnectedToInternalNetwork) = (null, success);
        FileRequestComplete?.Invoke();
    }

    static void LogStatus(IDevice device) => device.Log($"Internal - Device: {device.IsInternal}, Network: {s_isConnectedToInternalNetwork}");
}
