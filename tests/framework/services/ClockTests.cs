using System.Buffers.Binary;
using System.Net;
using System.Net.Sockets;
using Engine;
using Vorel.Configurations;
using Vorel.Downloads.Requests;
using Vorel.Ntp;

namespace Velmora.Tests.Framework.Services;

public sealed class ClockTests : IDisposable
{
    readonly Headless game = Headless.Start();
    public void Dispose() => game.Dispose();

    // A local time server whose first responses contain no time.
    sealed class Server : IDisposable
    {
        readonly UdpClient udp = new(new IPEndPoint(IPAddress.Loopback, 0));
        public int Port => ((IPEndPoint)udp.Client.LocalEndPoint!).Port;

        public Server(int emptyResponses, uint seconds) => _ = Serve(emptyResponses, seconds);

        async Task Serve(int emptyResponses, uint seconds)
        {
            try
            {
                var answeredClients = new HashSet<IPEndPoint>();
                while (true)
                {
                    var request = await udp.ReceiveAsync();
                    if (!answeredClients.Add(request.RemoteEndPoint)) continue;
                    byte[] response = new byte[NtpDatagram.Size];
                    if (answeredClients.Count > emptyResponses) BinaryPrimitives.WriteUInt32BigEndian(response.AsSpan(40), seconds);
                    await udp.SendAsync(response, request.RemoteEndPoint);
                }
            }
            catch (Exception error) when (error is ObjectDisposedException or SocketException)
            {
            }
        }

        public void Dispose() => udp.Dispose();
    }

    [Theory]
    [InlineData(2, true)]
    [InlineData(9, false)]
    public void A_time_request_has_five_attempts(int emptyResponses, bool succeeds)
    {
        using var server = new Server(emptyResponses, 3_000_000_000);
        int responses = 0, failures = 0;
        var request = new NtpClientRequest("127.0.0.1", server.Port) { AttemptCountMax = 5, TimeoutDuration = 5 };
        request.ResponseReceived = _ => responses++;
        request.TimeoutElapsed = _ => failures++;
        request.Send();
        game.Until(() => responses + failures > 0, 60);
        Assert.Equal(succeeds ? (1, 0) : (0, 1), (responses, failures));
        if (succeeds) Assert.Equal(new DateTime(1995, 1, 25, 5, 20, 0), request.Result);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(1000)]
    public void The_clock_follows_the_server_and_runs_on_without_a_response(int emptyResponses)
    {
        game.Frame(3);
        using var server = new Server(emptyResponses, 4_100_000_000);
        DynamicConfiguration.Create<ValidatedTimeConfiguration>().LoadFromJsonString($$"""{"Host":"127.0.0.1:{{server.Port}}"}""");
        var before = ValidatedTime.UtcTime;
        ValidatedTime.Refresh();
        if (emptyResponses == 0)
        {
            game.Until(() => ValidatedTime.UtcTime.Year == 2029);
            return;
        }
        game.Seconds(8);
        Assert.Equal(8, (ValidatedTime.UtcTime - before).TotalSeconds, 0.1);
    }

    [Fact]
    public void The_request_is_a_valid_NTP_datagram()
    {
        var request = new NtpDatagram(NtpMode.Client, NtpVersion.V4, LeapSecondIndicator.NoWarning);
        Assert.Equal(0x23, request.Bytes[0]);
        Assert.Equal((3, 4, 0), (request.CurrentMode, request.CurrentVersion, request.LeapIndicator));
        Assert.Equal(1500UL, NtpDatagram.ToTimestamp([0, 0, 0, 1, 0x80, 0, 0, 0], 0));
    }

    [Fact]
    public void Without_a_server_the_device_clock_is_used()
    {
        DateTime? time = null;
        var client = new NtpClient();
        client.RequestInternetTime(_ => Assert.Fail("of an ended run"), null, 1);
        game.Dispose();
        using var nextGame = Headless.Start();
        client.RequestInternetTime(it => time = it, null, 1);
        Assert.Null(time);
        nextGame.Frame(3);
        Assert.NotNull(time);
        Assert.Equal(nextGame.Now, time.Value, TimeSpan.FromSeconds(1));
    }

    [Fact]
    public void The_clock_is_trusted_near_the_last_server_time()
    {
        var configuration = DataAsset.Make<ValidatedTimeConfiguration>();
        var now = new DateTime(2026, 1, 1);
        Assert.True(ValidatedTime.IsClientTimeTrusted(now, now.AddHours(6), 21599, configuration));
        Assert.False(ValidatedTime.IsClientTimeTrusted(now, now.AddHours(6.1), 0, configuration));
        Assert.False(ValidatedTime.IsClientTimeTrusted(now, now, 21600, configuration));
        Assert.False(ValidatedTime.IsClientTimeTrusted(now, now, 0, null));
    }

    [Fact]
    public void Durations_follow_the_device_clock()
    {
        var tracker = new DurationTracker();
        tracker.BeginInMilliseconds();
        game.Now = game.Now.AddMilliseconds(1500);
        Assert.Equal(1500, tracker.EndInMilliseconds(), 1.0);
        tracker.Begin();
        game.Now = game.Now.AddSeconds(10);
        Assert.Equal(10, tracker.CurrentTimeElapsed());
        Assert.Equal(10, tracker.End());
        Assert.Equal(Timestamp.GetUnixTimestamp(), tracker.End());
    }
}
