using Vorel.Audio;
using Vorel.Audio.Voiceovers;
using Vorel.Flow;

namespace Velmora.Stage;

/// <summary>Small birds that sit above the horses' windows: they hop, sing, and fly to another place now and then.</summary>
sealed class Songbirds : Component
{
    const float HopTime = 0.28f, HopHeight = 0.1f, SongTime = 0.7f, FlightTime = 1.7f, BeatSpeed = 30, AnswerDelay = 0.35f;

    [Stored] public List<Node> Birds = [];
    [Stored] public List<Vector3> Perches = [];
    [Stored] public List<Sound> Songs = [];
    Bird[] birds = [];
    float elapsed;

    struct Bird
    {
        public int Perch;
        public float HopTimer, SongTimer, FlightTimer;              // seconds until the next one starts; below 0 it is running
        public Vector3 FlightStart;
    }

    public static void AddTo(Node tree)
    {
        var it = new Node("Birds", tree).Add<Songbirds>();
        for (int i = 0; i < Herd.All.Length; i++)
        {
            var (path, side) = GreatTree.Branch(i);
            it.Perches.Add(CatmullRom(path, 1) + V(0.34f * side, 0.52f, -1));
        }
        it.Songs = Sounds.All("Treetop_Bird");
        for (int i = 0; i < SongbirdMeshes.KindCount; i++) it.Birds.Add(SongbirdMeshes.Make(it.Node, i));
    }

    protected override void OnFirstFrame()
    {
        birds = new Bird[Birds.Count];
        for (int i = 0; i < birds.Length; i++)
        {
            birds[i] = new() { Perch = (i * 3 + 1) % Perches.Count, HopTimer = Rng.Range(0.5f, 3), SongTimer = 0.6f + 0.9f * i, FlightTimer = Rng.Range(4, 14) };
            Birds[i].LocalPosition = Perches[birds[i].Perch];
            SetFacing(i, i % 2 == 0);
        }
    }

    void SetFacing(int i, bool isRight) => Birds[i].LocalAngles = V(0, isRight ? 24 : 156, 0);

    protected override void OnFrame()
    {
        elapsed += Time.Delta;
        for (int i = 0; i < birds.Length; i++) UpdateBird(i, ref birds[i]);
    }

    void UpdateBird(int i, ref Bird it)
    {
        var (node, wings) = (Birds[i], Birds[i].Children[0]);
        bool isFlying = it.FlightTimer <= 0;
        it.FlightTimer -= Time.Delta;
        if (it.FlightTimer <= 0 && !isFlying) FlyAway(i, ref it);
        wings.Active = it.FlightTimer <= 0;
        if (it.FlightTimer <= 0)
        {
            float progress = SmoothStep(0, 1, -it.FlightTimer / FlightTime);
            node.LocalPosition = Vector3.Lerp(it.FlightStart, Perches[it.Perch], progress) + V(0, 0.7f, -1) * MathF.Sin(progress * MathF.PI);
            wings.LocalScale = V(1, MathF.Sin(Time.Now * BeatSpeed), 1);
            if (it.FlightTimer < -FlightTime) it.FlightTimer = Rng.Range(7, 18);
            return;
        }
        it.HopTimer -= Time.Delta;
        Sing(i, ref it);
        float hop = it.HopTimer < 0 ? MathF.Sin(MathF.PI * -it.HopTimer / HopTime) : 0, song = it.SongTimer < 0 ? MathF.Abs(MathF.Sin(-it.SongTimer * 14)) : 0;
        node.LocalPosition = Perches[it.Perch] + V(0, HopHeight * MathF.Max(0, hop), 0);
        node.LocalScale = V(1 - 0.05f * song, 1 + 0.1f * song, 1);
        if (it.HopTimer < -HopTime)
        {
            it.HopTimer = Rng.Range(1.2f, 4.5f);
            if (Rng.Range(0, 3) == 0) SetFacing(i, node.LocalAngles.Y > 90);
        }
    }

