namespace Vorel.Configurations.Filtering;

/// <summary>Call `UpdateFilterStatuses` after changing anything that a filter reads.</summary>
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
