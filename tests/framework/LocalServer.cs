using System.Net;
using System.Text;

namespace Velmora.Tests.Framework;

/// A local web server that responds as the test wants.
sealed class LocalServer : IDisposable
{
    static int nextPort = 42000 + Environment.ProcessId % 10000;                          // never reuses a port, as old connections linger
    readonly HttpListener listener;
    readonly Action<HttpListenerContext> handler;

    public string Address { get; }

    public LocalServer(Action<HttpListenerContext> respond)
    {
        this.handler = respond;
        while (true)
        {
            Address = $"http://127.0.0.1:{nextPort++}/";
            listener = new();                                                             // after a failed start, a listener cannot be used again
            listener.Prefixes.Add(Address);
            try { listener.Start(); break; }
            catch (HttpListenerException) { }
        }
        _ = Serve();
    }

    async Task Serve()
    {
        while (listener.IsListening)
        {
            try
            {
                var context = await listener.GetContextAsync();
                context.Response.KeepAlive = false;                                       // HttpListener loses requests that follow too quickly
                lock (listener) handler(context);
                context.Response.Close();
            }
            catch (Exception error) when (error is HttpListenerException or ObjectDisposedException or InvalidOperationException or IOException)
            {
                if (!listener.IsListening) return;
            }
        }
    }

    public static void Respond(HttpListenerContext context, string text, int code = 200)
    {
        context.Response.StatusCode = code;
        context.Response.OutputStream.Write(Encoding.UTF8.GetBytes(text));
    }

    public void Dispose() => listener.Close();
}
