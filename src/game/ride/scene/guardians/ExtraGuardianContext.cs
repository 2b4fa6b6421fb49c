// Speed of an extra guardian: catching up from behind, running beside the rider, and running away.
using Vorel.Patterns.States;
using Vorel.Types;

namespace Velmora;

public sealed class eExtraGuardianStateId : TypeSafeEnum
{
    public static readonly eExtraGuardianStateId CATCHUP_STATE = new(), MATCHSPEED_STATE = new(), TAKEOFF_STATE = new();

    static eExtraGuardianStateId() { }

    public static implicit operator eExtraGuardianStateId(string value) => CastedImplicitOperator<eExtraGuardianStateId>(value);
}

public sealed class ExtraGuardianContext : Context
{
    Action? m_OnTakeOffDone;

    public float Speed { get; set; }
    public bool IsInMatchingState => CurrentState != null && CurrentState.StateId == eExtraGuardianStateId.MATCHSPEED_STATE;

    public void Initialize(Action onTakeOffDone) => m_OnTakeOffDone = onTakeOffDone;

    protected override void OnFrame() { }
    protected override void OnLateFrame() { }

    public void UpdateContext()
    {
        if (CurrentState is ExtraGuardianState state) Speed = state.GetSpeed();
        base.OnFrame();
        base.OnLateFrame();
    }

    public override void SetCurrentState(string stateId)
    {
        base.SetCurrentState(stateId);
        if (CurrentState == null) m_OnTakeOffDone?.Invoke();
    }
}

public abstract class ExtraGuardianState : State
{
    [Stored] public string m_ExtraGuardianStateId = "";

    public override string StateId { get => m_ExtraGuardianStateId; set => m_ExtraGuardianStateId = value; }
    protected ExtraGuardianContext m_ExtraGuardianContext => (ExtraGuardianContext)CurrentContext;
    public virtual float GetSpeed() => FrameUpdateVariables.Speed;
    public override string GetNextStateId() => "";
}

/// <summary>Runs faster than the rider until it has caught up.</summary>
public class ExtraGuardianCatchUpState : ExtraGuardianState
{
    [Stored] public float m_MaxSpeedMultiplier = 1, m_SpeedMultiplier = 1, m_DistanceToMain = 5;
    float m_InitialDistance;

    float DistanceToPlayer => FrameUpdateVariables.CenteredPosition.Z - m_ExtraGuardianContext.Node.Position.Z;

    public override void OnBegin()
    {
        base.OnBegin();
        m_InitialDistance = DistanceToPlayer;
    }

    public override void UpdateState()
    {
        base.UpdateState();
        if (DistanceToPlayer < m_DistanceToMain) IsDone = true;
    }

    public override float GetSpeed()
    {
        float distance = m_InitialDistance - m_DistanceToMain;
        return base.GetSpeed() * Maths.Lerp(m_MaxSpeedMultiplier, m_SpeedMultiplier, distance > 0 ? (m_InitialDistance - DistanceToPlayer) / distance : 1);
    }

    public override string GetNextStateId() => eExtraGuardianStateId.MATCHSPEED_STATE;
}

public class ExtraGuardianMatchSpeedState : ExtraGuardianState
{
    [Stored] public float m_TimeToAdjust = 1;
    float m_InitialSpeed, m_CurrentTime;

    public override void OnBegin()
    {
        base.OnBegin();
        (m_InitialSpeed, m_CurrentTime) = (m_ExtraGuardianContext.Speed, 0);
    }

    public override void UpdateState()
    {
        base.UpdateState();
        m_CurrentTime += Time.Delta;
    }

    public override float GetSpeed() => Maths.Lerp(m_InitialSpeed, base.GetSpeed(), m_TimeToAdjust > 0 ? m_CurrentTime / m_TimeToAdjust : 1);
}

public class ExtraGuardianTakeOffState : ExtraGuardianState
{
    [Stored] public float m_SpeedMultiplier = 1, m_TimeToReach = 1, m_TimeToExit = 4;
    float m_CurrentTime;

    public override void OnBegin()
    {
        base.OnBegin();
        m_CurrentTime = 0;
    }

    public override void UpdateState()
    {
        base.UpdateState();
        m_CurrentTime += Time.Delta;
        if (m_CurrentTime >= m_TimeToExit) IsDone = true;
    }

    public override float GetSpeed() =>
        Maths.Lerp(base.GetSpeed(), FrameUpdateVariables.MaxSpeed * m_SpeedMultiplier, m_TimeToReach > 0 ? m_CurrentTime / m_TimeToReach : 1);
}
