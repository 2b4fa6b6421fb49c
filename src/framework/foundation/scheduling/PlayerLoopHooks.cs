// Custom phases of the frame, grouped by the two phases in which the update runner works.

namespace Vorel.Utilities;

public sealed class FramePhase(Type type, Action? updateDelegate = null)
{
    public Type Type { get; } = type;
    public Action? UpdateDelegate { get; } = updateDelegate;
    public List<FramePhase> Subsystems { get; } = [];

    internal void Run()
    {
        foreach (var system in Subsystems.ToArray()) system.UpdateDelegate?.Invoke();
    }
}

/// <summary>The top-level phases.</summary>
public sealed class UpdatePhase;
public sealed class LateUpdatePhase;

public static class PlayerLoopHooks
{
    static readonly FramePhase[] loop = [new(typeof(UpdatePhase)), new(typeof(LateUpdatePhase))];

    static PlayerLoopHooks() => Statics.OnReset(() =>
    {
        foreach (var phase in loop) phase.Subsystems.Clear();
    });

    public static FramePhase? GetPhase<T>() => Array.Find(loop, static it => it.Type == typeof(T));

    public static void AddSubsystem<T>(Type type, Action updateDelegate)
    {
        ArgumentNullException.ThrowIfNull(type);
        GetPhase<T>()?.Subsystems.Add(new FramePhase(type, updateDelegate));
        Install();
    }

    public static void InsertSubsystem<T>(Type type, int index, Action updateDelegate)
    {
        ArgumentNullException.ThrowIfNull(type);
        ArgumentOutOfRangeException.ThrowIfNegative(index);
        GetPhase<T>()?.Subsystems.Insert(index, new FramePhase(type, updateDelegate));
        Install();
    }

    public static void RemoveSubsystem<T>(Type type)
    {
        ArgumentNullException.ThrowIfNull(type);
        if (GetPhase<T>() is not { } phase || GetSubsystemIndex(phase, type) is not (>= 0 and var index)) return;
        phase.Subsystems.RemoveAt(index);
        Install();
    }

    public static int GetSubsystemIndex(FramePhase system, Type type) => system.Subsystems.FindIndex(it => it.Type == type);
    public static int GetSubsystemIndex<T>(FramePhase system) => GetSubsystemIndex(system, typeof(T));

    // Registers only phases that have something to do.
    static void Install()
    {
        UpdateRunner.UpdateCallback -= loop[0].Run;
        UpdateRunner.LateUpdateCallback -= loop[1].Run;
        if (loop[0].Subsystems.Count > 0) UpdateRunner.UpdateCallback += loop[0].Run;
        if (loop[1].Subsystems.Count > 0) UpdateRunner.LateUpdateCallback += loop[1].Run;
    }
}
