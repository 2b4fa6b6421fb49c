namespace Engine;

/// <summary>Open while a maker builds a template, a scene or an asset: what is made then runs no hooks.</summary>
internal static class Workshop
{
    static readonly List<DataAsset> fresh = [];

    static Workshop() => Statics.OnReset(() =>
    {
        (IsOpen, Scene) = (false, null);
        fresh.Clear();
    });

    public static bool IsOpen { get; private set; }
    public static Scene? Scene { get; private set; }                                      // takes new topmost nodes; none while a template is made

    public static T? Run<T>(Scene? scene, Func<T> make) where T : class?
    {
        var before = (IsOpen, Scene);
        int first = fresh.Count;
        (IsOpen, Scene) = (true, scene);
        try { return make(); }
        catch (Exception error)
        {
            Log.Error(error);
            return null;
        }
        finally
        {
            // Their hooks are ordinary code again: it may make living things.
            (IsOpen, Scene) = (false, null);
            var assets = fresh[first..];
            fresh.RemoveRange(first, fresh.Count - first);
            foreach (var asset in assets) asset.Begin();
            (IsOpen, Scene) = before;
        }
    }

    public static void Await(DataAsset asset) => fresh.Add(asset);
}
