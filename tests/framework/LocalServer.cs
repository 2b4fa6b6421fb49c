using System.Net;
using System.Text;

namespace Velmora.Tests.Framework;

/// A web server on this machine that answers as a test wants it to.
sealed class LocalServer : IDisposable
{
    static int next = 42000 + Environment.ProcessId % 10000;                              // never the same port twice: old connections linger
    readonly HttpListener listener;
    readonly Action<HttpListenerContext> answer;

    public string Address { get; }
    public int Asked { get; private set; }

    public LocalServer(Action<HttpListenerContext> answer)
    {
        this.answer = answer;
        while (true)
        {
            Address = $"http://127.0.0.1:{next++}/";
            listener = new();                                                             // one that found its port taken is of no more use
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
                Asked++;
                context.Response.KeepAlive = false;                                       // this listener loses questions that follow too quickly
                lock (listener) answer(context);
                context.Response.Close();
            }
            catch (Exception error) when (error is HttpListenerException or ObjectDisposedException or InvalidOperationException or IOException)
            {
                if (!listener.IsListening) return;
            }
        }
    }

    public static void Say(HttpListenerContext context, string text, int code = 200)
    {
        context.Response.StatusCode = code;
        context.Response.OutputStream.Write(Encoding.UTF8.GetBytes(text));
    }

    public void Dispose() => listener.Close();
}
