namespace Engine;

public static class Once
{
    /// <summary>What waited for this moment. It is forgotten before it is called, for it may let the next one wait.</summary>
    public static T? Take<T>(ref T? waiting) where T : class
    {
        var taken = waiting;
        waiting = null;
        return taken;
    }
}
