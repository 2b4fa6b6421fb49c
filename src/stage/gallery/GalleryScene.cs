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

        Thing("Ground", MakeSphere(40, 12), new(0.56f, 0.76f, 0.36f), "lit untextured").LocalScale = new(30, 0.3f, 30);
        var ball = Thing("Ball", MakeSphere(40, 28), new(0.86f, 0.30f, 0.26f), "glossy");
        ball.LocalPosition = new(-2.6f, 1.1f, 0);
        var pear = Thing("Pear", MakeSphere(32, 20), new(0.98f, 0.78f, 0.3f), "lit");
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
        sparks.StartsWarm = true;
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
        Vector3 rest = pear.LocalPosition, plump = pear.LocalScale;
        var hop = new AnimationClip("Hop", 1.8f, loops: true);
        hop.Move("Pear", (0, rest), (0.45f, rest + new Vector3(0, 1, 0)), (0.9f, rest), (1.8f, rest));
        hop.Scale("Pear", (0, plump), (0.9f, plump), (1.05f, plump * new Vector3(1.15f, 0.8f, 1.15f)), (1.3f, plump), (1.8f, plump));
        hop.AddEvent(0.9f, nameof(GalleryMover.Land));
        var mover = root.Add<GalleryMover>();
        mover.m_Bolt = bolt;
        mover.m_Player = root.Add<AnimationPlayer>();
        mover.m_Voice = root.Add<SoundSource>();
        mover.m_Player.Clips = [hop];
        mover.m_Voice.Sound = Resources.LoadRequired<Sound>(Chime);

        Node Thing(string name, Mesh mesh, Color color, string shader)
        {
            var it = new Node(name, root).Add<MeshRenderer>();
            var paint = new Material(Shader.Find(shader)!);
            paint.Tint = color;
            (it.Mesh, it.SharedMaterial) = (mesh, paint);
            return it.Node;
        }
    }

    static Mesh MakeSphere(int around, int up)
    {
        var mesh = new Mesh { Positions = new Vector3[(around + 1) * (up + 1)], Indices = new int[around * up * 6] };
        int corner = 0;
        for (int row = 0; row <= up; row++)
        for (int column = 0; column <= around; column++)
        {
            var (sin, cos) = MathF.SinCos(column * MathF.Tau / around);
            var (y, r) = MathF.SinCos((row / (float)up - 0.5f) * MathF.PI);
            int a = row * (around + 1) + column, b = a + around + 1;
            mesh.Positions[a] = new(cos * r, y, sin * r);
            if (row == up || column == around) continue;
            foreach (int i in (ReadOnlySpan<int>)[a, b + 1, a + 1, a, b, b + 1]) mesh.Indices[corner++] = i;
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
    [Stored] public SoundSource m_Voice = null!;
    Rect windowRect = new(20, 20, 240, 120);
    bool isSlow;

    protected override void OnFirstFrame()
    {
        m_Bolt.Strike();
        m_Player.Play("Hop");
    }

    public void Land() => m_Voice.Play();

    protected override void OnFrame() => DebugGui.Window("Gallery", ref windowRect, () =>
    {
        DebugGui.Label($"Frame {Time.Frame}");
        isSlow = DebugGui.Toggle("Slow", isSlow);
        if (DebugGui.Button("Strike")) m_Bolt.Strike();
        Time.Slow(this, isSlow ? 0.2f : 1);
    });
}
