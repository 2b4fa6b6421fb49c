using Vorel.Utilities;

namespace Velmora;

/// <summary>Pulses once where the player should tap, then calls OnDone. Stopping it calls OnDone, too, except with StopHint(false).</summary>
public class PulseTapHint : Component
{
    public const float HINT_DEPTH = -100;

    public Action? OnDone;
    readonly Timer m_SystemTimer = new();
    Particles? m_ParticlePulse;

    public Action? OnDoneDelegate { get => OnDone; set => OnDone = value; }

    protected override void OnCreated()
    {
        m_ParticlePulse = Node.Find<Particles>(includeInactive: true);
        m_SystemTimer.OnDone = OnTimerDone;
    }

    protected override void OnDestroyed() => m_SystemTimer.OnDone = null;

    [Pausable] protected override void OnFrame() => OnUpdate();

    public virtual void OnUpdate() => m_SystemTimer.Update();

    public void StartHint(Vector3 position)
    {
        Node.Position = position with { Z = HINT_DEPTH };
        StartHint();
    }

    public virtual void StartHint()
    {
        if (m_ParticlePulse == null) return;
        m_ParticlePulse.Play();
        m_SystemTimer.Start(m_ParticlePulse.Duration);
    }

    public virtual void StopHint() => StopHint(true);

    public virtual void StopHint(bool withCallbacks)
    {
        m_ParticlePulse?.Stop();
        m_SystemTimer.Stop();
        if (withCallbacks) OnDone?.Invoke();
    }

    void OnTimerDone() => OnDone?.Invoke();
}
