namespace Vorel.Types;

/// <summary>Keeps only the newest items. Thread-safe.</summary>
public class FixedSizedQueue<T> : IEnumerable<T>
{
    readonly Queue<T> _q;
    int _limit;

    public FixedSizedQueue(int size)
    {
        _q = new Queue<T>(size);
        _limit = size;
    }

    public FixedSizedQueue(IEnumerable<T> collection)
    {
        _q = new Queue<T>(collection);
        _limit = _q.Count;
    }

    public int Limit
    {
        get { lock (_q) return _limit; }
        set
        {
            ArgumentOutOfRangeException.ThrowIfNegative(value);
            lock (_q)
            {
                _limit = value;
                Trim();
            }
        }
    }

    public int Count { get { lock (_q) return _q.Count; } }

    public void Enqueue(T item)
    {
        lock (_q)
        {
            _q.Enqueue(item);
            Trim();
        }
    }

    public T Dequeue() { lock (_q) return _q.Dequeue(); }
    public T Peek() { lock (_q) return _q.Peek(); }
    public bool Contains(T item) { lock (_q) return _q.Contains(item); }
    public void Clear() { lock (_q) _q.Clear(); }
    public void CopyTo(T[] array, int index) { lock (_q) _q.CopyTo(array, index); }
    public T[] ToArray() { lock (_q) return _q.ToArray(); }                               // oldest first
    public void TrimExcess() { lock (_q) _q.TrimExcess(); }

    /// <summary>Enumerates a copy, because another thread may add items meanwhile.</summary>
    public IEnumerator<T> GetEnumerator() => ((IEnumerable<T>)ToArray()).GetEnumerator();
    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    void Trim()
    {
        while (_q.Count > _limit) _q.Dequeue();
    }
}
