namespace Velmora.Stage;

/// <summary>Lets the particles behind a galloping horse keep up with it for a while. If they stayed in place, the camera would pass them at once.
/// They follow the road and not the horse, so they stay where it was before it jumped or changed lanes.</summary>
sealed class InheritMotion : Component
{
    [Stored] public float Ratio = 1;                 // share of the horse's movement

    Particles particles = null!;
    Vector3 lastPosition;

    protected override void OnFirstFrame() => (particles, lastPosition) = (Node.Get<Particles>()!, FrameUpdateVariables.CenteredPosition);

    protected override void OnLateFrame()
    {
        var position = FrameUpdateVariables.CenteredPosition;
        var movement = (position - lastPosition) * Ratio;
        lastPosition = position;
        foreach (ref var it in particles.Live) it.Position += movement;
    }
}
