using Vorel.Flow;
using Vorel.UI.Views.Dialogs;

namespace Vorel.Initialization.Launch.Android;

/// <summary>Makes the back key ask for confirmation before it quits the game.</summary>
public class LaunchAndroidAction : ScriptableAction
{
    public override void Invoke() => FlowManager.Current?.AppQuitConfirmationDialog = new AppQuitConfirmationDialog();
}
