using Vorel.Debugging;

namespace Vorel.Saving.Cloud;

/// <summary>Speaks only while the configuration wants it.</summary>
public class CloudSavingLogger(string tag = "CloudSaving")
{
    public bool DisplayLogs { get; set; }
    public void Log(string message) { if (DisplayLogs) Devorel.Log(tag, message); }
}
