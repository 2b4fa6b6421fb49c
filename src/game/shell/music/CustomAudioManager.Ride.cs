using Vorel.Audio;
using Vorel.Extensions;

namespace Velmora;

/// <summary>Ride music: a track for each biome, and over it a calm or a driving layer that follows the speed.</summary>
public sealed partial class CustomAudioManager
{
    public enum eMusicState { NONE, LOW, HIGH }

    public const string LOW_DYN_PATH = "Audio/Music/VlM_Music_IG_LowerDyn", HIGH_DYN_PATH = "Audio/Music/VlM_Music_IG_HigherDyn";
    public const string DYN_TRANSITION_PATH = "Audio/Music/VlM_Music_IG_Transition";
    const double BarDuration = 2.1;                                                       // seconds; shared by all pieces of the ride
    const float Hysteresis = 0.05f;                                                       // or the drums flicker when the speed hovers at the limit
    const float HighLayerSpeed = 0.85f;                                                   // of top speed; only a well-fed horse reaches it
    const int SectionCount = 4;                                                           // per track; any of them may open a ride

    readonly List<AudioFadeParams> fades = [];
    Node? m_MusicChild;
    SoundSource? m_LowDynSource, m_HighDynSource, m_DynTransitionSource;
    LowPass? m_LowDynLowPassFilter, m_HighDynLowPassFilter, m_DynTransitionLowPassFilter;
    eBiomeId? m_CurrentBiome;
    eMusicState m_MusicState;
    Sound? rideClip;
    int openingIndex = Time.Local.DayOfYear;                                              // selects track and section; each day starts with another one

    public void PlayInGameMusic()
    {
        m_CurrentMusicMethod = PlayInGameMusic;
        if (m_JingleIsPlaying) return;
        if (m_LowDynSource == null || m_HighDynSource == null) SetupDynMusicSources();
        DisableLowPassFilter();
        PlayBiome(FrameUpdateVariables.CurrentBiomeId);

        float ratio = FrameUpdateVariables.Speed / FrameUpdateVariables.MaxSpeed;
        if (ratio >= HighLayerSpeed && m_MusicState != eMusicState.HIGH) ChangeLayer(eMusicState.HIGH, m_LowDynSource, m_HighDynSource);
        else if (ratio < (m_MusicState == eMusicState.HIGH ? HighLayerSpeed - Hysteresis : HighLayerSpeed) && m_MusicState != eMusicState.LOW)
            ChangeLayer(eMusicState.LOW, m_HighDynSource, m_LowDynSource);
    }

    // The track of a new biome continues on the beat of the previous one.
    void PlayBiome(eBiomeId biome)
    {
        if (biome is null || biome == m_CurrentBiome) return;
        var audio = AudioManager.Instance;
        if (FindRideTrack() is null) openingIndex++;
        double start = BarTimeAt(AudioOutput.Clock) + ChooseSection(biome, out var clip);
        m_CurrentBiome = biome;
        rideClip = clip;
        audio.SetMusicAsLooping(true);
        if (clip == null) Log.Warning($"{biome.Value} has no music");
        else audio.PlayMusic(clip, true, audio.MusicVolume, false, (int)(start * clip.SampleRate) % clip.SampleCount);
    }

    // Returns the start of the section in seconds. Each ride opens differently: first with the biome's other track, if it has two, then with the next section of each.
    double ChooseSection(eBiomeId biome, out Sound? clip)
    {
        string name = DEFAULT_MUSIC_PATH + string.Format(MUSIC_FORMAT, biome.Value.EnumToAssetName());
        clip = Resources.Load<Sound>(name);
        var second = Resources.Load<Sound>(name + "_2");
        int section = second == null ? openingIndex : openingIndex / 2;
        if (second != null && openingIndex % 2 == 1) clip = second;
        return clip == null ? 0 : Math.Round(clip.Length / BarDuration * (section % SectionCount) / SectionCount) * BarDuration;
    }

    /// <summary>Aligns a loop of hoofbeats with the music's position in its bar.</summary>
    public void SyncToBeat(SoundSource? loop)
    {
        if (loop?.Sound is { SampleCount: > 0 } clip) loop.SamplePosition = (int)(BarTimeAt(AudioOutput.Clock) * clip.SampleRate) % clip.SampleCount;
    }

    public void StopInGameMusic()
    {
        if (m_MusicState != eMusicState.NONE) FadeDynMusic(m_MusicState == eMusicState.LOW ? m_LowDynSource : m_HighDynSource, false);
        m_CurrentBiome = null;
        m_MusicState = eMusicState.NONE;
        DisableLowPassFilter();
        AudioManager.Instance.StopMusic();
    }

    void ChangeLayer(eMusicState state, SoundSource? from, SoundSource? to)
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

    void Setup(string name, string path, bool loops, ref SoundSource? source, ref LowPass? filter)
    {
        if (source != null) return;
        var node = new Node(name, m_MusicChild);
        source = node.Add<SoundSource>();
        source.Bus = Bus.Music;
        source.Loops = loops;
        source.Volume = AudioManager.Instance.MusicVolume;
        source.Sound = Resources.Load<Sound>(path);
        filter = node.Add<LowPass>();
    }

    // Starts the layer at the track's position within its bar, so that drums and music play together.
    void PlayDynSource(SoundSource? source)
    {
        if (source?.Sound is not { } clip || AudioManager.Instance.IsMusicMuted) return;
        double start = AudioOutput.Clock + 0.02;
        source.Stop();
        source.Volume = 0;
        source.SamplePosition = (int)(BarTimeAt(start) * clip.SampleRate);
        source.PlayAt(start);
        FadeDynMusic(source, true);
    }

    void PlayDynTransition()
    {
        if (!AudioManager.Instance.IsMusicMuted) m_DynTransitionSource?.Play();
    }

    SoundSource? FindRideTrack()
    {
        if (m_CurrentBiome is null) return null;
        return IfPlaying(AudioManager.Instance.MusicAudioSource1) ?? IfPlaying(AudioManager.Instance.MusicAudioSource2);

        SoundSource? IfPlaying(SoundSource? source) => source is { IsPlaying: true } && source.Sound == rideClip ? source : null;
    }

    // Returns the seconds since the start of the bar at a given mixer time.
    double BarTimeAt(double clock)
    {
        if (FindRideTrack() is not { } track) return 0;
        double now = AudioOutput.Clock;
        return (track.SamplePosition / (double)track.Sound!.SampleRate + clock - now) % BarDuration;
    }

    void FadeDynMusic(SoundSource? source, bool fadeIn)
    {
        if (source == null || AudioManager.Instance.IsMusicMuted) return;
        AddToFadeList(new() { Source = source, InitialVolume = source.Volume, EndVolume = fadeIn ? AudioManager.Instance.MusicVolume : 0 });
    }

    bool areLayersPaused;

    // Pauses the layers with the music, for example during a video, so that they stay in sync.
    void UpdateLayerPause()
    {
        if (AudioManager.Current is not { } audio || areLayersPaused == audio.MusicPaused) return;
        areLayersPaused = !areLayersPaused;
        foreach (var it in (SoundSource?[])[m_LowDynSource, m_HighDynSource, m_DynTransitionSource])
        {
            if (areLayersPaused) it?.Pause();
            else it?.Resume();
        }
    }

    void AddToFadeList(AudioFadeParams fade)
    {
        int index = fades.FindIndex(it => it.Source == fade.Source);
        if (index >= 0) fades.RemoveAt(index);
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
