using System.Net.Http.Headers;
using System.Net.Security;

namespace Engine;

/// <summary>One question to a server. Answers arrive at the start of a later frame, never inside Send.</summary>
public sealed class WebRequest(string method, string address) : IWait
{
    const int Piece = 256 * 1024, Turns = 5;
    const long Most = 32 << 20;                                                           // bytes of an answer that is kept in memory

    static readonly HttpClient shared = Client(null);

    readonly Operation operation = new();
    readonly CancellationTokenSource stop = new();
    readonly Dictionary<string, string> answered = new(StringComparer.OrdinalIgnoreCase);
    long received;
    bool isSent;

    public string Address => address;
    public Dictionary<string, string> Headers { get; } = new(StringComparer.OrdinalIgnoreCase);
    public byte[]? Body;
    public string? BodyKind;                                                              // its media type
    public IWebSink? Sink;                                                                // takes the data in place of Data
    public Func<byte[], bool>? Trusts;                                                    // judges the server's certificate, on a worker thread
    public TimeSpan Patience = TimeSpan.FromMinutes(2);                                   // for the whole answer; who has a sink decides itself

    public bool IsOver => operation.IsOver;
    public WebResult Result { get; private set; }
    public long Code { get; private set; } = -1;                                          // until the headers arrive
    public string Error { get; private set; } = "";
    public byte[] Data { get; private set; } = [];
    public long Received => Interlocked.Read(ref received);
    public string? Header(string name) => answered.GetValueOrDefault(name);

    public Operation Send()
    {
        if (isSent) return operation;
        isSent = true;
        if (!Uri.TryCreate(address, UriKind.Absolute, out var target) || target.Scheme is not ("http" or "https"))
            Later(() => End(WebResult.NoConnection, $"\"{address}\" is no web address"));
        else if (!Web.IsReachable) Later(() => End(WebResult.NoConnection, "No connection"));
        else if (Web.Local?.Invoke(this) is { } local) Later(() => Answer(local));
        else if (Time.IsFixed && !target.IsLoopback) Later(() => End(WebResult.NoConnection, "Tests stay on this machine"));
        else Workers.Watch(Task.Run(() => Ask(target)));
        return operation;
    }

    public void Abort()
    {
        if (IsOver) return;
        stop.Cancel();
        if (!isSent) return;
        End(WebResult.NoConnection, "Aborted");
    }

    void Later(Action work) => Messages.Post(() => { if (!IsOver) work(); });

    void End(WebResult result, string error)
    {
        (Result, Error) = (result, error);
        operation.Finish();
    }

    void Answer(byte[] local)
    {
        Code = 200;
        received = local.Length;
        Sink?.Length(local.Length);
        if (Sink is null) Data = local;
        else if (!Sink.Take(local, local.Length))
        {
            End(WebResult.BadData, "The data was not accepted");
            return;
        }
        Sink?.Complete();
        End(WebResult.Done, "");
    }

    async Task Ask(Uri target)
    {
        try
        {
            if (Sink is null) stop.CancelAfter(Patience);
            using var own = Trusts is null ? null : Client(Trusts);
            using var answer = await Follow(own ?? shared, target).ConfigureAwait(false);
            await OnMain(() => TakeHeaders(answer)).ConfigureAwait(false);
            using var stream = await answer.Content.ReadAsStreamAsync(stop.Token).ConfigureAwait(false);
            if (!await Read(stream).ConfigureAwait(false))
            {
                Later(() => End(WebResult.BadData, "The data was not accepted"));
                return;
            }
            Later(() =>
            {
                Sink?.Complete();
                if (Code is < 200 or >= 300) End(WebResult.Refused, $"{Code} {answer.ReasonPhrase}");
                else End(WebResult.Done, "");
            });
        }
        catch (Exception error)
            when (error is HttpRequestException or IOException or OperationCanceledException or FormatException or InvalidOperationException)
        {
            Later(() => End(WebResult.NoConnection, error.Message));
        }
        catch (Exception error)
        {
            Log.Error(error);
            Later(() => End(WebResult.BadData, error.Message));
        }
    }

    // Settings name the hosts that are asked: nobody is sent on to another one, such as a hotel's login page.
    async Task<HttpResponseMessage> Follow(HttpClient client, Uri target)
    {
        for (int left = Turns; ; left--)
        {
            using var question = Question(target);
            var answer = await client.SendAsync(question, HttpCompletionOption.ResponseHeadersRead, stop.Token).ConfigureAwait(false);
            if (left == 0 || method is not ("GET" or "HEAD") || (int)answer.StatusCode / 100 != 3 || answer.Headers.Location is not { } place) return answer;
            var next = new Uri(target, place);
            if (next.Authority != target.Authority || next.Scheme != target.Scheme && next.Scheme != "https") return answer;
            answer.Dispose();
            target = next;
        }
    }

    HttpRequestMessage Question(Uri target)
    {
        var question = new HttpRequestMessage(new(method), target);
        if (Body is not null) question.Content = new ByteArrayContent(Body);
        if (BodyKind is not null && question.Content is not null) question.Content.Headers.ContentType = MediaTypeHeaderValue.Parse(BodyKind);
        foreach (var (name, value) in Headers)
        {
            if (question.Headers.TryAddWithoutValidation(name, value) || question.Content is null) continue;
            question.Content.Headers.Remove(name);
            question.Content.Headers.TryAddWithoutValidation(name, value);
        }
        return question;
    }

    void TakeHeaders(HttpResponseMessage answer)
    {
        Code = (long)answer.StatusCode;
        foreach (var (name, values) in answer.Headers.Concat(answer.Content.Headers)) answered[name] = string.Join(", ", values);
        if (answer.Content.Headers.ContentLength is { } length) Sink?.Length(length);
    }

    async Task<bool> Read(Stream stream)
    {
        byte[] buffer = new byte[Piece];
        using var whole = new MemoryStream();
        while (true)
        {
            int count = await stream.ReadAtLeastAsync(buffer, Piece, false, stop.Token).ConfigureAwait(false);
            Interlocked.Add(ref received, count);
            if (Sink is null)
            {
                if (whole.Length + count > Most) return false;
                whole.Write(buffer, 0, count);
            }
            else if (count > 0)
            {
                bool isTaken = true;
                await OnMain(() => isTaken = Sink.Take(buffer, count)).ConfigureAwait(false);
                if (!isTaken) return false;
            }
            if (count < Piece) break;
        }
        Data = whole.ToArray();
        return true;
    }

    // The game's code runs on the main thread only; the worker waits for it.
    Task OnMain(Action work)
    {
        var done = new TaskCompletionSource(TaskCreationOptions.RunContinuationsAsynchronously);
        Messages.Post(() =>
        {
            try
            {
                if (!IsOver) work();
                done.SetResult();
            }
            catch (Exception error) { done.SetException(error); }
        });
        return done.Task.WaitAsync(stop.Token);
    }

    static HttpClient Client(Func<byte[], bool>? trusts)
    {
        var handler = new SocketsHttpHandler
            { AllowAutoRedirect = false, ConnectTimeout = TimeSpan.FromSeconds(30), PooledConnectionLifetime = TimeSpan.FromMinutes(5) };
        if (trusts is not null)
            handler.SslOptions = new SslClientAuthenticationOptions
            {
                RemoteCertificateValidationCallback = (_, certificate, _, _) => certificate is not null && trusts(certificate.GetRawCertData()),
            };
        return new(handler) { Timeout = Timeout.InfiniteTimeSpan };
    }
}
