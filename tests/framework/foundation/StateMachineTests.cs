using Engine;
using Vorel.Patterns.States;
using Vorel.Pausing;

namespace Velmora.Tests.Framework.Foundation;

public sealed class StateMachineTests : IDisposable
{
    readonly Headless game = Headless.Start();
    readonly List<string> log = [];
    readonly Context machine;

    public StateMachineTests()
    {
        var node = new Node("Machine") { Active = false };
        machine = node.Add<Context>();
        machine.States = [null!, null!, Make(node, "A", "B"), Make(node, "B", "NONE"), null!];
        node.Active = true;
    }

    public void Dispose() => game.Dispose();

    public sealed class LoggingState : State
    {
        public List<string> Lines = [];
        public override void OnBegin() { base.OnBegin(); Lines.Add(StateId + " begins"); }
        public override void OnEnd() { base.OnEnd(); Lines.Add(StateId + " ends"); }
        public override void UpdateState() => Lines.Add(StateId);
    }

    LoggingState Make(Node node, string id, string next)
    {
        var state = node.Add<LoggingState>();
        state.StateId = id;
        state.NextStateID = next;
        state.Lines = log;
        return state;
    }

    [Fact]
    public void A_destroyed_state_is_not_updated()
    {
        game.Frame(2);
        var node = new Node("Gone");
        machine.States.Add(Make(node, "C", "NONE"));
        machine.SetCurrentState("C");
        EngineObject.Destroy(node);
        game.Frame(2);
        log.Clear();
        game.Frame(2);
        machine.SetCurrentState("A");
        Assert.Equal("A begins", string.Join(", ", log));
        Assert.Null(machine.GetState("C"));
    }

    [Fact]
    public void States_follow_each_other_within_the_frame()
    {
        Assert.Equal(2, machine.States.Count);
        game.Frame(2);
        machine.SetCurrentState("A");
        game.Frame();
        int done = 0;
        machine.CurrentState!.OnStateDone = () => done++;
        machine.CurrentState.IsDone = true;
        game.Frame();
        Assert.Equal(["A begins", "A", "A ends", "B begins", "B"], log);
        Assert.Equal("A", machine.PreviousStateId);

        machine.CurrentState!.IsDone = true;
        game.Frame(2);
        Assert.Null(machine.CurrentState);
        Assert.Equal("B", machine.PreviousStateId);
        Assert.Equal(1, done);
    }

    [Fact]
    public void A_pause_stops_every_state_machine()
    {
        machine.SetCurrentState("A");
        game.Frame();
        PauseManager.Instance.Pause();
        machine.CurrentState!.IsDone = true;
        game.Frame(5);
        Assert.Equal(["A begins", "A"], log);

        PauseManager.Instance.Resume();
        game.Frame();
        Assert.Equal("B", machine.CurrentState!.StateId);
    }
}
