using Vorel.Flow;

namespace Velmora;

/// <summary>The one way a popup is left: by the first action asked for, once, and as soon as the flow listens to this screen.
/// Else a tap in the wrong moment, or a notice still lying on top, would leave the player behind it for ever.</summary>
sealed class WayOut(View view)
{
    string? action;
    bool isTaken;

    public bool IsChosen => action is not null;

    public bool Take(string actionKey)
    {
        if (IsChosen) return false;
        action = actionKey;
        Update();
        return true;
    }

    public void Update()
    {
        if (isTaken || action is null || FlowManager.Current is not { IsBusy: false } flow || flow.CurrentView != view) return;
        isTaken = true;
        flow.TriggerAction(action);
    }
}
