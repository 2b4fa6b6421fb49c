using Vorel.Curves;

namespace Velmora.Stage;

/// <summary>Celebrations at the great tree: lights run along a full branch, leaves ride on the wind,
/// and when every flower is open the camera pulls back and petals burst in the sky.</summary>
static class TreetopCelebration
{
    const float FinaleTime = 9;
    static readonly Vector3 nearPosition = V(0, 1.75f, -14.6f), farPosition = V(0, 1.95f, -17.2f);

    public static void Prepare(TreetopView view, TreetopController tree, Node parent, Camera camera)
    {
        view.m_FairyOut = Sounds.Effect("Treetop_Grows");
        view.m_Clap = Sounds.Effect("Fairy_Clap");
        (view.m_BranchPayoffJingle, view.m_GameCompleteJingle) = (Sounds.Music("VlM_Jingle_Branch"), Sounds.Music("VlM_Jingle_GameComplete"));
        view.m_FinalPayoffParticles = [.. Fireworks(parent), PetalShower(parent)];

        var zoom = view.m_PayoffZoomController = new Node("DrawBack", parent).Add<ZoomParallaxController>();
        var cameraZoom = zoom.Node.Add<ZoomParallaxInfo>();
        cameraZoom.m_Target = camera.Node;
        cameraZoom.m_StartPosition = nearPosition;
        cameraZoom.m_EndPosition = farPosition;
        cameraZoom.m_Time = 4;
        zoom.m_ZoomInfos = [cameraZoom];

        tree.m_Camera = camera;
        (tree.m_FlowerStart, tree.m_FlowerStartScale) = (V(0, 1.85f, -9.6f), 3.2f);
        (tree.m_FlowerFlightSFX, tree.m_FlowerLandingSFX) = (Sounds.Effect("Fairy_Swoosh"), Sounds.Effect("Treetop_Flower"));
        tree.m_FlowerLandingParticles = ParticleBursts.Make(new Node("FlowerLands", parent), 0xFFB8E0, 40, 0.9f);

        var lights = tree.m_VFXController.m_BranchCompleteVFX = new Node("FullBranch", parent).Add<BranchCompleteVFXController>();
        for (int i = 0; i < Herd.All.Length; i++)
        {
            var horse = Herd.All[i];
            var (path, _) = GreatTree.Branch(i);
            Vector3 rise = V(0, 0.25f, -0.6f);
            var branch = tree.m_HideableBranchTranforms[i];         // so that the lights keep to it, whatever size the tree has
            var trailPath = MakePath(branch, "Lights", path[1] + rise, path[2] + rise + V(0, 0.3f, 0), path[3] + rise - V(0, 0.3f, 0), path[^1] + rise);
            lights.m_BranchFXs.Add(new()
            {
                m_CharacterId = horse.Id,
                TrailFXs = [WithPetals(LightTrail(lights.Node, Mix(horse.MarkColor, Vector3.One, 0.35f), 1.3f, 0, trailPath), horse.MarkColor),
                LightTrail(lights.Node, Hex(0xFFE9A0), 1.3f, 0.4f, trailPath)],
            });
        }
        for (int i = 0; i < 3; i++)
        {
            float y = 0.4f + i * 1.7f;
            // a sweeping arc: a straight line would look like a wire across the tree
            var trailPath = MakePath(parent, "Wind" + i, V(-11, y + 5.2f, -3), V(-4, y - 2.8f, -4), V(4, y - 2.8f, -4), V(11, y + 5.2f, -3));
            var wind = LightTrail(parent, Hex(0xFFFFFF), 2.6f, i * 0.4f, trailPath);
            wind.m_Loop = false;
            wind.m_TrailRenderer.Width = 0.05f;
            tree.m_WindTrails.Add(wind);
        }
    }

    static BezierPath MakePath(Node parent, string name, params Vector3[] points)
    {
        var it = new Node(name, parent).Add<BezierPath>();
        it.Points = [.. points];
        return it;
    }

