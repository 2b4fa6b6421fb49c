using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Engine;

/// <summary>By default, Xlib ends the program when the X server refuses a request. Here it goes on: what was refused reports its own error.</summary>
static unsafe partial class X11ErrorHandler
{
    internal static void Install() => XSetErrorHandler(&Ignore);

    [LibraryImport("libX11.so.6")]
    private static partial nint XSetErrorHandler(delegate* unmanaged[Cdecl]<nint, nint, int> handler);

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static int Ignore(nint display, nint error) => 0;
}
