namespace Engine;

/// <summary>Open while a factory builds a template, a scene or an asset: objects created meanwhile run no hooks.</summary>
internal static class BuildScope
{
    static readonly List<DataAsset> deferred = [];

    static BuildScope() => Statics.OnReset(() =>
    {
        (IsOpen, Scene) = (false, null);
        deferred.Clear();
    });

    public static bool IsOpen { get; private set; }
    public static Scene? Scene { get; private set; }                                      // receives new root nodes; null while a template is built

    public static T? Run<T>(Scene? scene, Func<T> make) where T : class?
    {
        var before = (IsOpen, Scene);
        int first = deferred.Count;
        (IsOpen, Scene) = (true, scene);
        try { return make(); }
        catch (Exception error)
        {
            Log.Error(error);
            return null;
        }
        finally
        {
            // The assets' hooks are ordinary code again, and may create live objects.
            (IsOpen, Scene) = (false, null);
            var assets = deferred[first..];
            deferred.RemoveRange(first, deferred.Count - first);
            foreach (var asset in assets) asset.Initialize();
            (IsOpen, Scene) = before;
        }
    }

    public static void Defer(DataAsset asset) => deferred.Add(asset);
}
