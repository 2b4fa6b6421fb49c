using Vorel.Patterns.States;

namespace Velmora.Stage;

static class Machines
{
    /// <summary>One more thing that it can do, on a node of that name.</summary>
    public static T Step<T>(this Context machine, string id) where T : State, new()
    {
        var it = new Node(id, machine.Node).Add<T>();
        it.StateId = id;
        machine.States.Add(it);
        return it;
    }
}
