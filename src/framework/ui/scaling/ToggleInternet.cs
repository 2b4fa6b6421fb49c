using Vorel.Networking;

namespace Vorel.UI.Components.Scaling;

/// <summary>Shows its node only while the internet is reachable.</summary>
public class ToggleInternet : Component
{
    protected override void OnCreated()
    {
        VorelInternetReachability.Instance.ReachabilityChanged += Show;
        Show(VorelInternetReachability.Instance.IsInternetReachable);
    }

    protected override void OnDestroyed() => VorelInternetReachability.Current?.ReachabilityChanged -= Show;

    void Show(bool isReachable) => Node.Active = isReachable;
}
