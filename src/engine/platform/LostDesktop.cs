using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Engine;

/// <summary>When a Wayland desktop ends, its libraries may read the dead connection for ever. Nobody would see the program, and it would keep the saved games
/// from the next start.</summary>
static unsafe partial class LostDesktop
{
    const int Patience = 5000;                       // ms. Mostly the program hears of it, and ends by itself; the next start waits a little longer

    struct Connection
    {
        public int File;
        public short Asked, Told;                                                         // nothing asked: only the end is told
    }

    internal static void Watch(SDL_Window* window)
    {
        nint display = SDL_GetPointerProperty(SDL_GetWindowProperties(window), SDL_PROP_WINDOW_WAYLAND_DISPLAY_POINTER, 0);
        if (display == 0) return;
        int file = FileOf(display);
        new Thread(() =>
        {
            var desktop = new Connection { File = file };
            while (Poll(&desktop, 1, -1) < 0) Thread.Sleep(20);                           // woken by a signal
            Thread.Sleep(Patience);
            System.Diagnostics.Process.GetCurrentProcess().Kill();
        }) { Name = "Desktop", IsBackground = true }.Start();
    }

    [LibraryImport("libwayland-client.so.0", EntryPoint = "wl_display_get_fd")]
    private static partial int FileOf(nint display);

    [LibraryImport("libc", EntryPoint = "poll")]
    private static partial int Poll(Connection* files, nuint count, int patience);
}
