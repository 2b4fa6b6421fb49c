using System.Runtime.InteropServices;

namespace Engine;

/// <summary>Where drivers and libraries take their memory on Linux. Other systems, and other C libraries, have their own ways.</summary>
static class SystemHeap
{
    const int TrimThreshold = -1, TopPad = -2;

    /// <summary>A software renderer takes and frees megabytes in every frame. Given back to the system each time, they would cost a tenth of the frame.
    /// With a graphics card it spares memory: the system would soon keep large blocks among the small ones, where they stay, 50 MB in an evening.</summary>
    internal static void Keep()
    {
        Set(TrimThreshold, 64 << 20);
        Set(TopPad, 1 << 20);
    }

    /// <summary>What was kept in vain. Takes some milliseconds: for moments when nothing moves.</summary>
    internal static void GiveBack() => Try(static () => Trim(0));

    static void Set(int what, int value) => Try(() => Option(what, value));

    static void Try(Action act)
    {
        if (!OperatingSystem.IsLinux()) return;
        try { act(); }
        catch (Exception error) when (error is EntryPointNotFoundException or DllNotFoundException) { }
    }

    [DllImport("libc", EntryPoint = "mallopt")]
    static extern int Option(int what, int value);
    [DllImport("libc", EntryPoint = "malloc_trim")]
    static extern int Trim(nuint kept);
}
