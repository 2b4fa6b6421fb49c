// Small stored records for driving animators: a parameter, a list of animators, a layer weight.

namespace Vorel.Animations;

/// <summary>A parameter name with its hash.</summary>
[Record]
public sealed class AnimatorParameter : IStored
{
    [Stored] public string _name = "";
    [Stored] public int _hash;

    public AnimatorParameter() : this("") { }

    public AnimatorParameter(string name)
    {
        ArgumentNullException.ThrowIfNull(name);
        Name = name;
    }

    public string Name
    {
        get => _name;
        set
        {
            _name = value;
            _hash = Maths.HashOf(value);
        }
    }

    public static implicit operator int(AnimatorParameter parameter) => parameter._hash;

    void IStored.BeforeStore() => _hash = Maths.HashOf(_name);
    void IStored.AfterLoad() { }
}

public interface IAnimatorCollection
{
    void ResetTrigger(int id);
    void SetBool(int id, bool value);
    void SetFloat(int id, float value);
    void SetInteger(int id, int value);
    void SetTrigger(int id);
}

/// <summary>Sets parameters on all of its animators and skips destroyed ones.</summary>
[Record]
public class AnimatorList : IList<Animator>, IAnimatorCollection
{
    [Stored] public List<Animator> _items;

    public AnimatorList() => _items = [];

    public AnimatorList(IEnumerable<Animator> collection)
    {
        ArgumentNullException.ThrowIfNull(collection);
        _items = [.. collection];
    }

    public AnimatorList(int capacity)
    {
        ArgumentOutOfRangeException.ThrowIfNegative(capacity);
        _items = new(capacity);
    }

    public virtual void ResetTrigger(int id) => ForEach(it => it.ClearTrigger(id));
    public virtual void SetBool(int id, bool value) => ForEach(it => it.Set(id, value));
    public virtual void SetFloat(int id, float value) => ForEach(it => it.Set(id, value));
    public virtual void SetInteger(int id, int value) => ForEach(it => it.Set(id, value));
    public virtual void SetTrigger(int id) => ForEach(it => it.Trigger(id));

    void ForEach(Action<Animator> change)
    {
        foreach (var it in _items)
            if (it is { Exists: true }) change(it);
    }

    public int Capacity { get => _items.Capacity; set => _items.Capacity = value; }
    public virtual int Count => _items.Count;
    public virtual bool IsReadOnly => false;
    public virtual Animator this[int index] { get => _items[index]; set => _items[index] = value; }
    public virtual void Add(Animator item) => _items.Add(item);
    public virtual void Clear() => _items.Clear();
    public virtual bool Contains(Animator item) => _items.Contains(item);
    public virtual void CopyTo(Animator[] array, int arrayIndex) => _items.CopyTo(array, arrayIndex);
    public virtual bool Remove(Animator item) => _items.Remove(item);
    public virtual int IndexOf(Animator item) => _items.IndexOf(item);
    public virtual void Insert(int index, Animator item) => _items.Insert(index, item);
    public virtual void RemoveAt(int index) => _items.RemoveAt(index);
    public virtual IEnumerator<Animator> GetEnumerator() => _items.GetEnumerator();
    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    public void AddRange(IEnumerable<Animator> collection)
    {
        ArgumentNullException.ThrowIfNull(collection);
        _items.AddRange(collection);
    }
}

public interface IAnimatorLayerSettings
{
    int Index { get; }
    float Weight { get; }
    void Apply(Animator animator);
}

[Record]
public class AnimatorLayerSettings : IAnimatorLayerSettings
{
    [Stored] public int _index;
    [Stored] public float _weight;

    public int Index => _index;
    public float Weight => _weight;

    public void Apply(Animator animator)
    {
        if (animator == null) throw new ArgumentNullException(nameof(animator));
        animator.SetWeight(_index, _weight);
    }
}
