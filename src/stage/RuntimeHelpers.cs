#if DEBUG
namespace System.Runtime.CompilerServices;

/// <summary>Under ./try, .NET 10 takes the second change of a method only if no array in it is copied from stored numbers. The compiler looks for the helper
/// that copies them here first, does not find it, and writes the numbers one by one. Can go once github.com/dotnet/runtime/issues/131752 is mended.</summary>
static class RuntimeHelpers
{
    public static T[] GetSubArray<T>(T[] from, Range part) => from.AsSpan(part).ToArray();
}
#endif
