using Vorel.Animations.Interpolation;
using Vorel.Audio;
using Vorel.Patterns.Observer;

namespace Vorel.UI.Components;

/// <summary>Called when a slide has finished or was interrupted.</summary>
public delegate void PanelAnimationCompleteDelegate(bool isHidden);

/// <summary>Slides its node between a shown and a hidden position.</summary>
public class UIPanel : Observer
{
    public const string HiddenAtStart = nameof(IsHiddenAtStart), HideOnStart = nameof(ShouldHideOnStart);

    /// <summary>The hidden position, relative to the shown one.</summary>
    [Stored] public Vector3 HiddenPositionDiff;
    [Stored] public float AnimationDuration = 0.3f;
    [Stored] public bool IsLocal = true;
    [Stored] public bool ShouldHideOnStart;
    [Stored] public Sound? SfxShow, SfxHide;

    /// <summary>True if the scene already places the panel at its hidden position.</summary>
    [Stored] public bool IsHiddenAtStart;
    [Stored] public InterpolationEaseInOutType _easeType = InterpolationEaseInOutType.Quad;

    protected Vector3 DisplayedPosition;
    protected InterpolationAnimation? CurrentAnimation;
    protected bool IsInitialized;

    /// <summary>Whether the panel is at its hidden position or sliding to it.</summary>
    public bool IsHidden { get; set; }
    public PanelAnimationCompleteDelegate? PanelAnimationComplete { get; set; }

    Vector3 CurrentPosition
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
        DisplayedPosition = IsHiddenAtStart ? CurrentPosition - HiddenPositionDiff : CurrentPosition;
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

    /// <summary>Without `stopAnimation`, a running slide continues to its end.</summary>
    public virtual void HideImmediate(bool stopAnimation)
    {
        Initialize();
        if (stopAnimation) StopSlide();
        CurrentPosition = DisplayedPosition + HiddenPositionDiff;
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
            CurrentPosition = to;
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
