// Helpers for two-dimensional arrays, indexed [x, y].
namespace Vorel.Extensions;

public static class ArrayExtensions
{
    public static void CopyTo<T>(this T[,] self, T[,] other)
    {
        ArgumentNullException.ThrowIfNull(self);
        ArgumentNullException.ThrowIfNull(other);
        if (self.GetLength(0) != other.GetLength(0) || self.GetLength(1) != other.GetLength(1)) throw new ArgumentException("The arrays have different dimensions.");
        Array.Copy(self, other, self.Length);
    }

    /// <summary>Keeps every column: equal keys stay in order, columns without a key come last.</summary>
    public static T[,] WithSortedColumns<T>(this T[,] self, int rowIndex, int startIndex, int endIndex, IComparer<T>? comparer = null) where T : class?
    {
        ArgumentNullException.ThrowIfNull(self);
        int columns = self.GetLength(0), rows = self.GetLength(1);
        CheckRange(startIndex, endIndex, columns);
        if (rowIndex < 0 || rowIndex >= rows) throw new ArgumentOutOfRangeException(nameof(rowIndex));
        int[] order = GetSortedIndices(columns, startIndex, endIndex, x => self[x, rowIndex], comparer);
        var result = new T[columns, rows];
        for (int x = 0; x < columns; x++)
            for (int y = 0; y < rows; y++) result[x, y] = self[order[x], y];
        return result;
    }

    public static T[,] WithSortedRows<T>(this T[,] self, int columnIndex, int startIndex, int endIndex, IComparer<T>? comparer = null) where T : class?
    {
        ArgumentNullException.ThrowIfNull(self);
        int columns = self.GetLength(0), rows = self.GetLength(1);
        CheckRange(startIndex, endIndex, rows);
        if (columnIndex < 0 || columnIndex >= columns) throw new ArgumentOutOfRangeException(nameof(columnIndex));
        int[] order = GetSortedIndices(rows, startIndex, endIndex, y => self[columnIndex, y], comparer);
        var result = new T[columns, rows];
        for (int x = 0; x < columns; x++)
            for (int y = 0; y < rows; y++) result[x, y] = self[x, order[y]];
        return result;
    }

    public static void SortColumns<T>(this T[,] self, int rowIndex, int startIndex, int endIndex, IComparer<T>? comparer = null) where T : class? =>
        self.WithSortedColumns(rowIndex, startIndex, endIndex, comparer).CopyTo(self);

    public static void SortRows<T>(this T[,] self, int columnIndex, int startIndex, int endIndex, IComparer<T>? comparer = null) where T : class? =>
        self.WithSortedRows(columnIndex, startIndex, endIndex, comparer).CopyTo(self);

    static void CheckRange(int startIndex, int endIndex, int count)
    {
        if (startIndex < 0 || startIndex >= count) throw new ArgumentOutOfRangeException(nameof(startIndex));
        if (endIndex < 0 || endIndex > count) throw new ArgumentOutOfRangeException(nameof(endIndex));
    }

    static int[] GetSortedIndices<T>(int count, int startIndex, int endIndex, Func<int, T?> key, IComparer<T>? comparer) where T : class?
    {
        int[] order = [.. Enumerable.Range(0, count)];
        if (startIndex >= endIndex) return order;
        var block = order[startIndex..endIndex].OrderBy(i => key(i) is null).ThenBy(i => key(i)!, comparer ?? Comparer<T>.Default);
        block.ToArray().CopyTo(order, startIndex);
        return order;
    }
}
