// State machines. A context runs exactly one of its states, and the state decides when to leave.
using System.Diagnostics.CodeAnalysis;
using Vorel.Patterns.Observer;

namespace Vorel.Patterns.States;

public class Context : SubjectObserver
{
    [Stored] public List<State> States = [];
    [Stored] public bool ShowStateInEditor;

    public static bool IsPaused { get => Time.IsPaused; set => Time.IsPaused = value; }
    public static int NextContextID { get; set; }

    public int ContextID { get; private set; }
    public State? CurrentState { get => field.IfExists(); protected set; }
    [AllowNull] public string PreviousStateId { get; protected set; } = null!;            // null until a state has ended

    static Context() => Statics.OnReset(() => NextContextID = 0);

    protected override void OnCreated()
    {
        AssignContextToAllStates();
        ContextID = NextContextID++;
    }

    protected override void OnFrame()
    {
        if (IsPaused || CurrentState == null) return;
        if (CurrentState.IsDone) SetCurrentState(CurrentState.GetNextStateId());
        CurrentState?.UpdateState();
    }

    protected override void OnLateFrame()
    {
        if (!IsPaused && CurrentState != null) CurrentState.LateUpdateState();
    }

    public virtual void SetCurrentState(string stateId)
    {
        if (CurrentState != null)
        {
            var last = CurrentState;
            last.OnEnd();
            PreviousStateId = last.StateId;
        }
        CurrentState = GetState(stateId);
        CurrentState?.OnBegin();
    }

    public virtual void AssignContextToAllStates()
    {
        States.RemoveAll(state => state == null);
        foreach (var state in States) state.AssignContext(this);
    }

    public virtual State? GetState(string stateId)
    {
        foreach (var state in States)
            if (state.IfExists()?.StateId == stateId) return state;
        return null;
    }
}

public class State : SubjectObserver
{
    public virtual string StateId { get; set; } = null!;                                  // set by each subclass
    [AllowNull] public string NextStateID { get; set; } = null!;
    public bool IsDone { get; set; }
    public bool IsRunning { get; set; }

    public Action<State>? OnStateBegin;
    public Action? OnStateDone;                                                           // cleared after the call

    public virtual Context CurrentContext { get; set; } = null!;                          // set when the context is created

    public virtual void AssignContext(Context context) => CurrentContext = context;

    public virtual void OnBegin()
    {
        OnStateBegin?.Invoke(this);
        IsRunning = true;
        IsDone = false;
    }

    public virtual void OnEnd()
    {
        IsRunning = false;
        var done = OnStateDone;
        done?.Invoke();
        OnStateDone = null;
    }

    public virtual void UpdateState() { }
    public virtual void LateUpdateState() { }
    public virtual string GetNextStateId() => NextStateID;
}
