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
        int callNumber = (OperatingSystem.IsLinux(), RuntimeInformation.ProcessArchitecture) switch
        {
            (true, Architecture.X64) => 314,
            (true, Architecture.Arm64) => 274,
            _ => 0,
        };
        if (callNumber == 0) return;
        var attributes = new SchedAttr { Size = sizeof(SchedAttr), Flags = ResetOnFork, Nice = GetNice(0, 0), Runtime = 100_000 };
        SetSchedAttr(callNumber, 0, &attributes, 0);
    }

    [LibraryImport("libc", EntryPoint = "syscall")]
    private static partial nint SetSchedAttr(nint callNumber, int thread, SchedAttr* attributes, uint flags);

    [LibraryImport("libc", EntryPoint = "getpriority")]
    private static partial int GetNice(int targetType, uint id);
}
