namespace Vorel.VorelNetwork.Hub.Button;

public sealed class VorelNetworkHubButtonService
{
    public enum eVorelNetworkHubButtonStatus
    {
        UNKOWN, DISPLAYED, HIDDEN, WILL_DISPLAY, SLIDING_OUT, SLIDING_IN, ACTIVE, IN_ACTIVE, INTERNAL_ERROR, NO_APP_ICONS_FOUND, SWITCH_ICON
    }

    public Action<eVorelNetworkHubButtonStatus>? onHubButtonStatusChanged;
    public eVorelNetworkHubButtonStatus CurrentStatus { get; private set; }

    public void SetVorelNetworkHubButtonStatus(eVorelNetworkHubButtonStatus status)
    {
        CurrentStatus = status;
        onHubButtonStatusChanged?.Invoke(status);
    }
}
