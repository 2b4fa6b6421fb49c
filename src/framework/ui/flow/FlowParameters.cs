namespace Vorel.Flow;

/// <summary>Values passed from view to view with an action, by exact key and in insertion order.</summary>
public sealed class FlowParameters : OrderedDictionary<string, object?>
{
    public FlowParameters() { }

    public FlowParameters(FlowParameters? source)
    {
        if (source == null) return;
        foreach (var (key, value) in source) Add(key, value);
    }
}

/// <summary>Whether a view's scene is added to the loaded ones or replaces them all.</summary>
public enum LoadingMode { Single, Additive }

/// <summary>Called when the view that an action leads to is open.</summary>
public delegate void OnViewDisplayed();
