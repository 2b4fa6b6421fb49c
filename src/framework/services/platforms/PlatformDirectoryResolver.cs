namespace Vorel.Platforms;

/// <summary>Maps the engine's platform numbers to the folder names of platform-specific files.</summary>
public static class PlatformDirectoryResolver
{
    public static class PlatformNames
    {
        public const string Android = "Android", iOS = "iOS", Linux = "Linux", OSX = "OSX", tvOS = "tvOS", Windows = "Windows";
    }

    static readonly Dictionary<int, string> s_runtimePlatformMap = new()
    {
        [0] = PlatformNames.OSX,
        [1] = PlatformNames.OSX,
        [2] = PlatformNames.Windows,
        [7] = PlatformNames.Windows,
        [8] = PlatformNames.iOS,
        [11] = PlatformNames.Android,
        [31] = PlatformNames.tvOS,
    };

    public static string GetPlatformName(int platform) => s_runtimePlatformMap.GetValueOrDefault(platform) ?? platform.ToString(null, null);
}
