namespace Vorel.Initialization.Launch.Debugging;

/// <summary>Marks the place of the developer buttons for cloud storage.</summary>
public class CloudStorageDebugButtons : Component;
