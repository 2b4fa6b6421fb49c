// The four states that every power goes through.
using Vorel.Patterns.States;

namespace Velmora;

public abstract class PowerupState : State
{
    [Stored] public string m_PowerupStateId = "";

    public override string StateId { get => m_PowerupStateId; set => m_PowerupStateId = value; }
    protected PowerupContext m_PowerupContext => (PowerupContext)CurrentContext;
    protected PowerupContext Power => m_PowerupContext;
}

public class PowerupBeginState : PowerupState
{
    public override void OnBegin()
    {
        base.OnBegin();
        Power.ToggleOutlineQuad(true, false);
    }

    public override string GetNextStateId() => ePowerupStateId.LOOP_STATE;
}

public class PowerupLoopState : PowerupState
{
    public override string GetNextStateId() => ePowerupStateId.END_STATE;
}

public class PowerupEndState : PowerupState
{
    public override void OnBegin()
    {
        base.OnBegin();
        Power.ToggleOutlineQuad(false, false, OnFadeComplete);
        Power.StopLoopingSFX(false);
    }

    public virtual void OnFadeComplete() => IsDone = true;
    public override string GetNextStateId() => ePowerupStateId.NOPOWERUP_STATE;
}

/// <summary>Waits for a power-up item.</summary>
public class PowerupNoPowerupState : PowerupState
{
    public override void UpdateState()
    {
        base.UpdateState();
        Power.RefreshPowerUpDisplay(0);
    }

    public override string GetNextStateId() => ePowerupStateId.BEGIN_STATE;
}
