// Names and versions of the framework's modules.
using Vorel.Attributes;
using Vorel.Patterns.Singleton;

namespace Vorel.Projects;

[ResourcePath("Metadata/ProjectMetadata")]
public class ProjectMetadata : ScriptableSingleton<ProjectMetadata>
{
    [Stored] public ModuleMetadata[] _modulesMetadata = [];

    public ModuleMetadata[] ModulesMetadata { get => _modulesMetadata; set => _modulesMetadata = value; }

    public ModuleMetadata? GetModuleMetadata(string? name)
    {
        if (string.IsNullOrEmpty(name)) throw new ArgumentException("Parameter \"name\" is null or empty.");
        return Array.Find(_modulesMetadata, it => string.Equals(it.Name, name, StringComparison.OrdinalIgnoreCase));
    }
}

[Record]
public class ModuleMetadata
{
    [Stored] public string _name = "";
    [Stored] public SerializableVersion? _version;
    [Stored] public SerializableVersion? _sdkVersion;

    public string Name => _name;
    public SerializableVersion? Version => _version;
    public SerializableVersion? SdkVersion => _sdkVersion;                                // of the third-party library that the module wraps

    public ModuleMetadata() { }

    public ModuleMetadata(string name, SerializableVersion? version, SerializableVersion? sdkVersion) =>
        (_name, _version, _sdkVersion) = (name, version, sdkVersion);
}
