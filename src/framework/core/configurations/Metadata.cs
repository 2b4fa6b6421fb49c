using Vorel.Debugging;
using Vorel.Json;
using Vorel.Projects;

namespace Vorel.Configurations;

/// <summary>The version in a configuration's JSON, and the module that the configuration belongs to.</summary>
public class Metadata
{
    public const string Key = "Metadata";
    public const string DevorelTag = "Metadata";

    public static class Keys
    {
        public const string Version = "Version";
        public const string SdkVersion = "SdkVersion";
    }

    static readonly Version s_defaultVersion = new(0, 0);

    Version _version = s_defaultVersion;

    public event Action<Version, Version>? VersionChanged;
    public Version Version { get => _version; set => SetVersion(value); }

    public void Load(Hashtable? content)
    {
        if ((content?[Key] as Hashtable)?[Keys.Version] is string { Length: > 0 } text)
            SetVersion(Version.TryParse(text, out var version) ? version : new(0, 0, 0));
    }

    /// <summary>Reading the first version does not count as a change.</summary>
    public void SetVersion(Version version)
    {
        ArgumentNullException.ThrowIfNull(version);
        if (version == _version) return;
        Version previous = _version;
        _version = version;
        if (previous != s_defaultVersion) VersionChanged?.Invoke(previous, version);
    }

    public static Hashtable CreateHashtable(Type type)
    {
        var table = new JsonTable();
        if (GetSdkVersion(type) is { } sdk) table[Keys.SdkVersion] = sdk;
        table[Keys.Version] = GetModuleVersion(type) ?? "0";
        return table;
    }

    public static ModuleMetadata? GetModuleMetadata(Type type) =>
        GetModuleName(type) is { } name ? ProjectMetadata.Instance?.GetModuleMetadata(name) : null;

    public static string? GetModuleVersion(Type type) => GetModuleMetadata(type)?.Version?.ToString();
    public static string? GetSdkVersion(Type type) => GetModuleMetadata(type)?.SdkVersion?.ToString();

    public static string? GetModuleName(Type type)
    {
        if (!type.IsSubclassOf(typeof(DynamicConfiguration)))
            throw new ArgumentException($"{type.Name} is not a subclass of {nameof(DynamicConfiguration)}.");
        if (PackageOf(type) is { } name) return name;
        Devorel.LogError(DevorelTag, $"Unable to locate module name \"{type.Name}\" in the type-to-module-name-map.");
        return null;
    }

    /// <summary>Derives the package name from the module's namespace: "com.vorel.saving".</summary>
    public static string? PackageOf(Type type) =>
        type.Namespace?.Split('.') is ["Vorel", var module, ..] ? "com.vorel." + module.ToLowerInvariant() : null;
}
