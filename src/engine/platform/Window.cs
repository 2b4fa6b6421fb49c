using SDL;
using static SDL.SDL3;

namespace Engine;

/// <summary>The window and the system's events. "Offscreen" gives the same image without any display.</summary>
static unsafe class Window
{
    const string FullScreenKey = "FullScreen";
    static readonly (int Width, int Height) MinSize = (320, 240);                         // in smaller ones, nothing can be recognized or hit
    static SDL_Window* window;
    static SDL_GLContextState* context;

    internal static SDL_Window* Handle => window;
    internal static bool IsOpen => window != null;
    internal static bool IsOffscreen { get; private set; }
    internal static int Width { get; private set; }
    internal static int Height { get; private set; }
    internal static bool IsFocused { get; private set; } = true;
    internal static bool IsMinimized { get; private set; }
    internal static bool WantsToClose { get; private set; }
    internal static bool NeedsRedraw { get; set; }   // the system lost the image: the window was covered or resized
    internal static event Action? Resized;

    /// <summary>Returns one sentence that says why nothing can be displayed, or null when all is well.</summary>
    internal static string? Open(WindowMode mode, int width, int height, string title)
    {
        IsOffscreen = mode == WindowMode.Offscreen;
        WantsToClose = IsMinimized = false;
        IsFocused = true;
        SDL_SetHint(SDL_HINT_APP_NAME, title);
        SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
        SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
        SDL_SetHint(SDL_HINT_FORCE_RAISEWINDOW, "1");
        if (IsOffscreen) SDL_SetHintWithPriority(SDL_HINT_VIDEO_DRIVER, "offscreen", SDL_HintPriority.SDL_HINT_OVERRIDE);
        else SDL_ResetHint(SDL_HINT_VIDEO_DRIVER);
        // without this folder there is no Wayland, and trying it would print an error in the terminal
        if (OperatingSystem.IsLinux() && !IsOffscreen && Environment.GetEnvironmentVariable("DISPLAY") is { Length: > 0 }
            && string.IsNullOrEmpty(Environment.GetEnvironmentVariable("XDG_RUNTIME_DIR"))) SDL_SetHint(SDL_HINT_VIDEO_DRIVER, "x11");
        if (OperatingSystem.IsLinux() && !HasDiskSpace()) SDL_setenv_unsafe("MESA_SHADER_CACHE_DISABLE", "true", 1);
        if (!SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO))
            return HostErrors.NoDisplay(SDL_GetError() ?? "");
        if (SDL_GetCurrentVideoDriver() == "x11") X11ErrorHandler.Install();
        SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_GAMEPAD);

        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MAJOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MINOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_PROFILE_MASK, (int)SDL_GLProfile.SDL_GL_CONTEXT_PROFILE_CORE);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_DEPTH_SIZE, 24);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_DOUBLEBUFFER, 1);
        if (OperatingSystem.IsLinux()) SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_RELEASE_BEHAVIOR, 0);       // no flush when another context reads

        var flags = SDL_WindowFlags.SDL_WINDOW_OPENGL | SDL_WindowFlags.SDL_WINDOW_RESIZABLE | SDL_WindowFlags.SDL_WINDOW_HIGH_PIXEL_DENSITY;
        bool isFullScreen = !IsOffscreen && width <= 0 && Prefs.GetInt(FullScreenKey, 1) == 1;  // no size given: borderless, at the desktop's resolution
        if (isFullScreen) flags |= SDL_WindowFlags.SDL_WINDOW_FULLSCREEN;
        var (defaultWidth, defaultHeight) = IsOffscreen ? (1280, 720) : GetDefaultSize();
        window = SDL_CreateWindow(title, width > 0 ? width : defaultWidth, height > 0 ? height : defaultHeight, flags);
        if (window == null) return Fail();
        if (!IsOffscreen) SDL_SetWindowMinimumSize(window, MinSize.Width, MinSize.Height);
        WaylandWatchdog.Watch(window);
        context = SDL_GL_CreateContext(window);
        if (context == null) return Fail();
        MakeCurrent();
        SDL_GL_SetSwapInterval(swapInterval = IsOffscreen ? 0 : 1);
        UpdateSize();
        return null;

        static string Fail()
        {
            string problem = HostErrors.NoGraphicsDriver(SDL_GetError() ?? "");
            Close();
            return problem;
        }
    }

    // The graphics driver maps its shader cache, a file in the home folder, into
    // memory: on a full disk, the system kills the program when it writes there.
    static bool HasDiskSpace()
    {
        const long MinFreeSpace = 16 << 20;                                                     // bytes
        try { return new DriveInfo(Environment.GetFolderPath(Environment.SpecialFolder.UserProfile)).AvailableFreeSpace >= MinFreeSpace; }
        catch (Exception error) when (FileErrors.Is(error) || error is ArgumentException) { return false; }
    }

    // The size when none is given: the window's frame and the desktop's bars stay on the screen.
    static (int, int) GetDefaultSize()
    {
        SDL_Rect bounds;
        return SDL_GetDisplayUsableBounds(SDL_GetPrimaryDisplay(), &bounds) ? (Math.Min(1280, bounds.w * 9 / 10), Math.Min(720, bounds.h * 9 / 10)) : (1280, 720);
    }

    /// <summary>Lets the calling thread draw from now on.</summary>
    internal static void MakeCurrent() => SDL_GL_MakeCurrent(window, context);

    internal static nint GetProcAddress(string name) => SDL_GL_GetProcAddress(name);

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
        if (SoftwareSwapChain.IsOn) SoftwareSwapChain.Present();
        else if (window != null) SDL_GL_SwapWindow(window);
    }

    /// <summary>Shown in the title bar and in the list of open windows.</summary>
    internal static void SetIcon(Texture icon)
    {
        fixed (Color32* colors = (Color32[])[.. icon.Pixels])
        {
            var surface = SDL_CreateSurfaceFrom(icon.Width, icon.Height, SDL_PIXELFORMAT_RGBA32, (nint)colors, icon.Width * sizeof(Color32));
            SDL_FlipSurface(surface, SDL_FlipMode.SDL_FLIP_VERTICAL);
            SDL_SetWindowIcon(window, surface);
            SDL_DestroySurface(surface);
        }
    }

    internal static bool IsFullScreen => window != null && (SDL_GetWindowFlags(window) & SDL_WindowFlags.SDL_WINDOW_FULLSCREEN) != 0;
    internal static void SetFullScreen(bool on)
    {
        if (window == null || IsOffscreen) return;
        SoftwareSwapChain.WaitIdle();
        SDL_SetWindowFullscreen(window, on);
        Prefs.Set(FullScreenKey, on ? 1 : 0);
    }
    internal static void Raise()
    {
        if (window == null || IsOffscreen) return;
        SDL_RestoreWindow(window);
        SDL_RaiseWindow(window);
    }
    internal static void Resize(int width, int height)
    {
        SoftwareSwapChain.WaitIdle();
        if (!IsOffscreen)
        {
            if (window != null) SDL_SetWindowSize(window, width, height);
            return;
        }
        var previous = window;                                         // offscreen windows cannot be resized
        window = SDL_CreateWindow(Host.Title, width, height, SDL_WindowFlags.SDL_WINDOW_OPENGL);
        MakeCurrent();
        SDL_DestroyWindow(previous);
        UpdateSize();
    }
    /// <summary>Keeps the system from dimming the display and going to sleep.</summary>
    internal static void StayAwake(bool on)
    {
        if (on != SDL_ScreenSaverEnabled()) return;
        if (on) SDL_DisableScreenSaver();
        else SDL_EnableScreenSaver();
    }

    /// <summary>Pixels per unit of the window's own coordinates.</summary>
    internal static float PixelDensity => window != null ? MathF.Max(SDL_GetWindowPixelDensity(window), 0.01f) : 1;

    /// <summary>Frames per second of the window's display; infinite when unknown.</summary>
    internal static float RefreshRate
    {
        get
        {
            var mode = SDL_GetCurrentDisplayMode(SDL_GetDisplayForWindow(window));
            return mode != null && mode->refresh_rate > 0 ? mode->refresh_rate : float.PositiveInfinity;
        }
    }

    static int swapInterval;

    /// <summary>Vsync: sets for how many refreshes of the display each frame stays.</summary>
    internal static void SetSwapInterval(int refreshes)
    {
        if (refreshes != swapInterval) SDL_GL_SetSwapInterval(swapInterval = refreshes);
    }

    internal static void PollEvents()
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
                    break;
                case SDL_EventType.SDL_EVENT_WINDOW_MINIMIZED:
                    IsMinimized = true;
                    break;
                case SDL_EventType.SDL_EVENT_WINDOW_RESTORED or SDL_EventType.SDL_EVENT_WINDOW_MAXIMIZED or SDL_EventType.SDL_EVENT_WINDOW_SHOWN:
                    IsMinimized = false;
                    break;
                case SDL_EventType.SDL_EVENT_WINDOW_EXPOSED:
                    NeedsRedraw = true;
                    break;
                case SDL_EventType.SDL_EVENT_WINDOW_PIXEL_SIZE_CHANGED:
                    NeedsRedraw = true;
                    UpdateSize();
                    break;
                case SDL_EventType.SDL_EVENT_AUDIO_DEVICE_REMOVED:
                    AudioDevice.OnDeviceRemoved();
                    break;
                default:
                    InputDevices.HandleEvent(in e);
                    break;
            }
        }
    }

    static void UpdateSize()
    {
        int w = 0, h = 0;
        SDL_GetWindowSizeInPixels(window, &w, &h);
        if (w <= 0 || h <= 0 || (w == Width && h == Height)) return;
        Width = w;
        Height = h;
        Resized?.Invoke();
    }
}
