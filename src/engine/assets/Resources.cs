namespace Engine;

public static class Resources
{
    public static T? Load<T>(string path) where T : EngineObject => default!;             // null when missing or of another kind; a component: that of the template
    public static T[] LoadAll<T>(string folder) where T : EngineObject => default!;       // of a folder, or one file; sorted by name
    public static Operation<T> LoadSoon<T>(string path) where T : EngineObject => default!;  // at least one frame
    public static void Unload(EngineObject asset) { }                                     // its users draw white or play silence until it is loaded again
    public static Operation UnloadUnused() => default!;                                   // next frame, so after this frame's destructions
}
