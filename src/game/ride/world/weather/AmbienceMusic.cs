using Vorel.Audio;
using static Velmora.DayCycleController;

namespace Velmora;

/// <summary>The ambient sound: one loop per biome and weather, by day and by night.</summary>
[Record]
public sealed class AmbienceMusic
{
    const string AMBIENCE_MUSIC_FORMAT = "{0}Ambience{1}{2}";
    const string DAY_STRING = "Day";
    const string NIGHT_STRING = "Night";

    [Record]
    public sealed class AmbienceMusicClips
    {
        [Stored] public Sound? StartClip, LoopClip, EndClip;
    }

    [Stored(IsShared = true)] public CustomSerializableDictionary.StringAmbienceMusicClipsDictionary m_DayAmbienceMusic = new(), m_NightAmbienceMusic = new();

    eBiomeId? m_CurrentBiomeId;                                                             // null until the first update
    eTimeOfDay m_CurrentTimeOfDay;
    string? m_CurrentSFXTag;
    string m_WeatherId = "";

    public void Initialize(string weatherId) => m_WeatherId = weatherId;

    public void UpdateAmbienceSFX(eTimeOfDay timeOfDay)
    {
        var biome = FrameUpdateVariables.CurrentBiomeId;
        if (string.IsNullOrEmpty(m_WeatherId) || (timeOfDay == m_CurrentTimeOfDay && ReferenceEquals(biome, m_CurrentBiomeId))) return;
        var table = timeOfDay == eTimeOfDay.NIGHT ? m_NightAmbienceMusic : m_DayAmbienceMusic;
        if (table.TryGetValue(biome.Value, out var clips)) PlaySFX(clips, timeOfDay, biome);
        m_CurrentTimeOfDay = timeOfDay;
        m_CurrentBiomeId = biome;
    }

    public void PlaySFX(AmbienceMusicClips? musicClips, eTimeOfDay timeOfDay, eBiomeId biomeId)
    {
        if (musicClips == null || AudioManager.Current is not { } audio) return;
        string tag = string.Format(AMBIENCE_MUSIC_FORMAT, timeOfDay == eTimeOfDay.NIGHT ? NIGHT_STRING : DAY_STRING, biomeId.Value, m_WeatherId);
        if (audio.IsLoopingSFXOn(tag)) return;
        StopSFX(false);
        m_CurrentSFXTag = tag;
        audio.PlayLoopingSFX(tag, musicClips.StartClip, musicClips.LoopClip, musicClips.EndClip, 1, musicClips.StartClip == null);
    }

    public void StopSFX(bool immediate)
    {
        string biome = FrameUpdateVariables.CurrentBiomeId.Value;
        if (m_NightAmbienceMusic.TryGetValue(biome, out var night)) StopSFX(night, immediate);
        if (m_DayAmbienceMusic.TryGetValue(biome, out var day)) StopSFX(day, immediate);
    }

    public void StopSFX(AmbienceMusicClips musicClips, bool immediate)
    {
        if (m_CurrentSFXTag == null) return;
        if (immediate) AudioManager.Current?.RemoveLoopingSFX(m_CurrentSFXTag);
        else AudioManager.Current?.StopLoopingSFX(m_CurrentSFXTag, musicClips.EndClip == null);
    }
}
