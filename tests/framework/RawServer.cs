using System.Net;
using System.Net.Sockets;
using System.Text;

namespace Velmora.Tests.Framework;

/// Says whatever a test wants, also what no web server would say.
sealed class RawServer : IDisposable
{
    readonly TcpListener listener = new(IPAddress.Loopback, 0);
    readonly Func<string, Stream, Task> answer;

    public string Address { get; }

    /// The answer to a question's first line is written by the test; then the line is closed.
    public RawServer(Func<string, Stream, Task> answer)
    {
        this.answer = answer;
        listener.Start();
        Address = $"http://{listener.LocalEndpoint}/";
        _ = Serve();
    }

    public static RawServer Saying(string text) => new((_, line) => line.WriteAsync(Encoding.UTF8.GetBytes(text)).AsTask());

    async Task Serve()
    {
        try { while (true) _ = Answer(await listener.AcceptTcpClientAsync()); }
        catch (Exception error) when (error is SocketException or ObjectDisposedException) { }
    }

    async Task Answer(TcpClient caller)
    {
        using (caller)
        {
            try
            {
                var line = caller.GetStream();
                var question = new StringBuilder();
                byte[] buffer = new byte[65536];
                while (!question.ToString().Contains("\r\n\r\n")) question.Append(Encoding.UTF8.GetString(buffer, 0, await line.ReadAtLeastAsync(buffer, 1)));
                await answer(question.ToString().Split('\r')[0], line);
                caller.Client.Shutdown(SocketShutdown.Send);
                while (await line.ReadAsync(buffer) > 0) { }                              // else what it has not read yet is lost
            }
            catch (IOException) { }                                                       // it has hung up
        }
    }

    public void Dispose() => listener.Dispose();
}
