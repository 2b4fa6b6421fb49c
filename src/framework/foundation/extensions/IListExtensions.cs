namespace Vorel.Extensions;

public static class IListExtensions
{
    public static void AddRangeReverse<T>(this IList<T> self, IEnumerable<T> items)
    {
        foreach (var item in Enumerable.Reverse(items)) self.Add(item);
    }

    /// <summary>Both ends are inclusive.</summary>
    public static bool ContainsWithin<T>(this IList<T> self, T value, int startIndex, int endIndex)
    {
        if (startIndex < 0 || startIndex >= endIndex || startIndex >= self.Count || endIndex >= self.Count) return false;
        for (int i = startIndex; i <= endIndex; i++)
            if (self[i] is { } item && item.Equals(value)) return true;
        return false;
    }

    public static List<T> FindAll<T>(this IList<T> self, Predicate<T> match)
    {
        ArgumentNullException.ThrowIfNull(self);
        ArgumentNullException.ThrowIfNull(match);
        return [.. self.Where(it => match(it))];
    }

    public static T? GetRandom<T>(this IList<T> self)
    {
        if (self is null) throw new ArgumentOutOfRangeException(nameof(self));
        return self.Count == 0 ? default : self[Rng.Range(0, self.Count)];
    }

    public static bool IsNullOrEmpty<T>([System.Diagnostics.CodeAnalysis.NotNullWhen(false)] this IList<T>? self) => self is null || self.Count == 0;

    public static void RemoveDuplicates<T>(this IList<T> self)
    {
        ArgumentNullException.ThrowIfNull(self);
        for (int i = 1; i < self.Count;)
        {
            if (self.Take(i).Contains(self[i])) self.RemoveAt(i);
            else i++;
        }
    }

    /// <summary>Seeded by the shared generator, so that a ride can be repeated from its seed.</summary>
    public static void Shuffle<T>(this IList<T> self) => self.Shuffle(new Random(Rng.Range(0, int.MaxValue)));

    public static void Shuffle<T>(this IList<T> self, Random random)
    {
        for (int n = self.Count; n > 1;)
        {
            int i = random.Next(n);
            n--;
            (self[i], self[n]) = (self[n], self[i]);
        }
    }

    public static void Sort<T>(this IList<T> self, IComparer<T>? comparer = null)
    {
        ArgumentNullException.ThrowIfNull(self);
        var sorted = new List<T>(self);
        sorted.Sort(comparer);
        self.Clear();
        foreach (var item in sorted) self.Add(item);
    }

    public static T[] ToArray<T>(this IList<T> self)
    {
        if (self is null) throw new ArgumentOutOfRangeException(nameof(self));
        var array = new T[self.Count];
        self.CopyTo(array, 0);
        return array;
    }
}
