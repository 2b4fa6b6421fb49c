using System.Collections;
using Vorel.Patterns.GameEvents;
using Vorel.Types.Coroutines;
using Vorel.Utilities;

namespace Velmora;

/// <summary>Triggers lightning in bursts, each at one position far ahead.</summary>
public sealed class LightningController : Component
{
    [Stored] public LightningBolt? m_LightningBolt;
    [Stored] public float m_MinLightningDelay = 0.5f, m_MaxLightningDelay = 3;
    [Stored] public float m_MinLightningX = -500, m_MaxLightningX = 500;
    [Stored] public int m_MinLightningTriggers = 2, m_MaxLightningTriggers = 4;
    [Stored] public float m_MinLightningTriggerDelay = 0.05f, m_MaxLightningTriggerDelay = 0.1f;

    /// <summary>Used only for lightning that strikes the road.</summary>
    [Stored] public LightningFlash? m_ForegroundFlash;
    [Stored] public List<LightningFlash> m_Flashes = [];

    readonly Timer m_LightningTimer = new(0, false);

    public void Initialize()
    {
        if (m_ForegroundFlash != null) m_ForegroundFlash.Initialize();
        foreach (var flash in m_Flashes) flash.Initialize();
        GameEvents.Register(CustomGameEvent.OnLightningObstacleStruck, this);
    }

    protected override void OnDestroyed() => GameEvents.Unregister(CustomGameEvent.OnLightningObstacleStruck, this);

    [Pausable] protected override void OnFrame() => m_LightningTimer.Update();

    public void StartLightning()
    {
        if (m_LightningBolt == null) return;
        m_LightningTimer.OnDone += OnLightningTimerDone;
        WaitForNextBurst();
    }

    public void StopLightning()
    {
        m_LightningTimer.OnDone = null;
        m_LightningTimer.Stop();
        if (m_ForegroundFlash != null) m_ForegroundFlash.StopFlash();
        foreach (var flash in m_Flashes) flash.StopFlash();
    }

    void WaitForNextBurst() => m_LightningTimer.Start(Rng.Range(m_MinLightningDelay, m_MaxLightningDelay));

    void OnLightningTimerDone()
    {
        m_LightningBolt!.Node.Position = m_LightningBolt.Node.Position with { X = Rng.Range(m_MinLightningX, m_MaxLightningX) };
        this.StartStoppableCoroutine(Burst(), true);
    }

    IEnumerator Burst()
    {
        for (int strikes = Rng.Range(m_MinLightningTriggers, m_MaxLightningTriggers); strikes > 0; strikes--)
        {
            FlashAll();
            m_LightningBolt!.Strike();
            yield return Wait.Seconds(Rng.Range(m_MinLightningTriggerDelay, m_MaxLightningTriggerDelay));
        }
        WaitForNextBurst();
    }

    void FlashAll()
    {
        foreach (var flash in m_Flashes) flash.TriggerFlash();
    }

    public void OnLightningObstacleStruck(object sender, object[] args)
    {
        if (m_ForegroundFlash != null) m_ForegroundFlash.TriggerFlash();
        FlashAll();
    }
}

/// <summary>Lights up quickly and fades again.</summary>
public sealed class LightningFlash : Component
{
    [Stored] public Renderer m_Flash = null!;
    [Stored] public float m_MaxAlpha;
    [Stored] public float m_FlashTime = 0.2f;

    float m_CurrentFlashAlpha, m_TargetFlashAlpha, m_CurrentFlashTime;

    internal float Alpha => m_CurrentFlashAlpha;

    public void Initialize() => m_Flash.Enabled = false;

    public void TriggerFlash()
    {
        m_Flash.Enabled = true;
        m_TargetFlashAlpha = m_MaxAlpha;
    }

    public void StopFlash()
    {
        m_CurrentFlashAlpha = m_TargetFlashAlpha = m_CurrentFlashTime = 0;
        SetAlpha(0);
        m_Flash.Enabled = false;
    }

    [Pausable] protected override void OnFrame() => UpdateFlash();

    public void UpdateFlash()
    {
        if (m_CurrentFlashAlpha != m_TargetFlashAlpha)
        {
            m_CurrentFlashTime += Time.Delta;
            float progress = m_CurrentFlashTime / m_FlashTime, eased = MathF.Min(progress * progress, 1);
            if (m_CurrentFlashAlpha < m_TargetFlashAlpha) m_CurrentFlashAlpha = m_MaxAlpha * eased;
            else
            {
                m_CurrentFlashAlpha = m_MaxAlpha * (1 - eased);
                if (m_CurrentFlashAlpha <= m_TargetFlashAlpha)
                {
                    m_CurrentFlashAlpha = m_TargetFlashAlpha;
                    m_CurrentFlashTime = 0;
                    m_Flash.Enabled = false;
                }
            }
            SetAlpha(m_CurrentFlashAlpha);
        }
        if (m_CurrentFlashAlpha != m_MaxAlpha) return;
        m_TargetFlashAlpha = 0;
        m_CurrentFlashTime = 0;
    }

    void SetAlpha(float alpha)
    {
        var material = m_Flash.Material;
        material.Tint = material.Tint with { A = alpha };
    }
}
