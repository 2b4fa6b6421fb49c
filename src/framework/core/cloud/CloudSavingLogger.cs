using Vorel.Debugging;

namespace Vorel.Saving.Cloud;

/// Speaks only while the configuration wants it.
public class CloudSavingLogger(string tag = "CloudSaving")
{
    public bool DisplayLogs { get; set; }
    public void Log(string message) { if (DisplayLogs) Devorel.Log(tag, message); }
}
