// A request to a time server, repeated until it is answered or all attempts have been used.
using System.Net;
using System.Net.Sockets;
using Vorel.Utilities;
using CancellationTokenSource = System.Threading.CancellationTokenSource;

namespace Vorel.Ntp;

public class NtpClientRequest
{
    static readonly DateTime s_epoch = new(1900, 1, 1, 0, 0, 0, DateTimeKind.Utc);

    readonly object gate = new();
    readonly string _hostName;
    readonly int _port;
    readonly Timer _timer = new(0);
    CancellationTokenSource? cancellation;
    bool _isRequestActive;
    bool _didTimeoutOccur;
    int _attemptCount;

    // Written by network threads under the lock, read by the main thread every frame.
    IPAddress[]? _ipAddresses;
    bool _didReceiveResponse, didProgress, didAttemptFail;
    DateTime _result;

    public Action<NtpClientRequest>? ResponseReceived { get; set; }
    public Action<NtpClientRequest>? TimeoutElapsed { get; set; }
    public int AttemptCountMax { get; set; } = 1;
    public float TimeoutDuration { get; set; }
    public DateTime Result => _result;

    public NtpClientRequest(string hostName, int port)
    {
        (_hostName, _port) = (hostName, port);
        _timer.OnDone = FailAttempt;
    }

    public void Send()
    {
        if (_isRequestActive) return;
        Stop();
        _isRequestActive = true;
        UpdateRunner.UpdateCallback += Update;
        _timer.Start(TimeoutDuration);
        cancellation = new CancellationTokenSource();
        BackgroundTasks.Track(Exchange(_attemptCount, cancellation));
    }

    public void Stop()
    {
        UpdateRunner.UpdateCallback -= Update;
        cancellation?.Cancel();
        cancellation = null;
        lock (gate) _didReceiveResponse = didProgress = didAttemptFail = false;
        _isRequestActive = _didTimeoutOccur = false;
        _timer.Stop();
    }

    void Update()
    {
        bool progressed, failed;
        lock (gate)
        {
            (progressed, failed) = (didProgress, didAttemptFail);
            didProgress = didAttemptFail = false;
        }
        if (progressed) _timer.Restart();
        if (failed) FailAttempt();
        else _timer.Update();

        bool answered;
        lock (gate) answered = _didReceiveResponse;
        if (answered)
        {
            Stop();
            ResponseReceived?.Invoke(this);
        }
        else if (_didTimeoutOccur)
        {
            Stop();
            TimeoutElapsed?.Invoke(this);
        }
    }

    void FailAttempt()
    {
        _attemptCount++;
        if (_attemptCount < AttemptCountMax)
        {
            _isRequestActive = false;
            Send();
        }
        else _didTimeoutOccur = true;
    }

    // Runs on network threads, so it only sets the fields above.
    async Task Exchange(int attempt, CancellationTokenSource cancel)
    {
        try
        {
            if (_ipAddresses is null)
            {
                var addresses = await Dns.GetHostAddressesAsync(_hostName, cancel.Token);
                UpdateState(cancel, () => (_ipAddresses, didProgress) = (addresses, true));
            }
            var address = _ipAddresses![attempt % _ipAddresses.Length];
            byte[] buffer = new NtpDatagram(NtpMode.Client, NtpVersion.V4, LeapSecondIndicator.NoWarning).Bytes;
            using var socket = new Socket(address.AddressFamily, SocketType.Dgram, ProtocolType.Udp);
            socket.SetSocketOption(SocketOptionLevel.Socket, SocketOptionName.ReuseAddress, true);
            socket.SendTimeout = socket.ReceiveTimeout = (int)(TimeoutDuration / 2) * 1000;
            await socket.ConnectAsync(new IPEndPoint(address, _port), cancel.Token);

            // Sent twice, because datagrams can get lost.
            for (int i = 0; i < 2; i++)
            {
                await socket.SendAsync(buffer, cancel.Token);
                UpdateState(cancel, () => didProgress = true);
            }
            int received = await socket.ReceiveAsync(buffer, cancel.Token);
            ulong milliseconds = received == buffer.Length ? new NtpDatagram(buffer).TransmitTimestamp : 0;
            UpdateState(cancel, () =>
            {
                if (milliseconds == 0) didAttemptFail = true;
                else (_result, _didReceiveResponse) = (s_epoch.AddMilliseconds(milliseconds), true);
            });
        }
        catch (OperationCanceledException)
        {
            // The request has ended or moved on to its next attempt.
        }
        catch (Exception error)
        {
            // The attempt ends with its timeout.
            if (!cancel.IsCancellationRequested) MainThread.Post(() => Log.Error(error));
        }
    }

    // Ignores a late response to an earlier attempt.
    void UpdateState(CancellationTokenSource cancel, Action update)
    {
        lock (gate)
        {
            cancel.Token.ThrowIfCancellationRequested();
            update();
        }
    }
}
