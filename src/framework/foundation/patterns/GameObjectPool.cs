// A pool of scene objects. Free ones are kept inactive below a container.
using Vorel.Patterns.Pooling.Generic;

namespace Vorel.Patterns.Pooling;

public class GameObjectPool : Component
{
    [Stored] public Node? Template;

    readonly Pool<Node> pool;
    Node? container;
    float fillInterval;
    float fillTimer;
    int fillTarget;

    public GameObjectPool() => pool = new Pool<Node>(CreateInstance, Tag, ActivateInstance, DeactivateInstance);

    public string? ContainerName
    {
        get => container?.Name;
        set
        {
            if (!string.IsNullOrEmpty(value) && container != null) container.Name = value;
        }
    }

    public int CountAll => pool.CountAll;
    public int CountActive => pool.CountActive;
    public int CountInactive => pool.CountInactive;

    public event Action<Node>? ActionOnCreate { add => pool.ActionOnCreate += value; remove => pool.ActionOnCreate -= value; }
    public event Action<Node>? ActionOnGet { add => pool.ActionOnGet += value; remove => pool.ActionOnGet -= value; }
    public event Action<Node>? ActionOnRelease { add => pool.ActionOnRelease += value; remove => pool.ActionOnRelease -= value; }

    protected override void OnCreated() => container = new Node(nameof(GameObjectPool), Node, Node.Rect is not null);

    protected override void OnFrame()
    {
        if (fillInterval <= 0) return;
        fillTimer += Time.RealDelta;
        if (fillTimer < fillInterval) return;
        Create();
        fillTimer = 0;
        if (CountAll >= fillTarget) fillInterval = 0;
    }

    public void Create() => pool.Create();
    public Node Get() => pool.Get();
    public Node[] Get(int count) => pool.Get(count);
    public void Release(Node? instance) => pool.Release(instance!);
    public void Release(IEnumerable<Node> instances) => pool.Release(instances);
    public void Fill(int count) => pool.Fill(count);

    /// <summary>Creates one object at a time, so that no single frame pays for all of them.</summary>
    public void TemporalFill(int count, float interval)
    {
        fillInterval = interval;
        fillTarget = Math.Max(fillTarget, count);
    }

    public void Clear()
    {
        while (pool.CountInactive > 0) Destroy(pool.Get());
        pool.Clear();
    }

    Node CreateInstance()
    {
        if (Template == null) return new Node("GameObject", null, Node.Rect is not null);
        var copy = Copy(Template);
        copy.Name = copy.Name.Replace("(Clone)", "");
        copy.LocalPosition = default;
        copy.LocalRotation = Quaternion.Identity;
        return copy;
    }

    void Tag(Node instance)
    {
        if (instance == null) return;
        instance.Add<GameObjectPoolTag>().Pool = this;
        DeactivateInstance(instance);
    }

    void DeactivateInstance(Node instance)
    {
        if (instance == null) return;
        instance.Active = false;
        if (container != null) instance.SetParent(container, keepWorld: false);
    }

    void ActivateInstance(Node instance)
    {
        if (instance == null) return;
        instance.Active = true;
        if (container != null) instance.SetParent(null, keepWorld: false);
    }
}

/// <summary>Remembers the pool of an object, to return it there.</summary>
public class GameObjectPoolTag : Component
{
    public GameObjectPool? Pool { get; set; }

    public void Release() => Pool?.Release(Node);
}
