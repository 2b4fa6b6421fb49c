namespace Engine;

public static class Pending
{
    /// <summary>Returns a pending callback and clears it before it is called, because the call may set the next one.</summary>
    public static T? Take<T>(ref T? waiting) where T : class
    {
        var taken = waiting;
        waiting = null;
        return taken;
    }
}