    // A point of light that sheds sparks.
    static TrailFX LightTrail(Node parent, Vector3 color, float duration, float delay, BezierPath path)
    {
        var it = new Node("Streak", parent).Add<TrailFX>();
        it.m_Speed = duration;
        it.m_StartDelay = delay;
        it.m_AfterCompleteDelay = 0.5f;
        it.m_Paths = [path];
        var head = new Node("Head", it.Node) { LocalPosition = V(0, -60, 0) };
        var trail = it.m_TrailRenderer = head.Add<Trail>();
        trail.Lifetime = 0.6f;
        trail.Width = 0.14f;
        trail.SharedMaterial = Ripples.GlowMaterial("Textures/Sparks/Puff");
        trail.Colors = new((0, new(1, 1, 0.9f, 0.9f)), (0.4f, ToColor(color, 0.8f)), (1, ToColor(color, 0)));
        var sparks = it.m_Particles = new Node("Sparks", head).Add<Particles>();
        sparks.PlaysAtStart = false;
        sparks.InWorldSpace = true;
        sparks.EmissionRate = 34;
        sparks.Lifetime = ParticleValue.Between(0.5f, 1);
        sparks.StartSize = ParticleValue.Between(0.08f, 0.2f);
        sparks.EmissionShape = Particles.Shape.Sphere;
        sparks.Radius = 0.08f;
        sparks.StartSpeed = 0.4f;
        sparks.Gravity = 0.05f;
        sparks.MaxParticles = 60;
        sparks.Tint(color, Hex(0xFFF6D0));
        sparks.Fade(0.5f);
        sparks.SharedMaterial = Ripples.GlowMaterial("Textures/Sparks/Star");
        return it;
    }

    // For a full branch: petals in the horse's color instead of sparks.
    static TrailFX WithPetals(TrailFX it, Vector3 color)
    {
        it.m_TrailRenderer.Width = 0.4f;
        var petals = it.m_Particles!;
        petals.EmissionRate = 90;
        petals.Lifetime = ParticleValue.Between(1, 2);
        petals.StartSize = ParticleValue.Between(0.22f, 0.42f);
        petals.MaxParticles = 200;
        petals.Radius = 0.25f;
        petals.StartSpeed = ParticleValue.Between(0.4f, 1.3f);
        petals.StartAngle = ParticleValue.Between(0, 360);
        petals.Spin = ParticleValue.Between(-120, 120);
        petals.Tint(color, Mix(color, Vector3.One, 0.5f));
        petals.SharedMaterial = PetalTexture.Material("Petals");
        return it;
    }

    // Round bursts in front of the crown, in the colors of the guardians, and all at once before the narrator speaks.
    static List<Particles> Fireworks(Node parent)
    {
        (float x, float y, float first, int horse)[] places =
            [(-4.6f, 4.6f, 0.3f, 6), (4.8f, 4.9f, 1.1f, 9), (-5.6f, 1.6f, 2.0f, 7), (5.7f, 1.9f, 2.7f, 4), (0.2f, 4.6f, 3.5f, 5)];
        List<Particles> all = [];
        foreach (var (x, y, first, horse) in places)
        {
            List<float> times = [FinaleTime + all.Count * 0.14f];
            for (float t = first; t < FinaleTime - 1; t += 2.6f) times.Insert(times.Count - 1, t);
            all.Add(Firework.Make(new("Firework", parent) { LocalPosition = V(x, y, -2.5f) }, Herd.All[horse].MarkColor, 1, [.. times]));
        }
        return all;
    }

    // From the finale until the player leaves, petals rain in the color of one guardian after another.
    static Particles PetalShower(Node parent)
    {
        var it = TreetopDecorations.FallingPetals(parent, 0xFFFFFF, 0xFFFFFF);
        it.PlaysAtStart = it.IsPrewarmed = false;
        it.Node.LocalPosition = V(0, 7.5f, -3);
        it.StartDelay = FinaleTime;
        it.Duration = Herd.All.Length * 0.7f;
        it.EmissionRate = 26;
        it.MaxParticles = 240;
        it.StartSize = ParticleValue.Between(0.2f, 0.4f);
        it.Velocity = V(-0.25f, -1.1f, 0);
        it.StartColorMin = new([.. Herd.All.Select((horse, i) => (i / (Herd.All.Length - 1f), ToColor(horse.MarkColor)))]);
        it.StartColorMax = new([.. Herd.All.Select((horse, i) => (i / (Herd.All.Length - 1f), ToColor(Mix(horse.MarkColor, Vector3.One, 0.5f))))]);
        return it;
    }
}

/// <summary>Widens the view in narrow windows, so that everything from side to side is visible.</summary>
sealed class FitWidthCamera : Component
{
    [Stored] public float HalfWidth, Distance, FieldOfView;
    float lastAspect;

    protected override void OnFrame()
    {
        var camera = Node.Get<Camera>()!;
        float aspect = camera.Aspect;
        if (aspect == lastAspect) return;
        lastAspect = aspect;
        camera.FieldOfView = MathF.Max(FieldOfView, 2 * MathF.Atan(HalfWidth / (Distance * aspect)) * 180 / MathF.PI);
    }
}
