using Vorel.Utilities;

namespace Vorel.Ntp;

/// <summary>Asks for the current time, one request at a time; later callers join the one that runs.</summary>
public class NtpClient
{
    public const int Port = 123;
    const int Attempts = 5;

    /// <summary>The time server comes from the settings, as "host" or "host:port". Without one the device's clock answers and nothing is sent.</summary>
    public static string HostName { get; set; } = "";

    /// <summary>Nobody but the device knows the time: its clock may be wrong, but it needs no network.</summary>
    public static bool AsksDevice => HostName.Length == 0;

    static NtpClient() => Statics.OnReset(() => HostName = "");

    Action<DateTime>? _responseReceived;
    Action? _timeoutElapsed;
    NtpClientRequest? _activeRequest;
    bool isAskingDevice;

    /// <summary>Clients live in classes: one that waited for an ended run's answer would never ask again.</summary>
    public NtpClient() => Statics.OnReset(() =>
    {
        _activeRequest?.Stop();
        Forget();
    });

    /// <summary>The time-out is in seconds for each of five attempts.</summary>
    public void RequestInternetTime(Action<DateTime>? onResponse, Action? onTimeout, float timeout)
    {
        _responseReceived = _responseReceived - onResponse + onResponse;
        _timeoutElapsed = _timeoutElapsed - onTimeout + onTimeout;
        if (_activeRequest is not null || isAskingDevice) return;
        if (AsksDevice)
        {
            isAskingDevice = true;
            DelayCall.ByOneFrame(() => Finish(Time.Utc));
            return;
        }
        string[] address = HostName.Split(':', 2);
        _activeRequest = new NtpClientRequest(address[0], address.Length > 1 && int.TryParse(address[1], out int port) ? port : Port)
        {
            AttemptCountMax = Attempts,
            TimeoutDuration = timeout,
            ResponseReceived = request => Finish(request.Result),
            TimeoutElapsed = _ => Finish(null),
        };
        _activeRequest.Send();
    }

    void Finish(DateTime? time)
    {
        try
        {
            if (time is { } answer) _responseReceived?.Invoke(answer);
            else _timeoutElapsed?.Invoke();
        }
        finally { Forget(); }                                                             // also when a callback fails: it would wait for ever
    }

    void Forget() => (_responseReceived, _timeoutElapsed, _activeRequest, isAskingDevice) = (null, null, null, false);
}
