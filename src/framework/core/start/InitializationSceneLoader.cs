namespace Vorel.Initialization;

/// <summary>Makes startup run even if the program begins in another scene.</summary>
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
        get => Prefs.GetInt(Keys.IsEnabled, 1) == 1;
        set => Prefs.Set(Keys.IsEnabled, value ? 1 : 0);
    }

    [Startup(StartupPhase.FirstSceneBuilt)]
    public static void InitializeOnLoad()
    {
        if (IsEnabled && Scenes.Loaded.Length > 0) LoadScene(InitializationSceneBuildIndex, true);
    }

    /// <summary>Does nothing if there is no scene: tools and tests run like that.</summary>
    public static void LoadScene(int buildIndex, bool additive)
    {
        if (Scenes.Loaded.Length > 0 && Scenes.Active.Index != buildIndex) Scenes.Load(InitializationSceneName, additive);
    }
}
