namespace Vorel.Initialization;

/// <summary>Helpers shared by several initializers.</summary>
public static class InitializerUtility
{
    public static T? CreateResourceInstance<T>(string? path) where T : EngineObject
    {
        if (string.IsNullOrEmpty(path)) return null;
        T? asset = Resources.Load<T>(path);
        return asset == null ? null : EngineObject.Copy(asset);
    }

    public static T[] Instantiate<T>(T?[]? templates) where T : EngineObject =>
        [.. (templates ?? []).Where(it => it != null).Select(it => EngineObject.Copy(it!))];

    public static void DontDestroyOnLoad(IEnumerable<EngineObject?>? objects)
    {
        foreach (var it in objects ?? [])
            (it as Node ?? (it as Component)?.Node)?.Persist();
    }
}
