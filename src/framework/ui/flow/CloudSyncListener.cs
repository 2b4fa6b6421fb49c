using Vorel.Patterns.Observer;
using Vorel.Saving;

namespace Vorel.Flow;

/// <summary>Pushes pending values to the cloud each time the flow has shown a view.</summary>
public sealed class CloudSyncListener : Observer
{
    public bool AllowPushCloudValues { get; set; }

    protected override void OnFirstFrame()
    {
        base.OnFirstFrame();
        FlowManager.Current?.RegisterObserver(this);
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        FlowManager.Current?.UnregisterObserver(this);
    }

    public override void OnNotify(ISubject subject, object args)
    {
        base.OnNotify(subject, args);
        if (AllowPushCloudValues && subject is FlowManager && args is FlowParameters parameters && parameters.ContainsKey(ActionNode.FromParam))
            SaveManager.Instance.PushCloudValues();
    }
}
