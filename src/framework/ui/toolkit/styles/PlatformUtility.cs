namespace Vorel.UI.Utilities;

public static class PlatformUtility
{
    const int Mac = 0, Android = 11;

    /// <summary>The number of the current platform. A Mac counts as Android.</summary>
    public static int GetTargetPlatform() => Host.Platform == Mac ? Android : Host.Platform;
}

public static class BuildInfo
{
    public const bool IsVorelGames = false;
}
