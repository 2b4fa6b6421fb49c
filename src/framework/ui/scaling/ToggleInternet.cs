using Vorel.Networking;

namespace Vorel.UI.Components.Scaling;

/// <summary>Shows its object only while the internet can be reached.</summary>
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
