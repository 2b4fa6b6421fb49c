namespace Engine;

/// <summary>Marks fields of components, data assets and records that copies keep.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class StoredAttribute : Attribute
{
    /// <summary>The value never changes once the template is built, so all copies share it.</summary>
    public bool IsShared { get; init; }
}

/// <summary>Marks a plain class or struct that is copied with its owner.</summary>
[AttributeUsage(AttributeTargets.Class | AttributeTargets.Struct)]
public sealed class RecordAttribute : Attribute;

/// <summary>Called before an object is copied and after a copy is filled.</summary>
public interface IStored
{
    void BeforeStore();
    void AfterLoad();
}
