using System.Runtime.InteropServices;

namespace Engine;

/// <summary>A software renderer keeps all cores busy. A thread that wakes up meanwhile waits for up to 4 ms, and the next frame starts late. Newer
/// Linux kernels prefer threads that ask for short time slices; older ones ignore the request.</summary>
static unsafe partial class TimeSlice
{
    [StructLayout(LayoutKind.Sequential)]
    struct SchedAttr
    {
        public int Size, Policy;
        public long Flags;
        public int Nice, Priority;
        public long Runtime, Deadline, Period;       // nanoseconds
    }

    const int ResetOnFork = 1;                       // threads started later do not inherit it

    internal static void Request()
    {
        int call = (OperatingSystem.IsLinux(), RuntimeInformation.ProcessArchitecture) switch
        {
            (true, Architecture.X64) => 314,
            (true, Architecture.Arm64) => 274,
            _ => 0,
        };
        if (call == 0) return;
        var wish = new SchedAttr { Size = sizeof(SchedAttr), Flags = ResetOnFork, Nice = Nice(0, 0), Runtime = 100_000 };
        SetSchedAttr(call, 0, &wish, 0);
    }

    [LibraryImport("libc", EntryPoint = "syscall")]
    private static partial nint SetSchedAttr(nint call, int thread, SchedAttr* wish, uint flags);

    [LibraryImport("libc", EntryPoint = "getpriority")]
    private static partial int Nice(int ofProcess, uint thread);
}
