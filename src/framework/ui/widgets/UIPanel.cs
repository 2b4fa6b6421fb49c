using Vorel.Animations.Interpolation;
using Vorel.Audio;
using Vorel.Patterns.Observer;

namespace Vorel.UI.Components;

/// <summary>Told at the end of each slide, and when one is cut short.</summary>
public delegate void PanelAnimationCompleteDelegate(bool isHidden);

/// <summary>Slides its object between the place where it is shown and a hidden one.</summary>
public class UIPanel : Observer
{
    public const string HiddenAtStart = nameof(IsHiddenAtStart), HideOnStart = nameof(ShouldHideOnStart);

    /// <summary>The hidden place, seen from the shown one.</summary>
    [Stored] public Vector3 HiddenPositionDiff;
    [Stored] public float AnimationDuration = 0.3f;
    [Stored] public bool IsLocal = true;
    [Stored] public bool ShouldHideOnStart;
    [Stored] public Sound? SfxShow, SfxHide;

    /// <summary>The scene already holds the panel at its hidden place.</summary>
    [Stored] public bool IsHiddenAtStart;
    [Stored] public InterpolationEaseInOutType _easeType = InterpolationEaseInOutType.Quad;

    protected Vector3 DisplayedPosition;
    protected InterpolationAnimation? CurrentAnimation;
    protected bool IsInitialized;

    /// <summary>Whether the panel is, or is sliding to, its hidden place.</summary>
    public bool IsHidden { get; set; }
    public PanelAnimationCompleteDelegate? PanelAnimationComplete { get; set; }

    Vector3 Place
    {
        get => IsLocal ? Node.LocalPosition : Node.Position;
        set
        {
            if (IsLocal) Node.LocalPosition = value;
            else Node.Position = value;
        }
    }

    protected override void OnFirstFrame()
    {
        base.OnFirstFrame();
        Initialize();
    }

    public virtual void Initialize()
    {
        if (IsInitialized) return;
        IsInitialized = true;
        DisplayedPosition = IsHiddenAtStart ? Place - HiddenPositionDiff : Place;
        if (IsHiddenAtStart) IsHidden = true;
        else if (ShouldHideOnStart) Hide(0, playSFX: false, canPause: true, useUnscaledTime: false);
    }

    public virtual void Show(bool playSFX = true, bool canPause = true, bool useUnscaledTime = false)
    {
        Initialize();
        if (playSFX) AudioManager.Current?.PlaySFX(SfxShow);
        IsHidden = false;
        Slide(DisplayedPosition, AnimationDuration, canPause, useUnscaledTime);
    }

    public virtual void Hide(bool playSFX = true, bool canPause = true, bool useUnscaledTime = false)
    {
        Initialize();
        Hide(AnimationDuration, playSFX, canPause, useUnscaledTime);
    }

    public virtual void Hide(float duration, bool playSFX, bool canPause, bool useUnscaledTime)
    {
        Initialize();
        if (playSFX) AudioManager.Current?.PlaySFX(SfxHide);
        IsHidden = true;
        Slide(DisplayedPosition + HiddenPositionDiff, duration, canPause, useUnscaledTime);
    }

    /// <summary>Without stopAnimation a running slide goes on to its own end.</summary>
    public virtual void HideImmediate(bool stopAnimation)
    {
        Initialize();
        if (stopAnimation) StopSlide();
        Place = DisplayedPosition + HiddenPositionDiff;
        IsHidden = true;
    }

    public void Toggle(bool display)
    {
        Initialize();
        if (display) Show();
        else Hide();
    }

    void Slide(Vector3 to, float duration, bool canPause, bool useUnscaledTime)
    {
        StopSlide();
        if (duration <= 0)
        {
            Place = to;
            return;
        }
        CurrentAnimation = InterpolationAnimation.InterpolateObject(Node, to, IsLocal ? Node.LocalAngles : Node.Angles, Node.LocalScale,
            duration, _easeType, InterpolationCompleteDelegate, canPause, useUnscaledTime);
        CurrentAnimation.IsLocal = IsLocal;
        CurrentAnimation.StartAnimation();
    }

    void StopSlide()
    {
        var running = CurrentAnimation;
        CurrentAnimation = null;
        running?.StopAnimation(callCompleteDelegate: true);
    }

    protected virtual void InterpolationCompleteDelegate(Node animatedObject)
    {
        CurrentAnimation = null;
        PanelAnimationComplete?.Invoke(IsHidden);
    }
}
