using System.Runtime.InteropServices;

namespace Engine;

/// <summary>A software renderer keeps all cores busy. Whoever wakes up beside it waits for up to 4 ms, and the next frame begins late; newer Linux lets those
/// go first who ask for short turns. Older ones take no notice.</summary>
static unsafe partial class ShortTurns
{
    [StructLayout(LayoutKind.Sequential)]
    struct Wish
    {
        public int Size, Policy;
        public long Flags;
        public int Nice, Priority;
        public long Turn, Deadline, Period;          // nanoseconds
    }

    const int Mine = 1;                              // later threads do not inherit it

    internal static void Ask()
    {
        int call = (OperatingSystem.IsLinux(), RuntimeInformation.ProcessArchitecture) switch
        {
            (true, Architecture.X64) => 314,
            (true, Architecture.Arm64) => 274,
            _ => 0,
        };
        if (call == 0) return;
        var wish = new Wish { Size = sizeof(Wish), Flags = Mine, Nice = Nice(0, 0), Turn = 100_000 };
        SetWish(call, 0, &wish, 0);
    }

    [LibraryImport("libc", EntryPoint = "syscall")]
    private static partial nint SetWish(nint call, int thread, Wish* wish, uint flags);

    [LibraryImport("libc", EntryPoint = "getpriority")]
    private static partial int Nice(int ofProcess, uint thread);
}
