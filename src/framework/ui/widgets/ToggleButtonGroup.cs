using Vorel.Patterns.Observer;
using Vorel.TouchInput.Components;

namespace Vorel.UI.Components;

/// <summary>Toggle buttons of which exactly one is on. Observers receive the ID of the selected one.</summary>
public class ToggleButtonGroup : Subject, IObserver
{
    [Stored] public List<UIToggleButton> ToggleButtons = [];
    [Stored] public int _priority;
    public int Priority { get => _priority; set => _priority = value; }

    protected override void OnFirstFrame()
    {
        foreach (var button in ToggleButtons)
            button?.RegisterObserver(this);
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        ToggleButtons.Clear();
    }

    public virtual void OnNotify(ISubject subject, object args)
    {
        if (subject is not UIToggleButton button || args is not ButtonComponentState.ButtonFire) return;
        SetActiveButton(button.UIButtonID);
        NotifyObservers(button.UIButtonID);
    }

    public virtual void SetActiveButton(int btnId)
    {
        foreach (var button in ToggleButtons)
            if (button != null) button.SetButtonOn(button.UIButtonID == btnId);
    }
}
