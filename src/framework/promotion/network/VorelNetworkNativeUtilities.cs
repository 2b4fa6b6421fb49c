using System.Runtime.InteropServices;
using Vorel.Patterns.Singleton;

namespace Vorel.VorelNetwork;

/// <summary>Stand-ins for native mobile functions.</summary>
public static class VorelNetworkNativeUtilities
{
    public static string GetAndroidDeviceArchitecture() => RuntimeInformation.ProcessArchitecture.ToString();
    public static float GetDeviceVolume() => AudioOutput.Volume;
    public static void OpenAmazonStore(string url) { }
    public static void CloseStore() { }

    public static void OpenGoogleStore(string url)
    {
        if (!string.IsNullOrEmpty(url)) HouseNetwork.Open(url);
    }
}

/// <summary>Forwards suspend and resume events of the program.</summary>
public sealed class ApplicationPauseHelper : SingletonComponent<ApplicationPauseHelper>
{
    static ApplicationPauseHelper() => Statics.OnReset(() => OnApplicationPaused = null);

    public static event Action<bool>? OnApplicationPaused;
    public static void Init() => PrewarmInstance();
    protected override void OnSuspended(bool on) => OnApplicationPaused?.Invoke(on);
}
