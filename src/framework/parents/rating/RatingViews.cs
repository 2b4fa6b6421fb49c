using Vorel.AgeGates;
using Vorel.Audio;
using Vorel.Audio.Voiceovers;
using Vorel.Flow;
using Vorel.UI;
using Vorel.UI.Components;
using Vorel.UI.Views.Dialogs;

namespace Vorel.Ratings;

/// <summary>The game's own rating dialog, with the age gate before the store page.</summary>
public class RateThisAppDialogBuilder
{
    const string Title = "RATE_APP_BTN", Message = "RATE_THIS_APP_MSG", Confirm = "RATE_THIS_APP_YES";

    public bool UseAgeGate { get; set; } = true;
    public int MaxAgeGateAttempts { get; set; } = 2;
    public event Action? Closed;

    public void Show()
    {
        DialogBuilder dialog = new() { IsLocalized = true, TitleText = Title, MessageText = Message, ConfirmButtonText = Confirm, IsInternetEnabled = true };
        dialog.Confirmed += OnConfirmed;
        dialog.Closed += () => Closed?.Invoke();
        dialog.ShowDialog();
    }

    void OnConfirmed()
    {
        if (!UseAgeGate)
        {
            Rate();
            return;
        }
        AgeGateBuilder gate = new() { MaxAttempts = MaxAgeGateAttempts };
        gate.Failed += DialogPromptView.CloseView;
        gate.Succeeded += Rate;
        gate.ShowAgeGate();
    }

    static void Rate()
    {
        if (RateThisAppManager.Current is not { } manager) return;
        manager.HandleRateItPressed();
        DialogPromptView.CloseView();
    }
}

/// <summary>Full-screen rating prompt. Voiceovers are paused while it is open.</summary>
public class RateThisAppView : View
{
    [Stored] public Node? StarsContainer, Message;
    [Stored] public Vector3 NewPosition;
    [Stored] public UIButton? RemindLater;
    bool _voiceoversEnableOnPause;

    protected override void OnCreated()
    {
        base.OnCreated();
        if (StarsContainer == null) return;
        StarsContainer.Active = false;
        Message?.LocalPosition = NewPosition;
    }

    protected override void OnViewOpened()
    {
        base.OnViewOpened();
        _voiceoversEnableOnPause = AudioManager.Instance.IsVOEnabled;
        if (!_voiceoversEnableOnPause) return;
        AudioManager.Instance.PauseVOSFX();
        VoiceoverManager.Instance.Pause();
    }

    protected override void OnViewClosed()
    {
        base.OnViewClosed();
        if (!_voiceoversEnableOnPause) return;
        _voiceoversEnableOnPause = false;
        AudioManager.Instance.ResumeVOSFX();
        VoiceoverManager.Instance.Resume();
    }
}

public class CustomRateThisAppView : RateThisAppView
{
    public const string AgeGatePopup = "AGE_GATE_POPUP", GoToAgeGate = "GO_TO_AGE_GATE", Success = "SUCCESS";
    const string AgeGate = "AGE_GATE";

    public static bool OnReturnFromRateThisAppAgeGate(bool forceCloseView)
    {
        var flow = FlowManager.Instance;
        if (flow.LastActiveViewKey is not (AgeGatePopup or AgeGate)) return false;
        if (flow.LastUsedActionKey != Success)
        {
            DialogPromptView.CloseView();
            return false;
        }
        RateThisAppManager.Instance.HandleRateItPressed();
        if (forceCloseView) DialogPromptView.CloseView();
        return true;
    }
}

public class RateThisAppPromptStars : Component, IVUIStylable<VUIStyleResource>
{
    [Stored] public List<VUIImage> _stars = [];
    [Stored] public VUIStyleResource? _style;

    protected override void OnCreated() => Node.Active = false;

    public VUIStyleResource? Style
    {
        set
        {
            _style = value;
            if (value == null) return;
            foreach (var star in _stars) if (star != null) star.FadeTint(value.PrimaryColor, 0);
        }
    }
}
