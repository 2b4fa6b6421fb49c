using VelMora.Extensions;
using Vorel.Patterns.GameEvents;
using Vorel.Utilities;

namespace Velmora;

/// <summary>First step: shows the full meter.</summary>
public sealed class SpeedBurstHappinessMeterState : SpeedBurstState
{
    const float WAIT_TIME = 0.5f, MeterMoveTime = 0.5f;
    const string STARTOFRUN_SPEEDBURST_EVENT = "STARTOFRUN_SPEEDBURST_EVENT";

    readonly Timer m_Timer = new();

    public override void OnBegin()
    {
        base.OnBegin();
        m_SpeedBurstContext.MoveBarsIn();
        Node meter = m_SpeedBurstContext.HappinessMeter.Node;
        Tween.Move(meter, meter.Position with { X = 0 }, MeterMoveTime).With(Ease.Linear).OnComplete(() =>
        {
            m_Timer.OnDone = () => m_SpeedBurstContext.HappinessMeter.Shine(() => IsDone = true);
            m_Timer.Start(WAIT_TIME);
        });
        if (CustomSaveManager.Instance.HasHeardStartOfRunSpeedburst) return;
        m_SpeedBurstContext.PlayedVo = true;
        NotifyObservers(VoiceoverEventHandler.BuildParameters(STARTOFRUN_SPEEDBURST_EVENT));
    }

    public override void UpdateState()
    {
        base.UpdateState();
        m_Timer.Update();
    }

    public override void Stop()
    {
        m_SpeedBurstContext.HappinessMeter.Stop();
        m_Timer.Stop();
        m_SpeedBurstContext.SetCurrentState("");
    }

    public override string GetNextStateId() => eSpeedBurstStateId.SONICBOOM_STATE;
}

/// <summary>Second step: slows time down, then releases the horse.</summary>
public sealed class SpeedBurstSonicBoomState : SpeedBurstState
{
    const float TIME_TO_SLOW_DOWN = 1.25f, TIME_TO_ZOOM_OUT = 0.5f;

    [Stored] public PlayerController m_Player = null!;
    [Stored] public float m_TimeScale = 1;
    [Stored] public RideCamera m_RideCamera = null!;

    readonly Timer m_Timer = new();
    bool isReleased;

    public override void OnBegin()
    {
        base.OnBegin();
        isReleased = false;
        m_Timer.OnUpdate = OnSlowDown;
        m_Timer.OnDone = OnInDone;
        m_Timer.Start(TIME_TO_SLOW_DOWN);
        m_SpeedBurstContext.HappinessMeter.Bounce2();
        m_RideCamera.SetCurrentState(eCameraStateId.SPEED_BURST_IN);
    }

    void OnSlowDown() => Time.Slow(this, (m_TimeScale - 1) * m_Timer.Ratio * m_Timer.Ratio + 1);

    void OnInDone()
    {
        CustomSaveManager.Instance.HasHeardStartOfRunSpeedburst = true;                    // a player who leaves earlier hears it next time
        m_Timer.OnUpdate = null;
        m_RideCamera.SetCurrentState(eCameraStateId.SPEED_BURST_OUT);
        m_Timer.OnDone = OnOutDone;
        m_Timer.Start(TIME_TO_ZOOM_OUT);
        ReleaseBurst();
        m_SpeedBurstContext.MoveBarsOut(TIME_TO_ZOOM_OUT);
        m_SpeedBurstContext.HappinessMeter.Bounce3();
        m_SpeedBurstContext.HappinessMeter.SpeedAnchor.SetParent(m_SpeedBurstContext.Node);          // stays while the meter leaves
    }

    void ReleaseBurst()
    {
        if (isReleased) return;
        isReleased = true;
        Time.Slow(this, 1);
        if (m_Player.Context.IsEndOfRunState) return;
        m_Player.Context.CurrentSpeedRatio = 1;
        m_Player.Context.SetCurrentState(ePlayerStateId.TOP_SPEED_STATE);
    }

    void OnOutDone()
    {
        m_RideCamera.SetCurrentState(eCameraStateId.BASE_STATE);
        IsDone = true;
    }

    public override void OnEnd()
    {
        base.OnEnd();
        if (m_SpeedBurstContext.CharacterData.Happiness >= 1)
            GameEvents.Fire(CustomGameEvent.OnSpeedBurstTriggered, this, m_SpeedBurstContext.CharacterData.BrushId);
    }

    public override void UpdateState()
    {
        base.UpdateState();
        m_Timer.Update();
    }

    /// <summary>Ends the burst early, but still gives the horse its speed.</summary>
    public override void Stop()
    {
        m_Timer.Stop();
        ReleaseBurst();
        m_SpeedBurstContext.SetCurrentState("");
    }
}

/// <summary>The large full meter with its shine.</summary>
public sealed class SpeedBurstHappinessMeterController : Component
{
    const float SHINE_MOVE_TIME = 0.5f, EXPLODE_FADE_TIME = 0.5f;

    [Stored] public Renderer m_ShineElement = null!, m_SpeedText = null!;
    [Stored] public Node m_ShineStart = null!, m_ShineEnd = null!, m_SpeedAnchor = null!;
    [Stored] public BouncyScale m_SpeedBounce1 = null!, m_SpeedBounce2 = null!, m_SpeedBounce3 = null!;
    [Stored] public Particles? m_ExplosionParticles;

    Action? m_OnShineDone;

    public Node SpeedAnchor => m_SpeedAnchor;

    protected override void OnCreated()
    {
        m_ShineEnd.Active = false;
        m_ShineElement.Node.Position = m_ShineStart.Position;
        m_SpeedBounce1.Initialize(false);
        m_SpeedBounce2.Initialize(false);
        m_SpeedBounce3.Initialize(false);
    }

    public void Shine(Action onShineDone)
    {
        m_OnShineDone = onShineDone;
        m_ShineElement.Node.SetParent(m_ShineEnd);
        m_ShineEnd.Active = true;
        Tween.Move(m_ShineElement.Node, System.Numerics.Vector3.Zero, SHINE_MOVE_TIME, local: true).With(Ease.InQuad).OnComplete(() =>
        {
            m_ShineEnd.Active = false;
            m_SpeedBounce1.StartBounce(() => m_OnShineDone?.Invoke());
        });
    }

    public void Bounce2() => m_SpeedBounce2.StartBounce(null);

    public void Bounce3() => m_SpeedBounce3.StartBounce(() =>
    {
        m_ExplosionParticles?.Play();
        this.Run(FadeExtensions.FadeRenderer(m_SpeedText, 0, EXPLODE_FADE_TIME));
    });

    public void Stop() => Tween.KillAll(m_ShineElement.Node);
}
