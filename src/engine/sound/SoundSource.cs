namespace Engine;

/// <summary>The others are ducked while somebody speaks; UI and the player's own actions less than the rest.</summary>
public enum Bus { Effects, Music, Ambience, Voice, UI, Player }

/// <summary>Plays a sound, and any number of short ones over it.</summary>
public sealed class SoundSource : Component
{
    readonly List<Voice> oneShots = [], voicePool = [];                                   // finished ones are reused once the mixer has released them
    Voice? main;
    Sound? sound;
    double idlePosition;                                                                  // position while nothing plays

    public Sound? Sound
    {
        get => sound.IfExists();
        set
        {
            if (ReferenceEquals(sound, value)) return;
            StopMain();
            sound = value;
        }
    }

    // NaN would end the mixing thread, or silence everything.
    [field: Stored] public float Volume { get; set => field = float.IsNaN(value) ? field : value; } = 1;
    [field: Stored] public float Pitch { get; set => field = float.IsNaN(value) ? field : value; } = 1;
    [field: Stored] public bool Loops { get; set; }
    [field: Stored] public bool IsMute { get; set; }
    [field: Stored] public Bus Bus { get; set; }
    public Action<float[], int>? Filter { get; set; }                                     // runs on the mixing thread
    internal LowPass? LowPass { get; set; }

    public bool IsPlaying => main is { IsOver: false, IsPaused: false } || oneShots.Exists(shot => !shot.IsOver && !shot.IsPaused);

    /// <summary>True while nothing has been heard yet: the start time has not come, or the others are still being ducked.</summary>
    public bool IsWaiting => main is { IsOver: false, IsAtStart: true };

    /// <summary>The current level of the recording, 0 to 1, whatever its volume: lips follow it.</summary>
    public float Peak => main is { IsOver: false, IsPaused: false } it ? it.Peak : 0;

    public float Position
    {
        get => Sound is { SampleRate: > 0 } it ? (float)(ExactSamplePosition / it.SampleRate) : 0;
        set => ExactSamplePosition = value * (Sound?.SampleRate ?? 0);
    }

    public int SamplePosition
    {
        get => (int)ExactSamplePosition;
        set => ExactSamplePosition = value;
    }

    double ExactSamplePosition
    {
        get => main is { IsOver: false } ? main.Position : main == null ? idlePosition : 0;
        set
        {
            int length = Sound?.SampleCount ?? 0;
            double position = double.IsNaN(value) ? 0 : Math.Clamp(value, 0, Math.Max(0, length - 1));
            lock (Mixer.Lock)
            {
                if (main is { IsOver: false }) main.Position = position;
                else (main, idlePosition) = (null, position);
            }
        }
    }

    public void Play()
    {
        if (main is { IsOver: false, IsPaused: true }) Resume();
        else Begin(Mixer.Clock);
    }

    public void PlayAt(double clock) => Begin(Math.Max(Mixer.Clock, (long)Math.Round(clock * Mixer.SampleRate)));

    /// <summary>double.MaxValue cancels an earlier call.</summary>
    public void StopAt(double clock)
    {
        if (main != null) main.End = clock * Mixer.SampleRate >= long.MaxValue ? long.MaxValue : (long)Math.Round(clock * Mixer.SampleRate);
    }

    public void PlayOverlapping(Sound other, float volume = 1)
    {
        if (other is not { Exists: true } || !IsLive) return;
        for (int i = oneShots.Count - 1; i >= 0; i--)
        {
            if (!oneShots[i].IsOver) continue;
            voicePool.Add(oneShots[i]);
            oneShots.RemoveAt(i);
        }
        var shot = RentVoice().Begin(other, Math.Clamp(volume, 0, 1), isOneShot: true, Mixer.Clock);
        oneShots.Add(shot);
        Mixer.Add(shot);
    }

    public void Pause()
    {
        lock (Mixer.Lock)
        {
            PauseVoice(main);
            foreach (var shot in oneShots) PauseVoice(shot);
        }

        static void PauseVoice(Voice? voice)
        {
            if (voice is null or { IsPaused: true } or { IsOver: true }) return;
            voice.IsPaused = true;
            voice.RemainingDelay = Math.Max(0, voice.Start - Mixer.Clock);
        }
    }

    public void Resume()
    {
        lock (Mixer.Lock)
        {
            ResumeVoice(main);
            foreach (var shot in oneShots) ResumeVoice(shot);
        }

        static void ResumeVoice(Voice? voice)
        {
            if (voice is not { IsPaused: true }) return;
            voice.IsPaused = false;
            voice.Start = Mixer.Clock + voice.RemainingDelay;
        }
    }

    public void Stop()
    {
        StopMain();
        lock (Mixer.Lock)
        {
            foreach (var shot in oneShots)
            {
                shot.IsOver = true;
                Mixer.Remove(shot);
            }
            voicePool.AddRange(oneShots);
            oneShots.Clear();
        }
    }

    void Begin(long start)
    {
        if (Sound is not { SampleCount: > 0 } it || !IsLive) return;
        double from = main == null ? idlePosition : 0;
        StopMain();
        main = RentVoice().Begin(it, 1, isOneShot: false, start, from);
        Mixer.Add(main);
    }

    void StopMain()
    {
        idlePosition = 0;
        if (main == null) return;
        lock (Mixer.Lock)
        {
            main.IsOver = true;
            Mixer.Remove(main);
            voicePool.Add(main);
            main = null;
        }
    }

    Voice RentVoice()
    {
        int index = voicePool.FindIndex(static voice => voice.IsFree);
        if (index < 0) return new(this);
        var voice = voicePool[index];
        voicePool.RemoveAt(index);
        return voice;
    }

    protected override void OnCreated() => LowPass ??= Node.Get<LowPass>();
    protected override void OnDisabled() => Stop();
    internal override void CopyFrom(Component source, Func<object, object> counterpart) => sound = ((SoundSource)source).sound;
}
