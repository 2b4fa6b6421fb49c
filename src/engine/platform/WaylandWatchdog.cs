using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Engine;

/// <summary>Ends the program after its Wayland session. The libraries may read from the dead connection for ever: nobody would see the program, and
/// it would lock the saved games for the next start.</summary>
static unsafe partial class WaylandWatchdog
{
    const int Timeout = 5000;                        // ms. Usually the program is notified and exits by itself; the next start waits a little longer

    struct PollFd
    {
        public int Descriptor;
        public short Events, ReturnedEvents;                                              // no events requested: only a hang-up is reported
    }

    internal static void Watch(SDL_Window* window)
    {
        nint display = SDL_GetPointerProperty(SDL_GetWindowProperties(window), SDL_PROP_WINDOW_WAYLAND_DISPLAY_POINTER, 0);
        if (display == 0) return;
        int descriptor = GetFileDescriptor(display);
        new Thread(() =>
        {
            var connection = new PollFd { Descriptor = descriptor };
            while (Poll(&connection, 1, -1) < 0) Thread.Sleep(20);                        // interrupted by a signal
            Thread.Sleep(Timeout);
            System.Diagnostics.Process.GetCurrentProcess().Kill();
        }) { Name = "Desktop", IsBackground = true }.Start();
    }

    [LibraryImport("libwayland-client.so.0", EntryPoint = "wl_display_get_fd")]
    private static partial int GetFileDescriptor(nint display);

    [LibraryImport("libc", EntryPoint = "poll")]
    private static partial int Poll(PollFd* files, nuint count, int timeout);
}
