// Suspends touch input for a while.

namespace Vorel.TouchInput;

public partial class TouchManager
{
    readonly List<(Component Owner, Func<bool> IsNeeded, Node[] Allowed)> suspensions = [];

    /// <summary>True while only some objects, or none, react to touches.</summary>
    public bool IsSuspended => suspensions.Count > 0;

    /// <summary>Suspends touch input while the owner exists and needs it, whatever is enabled elsewhere in the meantime.
    /// The allowed nodes and everything below them still react.</summary>
    public void SuspendWhile(Component owner, Func<bool> isNeeded, params Node[] allowed)
    {
        suspensions.Add((owner, isNeeded, allowed));
        foreach (var handler in _touchHandlers.ToArray())
            if (IsHandlerSuspended(handler)) handler.CancelAllTouches();
    }

    bool IsHandlerSuspended(TouchHandler handler) =>
        suspensions.Exists(it => !Array.Exists(it.Allowed, allowed => handler.Delegate?.Owner?.IsDescendantOf(allowed) == true));
}
