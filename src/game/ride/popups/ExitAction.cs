using Vorel.Flow;

namespace Velmora;

/// <summary>Closes a popup with the first action requested, once, and as soon as the flow accepts actions from this view.
/// Otherwise a tap at the wrong moment, or while another popup is still on top, would be lost and leave the player stuck.</summary>
sealed class ExitAction(View view)
{
    string? action;
    bool isTriggered;

    public bool IsRequested => action is not null;

    public bool TryRequest(string actionKey)
    {
        if (IsRequested) return false;
        action = actionKey;
        Update();
        return true;
    }

    public void Update()
    {
        if (isTriggered || action is null || FlowManager.Current is not { IsBusy: false } flow || flow.CurrentView != view) return;
        isTriggered = true;
        flow.TriggerAction(action);
    }
}
