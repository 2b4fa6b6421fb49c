using Vorel.Audio;
using Vorel.Audio.Voiceovers;
using Vorel.Flow;
using Vorel.Patterns.Singleton;

namespace Velmora;

/// <summary>Decides which music plays where. This part: one piece for each place, and jingles, after which it resumes.</summary>
public sealed partial class CustomAudioManager : SingletonComponent<CustomAudioManager>
{
    public const string TROPHY_MENU = "TROPHY_MENU", MUSIC_FORMAT = "VlM_Music_IG_{0}", DEFAULT_MUSIC_PATH = "Audio/Music/";
    public const string MAIN_MENU_PATH = "VlM_Music_MM", STABLE_PATH = "VlM_Music_Stable", CHARACTER_SELECT_JINGLE_PATH = "VlM_Jingle_CharacterSelected";

    const float JingleTail = 0.125f;                                                      // last fraction of a jingle, in which music and voices may start

    Action? m_CurrentMusicMethod;
    Sound? m_CurrentJingle;
    bool m_JingleIsPlaying;
    int menuVisitCount;                                                                   // each visit starts the music one section later

    protected override void OnFrame()
    {
        UpdateLayerPause();
        UpdateFades();
        UpdateJingle();
        SyncMusicBoxes();
        m_Timer?.Update();
    }

    public void PlayMainMenuMusic()
    {
        if (FlowManager.Current?.LastActiveViewKey == TROPHY_MENU)
            GraduallyTransitionLowPassFilterFrequency(TROPHY_MUSIC_MAX_HZ);
        else DisableLowPassFilter();
        PlayMenuMusic(PlayMainMenuMusic, MAIN_MENU_PATH);
    }

    /// <summary>The menu's own music, as if heard from the next room.</summary>
    public void PlayTrophyMenuMusic()
    {
        PlayMenuMusic(PlayTrophyMenuMusic, MAIN_MENU_PATH);
        GraduallyTransitionLowPassFilterFrequency(TROPHY_MUSIC_LOW_PASS);
    }

    public void PlayStableMenuMusic()
    {
        DisableLowPassFilter();
        PlayMenuMusic(PlayStableMenuMusic, STABLE_PATH);
    }

    public void PlayCharacterSelectedJingle() => PlayMenuMusic(PlayCharacterSelectedJingle, CHARACTER_SELECT_JINGLE_PATH);

    // The music of a place waits until a jingle is almost over.
    void PlayMenuMusic(Action method, string path)
    {
        if (m_MusicState != eMusicState.NONE) StopInGameMusic();                          // a jingle that ended on the way here restarted the drums
        m_CurrentMusicMethod = method;
        if (m_JingleIsPlaying) return;
        var audio = AudioManager.Instance;
        audio.SetMusicAsLooping(true);
        if (Resources.Load<Sound>(DEFAULT_MUSIC_PATH + path) is not { } clip || audio.PlayingMusicClip == clip) audio.PlayMusic(path);
        else
        {
            int section = path switch { MAIN_MENU_PATH => menuVisitCount++, STABLE_PATH => menuVisitCount, _ => 0 } % SectionCount;
            audio.PlayMusic(clip, true, audio.MusicVolume, false, clip.SampleCount / SectionCount * section);
        }
    }

    public void PlayJingle(string path) => PlayJingle(Resources.Load<Sound>(DEFAULT_MUSIC_PATH + path));

    /// <summary>Plays a jingle on its own: stops the music, and defers voiceovers until it is almost over.</summary>
    public void PlayJingle(Sound? clip)
    {
        if (clip == null)
        {
            Log.Warning("No jingle to play");
            return;
        }
        var audio = AudioManager.Instance;
        if (m_JingleIsPlaying) audio.StopSFX(m_CurrentJingle);
        m_CurrentJingle = clip;
        SetJinglePlaying(true);
        VoiceoverManager.Current?.StopCurrent();
        audio.StopMusic();
        audio.PlaySFX(clip);
    }

    void SetJinglePlaying(bool isPlaying)
    {
        m_JingleIsPlaying = isPlaying;
        VoiceoverManager.Current?.IsStartDeferred = isPlaying;
    }

    void UpdateJingle()
    {
        if (!m_JingleIsPlaying || AudioManager.Current is not { IsPausedSFX: false } audio) return;
        foreach (var source in audio.SFXAudioSourceList)
            if (source.IsPlaying && source.Sound == m_CurrentJingle && source.Position < m_CurrentJingle!.Length * (1 - JingleTail)) return;
        SetJinglePlaying(false);
        m_CurrentJingle = null;
        m_CurrentBiome = null;                                                            // its track was stopped too
        m_CurrentMusicMethod?.Invoke();
    }

    /// <summary>Does nothing: slow motion leaves sound effects unchanged.</summary>
    public void SetSFXPitch(float pitch) { }

    public void PlayLoopingUISFX(string tag, Sound? beginClip, Sound? loopClip, Sound? endClip, float volume, bool fadeIn) =>
        AudioManager.Instance.PlayLoopingSFX(tag, beginClip, loopClip, endClip, volume, fadeIn);

    public void StopLoopingUISFX(string tag, bool fadeOut) => AudioManager.Instance.StopLoopingSFX(tag, fadeOut);
    public bool IsLoopingUISFXPlaying(string tag) => AudioManager.Instance.IsLoopingSFXPlaying(tag);
    public void StopAllLoopingUISFX() => AudioManager.Instance.StopAllLoopingSFX();

    public void CustomStopAllAudio()
    {
        AudioManager.Instance.StopAllAudio();
        StopInGameMusic();
        StopAllLoopingUISFX();
        m_CurrentMusicMethod = null;
        SetJinglePlaying(false);
    }
}
