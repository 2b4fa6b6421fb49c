namespace Velmora.Stage;

/// <summary>Shows a heart over the player's horse for a while when others gallop along in the side view.
/// If the horse is alone, the heart would look like one to collect.</summary>
sealed class OwnHorseMarker : Component
{
    const float Duration = 3.5f, Height = 3.1f, Size = 0.62f;

    [Stored] public Node Heart = null!;
    [Stored] public ExtraGuardianSpawner? Others;

    float remaining;

    protected override void OnCreated()
    {
        FrameUpdateVariables.OnSideScrollingChanged += Show;
        Heart.Active = false;
    }

    protected override void OnDestroyed() => FrameUpdateVariables.OnSideScrollingChanged -= Show;

    void Show(bool isSide) => remaining = isSide ? Duration : MathF.Min(remaining, 0.2f);

    protected override void OnFrame()
    {
        if (remaining <= 0) return;
        remaining -= Time.Delta;
        Heart.Active = remaining > 0 && Others is { HasSpawned: true };
        Heart.LocalScale = new(Size * MathF.Min(1, MathF.Min(remaining, Duration - remaining) * 5));
        Heart.LocalPosition = V(0, Height + 0.14f * MathF.Sin(remaining * 6), 0.8f);
    }

    public static void Make(Node lane)
    {
        var it = new Node("OwnHorse", lane).Add<OwnHorseMarker>();
        it.Heart = new Node("Heart", it.Node);
        TrackParts.AddMesh(it.Heart, "Body", "Shapes/Track/Heart", "Materials/Track/Gift").Node.LocalAngles = V(0, 90, 0);    // faces the side camera
        TrackParts.Halo(it.Heart, 0xFF8AA0, 1.1f, height: 2);
    }
}
