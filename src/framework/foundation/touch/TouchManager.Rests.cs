// Who keeps fingers away for a while.

namespace Vorel.TouchInput;

public partial class TouchManager
{
    readonly List<(Component Owner, Func<bool> IsNeeded, Node[] Awake)> rests = [];

    /// <summary>Somebody shows something: not everything feels a finger.</summary>
    public bool IsResting => rests.Count > 0;

    /// <summary>Nothing feels a finger as long as its owner lives and needs that, whatever others switch on meanwhile.
    /// Some things, with all that is below them, may stay awake.</summary>
    public void RestWhile(Component owner, Func<bool> isNeeded, params Node[] awake)
    {
        rests.Add((owner, isNeeded, awake));
        foreach (var handler in _touchHandlers.ToArray())
            if (Rests(handler)) handler.CancelAllTouches();
    }

    bool Rests(TouchHandler handler) =>
        rests.Exists(it => !Array.Exists(it.Awake, awake => handler.Delegate?.Owner?.IsBelow(awake) == true));
}
