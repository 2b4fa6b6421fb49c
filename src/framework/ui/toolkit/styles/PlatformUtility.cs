namespace Vorel.UI.Utilities;

public static class PlatformUtility
{
    const int Mac = 0, Android = 11;

    /// <summary>Returns Android on a Mac, so that developers see what players see.</summary>
    public static int GetTargetPlatform() => Host.Platform == Mac ? Android : Host.Platform;
}

public static class BuildInfo
{
    public const bool IsVorelGames = false;
}
