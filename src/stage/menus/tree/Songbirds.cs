using Vorel.Audio;
using Vorel.Audio.Voiceovers;
using Vorel.Flow;

namespace Velmora.Stage;

/// <summary>Small birds that sit above the horses' windows: they hop, sing, and fly to another place now and then.</summary>
sealed class Songbirds : Component
{
    const float HopTime = 0.28f, HopHeight = 0.1f, SongTime = 0.7f, FlightTime = 1.7f, Beats = 30, Answer = 0.35f;

    [Stored] public List<Node> m_Birds = [];
    [Stored] public List<Vector3> m_Perches = [];
    [Stored] public List<Sound> m_Songs = [];
    Bird[] birds = [];
    float stay;

    struct Bird
    {
        public int Perch;
        public float Hop, Song, Flight;                             // seconds until the next one begins; below 0 it is on
        public Vector3 From;
    }

    public static void Settle(Node tree)
    {
        var it = new Node("Birds", tree).Add<Songbirds>();
        for (int i = 0; i < Herd.All.Length; i++)
        {
            var (path, side) = IntroTree.Branch(i);
            it.m_Perches.Add(Bend(path, 1) + V(0.34f * side, 0.52f, -1));
        }
        it.m_Songs = Sounds.All("Treetop_Bird");
        for (int i = 0; i < SongbirdShapes.Kinds; i++) it.m_Birds.Add(SongbirdShapes.Make(it.Node, i));
    }

    protected override void OnFirstFrame()
    {
        birds = new Bird[m_Birds.Count];
        for (int i = 0; i < birds.Length; i++)
        {
            birds[i] = new() { Perch = (i * 3 + 1) % m_Perches.Count, Hop = Dice.Range(0.5f, 3), Song = 0.6f + 0.9f * i, Flight = Dice.Range(4, 14) };
            m_Birds[i].LocalPosition = m_Perches[birds[i].Perch];
            Look(i, i % 2 == 0);
        }
    }

    void Look(int i, bool isRight) => m_Birds[i].LocalAngles = V(0, isRight ? 24 : 156, 0);

    protected override void OnFrame()
    {
        stay += Time.Delta;
        for (int i = 0; i < birds.Length; i++) Live(i, ref birds[i]);
    }

    void Live(int i, ref Bird it)
    {
        var (node, wings) = (m_Birds[i], m_Birds[i].Children[0]);
        bool isFlying = it.Flight <= 0;
        it.Flight -= Time.Delta;
        if (it.Flight <= 0 && !isFlying) Leave(i, ref it);
        wings.Active = it.Flight <= 0;
        if (it.Flight <= 0)
        {
            float way = Smooth(0, 1, -it.Flight / FlightTime);
            node.LocalPosition = Vector3.Lerp(it.From, m_Perches[it.Perch], way) + V(0, 0.7f, -1) * MathF.Sin(way * MathF.PI);
            wings.LocalScale = V(1, MathF.Sin(Time.Now * Beats), 1);
            if (it.Flight < -FlightTime) it.Flight = Dice.Range(7, 18);
            return;
        }
        it.Hop -= Time.Delta;
        Sing(i, ref it);
        float hop = it.Hop < 0 ? MathF.Sin(MathF.PI * -it.Hop / HopTime) : 0, song = it.Song < 0 ? MathF.Abs(MathF.Sin(-it.Song * 14)) : 0;
        node.LocalPosition = m_Perches[it.Perch] + V(0, HopHeight * MathF.Max(0, hop), 0);
        node.LocalScale = V(1 - 0.05f * song, 1 + 0.1f * song, 1);
        if (it.Hop < -HopTime)
        {
            it.Hop = Dice.Range(1.2f, 4.5f);
            if (Dice.Range(0, 3) == 0) Look(i, node.LocalAngles.Y > 90);
        }
    }

    // While somebody speaks they listen; then they answer one after the other. Whoever stays for long hears them less often.
    void Sing(int i, ref Bird it)
    {
        bool isSinging = it.Song < 0;
        if (!isSinging && VoiceoverManager.Instance.IsPlaying) it.Song = Answer * (i + 1);
        it.Song -= Time.Delta;
        if (it.Song < -SongTime) it.Song = Dice.Range(4f, 11) * MathF.Min(4, 1 + stay / 60);
        if (!isSinging && it.Song < 0 && FlowManager.Current?.CurrentView is TreetopView) AudioManager.Instance.PlaySFX(m_Songs[i % m_Songs.Count]);
    }