    // Birds listen while somebody speaks, then answer one after the other. The longer the player stays, the less they sing.
    void Sing(int i, ref Bird it)
    {
        bool isSinging = it.SongTimer < 0;
        if (!isSinging && VoiceoverManager.Instance.IsPlaying) it.SongTimer = AnswerDelay * (i + 1);
        it.SongTimer -= Time.Delta;
        if (it.SongTimer < -SongTime) it.SongTimer = Rng.Range(4f, 11) * MathF.Min(4, 1 + elapsed / 60);
        if (!isSinging && it.SongTimer < 0 && FlowManager.Current?.CurrentView is TreetopView) AudioManager.Instance.PlaySFX(Songs[i % Songs.Count]);
    }

    // To a perch that is free.
    void FlyAway(int i, ref Bird it)
    {
        it.FlightStart = Birds[i].LocalPosition;
        int next = Rng.Range(0, Perches.Count);
        while (Array.Exists(birds, other => other.Perch == next)) next = (next + 1) % Perches.Count;
        it.Perch = next;
        SetFacing(i, Perches[next].X > it.FlightStart.X);
    }
}

/// <summary>Their round bodies, and their wings, which only show in flight.</summary>
sealed class SongbirdMeshes : StageModule
{
    const string Body = "Shapes/Treetop/Songbird", Wings = "Shapes/Treetop/SongbirdWings";
    static readonly (int coat, int belly)[] colors = [(0x4AA8F4, 0xFFE6B8), (0xFFC840, 0xFFF4D0), (0xF0607A, 0xFFE4DC), (0x8A7CE8, 0xF4E8FF)];

    public static int KindCount => colors.Length;

    public override void Register(AssetRegistry registry)
    {
        for (int i = 0; i < colors.Length; i++)
        {
            var (coat, belly) = colors[i];
            registry.AddMesh(Body + i, () => MakeBody(Hex(coat), Hex(belly)).ToSceneryMesh());
            registry.AddMesh(Wings + i, () => MakeWings(Hex(coat) * 0.85f).ToSceneryMesh());
        }
    }

    public static Node Make(Node parent, int kind)
    {
        const float size = 1.25f;
        static Node Part(Node root, string shape) =>
            VideoScene.AddMesh(root, shape, Resources.LoadRequired<Mesh>(shape), Resources.LoadRequired<Material>("Materials/GladePlain"));
        var bird = new Node("Bird", parent);
        Part(bird, Wings + kind).LocalPosition = V(0, 0.24f * size, 0);
        Part(bird, Body + kind).LocalScale = new(size);
        return bird;
    }

    // Faces right.
    static MeshBuilder MakeBody(Vector3 coat, Vector3 belly)
    {
        var model = new SdfModel { Blend = 0.07f, Gloss = 0.1f, Glow = 0.1f, Color = coat };
        model.Ellipsoid(V(0, 0.17f, 0), V(0.19f, 0.155f, 0.145f), Euler(0, 0, 0.35f)).Sphere(V(0.14f, 0.34f, 0), 0.125f)
            .Capsule(V(-0.13f, 0.13f, 0), V(-0.36f, 0.10f, 0), 0.06f, 0.035f);
        model.Patch(V(0.12f, 0.10f, 0), V(0.17f, 0.17f, 0.3f), belly);
        foreach (int side in (int[])[-1, 1]) model.Patch(V(-0.07f, 0.20f, 0.15f * side), V(0.15f, 0.075f, 0.08f), coat * 0.8f, 0.15f);
        var bird = model.Build(0.05f, 0.5f, 0.06f);
        bird.Loft([V(0.24f, 0.345f, 0), V(0.30f, 0.335f, 0), V(0.35f, 0.32f, 0)], t => 0.04f * (1.05f - t), _ => Hex(0xFF9A3A), 2, 5);
        foreach (int side in (int[])[-1, 1])
            bird.Dome(V(0.175f, 0.375f, 0.112f * side), V(0.032f * side, 0, 0), V(0, 0.036f, 0), 0.02f, [(1, Hex(0x2E2048), Hex(0x3A2A58))], 7);
        return bird;
    }

    static MeshBuilder MakeWings(Vector3 color)
    {
        var it = new MeshBuilder { Glow = 0.1f };
        foreach (int side in (int[])[-1, 1])
            it.Leaf([V(0, 0, 0.1f * side), V(-0.04f, 0.22f, 0.2f * side), V(-0.14f, 0.42f, 0.26f * side)], Vector3.UnitX,
                t => 0.13f * MathF.Sin(0.7f + t * 2.1f), t => Mix(color, Vector3.One, 0.4f * t), 3, 0.05f);
        return it;
    }
}
