namespace System.Runtime.CompilerServices;

/// <summary>Debug builds only: works around github.com/dotnet/runtime/issues/131752. Under ./try, .NET 10 accepts only a few edits to a method that
/// initializes an array from embedded data. The compiler looks here first for the helper that copies this data, does not find it, and emits the
/// elements one by one. Everything else is forwarded. Can go with .NET 11, which has the fix.</summary>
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
