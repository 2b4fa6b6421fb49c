namespace Engine;

/// <summary>on public fields of components, data assets and records</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class StoredAttribute : Attribute
{
    /// <summary>Nobody writes into it once the template stands: all copies read the same.</summary>
    public bool IsShared { get; init; }
}

/// <summary>a plain class that is copied with its owner</summary>
[AttributeUsage(AttributeTargets.Class | AttributeTargets.Struct)]
public sealed class RecordAttribute : Attribute;

/// <summary>runs around storing and copying</summary>
public interface IStored
{
    void BeforeStore();
    void AfterLoad();
}
