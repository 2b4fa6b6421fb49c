namespace Velmora.Stage;

/// <summary>Demo scene with one of each engine feature: mesh, text, particles, trail, animation, sound.</summary>
sealed class GalleryScene : StageModule
{
    const string Chime = "Sounds/Gallery/Chime";

    public override void Register(AssetRegistry registry)
    {
        registry.AddSound(Chime, 0.9f, t =>
        {
            float v = (float)(Math.Sin(t * Math.Tau * 660)
                + 0.4 * Math.Sin(t * Math.Tau * 1320)) * 0.2f * MathF.Exp((float)t * -6) * MathF.Min(1, (float)t * 400);
            return (v, v);
        });
        registry.AddScene("EngineGallery", Build);
    }

    static void Build()
    {
        var root = new Node("EngineGallery");
        var eye = new Node("Eye", root);
        eye.Position = new(0, 2.2f, -9);
        eye.LookAt(new(0, 1.3f, 0));
        var camera = eye.Add<Camera>();
        camera.FieldOfView = 42;
        camera.Sky = new(Shader.Find("sky")!);

        AddObject("Ground", MakeSphere(40, 12), new(0.56f, 0.76f, 0.36f), "lit untextured").LocalScale = new(30, 0.3f, 30);
        var ball = AddObject("Ball", MakeSphere(40, 28), new(0.86f, 0.30f, 0.26f), "glossy");
        ball.LocalPosition = new(-2.6f, 1.1f, 0);
        var pear = AddObject("Pear", MakeSphere(32, 20), new(0.98f, 0.78f, 0.3f), "lit");
        (pear.LocalPosition, pear.LocalScale) = (new(2.6f, 1.2f, 0.4f), new(0.8f, 1.2f, 0.8f));

        var title = new Node("Title", root).Add<WorldText>();
        title.Text = "Gallop on, 123!";
        title.IsBold = true;
        title.FontSize = 10;
        title.Alignment = Alignment.Center;
        title.Color = new(1, 0.95f, 0.82f);
        title.Material.Set("_OutlineWidth", 0.08f);
        title.Node.LocalPosition = new(0, 3.6f, 0);
        var label = new Node("Words", root).Add<WorldText>();
        label.Text = "Every <b>guardian</b> knows <color=#C8372F>one</color> way home, łódź, Ξεσκεπάζω, ещё.";
        label.FontSize = 3;
        label.Alignment = Alignment.Top;
        label.IsRichText = true;
        label.WrapWidth = 4.2f;
        label.Color = new(0.24f, 0.13f, 0.28f);
        label.Node.LocalPosition = new(0, 2.9f, 0);

        var sparks = new Node("Sparks", root).Add<Particles>();
        sparks.EmissionShape = Particles.Shape.Cone;
        sparks.Radius = 0.2f;
        sparks.StartSpeed = ParticleValue.Between(2, 3.4f);
        sparks.Lifetime = 1.6f;
        sparks.StartSize = ParticleValue.Between(0.1f, 0.3f);
        sparks.EmissionRate = 60;
        sparks.Gravity = 0.3f;
        sparks.IsPrewarmed = true;
        sparks.StartColorMin = new((0, new(1, 0.55f, 0.2f)));
        sparks.StartColorMax = new((0, new(1, 0.9f, 0.5f)));
        sparks.Fade(0.7f);
        (sparks.Node.LocalPosition, sparks.Node.LocalAngles) = (new(0, 0.2f, -1), new(-90, 0, 0));

        var star = new Node("Star", root);
        star.Add<Trail>().Colors = new((0, new(1, 0.7f, 0.9f)), (1, new(0.5f, 0.3f, 1, 0)));
        star.Add<Wanderer>();
        var bolt = new Node("Bolt", root).Add<LightningBolt>();
        bolt.From = ball;
        bolt.To = pear;
        bolt.Duration = 100;
        var sun = new Node("Sun", root).Add<Flare>();
        sun.Node.Position = new(9, 6, 14);

        // the pear hops and chimes where it lands
        Vector3 restPosition = pear.LocalPosition, restScale = pear.LocalScale;
        var hop = new AnimationClip("Hop", 1.8f, loops: true);
        hop.Move("Pear", (0, restPosition), (0.45f, restPosition + new Vector3(0, 1, 0)), (0.9f, restPosition), (1.8f, restPosition));
        hop.Scale("Pear", (0, restScale), (0.9f, restScale), (1.05f, restScale * new Vector3(1.15f, 0.8f, 1.15f)), (1.3f, restScale), (1.8f, restScale));
        hop.AddEvent(0.9f, nameof(GalleryMover.Land));
        var mover = root.Add<GalleryMover>();
        mover.m_Bolt = bolt;
        mover.m_Player = root.Add<AnimationPlayer>();
        mover.m_SoundSource = root.Add<SoundSource>();
        mover.m_Player.Clips = [hop];
        mover.m_SoundSource.Sound = Resources.LoadRequired<Sound>(Chime);

        Node AddObject(string name, Mesh mesh, Color color, string shader)
        {
            var it = new Node(name, root).Add<MeshRenderer>();
            var material = new Material(Shader.Find(shader)!);
            material.Tint = color;
            (it.Mesh, it.SharedMaterial) = (mesh, material);
            return it.Node;
        }
    }

    static Mesh MakeSphere(int segments, int rings)
    {
        var mesh = new Mesh { Positions = new Vector3[(segments + 1) * (rings + 1)], Indices = new int[segments * rings * 6] };
        int indexCount = 0;
        for (int row = 0; row <= rings; row++)
        for (int column = 0; column <= segments; column++)
        {
            var (sin, cos) = MathF.SinCos(column * MathF.Tau / segments);
            var (y, r) = MathF.SinCos((row / (float)rings - 0.5f) * MathF.PI);
            int a = row * (segments + 1) + column, b = a + segments + 1;
            mesh.Positions[a] = new(cos * r, y, sin * r);
            if (row == rings || column == segments) continue;
            foreach (int i in (ReadOnlySpan<int>)[a, b + 1, a + 1, a, b, b + 1]) mesh.Indices[indexCount++] = i;
        }
        mesh.Normals = [.. mesh.Positions];
        mesh.MarkDirty(MeshAttributes.All);
        return mesh;
    }
}

/// <summary>Flies in loops, so that its trail can be seen.</summary>
sealed class Wanderer : Component
{
    protected override void OnFrame() => Node.LocalPosition =
        new(MathF.Cos(Time.Now * 3) * 2.2f, 1.4f + MathF.Sin(Time.Now * 6) * 0.5f, MathF.Sin(Time.Now * 3) * 1.2f);
}

sealed class GalleryMover : Component
{
    [Stored] public LightningBolt m_Bolt = null!;
    [Stored] public AnimationPlayer m_Player = null!;
    [Stored] public SoundSource m_SoundSource = null!;
    Rect windowRect = new(20, 20, 240, 120);
    bool isSlow;

    protected override void OnFirstFrame()
    {
        m_Bolt.Strike();
        m_Player.Play("Hop");
    }

    public void Land() => m_SoundSource.Play();

    protected override void OnFrame() => DebugGui.Window("Gallery", ref windowRect, () =>
    {
        DebugGui.Label($"Frame {Time.Frame}");
        isSlow = DebugGui.Toggle("Slow", isSlow);
        if (DebugGui.Button("Strike")) m_Bolt.Strike();
        Time.Slow(this, isSlow ? 0.2f : 1);
    });
}
