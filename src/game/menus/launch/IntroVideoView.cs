using Vorel.Core;
using Vorel.Flow;
using Vorel.Localization.Services;
using Vorel.Videos;

namespace Velmora;

/// <summary>The story of the guardians. Without room for saved games it asks to make some first.</summary>
public class IntroVideoView : VideoView
{
    public const string NO_MEMORY_LOCALIZATION = "NoMemory_PopUp";

    FlowParameters? m_InitialParameters;
    bool isLoaded, isOpen, isPlaying;

    public override void OnViewLoaded(FlowParameters? parameters)
    {
        m_InitialParameters = parameters;
        ShowMessageIfDeviceIsFull();
    }

    protected override void OnViewOpened()
    {
        isOpen = true;
        if (isLoaded) Begin();
        else ShowMessageIfDeviceIsFull();                           // before, nothing could lie over it
    }

    protected override void OnFocusGain()
    {
        base.OnFocusGain();
        if (!isPlaying) ShowMessageIfDeviceIsFull();
    }

    public void ShowMessageIfDeviceIsFull()
    {
        if (!GenericFunctions.IsDeviceFull())
        {
            if (!isLoaded) base.OnViewLoaded(m_InitialParameters);
            isLoaded = true;
            if (isOpen) Begin();
        }
        else if (isOpen && CoreServices.Get<ILocalizationService>() is { } texts)
            GenericFunctions.ShowMessageBox(texts.GetText(NO_MEMORY_LOCALIZATION), null, null, null, OnClose, OnClose);
    }

    void Begin()
    {
        if (isPlaying) return;
        isPlaying = true;
        base.OnViewOpened();
    }

    public void OnClose()
    {
        if (!GenericFunctions.IsDeviceFull()) FlowManager.Instance.TriggerAction("CLOSE");
    }
}
