using Vorel.Flow;
using Vorel.UI.Views.Dialogs;

namespace Vorel.Initialization.Launch.Android;

/// <summary>Before the back key leaves the game, it asks.</summary>
public class LaunchAndroidAction : ScriptableAction
{
    public override void Invoke() => FlowManager.Current?.AppQuitConfirmationDialog = new AppQuitConfirmationDialog();
}
