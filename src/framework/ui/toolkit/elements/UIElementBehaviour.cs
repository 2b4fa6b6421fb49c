using Vorel.UI.Transitions;

namespace Vorel.UI;

/// <summary>An element that can be shown and hidden, immediately or with a transition.</summary>
public class UIElementBehaviour : Component, IUIElement
{
    // "event" lets other threads add and remove handlers
    event Action<IHideable>? _hidden;
    event Action<IShowable>? _shown;
    public event Action? ShowTransitionStarted;
    public event Action? HideTransitionStarted;

    [Stored] public string _id = "";
    [Stored] public TransitionAsset? _hideTransition, _showTransition;
    bool _hideOnceTransitionInstantiated, _showOnceTransitionInstantiated;

    public virtual string ID { get => _id; set => _id = value; }
    public virtual event Action<IHideable>? Hidden { add => _hidden += value; remove => _hidden -= value; }
    public virtual void Hide() => Hide(false);
    public virtual event Action<IShowable>? Shown { add => _shown += value; remove => _shown -= value; }
    public virtual void Show() => Show(false);

    /// <summary>Own copies, because the assets are shared.</summary>
    public TransitionAsset? HideTransitionInstance { get; private set; }
    public TransitionAsset? ShowTransitionInstance { get; private set; }

    protected override void OnCreated()
    {
        if (_hideTransition != null)
        {
            HideTransitionInstance = Copy(_hideTransition);
            HideTransitionInstance.Subject = Node;
            if (_hideOnceTransitionInstantiated)
            {
                _hideOnceTransitionInstantiated = false;
                Hide(false);
            }
        }
        if (_showTransition == null) return;
        ShowTransitionInstance = Copy(_showTransition);
        ShowTransitionInstance.Subject = Node;
        if (!_showOnceTransitionInstantiated) return;
        _showOnceTransitionInstantiated = false;
        Show(false);
    }

    protected override void OnEnabled()
    {
        HideTransitionInstance?.Stopped += OnHideTransitionStopped;
        ShowTransitionInstance?.Stopped += OnShowTransitionStopped;
    }

    protected override void OnDisabled()
    {
        HideTransitionInstance?.Stopped -= OnHideTransitionStopped;
        ShowTransitionInstance?.Stopped -= OnShowTransitionStopped;
    }

    protected override void OnDestroyed()
    {
        Destroy(HideTransitionInstance);
        Destroy(ShowTransitionInstance);
    }

    /// <summary>If `deferred` is set and the element has not been created yet, it is shown as soon as its transition exists.</summary>
    public void Show(bool deferred)
    {
        HideTransitionInstance?.StopTransition();
        if (ShowTransitionInstance != null)
        {
            ShowTransitionInstance.StartTransition();
            ShowTransitionStarted?.Invoke();
        }
        else if (deferred) _showOnceTransitionInstantiated = true;
        else
        {
            Node.Active = true;
            _shown?.Invoke(this);
        }
    }

    public void Hide(bool deferred)
    {
        ShowTransitionInstance?.StopTransition();
        if (HideTransitionInstance != null)
        {
            HideTransitionInstance.StartTransition();
            HideTransitionStarted?.Invoke();
        }
        else if (deferred) _hideOnceTransitionInstantiated = true;
        else
        {
            Node.Active = false;
            _hidden?.Invoke(this);
        }
    }

    void OnHideTransitionStopped(ITransition transition)
    {
        ArgumentNullException.ThrowIfNull(transition);
        _hidden?.Invoke(this);
    }

    void OnShowTransitionStopped(ITransition transition)
    {
        ArgumentNullException.ThrowIfNull(transition);
        _shown?.Invoke(this);
    }
}

/// <summary>Decides by itself whether it is visible.</summary>
public abstract class ConditionalElementBehaviour : UIElementBehaviour
{
    protected abstract bool ShouldShow();

    public void Refresh()
    {
        if (ShouldShow()) Show(false);
        else Hide(false);
    }
}
