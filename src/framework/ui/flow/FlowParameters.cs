namespace Vorel.Flow;

/// <summary>What travels with an action from screen to screen: any value under an exact key, in the order it was added.</summary>
public sealed class FlowParameters : OrderedDictionary<string, object?>
{
    public FlowParameters() { }

    public FlowParameters(FlowParameters? source)
    {
        if (source == null) return;
        foreach (var (key, value) in source) Add(key, value);
    }
}

/// <summary>Whether a screen's scene joins those already loaded or replaces them all.</summary>
public enum LoadingMode { Single, Additive }

/// <summary>Called when the screen that an action leads to is open.</summary>
public delegate void OnViewDisplayed();
