using Vorel.Pausing;
using Vorel.Utilities;

namespace Velmora;

/// <summary>A puff of smoke that hides a horse while its look changes.</summary>
public class RevealPuffController : Component, IPausable
{
    [Stored] public float m_TimeToTriggerEvent;

    List<Particles>? m_ParticleSystems;
    Timer? m_EventTimer, m_SystemTimer;
    PausableComponent? pausable;

    public event Action<RevealPuffController>? TriggerEvent;
    public event Action<RevealPuffController>? OnSystemDone;

    public List<Particles> ParticleSystems => m_ParticleSystems ??= [.. Node.FindAll<Particles>(true)];

    protected override void OnCreated()
    {
        pausable = new(this);
        float length = 0;
        foreach (var system in ParticleSystems)
            if (!system.Loops) length = MathF.Max(length, system.Duration);
        if (length > 0)
        {
            m_SystemTimer = new(length);
            m_SystemTimer.OnDone += () => OnSystemDone?.Invoke(this);
        }
        if (m_TimeToTriggerEvent <= 0) return;
        if (m_TimeToTriggerEvent < length)
        {
            m_EventTimer = new(m_TimeToTriggerEvent);
            m_EventTimer.OnDone += () => TriggerEvent?.Invoke(this);
        }
        else Log.Warning("Cannot trigger event on system; trigger time is not within range of particle system max duration.");
    }

    protected override void OnDestroyed() => pausable?.Unregister();

    public void Play()
    {
        foreach (var system in ParticleSystems) system.Play(includeChildren: false);
        m_EventTimer?.Restart();
        m_SystemTimer?.Restart();
    }

    public void Stop()
    {
        foreach (var system in ParticleSystems) system.Stop(includeChildren: false);
    }

    public void OnPause()
    {
        foreach (var system in ParticleSystems) system.Pause();
    }

    public void OnResume()
    {
        foreach (var system in ParticleSystems)
            if (system.IsPlaying) system.Play(includeChildren: false);                      // a puff that is over stays in its pool
    }

    [Pausable] protected override void OnFrame()
    {
        m_EventTimer?.Update();
        m_SystemTimer?.Update();
    }
}
