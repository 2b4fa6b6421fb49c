namespace Vorel.Initialization;

/// <summary>Start-up runs even when the program was begun in another scene.</summary>
public static class InitializationSceneLoader
{
    public const int InitializationSceneBuildIndex = 0;
    const string InitializationSceneName = "Initialization";

    static class Keys
    {
        public const string IsEnabled = "Initialization.SceneLoader.IsEnabled";
    }

    public static bool IsEnabled
    {
        get => Prefs.Int(Keys.IsEnabled, 1) == 1;
        set => Prefs.Set(Keys.IsEnabled, value ? 1 : 0);
    }

    [At(Moment.FirstSceneBuilt)]
    public static void InitializeOnLoad()
    {
        // A world that was begun without any scene stays without.
        if (IsEnabled && Scenes.Loaded.Length > 0) LoadScene(InitializationSceneBuildIndex, true);
    }

    /// <summary>Without any scene there is nothing to start: tools and tests run so.</summary>
    public static void LoadScene(int buildIndex, bool additive)
    {
        if (Scenes.Loaded.Length > 0 && Scenes.Active.Index != buildIndex) Scenes.Load(InitializationSceneName, additive);
    }
}