    // To a place where nobody sits.
    void Leave(int i, ref Bird it)
    {
        it.From = m_Birds[i].LocalPosition;
        int next = Dice.Range(0, m_Perches.Count);
        while (Array.Exists(birds, other => other.Perch == next)) next = (next + 1) % m_Perches.Count;
        it.Perch = next;
        Look(i, m_Perches[next].X > it.From.X);
    }
}

/// <summary>Their round bodies and their wings, which are only seen in flight.</summary>
sealed class SongbirdShapes : StageModule
{
    const string Body = "Shapes/Treetop/Songbird", Wings = "Shapes/Treetop/SongbirdWings";
    static readonly (int coat, int belly)[] inks = [(0x4AA8F4, 0xFFE6B8), (0xFFC840, 0xFFF4D0), (0xF0607A, 0xFFE4DC), (0x8A7CE8, 0xF4E8FF)];

    public static int Kinds => inks.Length;

    public override void Register(Catalogue c)
    {
        for (int i = 0; i < inks.Length; i++)
        {
            var (coat, belly) = inks[i];
            c.Shape(Body + i, () => MakeBody(Hex(coat), Hex(belly)).ToSceneryMesh());
            c.Shape(Wings + i, () => MakeWings(Hex(coat) * 0.85f).ToSceneryMesh());
        }
    }

    public static Node Make(Node parent, int kind)
    {
        const float size = 1.25f;
        static Node Part(Node home, string shape) => Film.Put(home, shape, Resources.Need<Mesh>(shape), Resources.Need<Material>("Materials/GladePlain"));
        var bird = new Node("Bird", parent);
        Part(bird, Wings + kind).LocalPosition = V(0, 0.24f * size, 0);
        Part(bird, Body + kind).LocalScale = new(size);
        return bird;
    }

    // It looks to the right.
    static Shape MakeBody(Vector3 coat, Vector3 belly)
    {
        var clay = new Clay { Blend = 0.07f, Gloss = 0.1f, Glow = 0.1f, Ink = coat };
        clay.Egg(V(0, 0.17f, 0), V(0.19f, 0.155f, 0.145f), Turn(0, 0, 0.35f)).Ball(V(0.14f, 0.34f, 0), 0.125f).Limb(V(-0.13f, 0.13f, 0), V(-0.36f, 0.10f, 0), 0.06f, 0.035f);
        clay.Patch(V(0.12f, 0.10f, 0), V(0.17f, 0.17f, 0.3f), belly);
        foreach (int side in (int[])[-1, 1]) clay.Patch(V(-0.07f, 0.20f, 0.15f * side), V(0.15f, 0.075f, 0.08f), coat * 0.8f, 0.15f);
        var bird = clay.Build(0.05f, 0.5f, 0.06f);
        bird.Loft([V(0.24f, 0.345f, 0), V(0.30f, 0.335f, 0), V(0.35f, 0.32f, 0)], t => 0.04f * (1.05f - t), _ => Hex(0xFF9A3A), 2, 5);
        foreach (int side in (int[])[-1, 1])
            bird.Dome(V(0.175f, 0.375f, 0.112f * side), V(0.032f * side, 0, 0), V(0, 0.036f, 0), 0.02f, [(1, Hex(0x2E2048), Hex(0x3A2A58))], 7);
        return bird;
    }

    static Shape MakeWings(Vector3 ink)
    {
        var it = new Shape { Glow = 0.1f };
        foreach (int side in (int[])[-1, 1])
            it.Leaf([V(0, 0, 0.1f * side), V(-0.04f, 0.22f, 0.2f * side), V(-0.14f, 0.42f, 0.26f * side)], Vector3.UnitX,
                t => 0.13f * MathF.Sin(0.7f + t * 2.1f), t => Mix(ink, Vector3.One, 0.4f * t), 3, 0.05f);
        return it;
    }
}
