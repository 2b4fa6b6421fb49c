using Vorel.Utilities;

namespace Vorel.Ntp;

/// <summary>Requests the current time, one request at a time. Later callers join the running request.</summary>
public class NtpClient
{
    public const int Port = 123;
    const int Attempts = 5;

    /// <summary>Configured time server, as "host" or "host:port". If empty, the device clock is used and nothing is sent.</summary>
    public static string HostName { get; set; } = "";

    /// <summary>True without a time server: the device clock may be wrong, but it works offline.</summary>
    public static bool UsesDeviceClock => HostName.Length == 0;

    static NtpClient() => Statics.OnReset(() => HostName = "");

    Action<DateTime>? _responseReceived;
    Action? _timeoutElapsed;
    NtpClientRequest? _activeRequest;
    bool isReadingDeviceClock;

    /// <summary>Reset with every run, because clients live in static fields: one still waiting for an earlier response would never send again.</summary>
    public NtpClient() => Statics.OnReset(() =>
    {
        _activeRequest?.Stop();
        ResetState();
    });

    /// <summary>`timeout` is in seconds and applies to each of the five attempts.</summary>
    public void RequestInternetTime(Action<DateTime>? onResponse, Action? onTimeout, float timeout)
    {
        _responseReceived = _responseReceived - onResponse + onResponse;
        _timeoutElapsed = _timeoutElapsed - onTimeout + onTimeout;
        if (_activeRequest is not null || isReadingDeviceClock) return;
        if (UsesDeviceClock)
        {
            isReadingDeviceClock = true;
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
            if (time is { } utcTime) _responseReceived?.Invoke(utcTime);
            else _timeoutElapsed?.Invoke();
        }
        finally { ResetState(); }                                                         // even if a callback throws: otherwise no new request is sent
    }

    void ResetState() => (_responseReceived, _timeoutElapsed, _activeRequest, isReadingDeviceClock) = (null, null, null, false);
}
