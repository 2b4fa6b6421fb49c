using Vorel.Debugging;

namespace Vorel.Saving.Cloud;

/// <summary>Logs only if the configuration enables it.</summary>
public class CloudSavingLogger(string tag = "CloudSaving")
{
    public bool DisplayLogs { get; set; }
    public void Log(string message) { if (DisplayLogs) Devorel.Log(tag, message); }
}
