using System.Text;

namespace Engine;

/// <summary>Tuning data with a life of its own: made by the catalogue or by code, shared by whoever loads it.</summary>
public abstract class DataAsset : EngineObject
{
    bool hasBegun;

    public static T Make<T>() where T : DataAsset, new()
    {
        var it = new T();
        it.BeginSoon();
        return it;
    }

    protected virtual void OnCreated() { }
    protected virtual void OnEnabled() { }                                                // both when made; in a maker, once it has returned
    protected virtual void OnDisabled() { }
    protected virtual void OnDestroyed() { }

    internal void BeginSoon()
    {
        if (Workshop.IsOpen) Workshop.Await(this);
        else Begin();
    }

    internal void Begin()
    {
        if (hasBegun || IsGone) return;
        hasBegun = true;
        Try(OnCreated);
        Try(OnEnabled);
    }

    internal override void Released()
    {
        if (!hasBegun) return;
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

    public string Text => text ??= new StreamReader(new MemoryStream(Bytes), Encoding.UTF8).ReadToEnd();   // drops a byte order mark
    public byte[] Bytes { get; }

    internal override EngineObject Duplicate() => new TextAsset(Bytes);
}
