namespace Vorel.Flow;

public sealed partial class FlowManager
{
    void RemoveViews(ActionNode action, ViewNode? target, bool destroyNow)
    {
        if (target == null)
        {
            PopView(false);
            RefreshOverlay(action, null);
            return;
        }
        if (_viewStack.Count == 0) return;

        if (IsViewOnTheStack(target.Key!))
            while (CurrentView!.Key != target.Key) PopView(destroyNow);

        if (CurrentView!.Key == target.Key)
        {
            if (action.Reload) PopView(destroyNow);
        }
        else if (!action.Popup)
        {
            while (_viewStack.Count > 0) PopView(destroyNow);
        }
        else if ((action.UnstackAllPopup || action.UnstackPreviousPopup) && _viewStack.Count > 1)
        {
            do PopView(destroyNow);
            while (action.UnstackAllPopup && _viewStack.Count > 1);
            RefreshOverlay(action, target);
        }
    }

    /// <summary>Removes the top view from the stack. Without `destroyNow` it stays visible until the next one is ready.</summary>
    public void PopView(bool destroyNow)
    {
        if (_viewStack.Pop() is not { } view) return;
        OverlayStack.RemoveAt(OverlayStack.Count - 1);
        if (destroyNow) Unload(view);
        else _viewToPopStack.Push(view);
    }

    void DestroyViewToPop()
    {
        while (_viewToPopStack.Pop() is { } view) Unload(view);
    }

    static void Unload(View view)
    {
        if (!view.Exists) return;
        var scene = view.Node.Scene;
        view.Node.Active = false;
        if (scene != null) Scenes.Unload(scene);
    }
}
