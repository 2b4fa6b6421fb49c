using Vorel.Debugging;
using Vorel.Flow;

namespace Vorel.Videos;

public static class VideoPlayerViewFlow
{
    public const string DebugTag = "Videos";

    public static void TriggerAction(string? actionKey, FlowParameters? parameters)
    {
        if (string.IsNullOrEmpty(actionKey)) Devorel.LogWarning(DebugTag, $"[{DebugTag}] Flow action key is null or empty.");
        else FlowManager.Current?.TriggerAction(actionKey, parameters, null, LoadingMode.Additive);
    }
}
