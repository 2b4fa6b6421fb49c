// The ride's bus: a handler's method bears the name of the event that it answers.
using System.Reflection;
using System.Runtime.CompilerServices;
using Vorel.Types;

namespace Vorel.Patterns.GameEvents;

public class GameEvent : TypeSafeEnum
{
    public static readonly GameEvent OnGameEventExample1 = new();

    static GameEvent() { }

    public static implicit operator string(GameEvent gameEvent) => gameEvent.Value;
    public static implicit operator GameEvent(string value) => CastedImplicitOperator<GameEvent>(value);
}

public static class GameEvents
{
    public delegate void OnEvent(object sender, object[] args);

    static readonly Dictionary<GameEvent, OnEvent?> handlers = [];

    static GameEvents() => Statics.OnReset(handlers.Clear);

    public static void Register(GameEvent gameEvent, object? handler)
    {
        if (handler is null) return;
        handlers.TryAdd(gameEvent, null);
        if (Bind(gameEvent, handler!) is { } method) handlers[gameEvent] += method;
    }

    public static void Unregister(GameEvent gameEvent, object? handler)
    {
        // A handler unregisters while it is being destroyed, so it need not exist any more.
        if (handler is null || !handlers.ContainsKey(gameEvent)) return;
        if (Bind(gameEvent, handler) is { } method) handlers[gameEvent] -= method;
    }

    /// <summary>A ride fires hundreds a minute: the handlers may keep neither the list that they are given nor what was lent for it.</summary>
    public static void Fire(GameEvent gameEvent, object? sender, params ReadOnlySpan<object> args)
    {
        while (lists.Count <= args.Length) lists.Add([]);
        if (!lists[args.Length].TryPop(out object[]? list)) list = new object[args.Length];
        args.CopyTo(list);
        depth++;
        try { handlers.GetValueOrDefault(gameEvent)?.Invoke(sender!, list); }
        finally
        {
            Array.Clear(list);
            lists[args.Length].Push(list);
            if (--depth == 0) TakeBack();
        }
    }

    static readonly List<Stack<object[]>> lists = [];                                     // by their length
    static readonly List<(object box, Stack<object> home)> lent = [];
    static int depth;

    /// <summary>A number or a place as an argument of the next event, in a box that was used before.</summary>
    public static object Lend<T>(T value) where T : struct
    {
        if (Boxes<T>.Resting.TryPop(out object? box)) Unsafe.Unbox<T>(box) = value;
        else box = value;
        lent.Add((box, Boxes<T>.Resting));
        return box;
    }

    static class Boxes<T> { public static readonly Stack<object> Resting = []; }

    static void TakeBack()
    {
        foreach (var (box, home) in lent) home.Push(box);
        lent.Clear();
    }

    static OnEvent? Bind(GameEvent gameEvent, object handler)
    {
        var method = handler.GetType().GetMethod(gameEvent.Value, BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic);
        if (method is not null) return method.CreateDelegate<OnEvent>(handler);
        Log.Warning($"Object {handler} doesn't handle the game event {gameEvent.Value}");
        return null;
    }
}
