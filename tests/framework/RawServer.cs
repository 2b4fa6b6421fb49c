using System.Net;
using System.Net.Sockets;
using System.Text;

namespace Velmora.Tests.Framework;

/// Sends whatever a test wants, including what no web server would send.
sealed class RawServer : IDisposable
{
    readonly TcpListener listener = new(IPAddress.Loopback, 0);
    readonly Func<string, Stream, Task> handler;

    public string Address { get; }

    /// The test writes the response, given the first line of the request. Then the connection is closed.
    public RawServer(Func<string, Stream, Task> respond)
    {
        this.handler = respond;
        listener.Start();
        Address = $"http://{listener.LocalEndpoint}/";
        _ = Serve();
    }

    async Task Serve()
    {
        try { while (true) _ = HandleRequest(await listener.AcceptTcpClientAsync()); }
        catch (Exception error) when (error is SocketException or ObjectDisposedException) { }
    }

    async Task HandleRequest(TcpClient client)
    {
        using (client)
        {
            try
            {
                var stream = client.GetStream();
                var request = new StringBuilder();
                byte[] buffer = new byte[65536];
                while (!request.ToString().Contains("\r\n\r\n")) request.Append(Encoding.UTF8.GetString(buffer, 0, await stream.ReadAtLeastAsync(buffer, 1)));
                await handler(request.ToString().Split('\r')[0], stream);
                client.Client.Shutdown(SocketShutdown.Send);
                while (await stream.ReadAsync(buffer) > 0) { }                            // or the client loses what it has not read yet
            }
            catch (IOException) { }                                                       // the client has disconnected
        }
    }

    public void Dispose() => listener.Dispose();
}
