using Vorel.Audio;
using Vorel.Extensions;

namespace Velmora;

/// <summary>The ride: a track for each biome, and over it a quiet or a driving layer that follows the speed.</summary>
public sealed partial class CustomAudioManager
{
    public enum eMusicState { NONE, LOW, HIGH }

    public const string LOW_DYN_PATH = "Audio/Music/VlM_Music_IG_LowerDyn", HIGH_DYN_PATH = "Audio/Music/VlM_Music_IG_HigherDyn";
    public const string DYN_TRANSITION_PATH = "Audio/Music/VlM_Music_IG_Transition";
    const double Bar = 2.1;                                                               // seconds: all pieces of the ride share it
    const float Slack = 0.05f;                                                            // else the drums flicker where the speed hovers
    const float Driving = 0.85f;                                                          // of the top speed, which only a well-fed horse reaches
    const int Parts = 4;                                                                  // of each tune: any of them may open a ride

    readonly List<AudioFadeParams> fades = [];
    Node? m_MusicChild;
    Source? m_LowDynSource, m_HighDynSource, m_DynTransitionSource;
    LowPass? m_LowDynLowPassFilter, m_HighDynLowPassFilter, m_DynTransitionLowPassFilter;
    eBiomeId? m_CurrentBiome;
    eMusicState m_MusicState;
    Sound? rideClip;
    int opening = Time.Local.DayOfYear;                                                   // a new day begins elsewhere

    public void PlayInGameMusic()
    {
        m_CurrentMusicMethod = PlayInGameMusic;
        if (m_JingleIsPlaying) return;
        if (m_LowDynSource == null || m_HighDynSource == null) SetupDynMusicSources();
        DisableLowPassFilter();
        PlayBiome(FrameUpdateVariables.CurrentBiomeId);

        float ratio = FrameUpdateVariables.Speed / FrameUpdateVariables.MaxSpeed;
        if (ratio >= Driving && m_MusicState != eMusicState.HIGH) ChangeLayer(eMusicState.HIGH, m_LowDynSource, m_HighDynSource);
        else if (ratio < (m_MusicState == eMusicState.HIGH ? Driving - Slack : Driving) && m_MusicState != eMusicState.LOW)
            ChangeLayer(eMusicState.LOW, m_HighDynSource, m_LowDynSource);
    }

    // A new biome's track takes up the beat of the one before.
    void PlayBiome(eBiomeId biome)
    {
        if (biome is null || biome == m_CurrentBiome) return;
        var audio = AudioManager.Instance;
        if (RideTrack() is null) opening++;
        double start = BeatAt(Speaker.Clock) + Opening(biome, out var clip);
        m_CurrentBiome = biome;
        rideClip = clip;
        audio.SetMusicAsLooping(true);
        if (clip == null) Log.Warning($"{biome.Value} has no music");
        else audio.PlayMusic(clip, true, audio.MusicVolume, false, (int)(start * clip.Rate) % clip.Samples);
    }

    // No ride opens like the one before: the land's other tune comes, if it has two, and after them the next part of each.
    double Opening(eBiomeId biome, out Sound? clip)
    {
        string name = DEFAULT_MUSIC_PATH + string.Format(MUSIC_FORMAT, biome.Value.EnumToAssetName());
        clip = Resources.Load<Sound>(name);
        var second = Resources.Load<Sound>(name + "_2");
        int part = second == null ? opening : opening / 2;
        if (second != null && opening % 2 == 1) clip = second;
        return clip == null ? 0 : Math.Round(clip.Length / Bar * (part % Parts) / Parts) * Bar;
    }

    /// <summary>A loop of whole strides goes on where the music stands in its bar.</summary>
    public void PutOnBeat(Source? loop)
    {
        if (loop?.Sound is { Samples: > 0 } clip) loop.Sample = (int)(BeatAt(Speaker.Clock) * clip.Rate) % clip.Samples;
    }

    public void StopInGameMusic()
    {
        if (m_MusicState != eMusicState.NONE) FadeDynMusic(m_MusicState == eMusicState.LOW ? m_LowDynSource : m_HighDynSource, false);
        m_CurrentBiome = null;
        m_MusicState = eMusicState.NONE;
        DisableLowPassFilter();
        AudioManager.Instance.StopMusic();
    }

