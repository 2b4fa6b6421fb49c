namespace Velmora.Stage;

/// <summary>When others gallop along in the side view, a heart bobs over one's own horse for a while. Alone, it would look like one to be had.</summary>
sealed class OwnHorse : Component
{
    const float ShownFor = 3.5f, Height = 3.1f, Size = 0.62f;

    [Stored] public Node m_Heart = null!;
    [Stored] public ExtraGuardianSpawner? m_Others;

    float left;

    protected override void OnCreated()
    {
        FrameUpdateVariables.OnSideScrollingChanged += Show;
        m_Heart.Active = false;
    }

    protected override void OnDestroyed() => FrameUpdateVariables.OnSideScrollingChanged -= Show;

    void Show(bool isSide) => left = isSide ? ShownFor : MathF.Min(left, 0.2f);

    protected override void OnFrame()
    {
        if (left <= 0) return;
        left -= Time.Delta;
        m_Heart.Active = left > 0 && m_Others is { HasCome: true };
        m_Heart.LocalScale = new(Size * MathF.Min(1, MathF.Min(left, ShownFor - left) * 5));
        m_Heart.LocalPosition = V(0, Height + 0.14f * MathF.Sin(left * 6), 0.8f);
    }

    public static void Make(Node lane)
    {
        var it = new Node("OwnHorse", lane).Add<OwnHorse>();
        it.m_Heart = new Node("Heart", it.Node);
        Parts.Body(it.m_Heart, "Body", "Shapes/Track/Heart", "Materials/Track/Gift").Node.LocalAngles = V(0, 90, 0);      // toward the side camera
        Parts.Halo(it.m_Heart, 0xFF8AA0, 1.1f, above: 2);
    }
}
