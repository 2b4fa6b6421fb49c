namespace Velmora.Stage;

/// <summary>Small joys of the screen, in its units: bursts, puffs, and what falls out of a brush.</summary>
static class Sparkles
{
    public static Particles Burst(Node parent, string name, string spark, int low, int high, int count, float size, float speed, float life = 0.9f)
    {
        var it = new Node(name, parent) { LocalPosition = V(0, 0, -12) }.Add<Particles>();
        it.PlaysAtStart = false;
        it.Loops = false;
        it.Duration = 0.2f;
        it.InWorld = true;
        it.OverTime = 0;
        it.Most = count * 2;
        it.From = Particles.Shape.Sphere;
        it.Radius = size;
        it.StartSpeed = Amount.Between(speed * 0.35f, speed);
        it.Lifetime = Amount.Between(life * 0.5f, life);
        it.StartSize = Amount.Between(size * 0.6f, size * 1.3f);
        it.StartAngle = Amount.Between(0, 360);
        it.Spin = Amount.Between(-120, 120);
        it.Bursts = [(0, count, count + count / 3)];
        it.Tint(low, high);
        it.Fade(0.6f);
        it.SizeOverLife = new((0, 0.4f), (0.25f, 1), (1, 0.2f));
        it.SharedMaterial = BrushTrails.Paint(spark);
        return it;
    }

    /// <summary>A soft cloud out of which a thing appears.</summary>
    public static Particles Cloud(Node parent, string name, float size)
    {
        var it = Burst(parent, name, "Puff", 0xFFFFFF, 0xFFE8F4, 12, size, size * 1.6f, 0.6f);
        it.Radius = size * 0.4f;
        it.SizeOverLife = new((0, 0.5f), (1, 1.5f));
        it.ColorOverLife = new((0, new(1, 1, 1, 0.9f)), (1, new(1, 1, 1, 0)));
        return it;
    }

    /// <summary>Runs while it is played.</summary>
    public static Particles Stream(Node node, string spark, int low, int high, float size, float perSecond, float fall = 60, bool glows = false)
    {
        var it = node.Add<Particles>();
        it.PlaysAtStart = false;
        it.InWorld = true;
        it.OverTime = perSecond;
        it.Most = (int)(perSecond * 1.6f);
        it.From = Particles.Shape.Sphere;
        it.Radius = 46;
        it.StartSpeed = Amount.Between(14, 90);
        it.Lifetime = Amount.Between(0.5f, 1.3f);
        it.StartSize = Amount.Between(size * 0.5f, size * 1.2f);
        (it.StartAngle, it.Spin) = fall < 0 ? (Amount.Between(-25, 25), 0) : (Amount.Between(0, 360), Amount.Between(-90, 90));          // what rises stays upright
        it.Velocity = V(0, -fall, 0);
        it.Tint(low, high);
        it.Fade(0.6f);
        it.SizeOverLife = new((0, 0.3f), (0.2f, 1), (1, 0.4f));
        it.SharedMaterial = BrushTrails.Paint(spark, glows);
        return it;
    }
}

/// <summary>What each brush leaves while it rubs, and what it bursts into when it is taken.</summary>
sealed class BrushSparks : StageModule
{
    public override void Register(Catalogue c)
    {
        foreach (var it in BrushTrails.Looks)
        {
            string brush = it.Brush == "Default" ? "" : it.Brush == CharacterBrushTrail.COLOURED_TRAIL_ID ? BrushGameController.COLOR_RAMP_PARTICLE_PREFIX
                : it.Brush.ToUpperInvariant();
            float size = it.Size * 125;
            c.Template(string.Format(BrushGameController.BRUSH_FOLLOW_PARTICLE_SYSTEM_PATH, brush), () =>
            {
                var root = new Node(brush + "Follow");
                Paint(Sparkles.Stream(new Node("Stream", root), it.Spark, it.Low, it.High, size, 26, it.Fall * 900), brush);
                Ui.Finish(root);
                return root;
            });
            if (brush.Length > 0) c.Template(string.Format(BrushGameController.REVEAL_PARTICLE_SYSTEM_PATH, brush), () =>
            {
                var root = new Node(brush + "Reveal");
                Paint(Sparkles.Burst(root, "Burst", it.Spark, it.Low, it.High, 16, size * 1.2f, 260), brush);
                Ui.Finish(root);
                return root;
            });
        }
        foreach (var (brush, dark, light) in BrushTrails.Ramps)
            BrushTrails.Ramp(c, string.Format(BrushGameController.COLOR_RAMP_PATH, brush.ToUpperInvariant()), dark, light);
    }

    static void Paint(Particles it, string brush)
    {
        if (brush != BrushGameController.COLOR_RAMP_PARTICLE_PREFIX) return;
        it.SharedMaterial = new Material(Shader.Find("Vorel Works/Color Ramp Alpha")!);
        it.SharedMaterial.Picture = Resources.Need<Texture>("Textures/Sparks/Twinkle");
    }
}
