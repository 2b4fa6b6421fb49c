// One input update: read the fingers, offer new ones, report to their holders.

namespace Vorel.TouchInput;

public partial class TouchManager
{
    const float Slip = 0.025f;                                                            // heights of the picture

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
            handler.ClaimedTouches.Clear();                                               // nobody will tell it of their end: it may be touched anew
        }
        _activeTouchHandlersToRemove.Clear();
    }

    /// <summary>A finger that is on no screen: the hand of those who play with keys. It may reach for one thing, whatever lies before that.</summary>
    public void Feel(TouchEvent touch, Node? only = null)
    {
        if (IsHandlingTouches) HandleTouchEvent(touch, only);
    }

    public bool Holds(int finger)
    {
        foreach (var handler in _activeTouchHandlers)
            if (handler.ClaimedTouches.ContainsKey(finger)) return true;
        return false;
    }

    void HandleTouchEvent(TouchEvent touch, Node? only = null)
    {
        // A quick finger moves and leaves in one frame: whoever holds it must know that this was no tap. Small fingers slip a little when they lift.
        if (touch.Phase == Phase.Ended && touch.DeltaPosition.Length() > Slip * Host.PictureHeight) HandleTouchEvent(touch with { Phase = Phase.Moved });
        HandleEvents(touch);
        if (touch.Phase == Phase.Began)
        {
            _touchHits = _previousTouchHits[touch.FingerId] = GetTouchHits(touch);
            if (only != null) _touchHits.RemoveAll(it => it.ColliderTransform != only);
            Offer(touch);
        }
        else if (touch.Phase != Phase.Stationary) TellHolders(touch);
    }

    void HandleEvents(TouchEvent touch)
    {
        switch (touch.Phase)
        {
            case Phase.Began: OnTouchBegan?.Invoke(touch); break;
            case Phase.Moved: OnTouchMoved?.Invoke(touch); break;
            case Phase.Ended: OnTouchEnded?.Invoke(touch); break;
        }
    }

    void Offer(TouchEvent touch)
    {
        var hits = _touchHits;                                                            // a control may end the whole dispatcher
        for (int i = 0; i < hits.Count; i++)
        {
            var node = hits[i].ColliderTransform;
            if (node is not { Exists: true } || !_gameObjectTouchHandlerMap.TryGetValue(node, out var handler)) continue;
            if (Rests(handler) || _allowedTouchHandlers.Count > 0 && !_allowedTouchHandlers.Contains(handler)) continue;
            if (handler.ClaimedTouches.ContainsKey(touch.FingerId) || !handler.TouchBegan(touch)) continue;

            handler.ClaimedTouches[touch.FingerId] = touch;
            if (!_activeTouchHandlers.Contains(handler)) _activeTouchHandlers.Add(handler);
            if (!handler.SwallowsTouches) continue;
            Input.Asks();
            return;
        }
    }

    void TellHolders(TouchEvent touch)
    {
        // The last to claim is told first. Callbacks may shorten the list.
        for (int i = _activeTouchHandlers.Count - 1; i >= 0; i--)
        {
            if (i >= _activeTouchHandlers.Count) continue;
            var handler = _activeTouchHandlers[i];
            if (!handler.ClaimedTouches.ContainsKey(touch.FingerId)) continue;
            if (touch.Phase == Phase.Moved)
            {
                GetTouchHits(touch, _previousTouchHits[touch.FingerId]);
                handler.TouchMoved(touch);
                continue;
            }
            if (touch.Phase == Phase.Ended) handler.TouchEnded(touch);
            else handler.TouchCanceled(touch);
            handler.ClaimedTouches.Remove(touch.FingerId);
            if (handler.ClaimedTouches.Count == 0) _activeTouchHandlers.Remove(handler);
        }
    }
}
