using Vorel.Audio;

namespace Velmora;

/// <summary>Muffles the music during big jumps and in the trophy menu.</summary>
public sealed partial class CustomAudioManager
{
    public const float TROPHY_MUSIC_LOW_PASS = 1510, TROPHY_MUSIC_MAX_HZ = 12000, FREQ_TRANSITION_TIME = 1;

    [Stored] public LowPass? m_Music1LowPassFilter, m_Music2LowPassFilter;
    Vorel.Utilities.Timer? m_Timer;
    float m_CurrentFrequency = TROPHY_MUSIC_MAX_HZ, m_TargetFrequency;

    public void CustomInitialize()
    {
        AudioManager.PlayerSoundPrefixes =
            ["Ride_Jump", "Ride_Land", "Ride_Lane", "Hit_Log", "Hit_Hedge", "Hit_Soft", "Hit_Snow", "Hit_Jars", "Hit_Rock", "Hit_Tree",
            "Hit_Splash", "Hit_Ice", "Stable_Brush", "Stable_Eat"];
        if (m_Music1LowPassFilter == null) m_Music1LowPassFilter = AudioManager.Instance.MusicAudioSource1?.Node.Get<LowPass>();
        if (m_Music2LowPassFilter == null) m_Music2LowPassFilter = AudioManager.Instance.MusicAudioSource2?.Node.Get<LowPass>();
        m_Timer ??= new(FREQ_TRANSITION_TIME) { OnUpdate = InterpolateSound, OnDone = OnTimerDone };
    }

    public void EnableInGameLowPassFilter(float hertz)
    {
        ApplyLowPass(m_LowDynLowPassFilter, hertz);
        ApplyLowPass(m_HighDynLowPassFilter, hertz);
        ApplyLowPass(m_DynTransitionLowPassFilter, hertz);
    }

    public void DisableLowPassFilter()
    {
        m_Timer?.Stop();
        RemoveLowPass(m_Music1LowPassFilter);
        RemoveLowPass(m_Music2LowPassFilter);
        RemoveLowPass(m_LowDynLowPassFilter);
        RemoveLowPass(m_HighDynLowPassFilter);
        RemoveLowPass(m_DynTransitionLowPassFilter);
    }

    static void ApplyLowPass(LowPass? filter, float hertz)
    {
        if (filter == null) return;
        filter.Cutoff = hertz;
        filter.Enabled = true;
    }

    static void RemoveLowPass(LowPass? filter) => filter?.Enabled = false;

    // If reversed midway, it takes as long as it has already run.
    void GraduallyTransitionLowPassFilterFrequency(float hertz)
    {
        if (m_Timer is null || hertz == m_TargetFrequency && m_Timer.IsStarted) return;
        m_CurrentFrequency = m_Music1LowPassFilter is { Enabled: true, Cutoff: var cutoff } ? cutoff : TROPHY_MUSIC_MAX_HZ;
        m_TargetFrequency = hertz;
        m_Timer.Start(m_Timer.IsStarted ? m_Timer.TimeSpent : FREQ_TRANSITION_TIME);
        InterpolateSound();
    }

    void InterpolateSound()
    {
        float hertz = Maths.Lerp(m_CurrentFrequency, m_TargetFrequency, m_Timer!.Ratio);
        ApplyLowPass(m_Music1LowPassFilter, hertz);
        ApplyLowPass(m_Music2LowPassFilter, hertz);
    }

    void OnTimerDone()
    {
        InterpolateSound();
        if (m_TargetFrequency == TROPHY_MUSIC_MAX_HZ) DisableLowPassFilter();
    }
}
