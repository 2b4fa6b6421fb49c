using Vorel.Flow;
using Vorel.TouchInput;
using Vorel.TouchInput.Components;

namespace Vorel.UI.Components;

/// <summary>Moves a focus over the buttons of the top view and presses them, by keyboard or gamepad. Touch or mouse input clears it.</summary>
public partial class FocusNavigator : Component
{
    const float OffAxisPenalty = 2;                                 // sideways distance counts double, which favors straight steps
    const int MaxHistory = 6;
    const float DoublePressGuard = 2;                               // seconds after a new focus in which ignored presses restart the reaction time

    readonly List<BaseTouchable> buttons = [];
    readonly List<BaseTouchable> focusHistory = [];                 // latest last; restores the focus after an item is gone or a popup has closed
    IButton? pressedButton;
    Vector2? lostFocusPosition;                                     // where the focused button was before a step moved it away
    float reactionTimeLeft;                                         // seconds during which a press has no effect
    float doublePressGuardLeft;
    bool isUsingKeys, isPressIgnored;                               // isPressIgnored: the current press has no effect

    /// <summary>True after keyboard or gamepad input, until the next touch.</summary>
    public bool IsUsingKeys => isUsingKeys;

    /// <summary>The button that the submit key presses.</summary>
    public BaseTouchable? Focused { get; private set; }

    protected override void OnFrame()
    {
        if (Input.Touches.Length > 0)
        {
            isUsingKeys = false;
            lostFocusPosition = null;
            DropHeldItem();
            SetFocus(null);
        }
        if (FlowManager.Current?.CurrentView is not { CapturesKeys: false, IsIdle: true } view)     // whatever covers it handles keys itself
        {
            (pressedButton, lostFocusPosition) = (null, null);
            SetFocus(null);
            return;
        }
        reactionTimeLeft -= Time.RealDelta;
        doublePressGuardLeft -= Time.RealDelta;
        if (!FlowManager.IsTouchInputEnabled || TouchManager.Instance.IsSuspended)        // a short interruption: the focus stays
        {
            Pending.Take(ref pressedButton)?.OnButtonCancel();
            return;
        }
        HandleWheel(view);
        foreach (var key in NavigationKeys.TurnPage) isUsingKeys |= Input.JustPressed(key);
        if (Focused is not null)
        {
            if (!Focused.Exists || !CanPress(Focused, view)) AutoFocus(lostFocusPosition is null ? FindLastFocused(view) : null);
            else if (IsScrolledAway(Focused)) SetFocus(null);
        }
        else if (lostFocusPosition is { } position)
        {
            CollectButtons(view);
            foreach (var next in buttons)
                if (Vector2.Distance(GetPosition(next), position) < 1)
                {
                    AutoFocus(next);
                    break;
                }
        }
        HandleFocusRequest(view);
        if (IsDragging)
        {
            DragHeldItem();
            return;
        }

        foreach (var (direction, key) in NavigationKeys.Directions)
        {
            if (!Input.JustPressed(key)) continue;
            if (view.HandlesNavigation(direction, Focused))
            {
                if (Focused == null) focusHistory.Clear();          // the player has moved on, so never return there
                else if (Focused.Node.FindUp<ScrollableView>() is null) lostFocusPosition = GetPosition(Focused);
                continue;
            }
            lostFocusPosition = null;
            MoveFocus(view, FindNext(view, direction));
            reactionTimeLeft = Input.HasEarlyPress && Focused is UIButton { IsDefault: false } ? NavigationKeys.ReactionTime : 0;  // may buy something or leave
        }
        foreach (var key in NavigationKeys.Submit)
        {
            if (Input.JustPressed(key)) Press(view);
            if (Input.JustReleased(key)) Release();
        }
    }

    // Sets a focus that the player did not request and has not seen yet, so presses are ignored for a moment.
    void AutoFocus(BaseTouchable? button)
    {
        SetFocus(button);
        reactionTimeLeft = NavigationKeys.ReactionTime;
        if (button != null) lostFocusPosition = null;
    }

    void MoveFocus(View view, BaseTouchable? button)
    {
        SetFocus(button);
        if (button != null) AddToHistory(button);
        if (button is FocusableItem item) item.OnFocusReceived();
        if (button?.Node.FindUp<ScrollableView>() is { } list) list.ScrollIntoView(button.Node, button.Node.Get<Collider>()!.Bounds.Size.Y);
    }

