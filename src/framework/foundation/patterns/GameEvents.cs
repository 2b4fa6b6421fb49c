// The event bus of a ride. A handler's method has the name of the event that it handles.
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
        // A handler unregisters while it is being destroyed, so it may not exist any more.
        if (handler is null || !handlers.ContainsKey(gameEvent)) return;
        if (Bind(gameEvent, handler) is { } method) handlers[gameEvent] -= method;
    }

    /// <summary>A ride fires hundreds of events a minute, so the arguments are pooled: handlers must not keep the array or a rented box.</summary>
    public static void Fire(GameEvent gameEvent, object? sender, params ReadOnlySpan<object> args)
    {
        while (argumentPools.Count <= args.Length) argumentPools.Add([]);
        if (!argumentPools[args.Length].TryPop(out object[]? list)) list = new object[args.Length];
        args.CopyTo(list);
        depth++;
        try { handlers.GetValueOrDefault(gameEvent)?.Invoke(sender!, list); }
        finally
        {
            Array.Clear(list);
            argumentPools[args.Length].Push(list);
            if (--depth == 0) ReturnBoxes();
        }
    }

    static readonly List<Stack<object[]>> argumentPools = [];                             // by number of arguments
    static readonly List<(object box, Stack<object> pool)> rentedBoxes = [];
    static int depth;

    /// <summary>Boxes a value as an argument for the next event, reusing an earlier box.</summary>
    public static object RentBox<T>(T value) where T : struct
    {
        if (BoxPool<T>.Free.TryPop(out object? box)) Unsafe.Unbox<T>(box) = value;
        else box = value;
        rentedBoxes.Add((box, BoxPool<T>.Free));
        return box;
    }

    static class BoxPool<T> { public static readonly Stack<object> Free = []; }

    static void ReturnBoxes()
    {
        foreach (var (box, pool) in rentedBoxes) pool.Push(box);
        rentedBoxes.Clear();
    }

    static OnEvent? Bind(GameEvent gameEvent, object handler)
    {
        var method = handler.GetType().GetMethod(gameEvent.Value, BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic);
        if (method is not null) return method.CreateDelegate<OnEvent>(handler);
        Log.Warning($"Object {handler} doesn't handle the game event {gameEvent.Value}");
        return null;
    }
}
