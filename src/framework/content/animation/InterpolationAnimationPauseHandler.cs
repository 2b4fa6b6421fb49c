using Vorel.Pausing;

namespace Vorel.Animations.Interpolation;

/// <summary>Holds its tween while the game is paused, if the tween allows it.</summary>
public class InterpolationAnimationPauseHandler : PausableBehaviour
{
    InterpolationAnimation? _animation;
    bool _isPaused;

    // the tween asks for its handler first, so it joins after this one was created
    InterpolationAnimation? Animation => _animation ??= Node.Get<InterpolationAnimation>();

    protected override void OnPaused()
    {
        Animation?.Pause(true);
        _isPaused = true;
    }

    protected override void OnResumed()
    {
        if (!_isPaused) return;
        Animation?.Pause(false);
        _isPaused = false;
    }
}
