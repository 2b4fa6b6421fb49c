using System.Runtime.InteropServices;

namespace Engine;

/// <summary>Finds system libraries that are missing on Linux. Without them, the
/// runtime or the window library would end the program without a word.</summary>
static class NativeDependencies
{
    // any one of the files is enough; then the name of the Debian package
    static readonly (string[] files, string package)[] always = [(["libssl.so.3", "libssl.so.1.1"], "libssl3")];

    static readonly (string[] files, string package)[] x11 =
    [
        (["libX11.so.6"], "libx11-6"), (["libXext.so.6"], "libxext6"), (["libXcursor.so.1"], "libxcursor1"),
        (["libXi.so.6"], "libxi6"), (["libXrandr.so.2"], "libxrandr2"), (["libGL.so.1"], "libgl1"),
    ];

    /// <summary>Returns the packages to install; none when all is well.</summary>
    internal static string[] FindMissing(bool hasWindow) => !OperatingSystem.IsLinux() ? []
        : [.. always.Concat(hasWindow && IsX11 ? x11 : []).Where(it => !it.files.Any(CanLoad)).Select(it => it.package)];

    static bool IsX11 => Environment.GetEnvironmentVariable("DISPLAY") is { Length: > 0 }
        && Environment.GetEnvironmentVariable("WAYLAND_DISPLAY") is not { Length: > 0 };

    static bool CanLoad(string file)
    {
        if (!NativeLibrary.TryLoad(file, out nint handle)) return false;
        NativeLibrary.Free(handle);
        return true;
    }
}
