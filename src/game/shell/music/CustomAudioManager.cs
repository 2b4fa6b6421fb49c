using Vorel.Audio;
using Vorel.Audio.Voiceovers;
using Vorel.Flow;
using Vorel.Patterns.Singleton;

namespace Velmora;

/// <summary>Decides which music plays where. Here: one piece for each place, and jingles after which it returns.</summary>
public sealed partial class CustomAudioManager : SingletonComponent<CustomAudioManager>
{
    public const string TROPHY_MENU = "TROPHY_MENU", MUSIC_FORMAT = "VlM_Music_IG_{0}", DEFAULT_MUSIC_PATH = "Audio/Music/";
    public const string MAIN_MENU_PATH = "VlM_Music_MM", STABLE_PATH = "VlM_Music_Stable", CHARACTER_SELECT_JINGLE_PATH = "VlM_Jingle_CharacterSelected";

    const float RingsOut = 0.125f;                                                        // the last part of a jingle: others may begin

    Action? m_CurrentMusicMethod;
    Sound? m_CurrentJingle;
    bool m_JingleIsPlaying;
    int visits;                                                                           // of the menu: each takes up the tune a part later

    protected override void OnFrame()
    {
        HoldLayers();
        UpdateFades();
        WatchJingle();
        KeepBoxesInTime();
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

    // While a jingle sounds, a place's music waits for its turn.
    void PlayPlace(Action method, string path)
    {
        if (m_MusicState != eMusicState.NONE) StopInGameMusic();                          // a jingle that rang out on the way here brought the drums back
        m_CurrentMusicMethod = method;
        if (m_JingleIsPlaying) return;
        var audio = AudioManager.Instance;
        audio.SetMusicAsLooping(true);
        if (Resources.Load<Sound>(DEFAULT_MUSIC_PATH + path) is not { } clip || audio.PlayingMusicClip == clip) audio.PlayMusic(path);
        else
        {
            int part = path switch { MAIN_MENU_PATH => visits++, STABLE_PATH => visits, _ => 0 } % Parts;
            audio.PlayMusic(clip, true, audio.MusicVolume, false, clip.Samples / Parts * part);
        }
    }

    public void PlayJingle(string path) => PlayJingle(Resources.Load<Sound>(DEFAULT_MUSIC_PATH + path));

    /// <summary>A great moment has the stage to itself: the music steps aside, and nobody speaks before it has rung out.</summary>
    public void PlayJingle(Sound? clip)
    {
        if (clip == null)
        {
            Log.Warning("A jingle is missing");
            return;
        }
        var audio = AudioManager.Instance;
        if (m_JingleIsPlaying) audio.StopSFX(m_CurrentJingle);
        m_CurrentJingle = clip;
        GiveStage(true);
        VoiceoverManager.Current?.StopCurrent();
        audio.StopMusic();
        audio.PlaySFX(clip);
    }

    void GiveStage(bool toJingle)
    {
        m_JingleIsPlaying = toJingle;
        VoiceoverManager.Current?.IsListening = toJingle;
    }

    void WatchJingle()
    {
        if (!m_JingleIsPlaying || AudioManager.Current is not { IsPausedSFX: false } audio) return;
        foreach (var source in audio.SFXAudioSourceList)
            if (source.IsPlaying && source.Sound == m_CurrentJingle && source.Position < m_CurrentJingle!.Length * (1 - RingsOut)) return;
        GiveStage(false);
        m_CurrentJingle = null;
        m_CurrentBiome = null;                                                            // its track was stopped too
        m_CurrentMusicMethod?.Invoke();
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
        GiveStage(false);
    }
}
