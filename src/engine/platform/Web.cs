namespace Engine;

// answers arrive at step 1 of a later frame, never inside Send
public sealed class WebRequest : IWait
{
    public WebRequest(string method, string address) { }
    public Dictionary<string, string> Headers { get; } = new();
    public byte[]? Body;
    public string? BodyKind;
    public IWebSink? Sink;
    public Func<byte[], bool>? Trusts;
    public Operation Send() => default!;
    public void Abort() { }
    public bool IsOver { get; }
    public WebResult Result { get; }
    public long Code { get; }
    public string Error { get; } = "";
    public byte[] Data { get; } = [];
    public long Received { get; }
    public string? Header(string name) => default!;                                       // code -1 until headers arrive
}

public enum WebResult { Running, Done, NoConnection, Refused, BadData }

// false aborts
public interface IWebSink
{
    void Length(long bytes);
    bool Take(byte[] data, int count);
    void Complete();
}

// hosts answered from a folder; only http(s) is opened
public static class Web
{
    public static Func<WebRequest, byte[]?>? Local { get; set; }
    public static bool IsReachable { get; set; }
    public static bool Open(string address) => default!;
}
