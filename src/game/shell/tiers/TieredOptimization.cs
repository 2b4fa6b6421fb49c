using Vorel.Settings.Configurations;

namespace Velmora;

/// <summary>What an object does on each class of machine. Exactly one of the four is called.</summary>
public interface ITieredOptimization
{
    void LowEndOptimization();
    void MidEndOptimization();
    void HighEndOptimization();
    void LowEndAndroidOptimization();
}

/// <summary>Turns the saved result of the benchmark into a class of machine.</summary>
public static class TieredOptimizationHelper
{
    public enum eDeviceClass { LOW_END = 0, MID_END = 1, HIGH_END = 2, LOW_END_ANDROID = 3 }

    public const int DEVICE_CLASS_COUNT = 4;

    const int UNMEASURED = 1;

    public static eDeviceClass GetDeviceClass() => UserPreferences.Load(GameConstants.ANDROID_QUALITY_KEY, UNMEASURED) switch
    {
        0 => eDeviceClass.LOW_END_ANDROID,
        1 => eDeviceClass.MID_END,
        _ => eDeviceClass.HIGH_END,
    };

    /// <summary>Strong machines draw twice as often. Again after the benchmark: until then nobody knows what a new machine can do.</summary>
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

    /// <summary>The nearest class in the list, the higher one first.</summary>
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

/// <summary>Switches its node off on the machines where it is not wanted.</summary>
public sealed class TieredGameObjectOptimization : Component, ITieredOptimization
{
    [Stored] public bool m_IsEnabled_HighEnd = true, m_IsEnabled_MidEnd = true, m_IsEnabled_LowEnd = true, m_IsEnabled_AndroidLowEnd = true;

    protected override void OnCreated() => TieredOptimizationHelper.Optimize(this);

    public void LowEndOptimization() => Keep(m_IsEnabled_LowEnd);
    public void MidEndOptimization() => Keep(m_IsEnabled_MidEnd);
    public void HighEndOptimization() => Keep(m_IsEnabled_HighEnd);
    public void LowEndAndroidOptimization() => Keep(m_IsEnabled_AndroidLowEnd);

    void Keep(bool isWanted)
    {
        if (!isWanted) Node.Active = false;
    }
}
