// Who keeps fingers away for a while.

namespace Vorel.TouchInput;

public partial class TouchManager
{
    readonly List<(Component Owner, Func<bool> IsNeeded)> rests = [];

    /// <summary>Nothing feels a finger as long as its owner lives and needs that, whatever others switch on meanwhile.</summary>
    public void RestWhile(Component owner, Func<bool> isNeeded)
    {
        if (IsHandlingTouches) CancelAllTouches();
        rests.Add((owner, isNeeded));
    }
}
