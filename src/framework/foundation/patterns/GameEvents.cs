// The ride's bus: a handler's method bears the name of the event that it answers.
using System.Reflection;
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
        if (handler.Alive() is null) return;
        handlers.TryAdd(gameEvent, null);
        if (Bind(gameEvent, handler!) is { } method) handlers[gameEvent] += method;
    }

    public static void Unregister(GameEvent gameEvent, object? handler)
    {
        // A handler unregisters while it is being destroyed, so it need not exist any more.
        if (handler is null || !handlers.ContainsKey(gameEvent)) return;
        if (Bind(gameEvent, handler) is { } method) handlers[gameEvent] -= method;
    }

    public static void Fire(GameEvent gameEvent, object? sender, params object[] args)
    {
        if (handlers.TryGetValue(gameEvent, out var bound)) bound?.Invoke(sender!, args);
    }

    static OnEvent? Bind(GameEvent gameEvent, object handler)
    {
        var method = handler.GetType().GetMethod(gameEvent.Value, BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic);
        if (method is not null) return method.CreateDelegate<OnEvent>(handler);
        Log.Warning($"Object {handler} doesn't handle the game event {gameEvent.Value}");
        return null;
    }
}
