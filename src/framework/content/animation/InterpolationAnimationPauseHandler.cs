using Vorel.Pausing;

namespace Vorel.Animations.Interpolation;

/// <summary>Pauses its tween along with the game, if the tween allows it.</summary>
public class InterpolationAnimationPauseHandler : PausableBehaviour
{
    InterpolationAnimation? _animation;
    bool _isPaused;

    // looked up late: the tween requires this handler and is created after it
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
