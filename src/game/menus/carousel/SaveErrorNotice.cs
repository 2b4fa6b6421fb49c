using Vorel.Core;
using Vorel.Flow;
using Vorel.Localization.Services;
using Vorel.UI.Views.Dialogs;

namespace Velmora;

/// <summary>Tells the player that nothing can be saved anymore: once, and only while the menu is idle.</summary>
public class SaveErrorNotice : Component
{
    const string Message = "NOT_SAVED_MSG";
    const float IdleTimeout = 4;                                                          // seconds without any activity

    float idleTime;

    protected override void OnFrame()
    {
        if (!FileErrors.ShouldNotify) return;
        bool isIdle = FlowManager.Current?.CurrentView is MainMenuView { IsIdle: true } && FlowManager.IsTouchInputEnabled && Input.Touches.Length == 0;
        idleTime = isIdle ? idleTime + Time.RealDelta : 0;
        if (idleTime < IdleTimeout || CoreServices.Get<ILocalizationService>() is not { } texts) return;
        FileErrors.MarkNotified();
        DialogBuilder.CreateNotice(texts.GetText(Message)).ShowDialog();
    }
}
