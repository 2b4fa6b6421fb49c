using System.Net;
using System.Text;
using WebRequest = Engine.WebRequest;

namespace Velmora.Tests.Engine;

public sealed class WebTests : IDisposable
{
    readonly Headless game = Headless.Start();
    readonly HttpListener server;
    readonly string address;

    public WebTests()
    {
        (server, address) = StartServer();
        _ = Serve();
    }

    static (HttpListener server, string address) StartServer()
    {
        for (;;)
        {
            var (server, address) = (new HttpListener(), $"http://localhost:{Random.Shared.Next(20000, 60000)}/");
            server.Prefixes.Add(address);
            try
            {
                server.Start();
                return (server, address);
            }
            catch (HttpListenerException) { }              // the port is taken
        }
    }

    public void Dispose()
    {
        server.Close();
        game.Dispose();
    }

    async Task Serve()
    {
        try
        {
            while (server.IsListening)
            {
                var context = await server.GetContextAsync();
                string body = await new StreamReader(context.Request.InputStream).ReadToEndAsync();
                if (context.Request.Url!.AbsolutePath == "/slow") continue;
                if (context.Request.Url!.AbsolutePath == "/none") context.Response.StatusCode = 404;
                context.Response.Headers["X-Kind"] = context.Request.ContentType ?? "-";
                byte[] response = context.Request.Url.AbsolutePath == "/big" ? new byte[700_000]
                    : Encoding.UTF8.GetBytes(context.Request.HttpMethod + body + context.Request.Headers["X-Key"]);
                context.Response.ContentLength64 = response.Length;
                await context.Response.OutputStream.WriteAsync(response);
                context.Response.Close();
            }
        }
        catch (Exception error) when (error is HttpListenerException or ObjectDisposedException) { }
    }

    [Fact]
    public void A_response_arrives_in_a_later_frame()
    {
        var request = new WebRequest("POST", address) { Body = "hi"u8.ToArray(), ContentType = "application/json", Headers = { ["X-Key"] = "k" } };
        request.Send();
        Assert.Equal((false, WebResult.Running, -1L), (request.IsOver, request.Result, request.StatusCode));
        game.Until(() => request.IsOver, 1000);
        Assert.Equal((WebResult.Done, 200L, "POSThik", "application/json"),
            (request.Result, request.StatusCode, Encoding.UTF8.GetString(request.Data), request.GetResponseHeader("x-kind")));
        var missing = new WebRequest("GET", address + "none");
        missing.Send();
        game.Until(() => missing.IsOver, 1000);
        Assert.Equal((WebResult.HttpError, 404L), (missing.Result, missing.StatusCode));
    }

    sealed class LimitedSink(long max) : IWebSink
    {
        public long Length, Received;
        public bool IsComplete;
        public void SetLength(long bytes) => Length = bytes;
        public bool Write(byte[] data, int count) => (Received += count) <= max;
        public void Complete() => IsComplete = true;
    }

    [Theory]
    [InlineData(1_000_000, WebResult.Done)]
    [InlineData(300_000, WebResult.BadData)]
    public void A_sink_receives_chunks_and_may_refuse(long max, WebResult result)
    {
        var sink = new LimitedSink(max);
        var request = new WebRequest("GET", address + "big") { Sink = sink };
        request.Send();
        game.Until(() => request.IsOver, 1000);
        Assert.Equal((result, 700_000, result == WebResult.Done), (request.Result, sink.Length, sink.IsComplete));
    }

    [Fact]
    public void Unreachable_addresses_result_in_NoConnection()
    {
        var slow = new WebRequest("GET", address + "slow");
        slow.Send();
        slow.Abort();
        Assert.Equal((true, WebResult.NoConnection), (slow.IsOver, slow.Result));
        Web.LocalHandler = request => request.Address.EndsWith("local", StringComparison.Ordinal) ? [1, 2] : null;
        foreach (var (url, result) in new[]
            { ("https://x.invalid/local", WebResult.Done), ("https://x.invalid/", WebResult.NoConnection), ("file:///etc/hosts", WebResult.NoConnection) })
        {
            var request = new WebRequest("GET", url);
            request.Send();
            Assert.False(request.IsOver);
            game.Frame();
            Assert.Equal((true, result), (request.IsOver, request.Result));
        }
        Assert.False(Web.Open("file:///etc/hosts"));
        Assert.True(Web.Open("https://x.invalid/a"));
    }

    /// Background tasks go on after their run has ended, but the next run must not receive their results.
    [Fact]
    public void Results_for_a_run_that_has_ended_are_dropped()
    {
        List<string> received = [];
        using var hasNextStarted = new ManualResetEventSlim();
        Task Worker(string name) => Task.Run(() =>
        {
            hasNextStarted.Wait();
            MainThread.Post(() => received.Add(name));
        });
        var first = Worker("first");
        game.Dispose();
        using var next = Headless.Start();
        var second = Worker("second");
        hasNextStarted.Set();
        Task.WaitAll(first, second);
        next.Frame(2);
        Assert.Equal(["second"], received);
    }
}
