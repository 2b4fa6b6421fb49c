using Vorel.Patterns.States;
using Vorel.Types;

namespace Velmora;

/// <summary>States of the speed burst.</summary>
public sealed class eSpeedBurstStateId : TypeSafeEnum
{
    public static readonly eSpeedBurstStateId HAPPINESSMETER_STATE = new();
    public static readonly eSpeedBurstStateId SONICBOOM_STATE = new();

    static eSpeedBurstStateId() { }

    public static implicit operator eSpeedBurstStateId(string value) => CastedImplicitOperator<eSpeedBurstStateId>(value);
}

/// <summary>Lets a horse at full happiness start its ride at top speed.</summary>
public sealed class SpeedBurstContext : Context
{
    [Stored] public WidescreenBars m_WidescreenBars = null!;
    [Stored] public SpeedBurstHappinessMeterController m_HappinessMeter = null!;

    bool m_SequenceStarted;
    Action? OnDone;

    public SpeedBurstHappinessMeterController HappinessMeter => m_HappinessMeter;
    public CharacterData CharacterData { get; private set; } = null!;
    public bool ActivateSpeedBurst { get; private set; }
    public bool PlayedVo { get; set; }

    public void Initialize(CharacterData characterData)
    {
        CharacterData = characterData;
        if (characterData.Happiness >= 1) ActivateSpeedBurst = true;
        else m_HappinessMeter.Node.Active = false;
    }

    public void StartSequence(Action? onDone)
    {
        OnDone = onDone;
        if (m_SequenceStarted || !ActivateSpeedBurst)
        {
            OnContextComplete();
            return;
        }
        m_SequenceStarted = true;
        SetCurrentState(eSpeedBurstStateId.HAPPINESSMETER_STATE);
    }

    public override void SetCurrentState(string stateId)
    {
        base.SetCurrentState(stateId);
        if (CurrentState == null) m_SequenceStarted = false;
    }

    /// <summary>Called when something on the road needs the camera. The ride continues as if the burst had ended.</summary>
    public void StopSequence()
    {
        if (CurrentState is SpeedBurstState state) state.Stop();
        m_WidescreenBars.MoveBarsOut(0);
        MoveMeterOut();
        m_HappinessMeter.SpeedAnchor.Active = false;                     // its last bounce, after which it fades, may not happen
        OnContextComplete();
    }

    public void MoveBarsIn() => m_WidescreenBars.MoveBarsIn(null);

    public void MoveBarsOut(float time)
    {
        m_WidescreenBars.MoveBarsOut(time);
        OnContextComplete();
        MoveMeterOut();
    }

    public void MoveMeterOut() => WidescreenBars.MoveMeterOut(m_HappinessMeter.Node);

    public void OnContextComplete() => Pending.Take(ref OnDone)?.Invoke();
}

public class SpeedBurstState : State
{
    [Stored] public string m_SpeedBurstStateId = "";

    public override string StateId { get => m_SpeedBurstStateId; set => m_SpeedBurstStateId = value; }
    protected SpeedBurstContext m_SpeedBurstContext => (SpeedBurstContext)CurrentContext;

    public virtual void Stop() { }
    public override string GetNextStateId() => "";
}
