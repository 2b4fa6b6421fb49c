namespace Vorel.Patterns.Singleton;

/// <summary>A plain object, made with its default constructor on first use.</summary>
public class Singleton<T> where T : Singleton<T>, new()
{
    static T? instance;

    static Singleton() => Statics.OnReset(() => instance = null);

    public static bool IsInstanceNull => Current is null;

    /// <summary>Null where there is none, now or any more.</summary>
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
        // Kept before it is initialized, so that Initialize may ask for Instance.
        instance = new T();
        instance.Initialize();
    }

    public virtual void Clear() => instance = null;
    protected virtual void Initialize() { }
}
