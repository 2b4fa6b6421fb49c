namespace Velmora.Stage;

/// <summary>What a galloping horse leaves in the air keeps up with it for a while: left where it was born, the eye would have passed it at once.
/// It follows the road and not the horse, so it lies where the horse was before it leapt or changed lanes.</summary>
sealed class Wake : Component
{
    [Stored] public float Share = 1;                 // of the horse's way

    Particles particles = null!;
    Vector3 before;

    protected override void OnFirstFrame() => (particles, before) = (Node.Get<Particles>()!, FrameUpdateVariables.CenteredPosition);

    protected override void OnLateFrame()
    {
        var here = FrameUpdateVariables.CenteredPosition;
        var way = (here - before) * Share;
        before = here;
        foreach (ref var it in particles.Live) it.Position += way;
    }
}
