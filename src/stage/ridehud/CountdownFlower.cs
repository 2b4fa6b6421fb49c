namespace Velmora.Stage;

/// <summary>Surrounds the countdown with a flower that loses its petals, a ring that runs out, and three blossoms
/// for children who cannot count.</summary>
sealed class CountdownFlower : Component
{
    const int PetalCount = 12, StepCount = 3;
    const float FallTime = 0.9f, SwellTime = 0.3f, StepSpacing = 52;

    [Stored] public GameScenePause Pause = null!;
    [Stored] public WorldText Number = null!;
    [Stored] public MeshRenderer Ring = null!;
    [Stored] public Node[] Petals = [], Steps = [];                    // clockwise from the top; from the left

    string shownText = "";
    float timeSinceTick;

    protected override void OnEnabled() => UpdatePose();               // the first frame is drawn before the next update

    protected override void OnFrame() => UpdatePose();

    void UpdatePose()
    {
        if (Number.Text != shownText) (shownText, timeSinceTick) = (Number.Text, 0);
        else timeSinceTick += Time.RealDelta;
        float remaining = Pause.CountdownLeft, swell = 1 - SmoothStep(0, SwellTime, timeSinceTick);
        Node.LocalScale = new(1 + 0.16f * swell);
        Ring.Material.Set("_Cutoff", remaining);

        const float seconds = GameScenePause.RESUME_TIME;
        for (int i = 0; i < PetalCount; i++)
        {
            float fall = Math.Clamp((i / (float)PetalCount - remaining) * seconds / FallTime, 0, 1), turn = i * MathF.Tau / PetalCount;
            var (sin, cos) = MathF.SinCos(turn);
            Petals[i].LocalPosition = V(sin * (RideAtlas.CountdownPetalLength / 2 + 30 * fall),
                cos * RideAtlas.CountdownPetalLength / 2 - 190 * fall * fall, 3 + i % 2 * 0.2f);
            Petals[i].LocalAngles = V(0, 0, 90 - turn * 180 / MathF.PI + 110 * fall * (sin < 0 ? 1 : -1));
            Petals[i].LocalScale = new(1 - fall * fall);
        }
        for (int i = 0; i < StepCount; i++) Steps[i].LocalScale = new(1 - SmoothStep(0, 0.25f, (i / (float)StepCount - remaining) * seconds));
    }

    public static void Make(GameScenePause pause)
    {
        Node number = pause.m_CountdownNumber.Node;
        var it = number.Add<CountdownFlower>();
        it.Pause = pause;
        it.Number = pause.m_CountdownNumber;
        it.Petals = [.. Enumerable.Range(0, PetalCount).Select(i => Ui.Sprite(number, "Petal" + i, "CountPetal" + i % 2, atlas: RideAtlas.Path).Node)];
        Ui.Sprite(number, "Face", "CountFace", 0, 0, 2, RideAtlas.Path);
        it.Ring = PayoffUi.ShaderQuad(number, "Ring", "Velmora/Gauge", 2 * RideAtlas.CountdownRingRadius, 1);
        it.Ring.SharedMaterial!.Tint = ToColor(Hex(0xFFD85A));
        it.Ring.SharedMaterial.Set("_InnerRadius", 0.87f);
        it.Steps = [.. Enumerable.Range(0, StepCount).Select(i =>
            Ui.Sprite(number, "Step" + i, "CountStep", (i - 1) * StepSpacing, -158, 1, RideAtlas.Path).Node)];
    }
}
