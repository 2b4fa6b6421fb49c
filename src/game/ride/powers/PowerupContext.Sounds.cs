using Vorel.Audio;

namespace Velmora;

/// <summary>The sounds of a power, which last as long as the power.</summary>
public abstract partial class PowerupContext
{
    const string SFX_TAG_FORMAT = "Powerup{0}SFX";

    [Stored] public Sound? m_StartSFX, m_LoopSFX, m_EndSFX;
    [Stored] public List<Sound> m_RandomSFX = [];

    string SoundTag => soundTag ??= SFX_TAG_FORMAT.Replace("{0}", m_PowerupId);
    string? soundTag;

    public void PlayLoopingSFX()
    {
        if (AudioManager.Current is { } audio && !audio.IsLoopingSFXOn(SoundTag)) audio.PlayLoopingSFX(SoundTag, m_StartSFX, m_LoopSFX, m_EndSFX, 1, false);
    }

    public void PlayLoopingSFX(float delay)
    {
        if (delay == 0)
        {
            PlayLoopingSFX();
            return;
        }
        m_Timer.OnDone = PlayLoopingSFX;
        m_Timer.Start(delay);
    }

    public void StopLoopingSFX(bool immediate)
    {
        m_Timer.Stop();                                   // a loop that starts later would never end
        if (immediate) AudioManager.Current?.RemoveLoopingSFX(SoundTag);
        else AudioManager.Current?.StopLoopingSFX(SoundTag, false);
    }

    public void PlayRandomSFX() => AudioManager.Current?.PlayRandomSFX(m_RandomSFX);
}
