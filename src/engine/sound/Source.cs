namespace Engine;

/// <summary>All step back while somebody speaks; what answers a finger, and what one does oneself, only by a little.</summary>
public enum Bus { Effects, Music, Ambience, Voice, Touch, Deed }

/// <summary>Plays a sound, and any number of short ones over it.</summary>
public sealed class Source : Component
{
    readonly List<Voice> shots = [], spent = [];                                          // spent ones play again as soon as the mixer has let go of them
    Voice? main;
    Sound? sound;
    double rest;                                                                          // position while nothing plays

    public Sound? Sound
    {
        get => sound.IfExists();
        set
        {
            if (ReferenceEquals(sound, value)) return;
            Halt();
            sound = value;
        }
    }

    // What is no number would end the mixing thread, or silence all that is heard.
    [field: Stored] public float Volume { get; set => field = float.IsNaN(value) ? field : value; } = 1;
    [field: Stored] public float Pitch { get; set => field = float.IsNaN(value) ? field : value; } = 1;
    [field: Stored] public bool Loops { get; set; }
    [field: Stored] public bool IsMute { get; set; }
    [field: Stored] public Bus Bus { get; set; }
    public Action<float[], int>? Filter { get; set; }                                     // on the mixing thread
    internal LowPass? Low { get; set; }

    public bool IsPlaying => main is { IsOver: false, IsPaused: false } || shots.Exists(shot => !shot.IsOver && !shot.IsPaused);

    /// <summary>Not a sample of it was heard yet: its time has not come, or the others still step back.</summary>
    public bool IsWaiting => main is { IsOver: false, IsAtStart: true };

    /// <summary>How loud the recording is at this moment, 0 to 1, whatever its volume: what lips follow.</summary>
    public float Heard => main is { IsOver: false, IsPaused: false } it ? it.Heard : 0;

    public float Position
    {
        get => Sound is { Rate: > 0 } it ? (float)(Frame / it.Rate) : 0;
        set => Frame = value * (Sound?.Rate ?? 0);
    }

    public int Sample
    {
        get => (int)Frame;
        set => Frame = value;
    }

    double Frame
    {
        get => main is { IsOver: false } ? main.Position : main == null ? rest : 0;
        set
        {
            int length = Sound?.Samples ?? 0;
            double place = double.IsNaN(value) ? 0 : Math.Clamp(value, 0, Math.Max(0, length - 1));
            lock (Mixer.Gate)
            {
                if (main is { IsOver: false }) main.Position = place;
                else (main, rest) = (null, place);
            }
        }
    }

    public void Play()
    {
        if (main is { IsOver: false, IsPaused: true }) Resume();
        else Begin(Mixer.Clock);
    }

    public void PlayAt(double clock) => Begin(Math.Max(Mixer.Clock, (long)Math.Round(clock * Mixer.Rate)));

    /// <summary>A time of double.MaxValue takes an earlier end back.</summary>
    public void EndAt(double clock)
    {
        if (main != null) main.End = clock * Mixer.Rate >= long.MaxValue ? long.MaxValue : (long)Math.Round(clock * Mixer.Rate);
    }

    public void PlayOver(Sound other, float volume = 1)
    {
        if (other is not { Exists: true } || !IsLive) return;
        for (int i = shots.Count - 1; i >= 0; i--)
        {
            if (!shots[i].IsOver) continue;
            spent.Add(shots[i]);
            shots.RemoveAt(i);
        }
        var shot = Rested().Begin(other, Math.Clamp(volume, 0, 1), isOneShot: true, Mixer.Clock);
        shots.Add(shot);
        Mixer.Add(shot);
    }

    public void Pause()
    {
        lock (Mixer.Gate)
        {
            Hold(main);
            foreach (var shot in shots) Hold(shot);
        }

        static void Hold(Voice? voice)
        {
            if (voice is null or { IsPaused: true } or { IsOver: true }) return;
            voice.IsPaused = true;
            voice.Held = Math.Max(0, voice.Start - Mixer.Clock);
        }
    }

    public void Resume()
    {
        lock (Mixer.Gate)
        {
            GoOn(main);
            foreach (var shot in shots) GoOn(shot);
        }

        static void GoOn(Voice? voice)
        {
            if (voice is not { IsPaused: true }) return;
            voice.IsPaused = false;
            voice.Start = Mixer.Clock + voice.Held;
        }
    }

    public void Stop()
    {
        Halt();
        lock (Mixer.Gate)
        {
            foreach (var shot in shots)
            {
                shot.IsOver = true;
                Mixer.Remove(shot);
            }
            spent.AddRange(shots);
            shots.Clear();
        }
    }

    void Begin(long start)
    {
        if (Sound is not { Samples: > 0 } it || !IsLive) return;
        double from = main == null ? rest : 0;
        Halt();
        main = Rested().Begin(it, 1, isOneShot: false, start, from);
        Mixer.Add(main);
    }

    void Halt()
    {
        rest = 0;
        if (main == null) return;
        lock (Mixer.Gate)
        {
            main.IsOver = true;
            Mixer.Remove(main);
            spent.Add(main);
            main = null;
        }
    }

    Voice Rested()
    {
        int at = spent.FindIndex(static voice => voice.IsFree);
        if (at < 0) return new(this);
        var voice = spent[at];
        spent.RemoveAt(at);
        return voice;
    }

    protected override void OnCreated() => Low ??= Node.Get<LowPass>();
    protected override void OnDisabled() => Stop();
    internal override void CopyFrom(Component source, Func<object, object> counterpart) => sound = ((Source)source).sound;
}
