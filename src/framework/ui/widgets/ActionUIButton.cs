using Vorel.Flow;

namespace Vorel.UI.Components;

/// <summary>A button that triggers a flow action.</summary>
public class ActionUIButton : UIButton
{
    [Stored] public LoadingMode _sceneMode = LoadingMode.Additive;

    public override void OnButtonFire()
    {
        base.OnButtonFire();
        if (!string.IsNullOrEmpty(ActionKey)) FlowManager.Instance.TriggerAction(ActionKey, null, null, _sceneMode);
    }
}
