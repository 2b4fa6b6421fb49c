namespace System.Runtime.CompilerServices;

/// <summary>Only in debug builds. Under ./try, .NET 10 takes no more than some changes of methods that copy an array from stored numbers. The compiler looks
/// here first for the helper that copies them, does not find it, and writes the numbers one by one. All else is passed on. Can go with .NET 11, where
/// github.com/dotnet/runtime/issues/131752 is mended.</summary>
static class RuntimeHelpers
{
    static readonly Type real = typeof(object).Assembly.GetType(typeof(RuntimeHelpers).FullName!)!;

    public static readonly Func<Type, object> GetUninitializedObject = real.GetMethod(nameof(GetUninitializedObject))!.CreateDelegate<Func<Type, object>>();
    public static readonly Action<RuntimeTypeHandle> RunClassConstructor = real.GetMethod(nameof(RunClassConstructor))!.CreateDelegate<Action<RuntimeTypeHandle>>();
    public static int GetHashCode(object? it) => ReferenceEqualityComparer.Instance.GetHashCode(it);
    public static T[] GetSubArray<T>(T[] from, Range part) => from.AsSpan(part).ToArray();
    public static ReadOnlySpan<T> CreateSpan<T>(RuntimeFieldHandle numbers) => Spans<T>.Create(numbers);

    static class Spans<T>
    {
        public delegate ReadOnlySpan<T> Maker(RuntimeFieldHandle numbers);
        public static readonly Maker Create = real.GetMethod(nameof(CreateSpan))!.MakeGenericMethod(typeof(T)).CreateDelegate<Maker>();
    }
}
