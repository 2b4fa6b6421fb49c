using System.Runtime.InteropServices;

namespace Engine;

/// <summary>Tunes the heap that drivers and libraries use on Linux. Other systems, and other C libraries, have their own ways.</summary>
static class SystemHeap
{
    const int TrimThreshold = -1, TopPad = -2;

    /// <summary>A software renderer allocates and frees megabytes in every frame. Returning them to the
    /// system each time would cost a tenth of the frame. With a graphics card this saves memory: large
    /// blocks would soon end up among the small ones, where they stay, 50 MB in an evening.</summary>
    internal static void Configure()
    {
        Set(TrimThreshold, 64 << 20);
        Set(TopPad, 1 << 20);
    }

    /// <summary>Returns unused memory to the system. Takes some milliseconds: for moments when nothing moves.</summary>
    internal static void ReleaseUnused() => Try(static () => Trim(0));

    static void Set(int option, int value) => Try(() => SetMallocOption(option, value));

    static void Try(Action action)
    {
        if (!OperatingSystem.IsLinux()) return;
        try { action(); }
        catch (Exception error) when (error is EntryPointNotFoundException or DllNotFoundException) { }
    }

    [DllImport("libc", EntryPoint = "mallopt")]
    static extern int SetMallocOption(int option, int value);
    [DllImport("libc", EntryPoint = "malloc_trim")]
    static extern int Trim(nuint padding);
}
