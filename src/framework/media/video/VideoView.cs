using Vorel.Flow;

namespace Vorel.Videos;

/// <summary>A launch step that shows a video. Afterwards, or at once if there is none, it triggers the next flow action.</summary>
public class VideoView : View
{
    public static class FlowParameterKeys
    {
        public const string FlowActionOnClosed = "FLOW_ACTION_ON_CLOSED";
    }

    [Stored] public VideoResource? Resource;
    [Stored] public string FlowActionOnClosed = "";

    public override void OnViewLoaded(FlowParameters? parameters)
    {
        base.OnViewLoaded(parameters);
        if (parameters != null && parameters.TryGetValue(FlowParameterKeys.FlowActionOnClosed, out object? action))
            FlowActionOnClosed = action?.ToString() ?? "";
        if (Resource is { GLClearOnLoad: true } resource) ClearRenderBuffer(true, true, resource.ClearOnLoadColor, 1);
    }

    protected override void OnViewOpened()
    {
        base.OnViewOpened();
        Begin();
    }

    protected virtual void Begin()
    {
        if (Resource is { } resource) Play(resource);
        else TriggerFlowActionOnClosed();
    }

    protected override void OnViewClosed()
    {
        base.OnViewClosed();
        if (Resource is { GLClearOnClose: true } resource) ClearRenderBuffer(true, true, resource.ClearOnCloseColor, 1);
    }

    public void Play(VideoResource resource) =>
        VorelVideoPlayer.TriggerVideoView(resource, new() { PlaybackCompleted = OnVideoCompleted, PlaybackSkipped = OnVideoSkipped });

    public virtual void OnVideoCompleted(VideoResource? resource) => TriggerFlowActionOnClosed();
    public virtual void OnVideoSkipped(VideoResource? resource) => TriggerFlowActionOnClosed();

    /// <summary>Passes on all parameters but the action to trigger: the next step has its own.</summary>
    public virtual void TriggerFlowActionOnClosed()
    {
        if (string.IsNullOrEmpty(FlowActionOnClosed)) return;
        FlowParameters parameters = new(Parameters);
        parameters.Remove(FlowParameterKeys.FlowActionOnClosed);
        parameters.Remove(ActionNode.ActionParam);                  // the next action sets its own name and origin
        parameters.Remove(ActionNode.FromParam);
        VideoPlayerViewFlow.TriggerAction(FlowActionOnClosed, parameters);
    }

    public static void ClearRenderBuffer(bool clearDepth, bool clearColor, Color backgroundColor, float depth)
    {
        if (clearColor) RenderTexture.Clear(null, backgroundColor);
    }
}
