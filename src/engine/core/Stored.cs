namespace Engine;

/// on public fields of components, data assets and records
[AttributeUsage(AttributeTargets.Field)]
public sealed class StoredAttribute : Attribute
{
    /// Nobody writes into it once the template stands: all copies read the same.
    public bool IsShared { get; init; }
}

/// a plain class that is copied with its owner
[AttributeUsage(AttributeTargets.Class | AttributeTargets.Struct)]
public sealed class RecordAttribute : Attribute;

/// runs around storing and copying
public interface IStored
{
    void BeforeStore();
    void AfterLoad();
}
