using Vorel.Attributes;
using Vorel.Patterns.Singleton;

namespace Vorel.Initialization;

/// What can be set about one module. Each module derives its own.
public abstract class ModuleSettings : DataAsset
{
    [Stored] public bool _isEnabled = true;
    public bool IsEnabled { get => _isEnabled; set => _isEnabled = value; }
}

/// For modules whose settings differ from store to store.
public abstract class PlatformSpecificModuleSettings : ModuleSettings;

/// The registry of all modules' settings.
[ResourcePath("Initialization/FrameworkSettings")]
public sealed class FrameworkSettings : ScriptableSingleton<FrameworkSettings>
{
    [Stored] public ModuleSettings?[]? _settings = [];
    public ModuleSettings?[]? Settings { get => _settings; set => _settings = value; }

    public T? Get<T>() where T : ModuleSettings
    {
        foreach (var it in _settings ?? [])
            if (it is T found && found != null) return found;
        return null;
    }
}