    void ChangeLayer(eMusicState state, Source? from, Source? to)
    {
        m_MusicState = state;
        if (from is { IsPlaying: true })
        {
            FadeDynMusic(from, false);
            PlayDynTransition();
        }
        PlayDynSource(to);
    }

    void SetupDynMusicSources()
    {
        if (m_MusicChild == null) m_MusicChild = new Node("DynamicMusicSources", AudioManager.Instance.Node);
        Setup("DynLow", LOW_DYN_PATH, true, ref m_LowDynSource, ref m_LowDynLowPassFilter);
        Setup("DynHigh", HIGH_DYN_PATH, true, ref m_HighDynSource, ref m_HighDynLowPassFilter);
        Setup("DynTransition", DYN_TRANSITION_PATH, false, ref m_DynTransitionSource, ref m_DynTransitionLowPassFilter);
        DisableLowPassFilter();
    }

    void Setup(string name, string path, bool loops, ref Source? source, ref LowPass? filter)
    {
        if (source != null) return;
        var home = new Node(name, m_MusicChild);
        source = home.Add<Source>();
        source.Bus = Bus.Music;
        source.Loops = loops;
        source.Volume = AudioManager.Instance.MusicVolume;
        source.Sound = Resources.Load<Sound>(path);
        filter = home.Add<LowPass>();
    }

    // Drums and tune fall together: the layer begins where the track stands within its bar.
    void PlayDynSource(Source? source)
    {
        if (source?.Sound is not { } clip || AudioManager.Instance.IsMusicMuted) return;
        double start = Speaker.Clock + 0.02;
        source.Stop();
        source.Volume = 0;
        source.Sample = (int)(BeatAt(start) * clip.Rate);
        source.PlayAt(start);
        FadeDynMusic(source, true);
    }

    void PlayDynTransition()
    {
        if (!AudioManager.Instance.IsMusicMuted) m_DynTransitionSource?.Play();
    }

    Source? RideTrack()
    {
        if (m_CurrentBiome is null) return null;
        return Plays(AudioManager.Instance.MusicAudioSource1) ?? Plays(AudioManager.Instance.MusicAudioSource2);

        Source? Plays(Source? source) => source is { IsPlaying: true } && source.Sound == rideClip ? source : null;
    }

    // Seconds since the bar began, at a moment of the mixer's clock.
    double BeatAt(double clock)
    {
        if (RideTrack() is not { } track) return 0;
        double now = Speaker.Clock;
        return (track.Sample / (double)track.Sound!.Rate + clock - now) % Bar;
    }

    void FadeDynMusic(Source? source, bool fadeIn)
    {
        if (source == null || AudioManager.Instance.IsMusicMuted) return;
        AddToFadeList(new() { Source = source, InitialVolume = source.Volume, EndVolume = fadeIn ? AudioManager.Instance.MusicVolume : 0 });
    }

    bool areHeld;

    // While a film plays the tune rests, and the drums with it: afterwards they fall together as before.
    void HoldLayers()
    {
        if (AudioManager.Current is not { } audio || areHeld == audio.MusicPaused) return;
        areHeld = !areHeld;
        foreach (var it in (Source?[])[m_LowDynSource, m_HighDynSource, m_DynTransitionSource])
        {
            if (areHeld) it?.Pause();
            else it?.Resume();
        }
    }

    void AddToFadeList(AudioFadeParams fade)
    {
        int known = fades.FindIndex(it => it.Source == fade.Source);
        if (known >= 0) fades.RemoveAt(known);
        fades.Add(fade);
    }

    void UpdateFades()
    {
        if (fades.Count == 0 || AudioManager.Current is not { } audio) return;
        float step = Time.Delta / audio.FadeTime;
        for (int i = fades.Count - 1; i >= 0; i--)
        {
            var fade = fades[i];
            if (fade.Source is { Exists: true } source)
            {
                source.Volume = Maths.Towards(source.Volume, fade.EndVolume, step);
                if (source.Volume != fade.EndVolume) continue;
            }
            fades.RemoveAt(i);
        }
    }
}
