using System.Collections;

namespace Scroller.Rotation;

/// <summary>A list without ends: after the last element comes the first.</summary>
public class LoopedList<T> : IList<T>
{
    protected readonly List<T> m_List;

    public LoopedList() => m_List = [];
    public LoopedList(IEnumerable<T> list) => m_List = [.. list];

    public T this[int index]
    {
        get => m_List.Count == 0 ? default! : m_List[GetLoopedIndex(index)];
        set => m_List[GetLoopedIndex(index)] = value;
    }

    public int Count => m_List.Count;
    public bool IsReadOnly => false;

    public int GetLoopedIndex(int index) => Count == 0 ? index : (index % Count + Count) % Count;

    /// <summary>Returns the signed distance of the shorter way around; of two equal ones, the way back.</summary>
    public int GetDeltaIndexBetweenElements(int fromIndex, int toIndex)
    {
        int onward = GetLoopedIndex(toIndex - fromIndex);
        return onward < Count - onward ? onward : onward - Count;
    }

    public int GetDeltaIndexBetweenElements(T fromElement, T toElement)
    {
        int from = IndexOf(fromElement), to = IndexOf(toElement);
        return from >= 0 && to >= 0 ? GetDeltaIndexBetweenElements(from, to)
            : throw new IndexOutOfRangeException($"Unable to find element '{fromElement}' in our list");
    }

    public int IndexOf(T item) => m_List.IndexOf(item);
    public void Insert(int index, T item) => m_List.Insert(index, item);
    public void RemoveAt(int index) => m_List.RemoveAt(index);
    public void Add(T item) => m_List.Add(item);
    public void Clear() => m_List.Clear();
    public bool Contains(T item) => m_List.Contains(item);
    public void CopyTo(T[] array, int arrayIndex) => m_List.CopyTo(array, arrayIndex);
    public bool Remove(T item) => m_List.Remove(item);
    public IEnumerator<T> GetEnumerator() => m_List.GetEnumerator();
    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();
}

/// <summary>The elements of a wheel, in their order.</summary>
public class ScrollableList : LoopedList<ScrollableObject>
{
    public ScrollableList() { }
    public ScrollableList(IEnumerable<ScrollableObject> list) : base(list) { }
}
