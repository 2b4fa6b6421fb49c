namespace Velmora.Stage;

/// <summary>Shows what the engine draws, one thing of each kind: meshes, words, particles, trails, movement, sound.</summary>
sealed class GalleryScene : StageModule
{
    const string Chime = "Sounds/Gallery/Chime";

    public override void Register(Catalogue c)
    {
        c.Sound(Chime, 0.9f, t =>
        {
            float v = (float)(Math.Sin(t * Math.Tau * 660)
                + 0.4 * Math.Sin(t * Math.Tau * 1320)) * 0.2f * MathF.Exp((float)t * -6) * MathF.Min(1, (float)t * 400);
            return (v, v);
        });
        c.Scene("EngineGallery", Build);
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

        Thing("Ground", Ball(40, 12), new(0.56f, 0.76f, 0.36f), "painted").LocalScale = new(30, 0.3f, 30);
        var ball = Thing("Ball", Ball(40, 28), new(0.86f, 0.30f, 0.26f), "glossy");
        ball.LocalPosition = new(-2.6f, 1.1f, 0);
        var pear = Thing("Pear", Ball(32, 20), new(0.98f, 0.78f, 0.3f), "lit");
        (pear.LocalPosition, pear.LocalScale) = (new(2.6f, 1.2f, 0.4f), new(0.8f, 1.2f, 0.8f));

        var title = new Node("Title", root).Add<WorldText>();
        title.Text = "Gallop on, 123!";
        title.IsBold = true;
        title.FontSize = 10;
        title.Anchor = Anchor.Middle;
        title.Color = new(1, 0.95f, 0.82f);
        title.Material.Set("_OutlineWidth", 0.08f);
        title.Node.LocalPosition = new(0, 3.6f, 0);
        var words = new Node("Words", root).Add<WorldText>();
        words.Text = "Every <b>guardian</b> knows <color=#C8372F>one</color> way home, łódź, Ξεσκεπάζω, ещё.";
        words.FontSize = 3;
        words.Anchor = Anchor.Top;
        words.HasTags = true;
        words.WrapWidth = 4.2f;
        words.Color = new(0.24f, 0.13f, 0.28f);
        words.Node.LocalPosition = new(0, 2.9f, 0);

        var sparks = new Node("Sparks", root).Add<Particles>();
        sparks.From = Particles.Shape.Cone;
        sparks.Radius = 0.2f;
        sparks.StartSpeed = Amount.Between(2, 3.4f);
        sparks.Lifetime = 1.6f;
        sparks.StartSize = Amount.Between(0.1f, 0.3f);
        sparks.OverTime = 60;
        sparks.Gravity = 0.3f;
        sparks.StartsWarm = true;
        sparks.ColorLow = new((0, new(1, 0.55f, 0.2f)));
        sparks.ColorHigh = new((0, new(1, 0.9f, 0.5f)));
        sparks.Fade(0.7f);
        (sparks.Node.LocalPosition, sparks.Node.LocalAngles) = (new(0, 0.2f, -1), new(-90, 0, 0));

        var star = new Node("Star", root);
        star.Add<Trail>().Colors = new((0, new(1, 0.7f, 0.9f)), (1, new(0.5f, 0.3f, 1, 0)));
        star.Add<Wanderer>();
        var bolt = new Node("Bolt", root).Add<Bolt>();
        bolt.From = ball;
        bolt.To = pear;
        bolt.Duration = 100;
        var sun = new Node("Sun", root).Add<Flare>();
        sun.Node.Position = new(9, 6, 14);

        // the pear hops and chimes where it lands
        Vector3 rest = pear.LocalPosition, plump = pear.LocalScale;
        var hop = new Clip("Hop", 1.8f, loops: true);
        hop.Move("Pear", (0, rest), (0.45f, rest + new Vector3(0, 1, 0)), (0.9f, rest), (1.8f, rest));
        hop.Scale("Pear", (0, plump), (0.9f, plump), (1.05f, plump * new Vector3(1.15f, 0.8f, 1.15f)), (1.3f, plump), (1.8f, plump));
        hop.Event(0.9f, nameof(GalleryMover.Land));
        var mover = root.Add<GalleryMover>();
        mover.m_Bolt = bolt;
        mover.m_Player = root.Add<ClipPlayer>();
        mover.m_Voice = root.Add<Source>();
        mover.m_Player.Clips = [hop];
        mover.m_Voice.Sound = Resources.Need<Sound>(Chime);

        Node Thing(string name, Mesh mesh, Color color, string shader)
        {
            var it = new Node(name, root).Add<MeshRenderer>();
            var paint = new Material(Shader.Find(shader)!);
            paint.Tint = color;
            (it.Mesh, it.SharedMaterial) = (mesh, paint);
            return it.Node;
        }
    }

    static Mesh Ball(int around, int up)
    {
        var mesh = new Mesh { Points = new Vector3[(around + 1) * (up + 1)], Triangles = new int[around * up * 6] };
        int corner = 0;
        for (int row = 0; row <= up; row++)
        for (int column = 0; column <= around; column++)
        {
            var (sin, cos) = MathF.SinCos(column * MathF.Tau / around);
            var (y, r) = MathF.SinCos((row / (float)up - 0.5f) * MathF.PI);
            int a = row * (around + 1) + column, b = a + around + 1;
            mesh.Points[a] = new(cos * r, y, sin * r);
            if (row == up || column == around) continue;
            foreach (int i in (ReadOnlySpan<int>)[a, b + 1, a + 1, a, b, b + 1]) mesh.Triangles[corner++] = i;
        }
        mesh.Normals = [.. mesh.Points];
        mesh.Changed(MeshPart.All);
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
    [Stored] public Bolt m_Bolt = null!;
    [Stored] public ClipPlayer m_Player = null!;
    [Stored] public Source m_Voice = null!;
    Area place = new(20, 20, 240, 120);
    bool isSlow;

    protected override void OnFirstFrame()
    {
        m_Bolt.Strike();
        m_Player.Play("Hop");
    }

    public void Land() => m_Voice.Play();

    protected override void OnFrame() => DebugGui.Window("Gallery", ref place, () =>
    {
        DebugGui.Label($"Frame {Time.Frame}");
        isSlow = DebugGui.Toggle("Slow", isSlow);
        if (DebugGui.Button("Strike")) m_Bolt.Strike();
        Time.Slow(this, isSlow ? 0.2f : 1);
    });
}
