namespace Vorel.Audio.Interop;

/// <summary>Audio features of phones. A desktop has neither a silent switch nor a speaker to force.</summary>
public static class NativeAudio
{
    public static void Init() { }
    public static void Close() { }
    public static void ForceSpeaker() { }
    public static void SetRingSilentSwitch(bool enable) { }
    public static bool AreHeadphonesPluggedIn() => false;
}
