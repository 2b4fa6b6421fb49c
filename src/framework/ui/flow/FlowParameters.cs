namespace Vorel.Flow;

/// What travels with an action from screen to screen: any value under an exact key, in the order it was added.
public sealed class FlowParameters : OrderedDictionary<string, object?>
{
    public FlowParameters() { }

    public FlowParameters(FlowParameters? source)
    {
        if (source == null) return;
        foreach (var (key, value) in source) Add(key, value);
    }
}

/// Whether a screen's scene joins those already loaded or replaces them all.
public enum LoadingMode { Single, Additive }

/// Called when the screen that an action leads to is open.
public delegate void OnViewDisplayed();
