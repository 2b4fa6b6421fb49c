namespace Vorel.Utilities;

public interface IInstanceCache<T> where T : EngineObject
{
    IEnumerable<T> Instances { get; }
    T? GetAsset(T instance);
    T GetInstance(T asset);
}

/// <summary>Keeps one live copy of each asset.</summary>
public sealed class InstanceCache<T> : IInstanceCache<T>, IDisposable where T : EngineObject
{
    readonly Dictionary<T, T> instances = [];
    readonly Dictionary<T, T> assets = [];
    bool isDisposed;

    public IEnumerable<T> Instances => instances.Values;

    public T GetInstance(T asset)
    {
        if (asset == null) throw new ArgumentNullException(nameof(asset));
        if (instances.TryGetValue(asset, out var instance)) return instance;
        instance = EngineObject.Copy(asset);
        instances[asset] = instance;
        assets[instance] = asset;
        return instance;
    }

    public T? GetAsset(T instance)
    {
        if (instance == null) throw new ArgumentNullException(nameof(instance));
        return assets.GetValueOrDefault(instance);
    }

    public void Dispose()
    {
        ObjectDisposedException.ThrowIf(isDisposed, this);
        isDisposed = true;
        foreach (var instance in instances.Values) EngineObject.Destroy(instance);
        instances.Clear();
        assets.Clear();
    }
}
