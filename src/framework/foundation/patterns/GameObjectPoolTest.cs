namespace Vorel.Patterns.Pooling.Tests;

/// <summary>Demonstrates a pool: it fills over time, and the objects it hands out are scattered.</summary>
public class GameObjectPoolTest : Component
{
    [Stored] public Node? _template;
    [Stored] public string _containerName = "TestPool";
    [Stored] public int _fillCount = 50;
    [Stored] public float _fillInterval = 0.5f;
    readonly List<Node> held = [];
    GameObjectPool pool = null!;

    protected override void OnCreated()
    {
        pool = Node.Add<GameObjectPool>();
        pool.ActionOnGet += static it => it.LocalPosition = new Vector3(Rng.Value, Rng.Value, Rng.Value) * 1000;
        pool.ActionOnGet += static it => it.LocalScale = new Vector3(Rng.Range(0.5f, 2f));
        pool.ActionOnRelease += static it =>
        {
            it.LocalPosition = Vector3.Zero;
            it.LocalRotation = Quaternion.Identity;
            it.LocalScale = Vector3.One;
        };
        OnSettingsEdited();
        TemporalFill();
    }

    /// <summary>Call it after changing the settings.</summary>
    public void OnSettingsEdited()
    {
        pool.ContainerName = _containerName;
        pool.Template = _template;
    }

    public void Clear() => pool.Clear();
    public void FillFive() => pool.Fill(5);
    public void Get() => held.Add(pool.Get());
    public void GetFive() => held.AddRange(pool.Get(5));
    public void TemporalFill() => pool.TemporalFill(_fillCount, _fillInterval);

    public void Release()
    {
        if (held.Count == 0) return;
        pool.Release(held[^1]);
        held.RemoveAt(held.Count - 1);
    }

    public void ReturnFive()
    {
        held.Reverse();
        pool.Release(held);
        held.Clear();
    }
}
