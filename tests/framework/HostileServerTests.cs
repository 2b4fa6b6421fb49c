using System.Text;
using Engine;

namespace Velmora.Tests.Framework;

/// Servers that are broken, hijacked, or not what they seem.
public sealed class HostileServerTests
{
    const string OkResponse = "HTTP/1.1 200 OK\r\n";

    static async Task Respond(Stream stream, string response)
    {
        Task Send(string text) => stream.WriteAsync(Encoding.UTF8.GetBytes(text)).AsTask();
        switch (response)
        {
            case "silent": await Task.Delay(10_000); break;
            case "one byte at a time":
                await Send(OkResponse + "Content-Length: 100\r\n\r\n");
                for (int i = 0; i < 100; i++)
                {
                    await Send("x");
                    await Task.Delay(100);
                }
                break;
            case "endless":
                await Send(OkResponse + "\r\n");
                while (true) await stream.WriteAsync(new byte[1 << 20]);
            case "shorter than it says": await Send(OkResponse + "Content-Length: 100\r\n\r\nx"); break;
            case "noise": await Send("\0\u0001\u0002 220 mail.invalid ready\r\n\r\n"); break;
            case "empty": await Send(OkResponse + "Content-Length: 0\r\n\r\n"); break;
            default: await Send($"HTTP/1.1 {response}\r\nContent-Length: 2\r\n\r\nhi"); break;
        }
    }

    [Theory]
    [InlineData("silent", WebResult.NoConnection)]
    [InlineData("one byte at a time", WebResult.NoConnection)]
    [InlineData("endless", WebResult.BadData)]
    [InlineData("shorter than it says", WebResult.NoConnection)]
    [InlineData("noise", WebResult.NoConnection)]
    [InlineData("302 Found\r\nLocation: /again", WebResult.HttpError)]
    [InlineData("302 Found\r\nLocation: file:///etc/hostname", WebResult.HttpError)]
    [InlineData("302 Found\r\nLocation: http://localhost:{0}/home", WebResult.HttpError)]
    [InlineData("302 Found\r\nLocation: /home", WebResult.Done)]
    [InlineData("429 Too Many Requests", WebResult.HttpError)]
    [InlineData("500 Internal Server Error", WebResult.HttpError)]
    [InlineData("empty", WebResult.Done)]
    public void Every_request_ends(string response, WebResult result)
    {
        using var game = Headless.Start();
        using var server = new RawServer((requestLine, stream) => Respond(stream, requestLine.Contains("/home") ? "200 OK" : response));
        response = response.Replace("{0}", $"{new Uri(server.Address).Port}");
        // on a busy machine, an endless response takes a while to exceed the size limit
        var request = new WebRequest("GET", server.Address) { ResponseTimeout = TimeSpan.FromSeconds(response == "endless" ? 60 : 1) };
        request.Send();
        game.Until(() => request.IsOver, 1000);
        Assert.Equal(result, request.Result);
        Assert.True(request.Received < 64 << 20);
    }
}
