namespace Vorel.Patterns.Singleton;

/// <summary>A plain object, created with its default constructor on first use.</summary>
public class Singleton<T> where T : Singleton<T>, new()
{
    static T? instance;

    static Singleton() => Statics.OnReset(() => instance = null);

    public static bool IsInstanceNull => Current is null;

    /// <summary>Null if there is no instance. Never creates one.</summary>
    public static T? Current => instance;

    public static T Instance
    {
        get
        {
            PrewarmInstance();
            return instance!;
        }
    }

    public static void PrewarmInstance()
    {
        if (instance is not null) return;
        // Assigned before it is initialized, so that Initialize can use Instance.
        instance = new T();
        instance.Initialize();
    }

    public virtual void Clear() => instance = null;
    protected virtual void Initialize() { }
}
