namespace Velmora.Stage;

/// <summary>Flutters on the spot while the next screen loads.</summary>
sealed class Butterfly : Component
{
    [Stored] public List<Node> Wings = [];
    float elapsed;

    public static Node Make(Node parent)
    {
        var it = new Node("Butterfly", parent).Add<Butterfly>();
        foreach (int side in (int[])[-1, 1])
        {
            var wing = new Node("Wing" + side, it.Node) { LocalScale = V(side, 1, 1) };
            Ui.Sprite(wing, "Picture", "Wing", 26, 0, 0, LoadingScreenAnimals.Atlas);
            it.Wings.Add(wing);
        }
        Ui.Sprite(it.Node, "Body", "Body", 0, 0, -0.02f, LoadingScreenAnimals.Atlas);
        return it.Node;
    }

    protected override void OnFrame()
    {
        elapsed += Time.Delta;
        Node.LocalPosition = V(26 * MathF.Sin(elapsed * 1.9f), 20 * MathF.Sin(elapsed * 3.1f), 0);
        Node.LocalAngles = V(0, 0, -18 + 10 * MathF.Sin(elapsed * 1.9f));
        float beat = 0.62f + 0.38f * MathF.Sin(elapsed * 17);
        Wings[0].LocalScale = V(-beat, 1, 1);
        Wings[1].LocalScale = V(beat, 1, 1);
    }
}

/// <summary>Shows the butterfly when the loading screen stays blank for longer than a moment.</summary>
sealed class LoadingIndicator : Component
{
    const float Delay = 1, GrowthRate = 4, Size = 1.8f, HiddenSize = 0.001f;     // HiddenSize: above 0, so that its texture is loaded before it appears
    [Stored] public VelMoraLoadingScreen Screen = null!;
    [Stored] public Node Butterfly = null!;
    double blankSince;
    float growth;

    protected override void OnEnabled() => (blankSince, growth) = (Time.WallClock, 0);

    protected override void OnFrame()
    {
        if (!Screen.IsBlank) blankSince = Time.WallClock;
        growth = Math.Clamp(growth + (Time.WallClock - blankSince > Delay ? GrowthRate : -GrowthRate) * Time.Delta, 0, 1);
        Screen.HasAnimatedContent = growth > 0;
        Butterfly.LocalScale = new(MathF.Max(Size * growth, HiddenSize));
    }
}
