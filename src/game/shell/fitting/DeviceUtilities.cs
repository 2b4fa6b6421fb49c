namespace Velmora;

/// <summary>Device families, in the order in which scenes store them.</summary>
public enum DeviceType
{
    Android, IPhone, IPhone3G, IPodTouch1Gen, IPodTouch2Gen, IPhone3Gs, IPodTouch3Gen, IPodTouch4Gen, IPad1Gen, IPodTouch5Gen, IPodTouchUnknown, IPhone4,
    IPhone4S, IPad2Gen, IPadMini1Gen, IPadMini2Gen, IPad3Gen, IPad4Gen, IPadAir1, IPadUnknown, IPhone5, IPhone5S, IPhone5C, IPhone6, IPhone6Plus,
    IPodTouch6Gen, IPadMini3Gen, IPhoneUnknown, AppleTv, IPad5Gen, IPadAir2, IPadMini4Gen, IPhone6S, IPhone6SPlus, IPhone7, IPhone8, IPhoneSe1Gen,
    IPadPro10Inch1Gen, IPhone7Plus, IPhone8Plus, IPhoneX, IPadPro10Inch2Gen, IPadPro1Gen, IPadPro2Gen, IOSUnknown, Other,
}

public static class DeviceUtilities
{
    public static DeviceType GetDeviceType() => OperatingSystem.IsAndroid() ? DeviceType.Android : DeviceType.Other;
}
