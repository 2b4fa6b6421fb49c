// Data assets with a single instance, found at the path that their type declares.
using System.Reflection;
using Vorel.Attributes;

namespace Vorel.Patterns.Singleton;

public abstract class ScriptableSingleton : DataAsset;

public abstract class ScriptableSingleton<T> : ScriptableSingleton where T : ScriptableSingleton<T>
{
    static readonly string? path = typeof(T).GetCustomAttribute<ResourcePathAttribute>(true)?.Path;
    static T? instance;

    static ScriptableSingleton() => Statics.OnReset(() => instance = null);

    /// <summary>Null if there is no such asset.</summary>
    public static T? Instance
    {
        get
        {
            if (instance is not { Exists: true }) instance = string.IsNullOrEmpty(path) ? null : Resources.Load<T>(path);
            return instance;
        }
    }

    public static bool IsInstanceNull => instance is not { Exists: true };

    protected override void OnDestroyed()
    {
        if (ReferenceEquals(instance, this)) instance = null;
    }
}
