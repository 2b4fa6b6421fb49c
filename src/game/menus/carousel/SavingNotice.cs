using Vorel.Core;
using Vorel.Flow;
using Vorel.Localization.Services;
using Vorel.UI.Views.Dialogs;

namespace Velmora;

/// <summary>When the disk takes nothing any more the family hears of it here, once, and never in the middle of something.</summary>
public class SavingNotice : Component
{
    const string Message = "NOT_SAVED_MSG";
    const float Quiet = 4;                                                                // seconds in which nothing happened

    float quiet;

    protected override void OnFrame()
    {
        if (!Refusals.MustBeTold) return;
        bool isCalm = FlowManager.Current?.CurrentView is MainMenuView { IsAtRest: true } && FlowManager.IsTouchInputEnabled && Input.Touches.Length == 0;
        quiet = isCalm ? quiet + Time.RealDelta : 0;
        if (quiet < Quiet || CoreServices.Get<ILocalizationService>() is not { } texts) return;
        Refusals.WereTold();
        DialogBuilder dialog = new() { MessageText = texts.GetText(Message), ConfirmButtonText = "OK" };
        dialog.Confirmed += DialogPromptView.CloseView;
        dialog.ShowDialog();
    }
}
