// Steps of the activity tutorials: pointing at something, and moving out of the way.
using Vorel.Audio.Voiceovers;
using Vorel.Audio.Voiceovers.Assets;
using Vorel.Patterns.States;
using Vorel.Utilities;

namespace Velmora;

public class ActivityFtuxState : State
{
    [Stored] public string m_StableFtuxStateId = "", m_VOName = "", m_VoString = "";
    [Stored] public bool m_PlayVOOnce, m_WaitForVoToEndFtux;
    protected bool m_HasHeardVO;

    public override string StateId { get => m_StableFtuxStateId; set => m_StableFtuxStateId = value; }
    protected ActivityFtuxContext? m_ActivityFtuxContext => CurrentContext as ActivityFtuxContext;
    protected StableFairyGuideBehaviour? Fairy => (CurrentContext as StableFairyGuideContext)?.FairyGuide;

    public override void OnEnd()
    {
        StartEndingSequence(null);
        base.OnEnd();
    }

    /// <summary>Ends everything the step has started.</summary>
    public virtual void StartEndingSequence(Action? onDone) => Fairy?.FairyGuideFadeOut(onDone, true);

    public virtual void Reset() { }

    public virtual void PlayVo()
    {
        if (m_VoString.Length == 0 || (m_PlayVOOnce && m_HasHeardVO)) return;
        m_HasHeardVO = true;
        if (m_WaitForVoToEndFtux) m_ActivityFtuxContext?.StableFtuxContext?.WaitingForLastVo = true;
        NotifyObservers(VoiceoverEventHandler.BuildParameters(m_VoString, m_VOName, null, OnVoDone));
    }

    protected virtual void OnVoDone(VoiceoverResource? vo) => m_ActivityFtuxContext?.StableFtuxContext?.WaitingForLastVo = false;
}

/// <summary>Points at something while a line is spoken, then goes on.</summary>
public class ActivityPointAtObjectState : ActivityFtuxState
{
    public const string POINT_AT_OBJECT_STATE_VO = "POINT_AT_OBJECT_STATE_VO";
    public const float PULSE_TIMER = 2;

    [Stored] public Node? m_FairyPosition, m_PulseHintLocation;
    [Stored] public FairyGuideContext.ePointDirection m_PointDirection;
    [Stored] public bool m_UsePulse, m_ChangeStateOnTimerVO = true;
    [Stored] public PulseTapHint? m_PulseHint;
    [Stored] public float m_PulseHintZpositionOffset = 5, m_WaitTimeForNoVo = 2;
    [Stored] public string m_StateAfterVOIsDone = "";
    readonly Timer m_WaitTimer = new(), m_PulseTimer = new(PULSE_TIMER);

    public override void OnBegin()
    {
        base.OnBegin();
        m_WaitTimer.OnDone = OnTimerDone;
        m_WaitTimer.StartTime = m_WaitTimeForNoVo;
        if (m_VOName.Length == 0) m_WaitTimer.Start();
        else PlayVo();
        if (m_FairyPosition != null) Fairy?.PlayPointAt(m_FairyPosition.Position, m_PointDirection, true, null);
        if (!m_UsePulse || m_PulseHint == null || m_PulseHintLocation == null) return;
        m_PulseHint.OnDone = StartPulseTimer;
        m_PulseTimer.OnDone = PlayPulseHint;
        PlayPulseHint();
    }

    void StartPulseTimer() => m_PulseTimer.Start();

    void PlayPulseHint()
    {
        m_PulseHint!.Node.Active = true;
        m_PulseHint.Node.Position = m_PulseHintLocation!.Position - new Vector3(0, 0, m_PulseHintZpositionOffset);
        m_PulseHint.StartHint();
    }

    protected override void OnVoDone(VoiceoverResource? vo)
    {
        base.OnVoDone(vo);
        if (IsRunning && m_ChangeStateOnTimerVO) m_WaitTimer.Start(m_WaitTimeForNoVo + VoiceoverManager.Instance.GetSilentDuration(vo));
    }

    void OnTimerDone()
    {
        if (m_ChangeStateOnTimerVO) m_ActivityFtuxContext?.SetNextState(m_StateAfterVOIsDone);
    }

    public override void UpdateState()
    {
        base.UpdateState();
        m_WaitTimer.Update();
        m_PulseTimer.Update();
    }

    public override void StartEndingSequence(Action? onDone)
    {
        m_WaitTimer.Stop();
        m_PulseTimer.Stop();
        m_PulseHint?.StopHint(false);
        m_PulseHint?.Node.Active = false;
        base.StartEndingSequence(onDone);
    }
}

public class ActivityEnergyMeterFtuxState : ActivityPointAtObjectState
{
    [Stored] public StableHappinessMeterController m_StableHappinessMeter = null!;

    public override void OnBegin()
    {
        m_StableHappinessMeter.HighLightMeter();
        base.OnBegin();
    }

    protected override void OnVoDone(VoiceoverResource? vo)
    {
        base.OnVoDone(vo);
        ActivityFoodFtuxContext.IsMeterExplained = true;
    }

    public override void StartEndingSequence(Action? onDone)
    {
        m_StableHappinessMeter.StopMeterHighLight();
        base.StartEndingSequence(onDone);
    }
}

/// <summary>Hides the fairy while a page is open: its screenshot of the stable does not show her.</summary>
public class ActivityMoveFairyOffScreenState : ActivityFtuxState
{
    public override void OnBegin()
    {
        base.OnBegin();
        Fairy?.StopHint(null, true);
        Fairy?.EnableFairyBody(false);
    }

    public override void StartEndingSequence(Action? onDone)
    {
        Fairy?.EnableFairyBody(true);
        base.StartEndingSequence(onDone);
    }
}

public class ActivityFoodEndFtuxState : ActivityFtuxState
{
    public override void OnBegin()
    {
        base.OnBegin();
        m_ActivityFtuxContext?.isActive = false;
    }
}
