// One input update: reads the fingers, offers new ones to handlers, and reports the others to those that claimed them.

namespace Vorel.TouchInput;

public partial class TouchManager
{
    const float TouchSlop = 0.025f;                                                       // fraction of the viewport height

    public void UpdateTouchInput(Func<TouchEvent, TouchEvent>? modifier = null)
    {
        if (IsEditorOrDesktop()) HandleTouchEvent(GetMouseTouchEvent(modifier));
        else
        {
            for (int i = 0; i < Math.Min(Input.Touches.Length, _maxTouchesCount); i++)
                HandleTouchEvent(TouchToTouchEvent(Input.Touches[i], modifier));
        }

        foreach (var handler in _activeTouchHandlersToRemove)
        {
            _activeTouchHandlers.Remove(handler);
            handler.ClaimedTouches.Clear();                                               // their end is not reported to it, and they would block new touches
        }
        _activeTouchHandlersToRemove.Clear();
    }

    /// <summary>Handles a virtual finger, for players who use the keyboard.
    /// With a target, it reaches only that node, whatever is in front of it.</summary>
    public void InjectTouch(TouchEvent touch, Node? target = null)
    {
        if (IsHandlingTouches) HandleTouchEvent(touch, target);
    }

    public bool IsTouchClaimed(int finger)
    {
        foreach (var handler in _activeTouchHandlers)
            if (handler.ClaimedTouches.ContainsKey(finger)) return true;
        return false;
    }

    void HandleTouchEvent(TouchEvent touch, Node? target = null)
    {
        // A fast finger moves and lifts in one frame: its handler must know that this was no tap. Small fingers slip a little when they lift.
        if (touch.Phase == TouchPhase.Ended && touch.DeltaPosition.Length() > TouchSlop * Host.ViewportHeight)
            HandleTouchEvent(touch with { Phase = TouchPhase.Moved });
        HandleEvents(touch);
        if (touch.Phase == TouchPhase.Began)
        {
            _touchHits = _previousTouchHits[touch.FingerId] = GetTouchHits(touch);
            if (target != null) _touchHits.RemoveAll(it => it.ColliderTransform != target);
            DispatchBegan(touch);
        }
        else if (touch.Phase != TouchPhase.Stationary) DispatchToClaimers(touch);
    }

    void HandleEvents(TouchEvent touch)
    {
        switch (touch.Phase)
        {
            case TouchPhase.Began: OnTouchBegan?.Invoke(touch); break;
            case TouchPhase.Moved: OnTouchMoved?.Invoke(touch); break;
            case TouchPhase.Ended: OnTouchEnded?.Invoke(touch); break;
        }
    }

    void DispatchBegan(TouchEvent touch)
    {
        var hits = _touchHits;                                                            // a control may destroy the touch manager
        for (int i = 0; i < hits.Count; i++)
        {
            var node = hits[i].ColliderTransform;
            if (node is not { Exists: true } || !_gameObjectTouchHandlerMap.TryGetValue(node, out var handler)) continue;
            if (IsHandlerSuspended(handler) || _allowedTouchHandlers.Count > 0 && !_allowedTouchHandlers.Contains(handler)) continue;
            if (handler.ClaimedTouches.ContainsKey(touch.FingerId) || !handler.TouchBegan(touch)) continue;

            handler.ClaimedTouches[touch.FingerId] = touch;
            if (!_activeTouchHandlers.Contains(handler)) _activeTouchHandlers.Add(handler);
            if (!handler.SwallowsTouches) continue;
            Input.NoteControlPress();
            return;
        }
    }

    void DispatchToClaimers(TouchEvent touch)
    {
        // The last to claim is notified first. Callbacks may shorten the list.
        for (int i = _activeTouchHandlers.Count - 1; i >= 0; i--)
        {
            if (i >= _activeTouchHandlers.Count) continue;
            var handler = _activeTouchHandlers[i];
            if (!handler.ClaimedTouches.ContainsKey(touch.FingerId)) continue;
            if (touch.Phase == TouchPhase.Moved)
            {
                GetTouchHits(touch, _previousTouchHits[touch.FingerId]);
                handler.TouchMoved(touch);
                continue;
            }
            if (touch.Phase == TouchPhase.Ended) handler.TouchEnded(touch);
            else handler.TouchCanceled(touch);
            handler.ClaimedTouches.Remove(touch.FingerId);
            if (handler.ClaimedTouches.Count == 0) _activeTouchHandlers.Remove(handler);
        }
    }
}
