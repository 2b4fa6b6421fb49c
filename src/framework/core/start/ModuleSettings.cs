using Vorel.Attributes;
using Vorel.Patterns.Singleton;

namespace Vorel.Initialization;

/// <summary>The settings of one module. Each module derives its own class.</summary>
public abstract class ModuleSettings : DataAsset
{
    [Stored] public bool _isEnabled = true;
    public bool IsEnabled { get => _isEnabled; set => _isEnabled = value; }
}

/// <summary>For modules whose settings differ from store to store.</summary>
public abstract class PlatformSpecificModuleSettings : ModuleSettings;

/// <summary>The registry of all module settings.</summary>
[ResourcePath("Initialization/FrameworkSettings")]
public sealed class FrameworkSettings : ScriptableSingleton<FrameworkSettings>
{
    [Stored] public ModuleSettings?[]? _settings = [];
    public ModuleSettings?[]? Settings { get => _settings; set => _settings = value; }

    public T? Get<T>() where T : ModuleSettings
    {
        foreach (var it in _settings ?? [])
            if (it is T found) return found;
        return null;
    }
}
