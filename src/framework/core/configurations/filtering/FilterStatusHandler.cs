namespace Vorel.Configurations.Filtering;

/// <summary>Whoever changes what a filter reads calls `UpdateFilterStatuses`.</summary>
public static class FilterStatusHandler
{
    static readonly List<Action> s_callbacks = [];

    static FilterStatusHandler() => Statics.OnReset(s_callbacks.Clear);

    public static void RegisterCallback(Action? callback)
    {
        if (callback == null) return;
        s_callbacks.Remove(callback);
        s_callbacks.Add(callback);
    }

    public static void DeregisterCallback(Action? callback)
    {
        if (callback != null) s_callbacks.Remove(callback);
    }

    public static void UpdateFilterStatuses()
    {
        foreach (Action callback in s_callbacks.ToArray()) callback();
    }
}
