// Global switch that pauses the game.
using Vorel.Patterns.Singleton;

namespace Vorel.Pausing;

public interface IPausable
{
    void OnPause();
    void OnResume();
}

public class PauseManager : Singleton<PauseManager>
{
    List<PausableComponent?> listeners = [];

    static PauseManager() => Statics.OnReset(() => (Paused, Resumed) = (null, null));

    /// <summary>Static, so that subscriptions survive a new manager.</summary>
    public static event Action? Paused;
    public static event Action? Resumed;

    public bool IsPaused => Time.IsPaused;

    /// <summary>Raises `Paused` before it sets the state and notifies listeners afterwards; `Resume` runs in reverse order.</summary>
    public void Pause()
    {
        if (IsPaused) return;
        Paused?.Invoke();
        Time.IsPaused = true;
        for (int i = 0; i < listeners.Count; i++) listeners[i]?.PauseBegin();
    }

    public void Resume()
    {
        if (!IsPaused) return;
        for (int i = 0; i < listeners.Count; i++) listeners[i]?.PauseEnd();
        Time.IsPaused = false;
        Resumed?.Invoke();
    }

    public void RegisterListener(PausableComponent? listener) => listeners.Add(listener);
    public void UnregisterListener(PausableComponent? listener) => listeners.Remove(listener);
    public void ClearAll() => listeners.Clear();

    public override void Clear()
    {
        base.Clear();
        listeners = [];
    }
}