    void AddToHistory(BaseTouchable button)
    {
        focusHistory.Remove(button);
        focusHistory.Add(button);
        if (focusHistory.Count > MaxHistory) focusHistory.RemoveAt(0);
    }

    // True if its list has scrolled it out of view.
    bool IsScrolledAway(BaseTouchable button) => button.Node.FindUp<ScrollableView>() is { IsSmoothScrolling: false } list && !list.IsInView(button.Node);

    // Presses the focused button. Without a focus it only sets one: players who are still pressing the jump key must not buy anything or leave.
    // An ignored press restarts the pause, because rapid presses would otherwise undo the first one.
    void Press(View view)
    {
        if (Focused == null)
        {
            MoveFocus(view, FindInitialFocus(view));
            (reactionTimeLeft, doublePressGuardLeft) = (NavigationKeys.ReactionTime, Focused is UIButton { IsDefault: true } ? 0 : DoublePressGuard);
            return;
        }
        Input.NoteControlPress();
        isPressIgnored = reactionTimeLeft > 0 || !Input.IsIntended;
        if (isPressIgnored && (doublePressGuardLeft > 0 || Focused is FocusableItem)) reactionTimeLeft = NavigationKeys.ReactionTime;
        if (Focused is FocusableItem item)
        {
            if (!isPressIgnored) BeginTouch(item);
        }
        else if (Focused is IButton button && button.OnButtonDown()) pressedButton = button;
    }

    void Release()
    {
        if (Focused is FocusableItem { IsDraggable: false }) DropHeldItem();
        if (Pending.Take(ref pressedButton) is not { } button || button != Focused) return;
        int debounceCount = Input.DebounceCount;
        if (isPressIgnored) button.OnButtonCancel();
        else button.OnButtonFire();
        if (Input.DebounceCount != debounceCount) reactionTimeLeft = NavigationKeys.ReactionTime;
    }

    void SetFocus(BaseTouchable? button)
    {
        isUsingKeys |= button != null;
        if (ReferenceEquals(button, Focused)) return;               // destroyed ones must be released, too
        Pending.Take(ref pressedButton)?.OnButtonCancel();
        Focused = button;
        OnFocusChanged(button);
    }

    protected virtual void OnFocusChanged(BaseTouchable? button) { }

    static bool CanPress(BaseTouchable button, View view) =>
        button.IsLive && button.IsActive && (button is FocusableItem item ? item.CanFocus : button is IButton && button is not UIButton { IsEnabled: false })
        && (button == view.ExternalButton || button.Node.FindUp<View>() == view) && button.Node.Get<Collider>() != null && button.Node.Find<Renderer>() != null;

    void CollectButtons(View view)
    {
        view.Node.FindAll(buttons);
        if (view.ExternalButton is { Exists: true } externalButton) buttons.Add(externalButton);
        buttons.RemoveAll(button => !CanPress(button, view));
    }

    BaseTouchable? FindNext(View view, Vector2 direction)
    {
        if (Focused == null) return FindInitialFocus(view);
        CollectButtons(view);
        var from = GetPosition(Focused);
        var (best, min) = (Focused, float.MaxValue);
        foreach (var button in buttons)
        {
            if (button is FocusableItem item && !item.CanFocusFrom(Focused)) continue;
            var step = GetPosition(button) - from;
            float ahead = Vector2.Dot(step, direction), aside = Math.Abs(step.X * direction.Y - step.Y * direction.X);
            if (ahead < 1 || ahead + OffAxisPenalty * aside >= min) continue;
            (best, min) = (button, ahead + OffAxisPenalty * aside);
        }
        return best;
    }

    BaseTouchable? FindLastFocused(View view)
    {
        focusHistory.RemoveAll(static it => !it.Exists);
        for (int i = focusHistory.Count - 1; i >= 0; i--)
            if (CanPress(focusHistory[i], view)) return focusHistory[i];
        return null;
    }

    // The last focused button, else the default one. Otherwise the largest button is the most important; of equal ones the last.
    BaseTouchable? FindInitialFocus(View view)
    {
        if (FindLastFocused(view) is { } lastFocused) return lastFocused;
        CollectButtons(view);
        buttons.RemoveAll(button => button is FocusableItem);
        buttons.Reverse();
        return buttons.MaxBy(it => (it is UIButton { IsDefault: true }, GetArea(it)));
    }

    static float GetArea(BaseTouchable button) => button.Node.Get<Collider>()!.Bounds.Size is var size ? size.X * size.Y : 0;

    static Vector2 GetPosition(BaseTouchable button) => new(button.Node.Position.X, button.Node.Position.Y);
}
