namespace Vorel.Addressables;

/// <summary>Refers to an asset by address and holds it from loading until release.</summary>
public class AssetReference<T>(string guid) where T : EngineObject
{
    public string AssetGUID { get; } = guid;
    public T? Asset { get; private set; }
    public Operation<T>? Loading { get; private set; }

    public bool IsLoaded => Asset != null;

    public Operation<T> LoadAssetAsync()
    {
        var operation = Loading = Resources.LoadAsync<T>(AssetGUID);
        operation.Done += () =>
        {
            if (ReferenceEquals(Loading, operation)) Asset = operation.Result;
        };
        return operation;
    }

    public void ReleaseAsset() => (Asset, Loading) = (null, null);
}
