using Vorel.Core;
using Vorel.Flow;
using Vorel.Localization.Services;
using Vorel.UI.Views.Dialogs;
using Vorel.Videos;

namespace Velmora;

/// <summary>The story of the guardians, told at the first start. Without room for saved games it first asks to make some. Who reads that can go on:
/// at the end the game says what it could not keep.</summary>
public class IntroVideoView : VideoView
{
    public const string NO_MEMORY_LOCALIZATION = "NoMemory_PopUp";
    const int FramesBetweenLooks = 60;

    bool isOpen, isTold, isPlaying;

    protected override void Begin()
    {
        isOpen = true;
        ShowMessageIfDeviceIsFull();
    }

    protected override void OnFocusGain()
    {
        base.OnFocusGain();
        if (isOpen) ShowMessageIfDeviceIsFull();
    }

    public void ShowMessageIfDeviceIsFull()
    {
        if (isPlaying) return;
        if (!isTold && GenericFunctions.IsDeviceFull() && CoreServices.Get<ILocalizationService>() is { } texts)
        {
            isTold = true;
            DialogBuilder dialog = new() { MessageText = texts.GetText(NO_MEMORY_LOCALIZATION), ConfirmButtonText = "OK" };
            dialog.Confirmed += DialogPromptView.CloseView;
            dialog.Closed += OnClose;
            dialog.ShowDialog();
            return;
        }
        isPlaying = true;
        if (FTUXTransitionView.HasStartedBefore) TriggerFlowActionOnClosed();
        else base.Begin();
    }

    protected override void OnFrame()
    {
        if (isOpen && !isPlaying && Engine.Time.Frame % FramesBetweenLooks == 0) OnClose();
    }

    public void OnClose()
    {
        if (!GenericFunctions.IsDeviceFull()) FlowManager.Instance.TriggerAction("CLOSE");
    }
}
