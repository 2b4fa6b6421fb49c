namespace Vorel.VorelNetwork.Hub.Utilities;

/// <summary>Selects the templates by the window's aspect ratio.</summary>
public static class VorelNetworkHardwareSettings
{
    public enum ePlayerAspect { None, _4x3, _2x1, _16x9, _3x4, _1x2, _9x16 }

    public const string OTHERS = "Others";

    static readonly (int hundredths, string name)[] ASPECT_RATIO_LIST =
        [(211, "19:9"), (200, "2:1"), (177, "16:9"), (172, "160:93"), (160, "16:10"), (133, "4:3"), (56, "75:133")];

    public static ePlayerAspect PlayerAspect => AspectOf(Host.Width, Host.Height);
    public static bool IsPortrait() => Host.Width < Host.Height;
    public static string GetAspectRatio() => RatioOf(Host.Width, Host.Height);

    internal static string RatioOf(int width, int height)
    {
        int ratio = Math.Max(width, height) * 100 / Math.Max(1, Math.Min(width, height));
        return Array.Find(ASPECT_RATIO_LIST, it => it.hundredths == ratio).name ?? OTHERS;
    }

    internal static ePlayerAspect AspectOf(int width, int height)
    {
        bool isPortrait = width < height;
        float ratio = Math.Max(width, height) / (float)Math.Max(1, Math.Min(width, height));
        if (ratio >= 2) return isPortrait ? ePlayerAspect._1x2 : ePlayerAspect._2x1;
        if (ratio >= 1.77f) return isPortrait ? ePlayerAspect._9x16 : ePlayerAspect._16x9;
        return isPortrait ? ePlayerAspect._3x4 : ePlayerAspect._4x3;
    }
}
