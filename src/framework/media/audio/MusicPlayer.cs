namespace Vorel.Audio;

/// <summary>Two sources take turns: a new piece fades in while the old one fades out.</summary>
sealed class MusicPlayer(AudioManager home)
{
    LowPass? firstFilter, secondFilter;
    Routine? fadeIn, fadeOut;
    AudioFadeParams fadingIn, fadingOut;
    float ownVolume = 1;
    bool hasOwnVolume, isWanted;                                    // a piece that was asked for during a pause

    public Source? First { get; private set; }
    public Source? Second { get; private set; }
    public bool IsPaused;

    public Source? Heard => Second is { IsPlaying: true } ? Second : First;
    public bool IsPlaying => First is { IsPlaying: true } || Second is { IsPlaying: true };

    /// <summary>That of the piece, where it has one of its own.</summary>
    public float Volume => hasOwnVolume ? ownVolume : home.MusicVolume;

    public void Open((Source, LowPass) first, (Source, LowPass) second)
    {
        (First, firstFilter) = first;
        (Second, secondFilter) = second;
        ownVolume = home.MusicVolume;
    }

    public void Close() => First = Second = null;

    public void Play(Sound clip, bool crossFade, float volume, bool playOneShot, int timeSamples)
    {
        if (First == null || Second == null) return;
        float before = Volume;
        hasOwnVolume = volume != home.MusicVolume;
        if (hasOwnVolume) ownVolume = volume;
        if (IsHeard(First, clip) || IsHeard(Second, clip)) return;

        if (!crossFade || IsPaused || home.IsMusicMuted)
        {
            StopFades();
            if (!home.IsMusicMuted) First.Volume = volume;
            First.Stop();
            First.Sound = clip;
            isWanted = IsPaused && !playOneShot;
            if (!IsPaused) Start(First, clip, playOneShot, timeSamples);
            AudioManager.Clear(Second);
            return;
        }

        // While two pieces still sound, the quieter one gives way.
        bool isSecond = First.IsPlaying && (!Second.IsPlaying || Second.Volume < First.Volume);
        var (incoming, outgoing) = isSecond ? (Second, First) : (First, Second);
        bool wasPlaying = IsPlaying;
        incoming.Stop();
        incoming.Sound = clip;
        incoming.Sample = timeSamples;
        if (wasPlaying) FadeOut(outgoing, Math.Min(before, outgoing.Volume));
        else outgoing.Sound = null;
        FadeIn(new() { Source = incoming, EndVolume = volume, StopOnEnd = playOneShot });
    }

    // A piece that is fading away has to begin again.
    bool IsHeard(Source source, Sound clip) =>
        source.IsPlaying && source.Sound == clip && !(fadeOut is { IsOver: false } && fadingOut.Source == source);

    static void Start(Source source, Sound clip, bool playOneShot, int timeSamples)
    {
        source.Sample = timeSamples;
        if (playOneShot) source.PlayOver(clip);
        else source.Play();
    }

    public void FadeIn(AudioFadeParams it) => home.FadeInMusic(ref fadeIn, ref fadingIn, it);

    void FadeOut(Source source, float from) =>
        home.FadeOutMusic(ref fadeOut, ref fadingOut, new() { Source = source, InitialVolume = from, StopOnEnd = true });

    void StopFades()
    {
        fadeIn?.Stop();
        fadeOut?.Stop();
    }

    public void Stop(bool fades)
    {
        if (First == null || Second == null) return;
        if (!fades || home.IsMusicMuted)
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

    /// <summary>Both sources sound during a cross-fade, so both are held.</summary>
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
        if (isWanted && First is { Sound: not null, IsPlaying: false }) First.Play();
        IsPaused = isWanted = false;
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

    /// <summary>From a certain place on, where the piece is long enough.</summary>
    public void GoTo(float position)
    {
        if (First?.Sound is { } one && one.Length >= position) First.Position = position;
        if (Second?.Sound is { } two && two.Length >= position) Second.Position = position;
    }

    public void Muffle(float cutoff, float resonance)
    {
        AudioManager.SetFilter(firstFilter, cutoff, resonance);
        AudioManager.SetFilter(secondFilter, cutoff, resonance);
    }

    public void Unmuffle()
    {
        firstFilter?.Enabled = false;
        secondFilter?.Enabled = false;
    }
}
