namespace Vorel.Initialization.Launch.Debugging;

/// <summary>Marks where developers' buttons for the cloud storage stand.</summary>
public class CloudStorageDebugButtons : Component;
