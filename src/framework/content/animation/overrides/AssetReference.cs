namespace Vorel.Addressables;

/// <summary>Names an asset by its address; it is held from loading to releasing.</summary>
public class AssetReference<T>(string guid) where T : EngineObject
{
    public string AssetGUID { get; } = guid;
    public T? Asset { get; private set; }
    public Operation<T>? Loading { get; private set; }

    public bool IsLoaded => Asset != null;

    public Operation<T> LoadAssetAsync()
    {
        var operation = Loading = Resources.LoadSoon<T>(AssetGUID);
        operation.Done += () =>
        {
            if (ReferenceEquals(Loading, operation)) Asset = operation.Result;
        };
        return operation;
    }

    public void ReleaseAsset() => (Asset, Loading) = (null, null);
}
