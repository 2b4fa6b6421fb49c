using System.Net.Http.Headers;
using System.Net.Security;

namespace Engine;

/// <summary>An HTTP request. Responses arrive at the start of a later frame, never inside Send.</summary>
public sealed class WebRequest(string method, string address) : IWait
{
    const int BufferSize = 256 * 1024, MaxRedirects = 5;
    const long MaxDataSize = 32 << 20;                                                    // bytes of a response kept in memory

    static readonly HttpClient shared = CreateClient(null);

    readonly Operation operation = new();
    readonly CancellationTokenSource cancellation = new();
    readonly Dictionary<string, string> responseHeaders = new(StringComparer.OrdinalIgnoreCase);
    long received;
    bool isSent;

    public string Address => address;
    public Dictionary<string, string> Headers { get; } = new(StringComparer.OrdinalIgnoreCase);
    public byte[]? Body;
    public string? ContentType;                                                           // media type of Body
    public IWebSink? Sink;                                                                // receives the response in place of Data
    public Func<byte[], bool>? CertificateValidator;                                      // checks the server's certificate, on a worker thread
    public TimeSpan ResponseTimeout = TimeSpan.FromMinutes(2);                            // for the whole response; no limit with a Sink

    public bool IsOver => operation.IsOver;
    public WebResult Result { get; private set; }
    public long StatusCode { get; private set; } = -1;                                    // -1 until the headers arrive
    public string Error { get; private set; } = "";
    public byte[] Data { get; private set; } = [];
    public long Received => Interlocked.Read(ref received);
    public string? GetResponseHeader(string name) => responseHeaders.GetValueOrDefault(name);

    public Operation Send()
    {
        if (isSent) return operation;
        isSent = true;
        if (!Uri.TryCreate(address, UriKind.Absolute, out var target) || target.Scheme is not ("http" or "https"))
            Post(() => End(WebResult.NoConnection, $"\"{address}\" is no web address"));
        else if (!Web.IsReachable) Post(() => End(WebResult.NoConnection, "No connection"));
        else if (Web.LocalHandler?.Invoke(this) is { } data) Post(() => RespondLocally(data));
        else if (Time.IsFixed && !target.IsLoopback) Post(() => End(WebResult.NoConnection, "Tests stay on this machine"));
        else BackgroundTasks.Track(Task.Run(() => RunAsync(target)));
        return operation;
    }

    public void Abort()
    {
        if (IsOver) return;
        cancellation.Cancel();
        if (!isSent) return;
        End(WebResult.NoConnection, "Aborted");
    }

    void Post(Action work) => MainThread.Post(() => { if (!IsOver) work(); });

    void End(WebResult result, string error)
    {
        (Result, Error) = (result, error);
        operation.Finish();
    }

    void RespondLocally(byte[] data)
    {
        StatusCode = 200;
        received = data.Length;
        Sink?.SetLength(data.Length);
        if (Sink is null) Data = data;
        else if (!Sink.Write(data, data.Length))
        {
            End(WebResult.BadData, "The response data was rejected");
            return;
        }
        Sink?.Complete();
        End(WebResult.Done, "");
    }

    async Task RunAsync(Uri target)
    {
        try
        {
            if (Sink is null) cancellation.CancelAfter(ResponseTimeout);
            using var ownClient = CertificateValidator is null ? null : CreateClient(CertificateValidator);
            using var response = await FollowRedirectsAsync(ownClient ?? shared, target).ConfigureAwait(false);
            await RunOnMainThread(() => ReadHeaders(response)).ConfigureAwait(false);
            using var stream = await response.Content.ReadAsStreamAsync(cancellation.Token).ConfigureAwait(false);
            if (!await ReadBodyAsync(stream).ConfigureAwait(false))
            {
                Post(() => End(WebResult.BadData, "The response data was rejected"));
                return;
            }
            Post(() =>
            {
                Sink?.Complete();
                if (StatusCode is < 200 or >= 300) End(WebResult.HttpError, $"{StatusCode} {response.ReasonPhrase}");
                else End(WebResult.Done, "");
            });
        }
        catch (Exception error)
            when (error is HttpRequestException or IOException or OperationCanceledException or FormatException or InvalidOperationException)
        {
            Post(() => End(WebResult.NoConnection, error.Message));
        }
        catch (Exception error)
        {
            Log.Error(error);
            Post(() => End(WebResult.BadData, error.Message));
        }
    }

