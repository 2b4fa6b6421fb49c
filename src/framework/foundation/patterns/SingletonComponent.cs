// Managers on a scene object, created on first use and kept across scenes.
using Vorel.Patterns.Observer;

namespace Vorel.Patterns.Singleton;

public abstract class SingletonComponent : SubjectObserver
{
    protected override void OnCreated() => Initialize();

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        Clear();
    }

    public abstract void Clear();
    protected abstract void Initialize();
}

public abstract class SingletonComponent<T> : SingletonComponent where T : SingletonComponent<T>, new()
{
    static T? instance;

    static SingletonComponent() => Statics.OnReset(() => instance = null);

    public static T Instance
    {
        get
        {
            PrewarmInstance();
            return instance!;
        }
    }

    public static bool IsInstanceNull => Current is null;

    /// <summary>Null if there is no live instance. Never creates one.</summary>
    public static T? Current => instance.IfExists();

    public static void PrewarmInstance()
    {
        if (!IsInstanceNull) return;
        // The node has the name of the type. If the scene already has one, it is reused.
        var node = Node.FindByName(typeof(T).Name) ?? new Node(typeof(T).Name);
        instance = node.GetOrAdd<T>();
        node.Persist();
    }

    protected override void Initialize() => instance = (T)this;

    public override void Clear()
    {
        if (ReferenceEquals(instance, this)) instance = null;
    }
}
