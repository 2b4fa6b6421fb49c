using System.Text;

namespace Engine;

/// <summary>Tuning data with a lifecycle of its own: created by the asset registry or in code, and shared by everyone who loads it.</summary>
public abstract class DataAsset : EngineObject
{
    bool isInitialized;

    public static T Make<T>() where T : DataAsset, new()
    {
        var it = new T();
        it.QueueInitialize();
        return it;
    }

    protected virtual void OnCreated() { }
    protected virtual void OnEnabled() { }                                                // both run on creation; in a factory, once it has returned
    protected virtual void OnDisabled() { }
    protected virtual void OnDestroyed() { }

    internal void QueueInitialize()
    {
        if (BuildScope.IsOpen) BuildScope.Defer(this);
        else Initialize();
    }

    internal void Initialize()
    {
        if (isInitialized || IsDestroyed) return;
        isInitialized = true;
        Try(OnCreated);
        Try(OnEnabled);
    }

    internal override void ReleaseResources()
    {
        if (!isInitialized) return;
        Try(OnDisabled);
        Try(OnDestroyed);
    }

    static void Try(Action hook)
    {
        try { hook(); }
        catch (Exception error) { Log.Error(error); }
    }
}

public sealed class TextAsset : EngineObject
{
    string? text;

    public TextAsset(string text) => (this.text, Bytes) = (text, Encoding.UTF8.GetBytes(text));
    internal TextAsset(byte[] file) => Bytes = file;

    public string Text => text ??= new StreamReader(new MemoryStream(Bytes), Encoding.UTF8).ReadToEnd();   // strips a byte order mark
    public byte[] Bytes { get; }

    internal override EngineObject Duplicate() => new TextAsset(Bytes);
}
