namespace Vorel.Initialization.Launch.Debugging;

/// Marks where developers' buttons for the cloud storage stand.
public class CloudStorageDebugButtons : Component;
