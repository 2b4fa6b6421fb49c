using Vorel.Settings.Configurations;

namespace Velmora;

/// <summary>What an object does on each device class. Exactly one of the four methods is called.</summary>
public interface ITieredOptimization
{
    void LowEndOptimization();
    void MidEndOptimization();
    void HighEndOptimization();
    void LowEndAndroidOptimization();
}

/// <summary>Maps the saved benchmark result to a device class.</summary>
public static class TieredOptimizationHelper
{
    public enum eDeviceClass { LOW_END = 0, MID_END = 1, HIGH_END = 2, LOW_END_ANDROID = 3 }

    public const int DEVICE_CLASS_COUNT = 4;

    const int DEFAULT_GRADE = 1;

    public static eDeviceClass GetDeviceClass() => UserPreferences.Load(GameConstants.ANDROID_QUALITY_KEY, DEFAULT_GRADE) switch
    {
        0 => eDeviceClass.LOW_END_ANDROID,
        1 => eDeviceClass.MID_END,
        _ => eDeviceClass.HIGH_END,
    };

    /// <summary>High-end machines draw twice as often. Called again after the benchmark, as the class of a new machine is unknown before.</summary>
    public static void SetFrameRate() => Time.TargetFrameRate = GetDeviceClass() == eDeviceClass.HIGH_END ? 60 : 30;

    public static void Optimize(ITieredOptimization obj)
    {
        switch (GetDeviceClass())
        {
            case eDeviceClass.LOW_END: obj.LowEndOptimization(); break;
            case eDeviceClass.MID_END: obj.MidEndOptimization(); break;
            case eDeviceClass.HIGH_END: obj.HighEndOptimization(); break;
            case eDeviceClass.LOW_END_ANDROID: obj.LowEndAndroidOptimization(); break;
        }
    }

    /// <summary>Returns the available class with the nearest value, preferring the higher one. By value, LOW_END_ANDROID comes after HIGH_END.</summary>
    public static eDeviceClass GetNextBestDeviceClass(ICollection<eDeviceClass> availableDeviceClasses, eDeviceClass target)
    {
        for (int i = 1; i < DEVICE_CLASS_COUNT; i++)
        {
            if ((int)target + i < DEVICE_CLASS_COUNT && availableDeviceClasses.Contains(target + i)) return target + i;
            if (availableDeviceClasses.Contains(target - i)) return target - i;
        }
        return eDeviceClass.LOW_END;
    }
}

/// <summary>Disables its node on the device classes where it is not wanted.</summary>
public sealed class TieredGameObjectOptimization : Component, ITieredOptimization
{
    [Stored] public bool m_IsEnabled_HighEnd = true, m_IsEnabled_MidEnd = true, m_IsEnabled_LowEnd = true, m_IsEnabled_AndroidLowEnd = true;

    protected override void OnCreated() => TieredOptimizationHelper.Optimize(this);

    public void LowEndOptimization() => DisableUnless(m_IsEnabled_LowEnd);
    public void MidEndOptimization() => DisableUnless(m_IsEnabled_MidEnd);
    public void HighEndOptimization() => DisableUnless(m_IsEnabled_HighEnd);
    public void LowEndAndroidOptimization() => DisableUnless(m_IsEnabled_AndroidLowEnd);

    void DisableUnless(bool isWanted)
    {
        if (!isWanted) Node.Active = false;
    }
}
