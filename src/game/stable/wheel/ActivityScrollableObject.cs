using Scroller.Rotation;
using VelMora.Extensions;
using Vorel.Patterns.Observer;
using Vorel.Sprites;
using Vorel.Types.Coroutines;
using Vorel.UI.Components;

namespace Velmora;

/// <summary>One petal of the activity wheel.</summary>
public partial class ActivityScrollableObject : ScrollableObject, ISubject
{
    public const float HIGHLIGHT_TIME = 0.3f;

    [Stored] public eActivity m_ActivityName = eActivity.NONE;
    [Stored] public UIButton? m_UIButton;
    [Stored] public List<VorelSprite> m_HighlightVorelSprites = [];
    BaseSubject? m_BaseSubject;

    BaseSubject Inner => m_BaseSubject ??= new(this);
    public eActivity ActivityName => m_ActivityName;

    protected override void OnCreated()
    {
        base.OnCreated();
        if (m_UIButton == null) m_UIButton = Node.Find<UIButton>(includeInactive: true);
        m_UIButton?.ButtonFiredResponse += OnActivityTapped;
        TurnOffHighLights();
    }

    protected override void OnDisabled()
    {
        StopCoroutines();
        TurnOffHighLights();
    }

    protected override void OnDestroyed()
    {
        m_BaseSubject = null;
        m_UIButton?.ButtonFiredResponse -= OnActivityTapped;
    }

    public virtual void RegisterObserver(IObserver observer) => Inner.RegisterObserver(observer);
    public virtual void UnregisterObserver(IObserver observer) => Inner.UnregisterObserver(observer);
    public virtual void NotifyObservers(object? args) => Inner.NotifyObservers(args);

    public void OnActivityTapped() => NotifyObservers(null);
    public void CancelButtons() => m_UIButton?.CancelButton();

    /// <summary>Highlights the petal, or removes the highlight.</summary>
    public void OnMove(bool isFocused)
    {
        if (IsLive) this.StartStoppableCoroutine(FadeExtensions.FadeVorelSprites(m_HighlightVorelSprites, HIGHLIGHT_TIME, isFocused ? 1 : 0), true);
    }

    public void TurnOffHighLights()
    {
        foreach (var sprite in m_HighlightVorelSprites)
            sprite?.Alpha = 0;
    }
}
