using Engine;
using Vorel.Patterns.States;
using Vorel.Pausing;

namespace Velmora.Tests.Framework.Foundation;

public sealed class StateMachineTests : IDisposable
{
    readonly Headless game = Headless.Start();
    readonly List<string> diary = [];
    readonly Context machine;

    public StateMachineTests()
    {
        var node = new Node("Machine") { Active = false };
        machine = node.Add<Context>();
        machine.States = [null!, null!, Make(node, "A", "B"), Make(node, "B", "NONE"), null!];
        node.Active = true;
    }

    public void Dispose() => game.Dispose();

    public sealed class Noted : State
    {
        public List<string> Diary = [];
        public override void OnBegin() { base.OnBegin(); Diary.Add(StateId + " begins"); }
        public override void OnEnd() { base.OnEnd(); Diary.Add(StateId + " ends"); }
        public override void UpdateState() => Diary.Add(StateId);
    }

    Noted Make(Node node, string id, string next)
    {
        var state = node.Add<Noted>();
        state.StateId = id;
        state.NextStateID = next;
        state.Diary = diary;
        return state;
    }

    [Fact]
    public void A_state_that_is_gone_is_left_alone()
    {
        game.Frame(2);
        var place = new Node("Gone");
        machine.States.Add(Make(place, "C", "NONE"));
        machine.SetCurrentState("C");
        EngineObject.Destroy(place);
        game.Frame(2);
        diary.Clear();
        game.Frame(2);
        machine.SetCurrentState("A");
        Assert.Equal("A begins", string.Join(", ", diary));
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
        Assert.Equal(["A begins", "A", "A ends", "B begins", "B"], diary);
        Assert.Equal("A", machine.PreviousStateId);

        machine.CurrentState!.IsDone = true;
        game.Frame(2);
        Assert.Null(machine.CurrentState);
        Assert.Equal("B", machine.PreviousStateId);
        Assert.Equal(1, done);
    }

    [Fact]
    public void A_pause_holds_every_machine()
    {
        machine.SetCurrentState("A");
        game.Frame();
        PauseManager.Instance.Pause();
        machine.CurrentState!.IsDone = true;
        game.Frame(5);
        Assert.Equal(["A begins", "A"], diary);

        PauseManager.Instance.Resume();
        game.Frame();
        Assert.Equal("B", machine.CurrentState!.StateId);
    }
}
