using SDL;
using static SDL.SDL3;

namespace Engine;

/// <summary>The window and the machine's events. "Offscreen" gives the same picture without any display.</summary>
static unsafe class Window
{
    const string FullKey = "FullScreen";
    static readonly (int Width, int Height) Least = (320, 240);                           // smaller, nothing can be recognised or hit
    static SDL_Window* window;
    static SDL_GLContextState* context;

    internal static SDL_Window* Handle => window;
    internal static bool IsOpen => window != null;
    internal static bool IsOffscreen { get; private set; }
    internal static int Width { get; private set; }
    internal static int Height { get; private set; }
    internal static bool IsFocused { get; private set; } = true;
    internal static bool IsMinimised { get; private set; }
    internal static bool WantsToClose { get; private set; }
    internal static bool IsTorn { get; set; }        // another window lay over it, or it changed its size: the system forgot the picture
    internal static event Action? Resized;

    /// <summary>Says in one sentence why there can be no picture; null when all is well.</summary>
    internal static string? Open(Screen screen, int width, int height, string title)
    {
        IsOffscreen = screen == Screen.Offscreen;
        WantsToClose = IsMinimised = false;
        IsFocused = true;
        SDL_SetHint(SDL_HINT_APP_NAME, title);
        SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
        SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
        SDL_SetHint(SDL_HINT_FORCE_RAISEWINDOW, "1");
        if (IsOffscreen) SDL_SetHintWithPriority(SDL_HINT_VIDEO_DRIVER, "offscreen", SDL_HintPriority.SDL_HINT_OVERRIDE);
        else SDL_ResetHint(SDL_HINT_VIDEO_DRIVER);
        // without this folder there is no Wayland, and it says so in the terminal when it is asked
        if (OperatingSystem.IsLinux() && !IsOffscreen && Environment.GetEnvironmentVariable("DISPLAY") is { Length: > 0 }
            && string.IsNullOrEmpty(Environment.GetEnvironmentVariable("XDG_RUNTIME_DIR"))) SDL_SetHint(SDL_HINT_VIDEO_DRIVER, "x11");
        if (OperatingSystem.IsLinux() && !HasRoom()) SDL_setenv_unsafe("MESA_SHADER_CACHE_DISABLE", "true", 1);
        if (!SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO))
            return Announcement.NoScreen(SDL_GetError() ?? "");
        if (SDL_GetCurrentVideoDriver() == "x11") XErrors.Survive();
        SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_GAMEPAD);

        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MAJOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MINOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_PROFILE_MASK, (int)SDL_GLProfile.SDL_GL_CONTEXT_PROFILE_CORE);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_DEPTH_SIZE, 24);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_DOUBLEBUFFER, 1);
        if (OperatingSystem.IsLinux()) SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_RELEASE_BEHAVIOR, 0);       // what it has noted may wait while another one reads

        var flags = SDL_WindowFlags.SDL_WINDOW_OPENGL | SDL_WindowFlags.SDL_WINDOW_RESIZABLE | SDL_WindowFlags.SDL_WINDOW_HIGH_PIXEL_DENSITY;
        bool full = !IsOffscreen && width <= 0 && Prefs.Int(FullKey, 1) == 1;      // no size asked for: borderless, at the desktop's own resolution
        if (full) flags |= SDL_WindowFlags.SDL_WINDOW_FULLSCREEN;
        var (wide, high) = IsOffscreen ? (1280, 720) : Room();
        window = SDL_CreateWindow(title, width > 0 ? width : wide, height > 0 ? height : high, flags);
        if (window == null) return Refused();
        if (!IsOffscreen) SDL_SetWindowMinimumSize(window, Least.Width, Least.Height);
        LostDesktop.Watch(window);
        context = SDL_GL_CreateContext(window);
        if (context == null) return Refused();
        Take();
        SDL_GL_SetSwapInterval(IsOffscreen ? 0 : 1);
        Measure();
        return null;

        static string Refused()
        {
            string problem = Announcement.NoPicture(SDL_GetError() ?? "");
            Close();
            return problem;
        }
    }

    // The graphics driver keeps its programs in a file at home, as if that were memory: on a full disk the system ends us without a word when it writes there.
    static bool HasRoom()
    {
        const long Enough = 16 << 20;                                                     // bytes
        try { return new DriveInfo(Environment.GetFolderPath(Environment.SpecialFolder.UserProfile)).AvailableFreeSpace >= Enough; }
        catch (Exception error) when (Refusals.Is(error) || error is ArgumentException) { return false; }
    }

    // What a window gets that nobody gave a size: its frame and the desktop's bars stay on the screen.
    static (int, int) Room()
    {
        SDL_Rect room;
        return SDL_GetDisplayUsableBounds(SDL_GetPrimaryDisplay(), &room) ? (Math.Min(1280, room.w * 9 / 10), Math.Min(720, room.h * 9 / 10)) : (1280, 720);
    }

    /// <summary>From now on this thread draws.</summary>
    internal static void Take() => SDL_GL_MakeCurrent(window, context);

    internal static nint Procedure(string name) => SDL_GL_GetProcAddress(name);

    internal static void Close()
    {
        if (context != null) SDL_GL_DestroyContext(context);
        if (window != null) SDL_DestroyWindow(window);
        context = null;
        window = null;
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO | SDL_InitFlags.SDL_INIT_GAMEPAD);
    }

    internal static void Present()
    {
        if (Presenter.IsOn) Presenter.Show();
        else if (window != null) SDL_GL_SwapWindow(window);
    }

    /// <summary>The sign in its corner and in the list of open windows.</summary>
    internal static void Wear(Texture icon)
    {
        fixed (Color32* colors = (Color32[])[.. icon.Pixels])
        {
            var surface = SDL_CreateSurfaceFrom(icon.Width, icon.Height, SDL_PIXELFORMAT_RGBA32, (nint)colors, icon.Width * sizeof(Color32));
            SDL_FlipSurface(surface, SDL_FlipMode.SDL_FLIP_VERTICAL);
            SDL_SetWindowIcon(window, surface);
            SDL_DestroySurface(surface);
        }
    }

    internal static bool IsFull => window != null && (SDL_GetWindowFlags(window) & SDL_WindowFlags.SDL_WINDOW_FULLSCREEN) != 0;
    internal static void SetFull(bool on)
    {
        if (window == null || IsOffscreen) return;
        Presenter.Rest();
        SDL_SetWindowFullscreen(window, on);
        Prefs.Set(FullKey, on ? 1 : 0);
    }
    internal static void Raise()
    {
        if (window == null || IsOffscreen) return;
        SDL_RestoreWindow(window);
        SDL_RaiseWindow(window);
    }
    internal static void Resize(int width, int height)
    {
        Presenter.Rest();
        if (!IsOffscreen)
        {
            if (window != null) SDL_SetWindowSize(window, width, height);
            return;
        }
        var small = window;                                            // what nobody sees cannot grow
        window = SDL_CreateWindow(Host.Title, width, height, SDL_WindowFlags.SDL_WINDOW_OPENGL);
        Take();
        SDL_DestroyWindow(small);
        Measure();
    }
    /// <summary>Otherwise the system may darken the display, and sleep.</summary>
    internal static void StayAwake(bool on)
    {
        if (on != SDL_ScreenSaverEnabled()) return;
        if (on) SDL_DisableScreenSaver();
        else SDL_EnableScreenSaver();
    }

    /// <summary>Pixels of the drawable for one unit of the window's own coordinates.</summary>
    internal static float Density => window != null ? MathF.Max(SDL_GetWindowPixelDensity(window), 0.01f) : 1;

    /// <summary>Pictures a second on its display, where that is known.</summary>
    internal static float Rate
    {
        get
        {
            var mode = SDL_GetCurrentDisplayMode(SDL_GetDisplayForWindow(window));
            return mode != null && mode->refresh_rate > 0 ? mode->refresh_rate : float.PositiveInfinity;
        }
    }

    internal static void Pump()
    {
        SDL_Event e;
        while (SDL_PollEvent(&e))
        {
            switch (e.Type)
            {
                case SDL_EventType.SDL_EVENT_QUIT or SDL_EventType.SDL_EVENT_WINDOW_CLOSE_REQUESTED:
                    WantsToClose = true;
                    break;
                case SDL_EventType.SDL_EVENT_WINDOW_FOCUS_GAINED:
                    IsFocused = true;
                    break;
                case SDL_EventType.SDL_EVENT_WINDOW_FOCUS_LOST:
                    IsFocused = IsOffscreen;
                    Devices.LetGo();
                    break;
                case SDL_EventType.SDL_EVENT_WINDOW_MINIMIZED:
                    IsMinimised = true;
                    break;
                case SDL_EventType.SDL_EVENT_WINDOW_RESTORED or SDL_EventType.SDL_EVENT_WINDOW_MAXIMIZED or SDL_EventType.SDL_EVENT_WINDOW_SHOWN:
                    IsMinimised = false;
                    break;
                case SDL_EventType.SDL_EVENT_WINDOW_EXPOSED:
                    IsTorn = true;
                    break;
                case SDL_EventType.SDL_EVENT_WINDOW_PIXEL_SIZE_CHANGED:
                    IsTorn = true;
                    Measure();
                    break;
                case SDL_EventType.SDL_EVENT_AUDIO_DEVICE_REMOVED:
                    AudioDevice.Lose();
                    break;
                default:
                    Devices.Take(in e);
                    break;
            }
        }
    }

    static void Measure()
    {
        int w = 0, h = 0;
        SDL_GetWindowSizeInPixels(window, &w, &h);
        if (w <= 0 || h <= 0 || (w == Width && h == Height)) return;
        Width = w;
        Height = h;
        Resized?.Invoke();
    }
}
