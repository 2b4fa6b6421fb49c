using System.Runtime.InteropServices;

namespace Engine;

/// <summary>What the game needs of a Linux system. Where it is missing the runtime or the window's library would end the program without a word.</summary>
static class Libraries
{
    // any one of the files will do; then the name under which Debian has it
    static readonly (string[] files, string package)[] always = [(["libssl.so.3", "libssl.so.1.1"], "libssl3")];

    static readonly (string[] files, string package)[] underX =
    [
        (["libX11.so.6"], "libx11-6"), (["libXext.so.6"], "libxext6"), (["libXcursor.so.1"], "libxcursor1"),
        (["libXi.so.6"], "libxi6"), (["libXrandr.so.2"], "libxrandr2"), (["libGL.so.1"], "libgl1"),
    ];

    /// <summary>The packages to install; none when all is well.</summary>
    internal static string[] Missing(bool hasWindow) => !OperatingSystem.IsLinux() ? []
        : [.. always.Concat(hasWindow && IsUnderX ? underX : []).Where(it => !it.files.Any(IsThere)).Select(it => it.package)];

    static bool IsUnderX => Environment.GetEnvironmentVariable("DISPLAY") is { Length: > 0 }
        && Environment.GetEnvironmentVariable("WAYLAND_DISPLAY") is not { Length: > 0 };

    static bool IsThere(string file)
    {
        if (!NativeLibrary.TryLoad(file, out nint handle)) return false;
        NativeLibrary.Free(handle);
        return true;
    }
}
