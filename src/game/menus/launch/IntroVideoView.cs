using Vorel.Core;
using Vorel.Flow;
using Vorel.Localization.Services;
using Vorel.UI.Views.Dialogs;
using Vorel.Videos;

namespace Velmora;

/// <summary>The story of the guardians, shown at the first start. If the disk is too full for saved games, it first asks to free some space.
/// The player can go on anyway: if saving fails then, SaveErrorNotice tells them.</summary>
public class IntroVideoView : VideoView
{
    public const string NO_MEMORY_LOCALIZATION = "NoMemory_PopUp";
    const int PollFrames = 60;

    bool isOpen, wasWarned, isPlaying;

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
        if (!wasWarned && GenericFunctions.IsDeviceFull() && CoreServices.Get<ILocalizationService>() is { } texts)
        {
            wasWarned = true;
            var dialog = DialogBuilder.CreateNotice(texts.GetText(NO_MEMORY_LOCALIZATION));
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
        if (isOpen && !isPlaying && Engine.Time.Frame % PollFrames == 0) OnClose();
    }

    public void OnClose()
    {
        if (!GenericFunctions.IsDeviceFull()) FlowManager.Instance.TriggerAction("CLOSE");
    }
}
