using Engine;
using Vorel.Audio;
using Vorel.Flow;
using Vorel.Patterns.Singleton;

namespace Velmora;

/// <summary>Decides which music plays where. Here: one piece for each place, and jingles after which it returns.</summary>
public sealed partial class CustomAudioManager : SingletonComponent<CustomAudioManager>
{
    public const string TROPHY_MENU = "TROPHY_MENU", MUSIC_FORMAT = "VlM_Music_IG_{0}", DEFAULT_MUSIC_PATH = "Audio/Music/";
    public const string MAIN_MENU_PATH = "VlM_Music_MM", STABLE_PATH = "VlM_Music_Stable", CHARACTER_SELECT_JINGLE_PATH = "VlM_Jingle_CharacterSelected";

    Action? m_CurrentMusicMethod;
    Sound? m_CurrentJingle;
    bool m_JingleIsPlaying;

    protected override void OnFrame()
    {
        HoldLayers();
        UpdateFades();
        WatchJingle();
        m_Timer?.Update();
    }

    public void PlayMainMenuMusic()
    {
        if (FlowManager.Current?.LastActiveViewKey == TROPHY_MENU)
            GraduallyTransitionLowPassFilterFrequency(TROPHY_MUSIC_MAX_HZ);
        else DisableLowPassFilter();
        PlayPlace(PlayMainMenuMusic, MAIN_MENU_PATH);
    }

    /// <summary>The menu's own music, as if heard from the next room.</summary>
    public void PlayTrophyMenuMusic()
    {
        PlayPlace(PlayTrophyMenuMusic, MAIN_MENU_PATH);
        GraduallyTransitionLowPassFilterFrequency(TROPHY_MUSIC_LOW_PASS);
    }

    public void PlayStableMenuMusic()
    {
        DisableLowPassFilter();
        PlayPlace(PlayStableMenuMusic, STABLE_PATH);
    }

    public void PlayCharacterSelectedJingle() => PlayPlace(PlayCharacterSelectedJingle, CHARACTER_SELECT_JINGLE_PATH);

    void PlayPlace(Action method, string path)
    {
        m_CurrentMusicMethod = method;
        AudioManager.Instance.SetMusicAsLooping(true);
        AudioManager.Instance.PlayMusic(path);
    }

    public void PlayJingle(string path) => PlayJingle(Resources.Load<Sound>(DEFAULT_MUSIC_PATH + path));

    public void PlayJingle(Sound? clip)
    {
        if (clip == null)
        {
            Log.Warning("A jingle is missing");
            return;
        }
        m_CurrentJingle = clip;
        m_JingleIsPlaying = true;
        AudioManager.Instance.StopMusic();
        AudioManager.Instance.PlaySFX(clip);
    }

    void WatchJingle()
    {
        if (!m_JingleIsPlaying || m_CurrentMusicMethod is null || AudioManager.IsInstanceNull) return;
        if (AudioManager.Instance.IsPausedSFX || AudioManager.Instance.IsSFXPlaying(m_CurrentJingle)) return;
        m_JingleIsPlaying = false;
        m_CurrentJingle = null;
        m_CurrentBiome = null;                                                            // its track was stopped too
        m_CurrentMusicMethod();
    }

    /// <summary>Slow motion leaves the effects as they are.</summary>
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
        m_JingleIsPlaying = false;
    }
}
