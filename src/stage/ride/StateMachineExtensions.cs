using Vorel.Patterns.States;

namespace Velmora.Stage;

static class StateMachineExtensions
{
    /// <summary>Adds a state on a child node with the name of its id.</summary>
    public static T AddState<T>(this Context machine, string id) where T : State, new()
    {
        var it = new Node(id, machine.Node).Add<T>();
        it.StateId = id;
        machine.States.Add(it);
        return it;
    }
}
