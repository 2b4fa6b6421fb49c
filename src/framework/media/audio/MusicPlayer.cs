namespace Vorel.Audio;

/// <summary>Two sources take turns: a new piece fades in while the old one fades out.</summary>
sealed class MusicPlayer(AudioManager manager)
{
    LowPass? firstFilter, secondFilter;
    Coroutine? fadeIn, fadeOut;
    AudioFadeParams fadeInParams, fadeOutParams;
    float customVolume = 1;
    bool hasCustomVolume, playsOnResume;                            // a piece that was requested during a pause

    public SoundSource? First { get; private set; }
    public SoundSource? Second { get; private set; }
    public bool IsPaused;

    public SoundSource? ActiveSource => Second is { IsPlaying: true } ? Second : First;
    public bool IsPlaying => First is { IsPlaying: true } || Second is { IsPlaying: true };

    /// <summary>The piece's own volume if it has one, otherwise the general music volume.</summary>
    public float Volume => hasCustomVolume ? customVolume : manager.MusicVolume;

    public void Open((SoundSource, LowPass) first, (SoundSource, LowPass) second)
    {
        (First, firstFilter) = first;
        (Second, secondFilter) = second;
        customVolume = manager.MusicVolume;
    }

    public void Close() => First = Second = null;

    public void Play(Sound clip, bool crossFade, float volume, bool playOneShot, int timeSamples)
    {
        if (First == null || Second == null) return;
        float previousVolume = Volume;
        hasCustomVolume = volume != manager.MusicVolume;
        if (hasCustomVolume) customVolume = volume;
        if (IsPlayingSound(First, clip) || IsPlayingSound(Second, clip)) return;

        if (!crossFade || IsPaused || manager.IsMusicMuted)
        {
            StopFades();
            if (!manager.IsMusicMuted) First.Volume = volume;
            First.Stop();
            First.Sound = clip;
            playsOnResume = IsPaused && !playOneShot;
            if (!IsPaused) Start(First, clip, playOneShot, timeSamples);
            AudioManager.Clear(Second);
            return;
        }

        // If both sources are playing, the quieter one is reused.
        bool isSecond = First.IsPlaying && (!Second.IsPlaying || Second.Volume < First.Volume);
        var (incoming, outgoing) = isSecond ? (Second, First) : (First, Second);
        bool wasPlaying = IsPlaying;
        incoming.Stop();
        incoming.Sound = clip;
        incoming.SamplePosition = timeSamples;
        if (wasPlaying) FadeOut(outgoing, Math.Min(previousVolume, outgoing.Volume));
        else outgoing.Sound = null;
        FadeIn(new() { Source = incoming, EndVolume = volume, StopOnEnd = playOneShot });
    }

    // A piece that is fading out does not count: if requested again, it must start again.
    bool IsPlayingSound(SoundSource source, Sound clip) =>
        source.IsPlaying && source.Sound == clip && !(fadeOut is { IsOver: false } && fadeOutParams.Source == source);

    static void Start(SoundSource source, Sound clip, bool playOneShot, int timeSamples)
    {
        source.SamplePosition = timeSamples;
        if (playOneShot) source.PlayOverlapping(clip);
        else source.Play();
    }

    public void FadeIn(AudioFadeParams it) => manager.FadeInMusic(ref fadeIn, ref fadeInParams, it);

    void FadeOut(SoundSource source, float from) =>
        manager.FadeOutMusic(ref fadeOut, ref fadeOutParams, new() { Source = source, InitialVolume = from, StopOnEnd = true });

    void StopFades()
    {
        fadeIn?.Stop();
        fadeOut?.Stop();
    }

    public void Stop(bool fades)
    {
        if (First == null || Second == null) return;
        if (!fades || manager.IsMusicMuted)
        {
            StopFades();
            AudioManager.Clear(First);
            AudioManager.Clear(Second);
            return;
        }
        var (fading, other) = First.IsPlaying && !Second.IsPlaying ? (First, Second) : (Second, First);
        AudioManager.Clear(other);
        if (IsPlaying) FadeOut(fading, fading.Volume);
    }

    /// <summary>During a cross-fade both sources are playing, so both are paused.</summary>
    public void Pause()
    {
        First?.Pause();
        Second?.Pause();
        IsPaused = true;
    }

    public void Resume()
    {
        Second?.Resume();
        First?.Resume();
        if (playsOnResume && First is { Sound: not null, IsPlaying: false }) First.Play();
        IsPaused = playsOnResume = false;
    }

    public void SetVolume(float volume)
    {
        AudioManager.SetVolume(First, volume);
        AudioManager.SetVolume(Second, volume);
    }

    public void SetLoops(bool loops)
    {
        First?.Loops = loops;
        Second?.Loops = loops;
    }

    /// <summary>Jumps to a position in seconds, if the piece is long enough.</summary>
    public void Seek(float position)
    {
        if (First?.Sound is { } one && one.Length >= position) First.Position = position;
        if (Second?.Sound is { } two && two.Length >= position) Second.Position = position;
    }

    public void ApplyLowPass(float cutoff, float resonance)
    {
        AudioManager.SetFilter(firstFilter, cutoff, resonance);
        AudioManager.SetFilter(secondFilter, cutoff, resonance);
    }

    public void RemoveLowPass()
    {
        firstFilter?.Enabled = false;
        secondFilter?.Enabled = false;
    }
}
