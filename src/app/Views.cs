using Engine;

namespace Velmora.App;

/// What scripts ask of the game's flow.
static class Views
{
    public static bool Shows(string key) => Node.Named(key) != null;

    /// Shows a scene by itself, unless it is there already.
    public static void Open(string key)
    {
        if (!Shows(key) && Catalogue.Current.SceneList.Any(scene => scene.name == key)) Scenes.LoadNow(key);
    }

    public static void Set(string key, string value) => Prefs.Set(key, value);
}
