using Vorel.Utilities;

namespace Vorel.Flow;

/// <summary>A loading screen with three clips: show, loop and hide.</summary>
public class AnimatedLoadingScreen : LoadingScreen
{
    [Stored] public string ShowAnimation = "Start", HideAnimation = "End", LoopingAnimation = "Cycle";

    /// <summary>Minimum number of loops before the screen may hide.</summary>
    [Stored] public int MinimumLoops = 1;

    protected AnimationPlayer? Animation;
    protected Timer? AnimationTimer;
    protected string CurrentAnimation = "";
    protected int NumberOfLoops;

    protected override void OnCreated()
    {
        base.OnCreated();
        Animation = Node.Find<AnimationPlayer>(includeInactive: true);
        if (Animation == null) Log.Warning("A loading screen needs a clip player in its hierarchy. State machines are not supported.");
        AnimationTimer = new();
        AnimationTimer.OnDone += OnAnimationTimerDone;
    }

    [Pausable] protected override void OnFrame() => AnimationTimer?.Update();

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        AnimationTimer?.Stop();
        AnimationTimer = null;
        StopCoroutines();
    }

    protected override void StartShowSequence()
    {
        NumberOfLoops = 0;
        OnShowSequenceStarted();
    }

    protected override void OnShowSequenceStarted() => PlayAnimation(ShowAnimation);
    protected override void OnHidingSequenceStarted() => PlayAnimation(HideAnimation);

    protected override void StartHideSequence()
    {
        if (NumberOfLoops < MinimumLoops) Run(HideAfterLoops());
        else OnHidingSequenceStarted();
    }

    IEnumerator HideAfterLoops()
    {
        while (NumberOfLoops < MinimumLoops) yield return null;
        OnHidingSequenceStarted();
    }

    /// <summary>Skips missing clips, because the flow waits for their end.</summary>
    protected virtual void PlayAnimation(string name)
    {
        CurrentAnimation = name;
        float length = Animation == null ? 0 : Animation.LengthOf(name);
        if (length > 0)
        {
            Animation!.Play(name);
            AnimationTimer!.Start(length);
        }
        else if (name == LoopingAnimation) NumberOfLoops = MinimumLoops;
        else OnAnimationTimerDone();
    }

    protected virtual void OnAnimationTimerDone()
    {
        if (CurrentAnimation == ShowAnimation) OnShown();
        else if (CurrentAnimation == HideAnimation) OnHidden();
        else if (CurrentAnimation == LoopingAnimation) OnCycle();
    }

    protected override void OnShown()
    {
        base.OnShown();
        PlayAnimation(LoopingAnimation);
        IsBusy = false;
    }

    protected virtual void OnCycle()
    {
        NumberOfLoops++;
        AnimationTimer!.Restart();
    }
}