    // Only the configured hosts are asked: redirects to others, such as a hotel's login page, are not followed.
    async Task<HttpResponseMessage> FollowRedirectsAsync(HttpClient client, Uri target)
    {
        for (int redirectsLeft = MaxRedirects; ; redirectsLeft--)
        {
            using var request = CreateRequest(target);
            var response = await client.SendAsync(request, HttpCompletionOption.ResponseHeadersRead, cancellation.Token).ConfigureAwait(false);
            if (redirectsLeft == 0 || method is not ("GET" or "HEAD") || (int)response.StatusCode / 100 != 3 || response.Headers.Location is not { } location)
                return response;
            var next = new Uri(target, location);
            if (next.Authority != target.Authority || next.Scheme != target.Scheme && next.Scheme != "https") return response;
            response.Dispose();
            target = next;
        }
    }

    HttpRequestMessage CreateRequest(Uri target)
    {
        var request = new HttpRequestMessage(new(method), target);
        if (Body is not null) request.Content = new ByteArrayContent(Body);
        if (ContentType is not null && request.Content is not null) request.Content.Headers.ContentType = MediaTypeHeaderValue.Parse(ContentType);
        foreach (var (name, value) in Headers)
        {
            if (request.Headers.TryAddWithoutValidation(name, value) || request.Content is null) continue;
            request.Content.Headers.Remove(name);
            request.Content.Headers.TryAddWithoutValidation(name, value);
        }
        return request;
    }

    void ReadHeaders(HttpResponseMessage response)
    {
        StatusCode = (long)response.StatusCode;
        foreach (var (name, values) in response.Headers.Concat(response.Content.Headers)) responseHeaders[name] = string.Join(", ", values);
        if (response.Content.Headers.ContentLength is { } length) Sink?.SetLength(length);
    }

    async Task<bool> ReadBodyAsync(Stream stream)
    {
        byte[] buffer = new byte[BufferSize];
        using var body = new MemoryStream();
        while (true)
        {
            int count = await stream.ReadAtLeastAsync(buffer, BufferSize, false, cancellation.Token).ConfigureAwait(false);
            Interlocked.Add(ref received, count);
            if (Sink is null)
            {
                if (body.Length + count > MaxDataSize) return false;
                body.Write(buffer, 0, count);
            }
            else if (count > 0)
            {
                bool isAccepted = true;
                await RunOnMainThread(() => isAccepted = Sink.Write(buffer, count)).ConfigureAwait(false);
                if (!isAccepted) return false;
            }
            if (count < BufferSize) break;
        }
        Data = body.ToArray();
        return true;
    }

    // Game code runs on the main thread only; the worker waits for it.
    Task RunOnMainThread(Action work)
    {
        var done = new TaskCompletionSource(TaskCreationOptions.RunContinuationsAsynchronously);
        MainThread.Post(() =>
        {
            try
            {
                if (!IsOver) work();
                done.SetResult();
            }
            catch (Exception error) { done.SetException(error); }
        });
        return done.Task.WaitAsync(cancellation.Token);
    }

    static HttpClient CreateClient(Func<byte[], bool>? validator)
    {
        var handler = new SocketsHttpHandler
            { AllowAutoRedirect = false, ConnectTimeout = TimeSpan.FromSeconds(30), PooledConnectionLifetime = TimeSpan.FromMinutes(5) };
        if (validator is not null)
            handler.SslOptions = new SslClientAuthenticationOptions
            {
                RemoteCertificateValidationCallback = (_, certificate, _, _) => certificate is not null && validator(certificate.GetRawCertData()),
            };
        return new(handler) { Timeout = Timeout.InfiniteTimeSpan };
    }
}
