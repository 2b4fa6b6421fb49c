namespace Velmora;

/// <summary>What classes remember of the child who plays: what it was told, what it found out by itself. Who starts all over is another child.</summary>
public static class Memory
{
    static readonly List<Action> all = [];

    public static void OnNextChild(Action forget)
    {
        lock (all) all.Add(forget);
        Statics.OnReset(forget);
    }

    internal static void Forget()
    {
        lock (all)
            foreach (var forget in all) forget();
    }
}
