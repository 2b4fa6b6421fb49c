using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Engine;

/// <summary>Where the X server refuses something, its library ends the program by itself. We go on: what was refused tells us so.</summary>
static unsafe partial class XErrors
{
    internal static void Survive() => XSetErrorHandler(&Forgive);

    [LibraryImport("libX11.so.6")]
    private static partial nint XSetErrorHandler(delegate* unmanaged[Cdecl]<nint, nint, int> handler);

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static int Forgive(nint display, nint error) => 0;
}
