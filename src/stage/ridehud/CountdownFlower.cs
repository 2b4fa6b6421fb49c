namespace Velmora.Stage;

/// <summary>Round the number that counts down: a flower that loses its petals, a ring that runs out, and three blossoms for those who cannot count.</summary>
sealed class CountdownFlower : Component
{
    const int Petals = 12, Steps = 3;
    const float FallTime = 0.9f, SwellTime = 0.3f, StepWidth = 52;

    [Stored] public GameScenePause m_Pause = null!;
    [Stored] public WorldText m_Number = null!;
    [Stored] public MeshRenderer m_Ring = null!;
    [Stored] public Node[] m_Petals = [], m_Steps = [];                // clockwise from the top; from the left

    string shown = "";
    float sinceTick;

    protected override void OnEnabled() => Place();                    // the first picture is drawn before the next step

    protected override void OnFrame() => Place();

    void Place()
    {
        if (m_Number.Text != shown) (shown, sinceTick) = (m_Number.Text, 0);
        else sinceTick += Time.RealDelta;
        float left = m_Pause.CountdownLeft, swell = 1 - Smooth(0, SwellTime, sinceTick);
        Node.LocalScale = new(1 + 0.16f * swell);
        m_Ring.Material.Set("_Cutoff", left);

        const float seconds = GameScenePause.RESUME_TIME;
        for (int i = 0; i < Petals; i++)
        {
            float fall = Math.Clamp((i / (float)Petals - left) * seconds / FallTime, 0, 1), turn = i * MathF.Tau / Petals;
            var (sin, cos) = MathF.SinCos(turn);
            m_Petals[i].LocalPosition = V(sin * (RideAtlas.CountPetal / 2 + 30 * fall), cos * RideAtlas.CountPetal / 2 - 190 * fall * fall, 3 + i % 2 * 0.2f);
            m_Petals[i].LocalAngles = V(0, 0, 90 - turn * 180 / MathF.PI + 110 * fall * (sin < 0 ? 1 : -1));
            m_Petals[i].LocalScale = new(1 - fall * fall);
        }
        for (int i = 0; i < Steps; i++) m_Steps[i].LocalScale = new(1 - Smooth(0, 0.25f, (i / (float)Steps - left) * seconds));
    }

    public static void Make(GameScenePause pause)
    {
        Node number = pause.m_CountdownNumber.Node;
        var it = number.Add<CountdownFlower>();
        it.m_Pause = pause;
        it.m_Number = pause.m_CountdownNumber;
        it.m_Petals = [.. Enumerable.Range(0, Petals).Select(i => Ui.Picture(number, "Petal" + i, "CountPetal" + i % 2, atlas: RideAtlas.Path).Node)];
        Ui.Picture(number, "Face", "CountFace", 0, 0, 2, RideAtlas.Path);
        it.m_Ring = PayoffPieces.Round(number, "Ring", "Velmora/Gauge", 2 * RideAtlas.CountRing, 1);
        it.m_Ring.SharedMaterial!.Tint = Ink(Hex(0xFFD85A));
        it.m_Ring.SharedMaterial.Set("_Inner", 0.87f);
        it.m_Steps = [.. Enumerable.Range(0, Steps).Select(i =>
            Ui.Picture(number, "Step" + i, "CountStep", (i - 1) * StepWidth, -158, 1, RideAtlas.Path).Node)];
    }
}
