namespace Vorel.Utilities;

/// <summary>A countdown that its owner must update. It never runs by itself.</summary>
public class Timer
{
    public delegate void OnTimerDoneDelegate(Timer timer);

    public float StartTime { get; set; }
    public float TimeLeft { get; set; }
    public float DoneTimeOver { get; set; }                                               // how far the last update went past zero
    public bool IsStarted { get; set; }
    public bool IsPaused { get; set; }
    public bool IsDone { get; set; }
    public bool IsHandlingPauseManager { get; set; }                                      // stops while the game is paused
    public bool UseUnscaledTime;

    public Action? OnUpdate;
    public Action? OnDone;
    public OnTimerDoneDelegate? OnTimerDone;

    public Timer(float time = 0, bool useUnscaledTime = false)
    {
        StartTime = TimeLeft = time;
        UseUnscaledTime = useUnscaledTime;
    }

    public virtual float DeltaTime => UseUnscaledTime ? Time.RealDelta : Time.Delta;
    public float TimeSpent => StartTime - TimeLeft;
    public float Ratio => StartTime == 0 ? 1 : Math.Clamp(1 - TimeLeft / StartTime, 0, 1);

    public void Start()
    {
        Reset();
        IsStarted = true;
    }

    public void Start(float time)
    {
        StartTime = time;
        Start();
    }

    public void Restart() => Start();

    public void Stop()
    {
        IsStarted = IsDone = false;
        TimeLeft = StartTime;
    }

    public void Pause() => IsPaused = true;

    public void Resume()
    {
        IsPaused = false;
        if (!IsStarted) Start();
    }

    public void Reset()
    {
        IsStarted = IsPaused = IsDone = false;
        TimeLeft = StartTime;
        DoneTimeOver = 0;
    }

    public void Update()
    {
        if (!IsStarted || IsPaused || (IsHandlingPauseManager && Time.IsPaused)) return;
        TimeLeft -= DeltaTime;
        if (TimeLeft > 0)
        {
            OnUpdate?.Invoke();
            return;
        }
        DoneTimeOver = -TimeLeft;
        TimeLeft = 0;
        IsStarted = false;
        IsDone = true;
        OnDone?.Invoke();
        OnTimerDone?.Invoke(this);
    }
}
