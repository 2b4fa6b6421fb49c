// Attributes for authoring tools. At run time only the resource path is read.

namespace Vorel.Attributes;

/// <summary>The path of a type's only asset, below the resource folders and without extension.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class ResourcePathAttribute : Attribute
{
    public string? Path { get; }

    public ResourcePathAttribute(string? path)
    {
        if (string.IsNullOrEmpty(path)) Log.Error("Invalid path (empty/null).");
        else Path = path[0] == '/' ? path[1..] : path;
    }
}

[AttributeUsage(AttributeTargets.Field)]
public sealed class BitmaskAttribute(Type type) : Attribute
{
    public Type PropertyType { get; } = type;
}

[AttributeUsage(AttributeTargets.Field)]
public sealed class VorelHideInInspectorAttribute : Attribute;

[AttributeUsage(AttributeTargets.Class)]
public sealed class VorelInitializeOnLoadAttribute : Attribute;

[AttributeUsage(AttributeTargets.Field)]
public sealed class ConditionalHide(string conditionSourceField, bool hideInInspector = true) : Attribute
{
    public string ConditionalSourceField { get; } = conditionSourceField;
    public bool HideInInspector { get; } = hideInInspector;
}

[AttributeUsage(AttributeTargets.Field)]
public sealed class ConditionalShow(string conditionSourceField, bool hideInInspector = true) : Attribute
{
    public string ConditionalSourceField { get; } = conditionSourceField;
    public bool HideInInspector { get; } = hideInInspector;
}

[AttributeUsage(AttributeTargets.Field)]
public sealed class DisplayNameAttribute(string displayName) : Attribute
{
    public string DisplayName { get; } = displayName;
}

[AttributeUsage(AttributeTargets.Field)]
public sealed class NonNegativeAttribute : Attribute;

[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class ReadOnlyAttribute : Attribute;
