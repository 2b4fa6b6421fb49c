namespace Engine;

public abstract class DataAsset : EngineObject
{
    public static T Make<T>() where T : DataAsset, new() => default!;
    protected virtual void OnCreated() { }
    protected virtual void OnEnabled() { }                                                // both when made; in a maker, once it has returned
    protected virtual void OnDisabled() { }
    protected virtual void OnDestroyed() { }
}

public sealed class TextAsset : EngineObject
{
    public TextAsset(string text) { }
    public string Text { get; } = "";
    public byte[] Bytes { get; } = [];
}
