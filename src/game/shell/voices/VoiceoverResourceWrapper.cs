using Vorel.Audio.Voiceovers.Assets;

namespace Velmora;

/// <summary>A line that takes its settings from another one.</summary>
public class VoiceoverResourceWrapper : Voiceover
{
    public void Clone(VoiceoverResource source, float? delayDuration = null, float? postPlaybackDelayDuration = null, float? disableDuration = null,
        bool? isForced = null, bool? isQueueable = null, VoiceoverInterruptPriority? priority = null)
    {
        Name = source.Name;
        DelayDuration = delayDuration ?? source.DelayDuration;
        PostPlaybackDelayDuration = postPlaybackDelayDuration ?? source.PostPlaybackDelayDuration;
        DisableDuration = disableDuration ?? source.DisableDuration;
        IsForced = isForced ?? source.IsForced;
        IsQueueable = isQueueable ?? source.IsQueueable;
        Priority = priority ?? source.Priority;
    }
}
