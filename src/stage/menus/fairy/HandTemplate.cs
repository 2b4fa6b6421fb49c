using SkiaSharp;

namespace Velmora.Stage;

/// <summary>A small white glove that taps, presses and drags.</summary>
sealed class HandTemplate : StageModule
{
    const string Hand = "Shapes/Hand/Glove", Rim = "Shapes/Hand/Rim";
    const float Lean = 24;                                          // degrees, like a hand from the lower right

    public override void Register(AssetRegistry registry)
    {
        registry.AddTexture(Ripples.Ring, 128, 128, canvas =>
        {
            Circle(54, 17, new(0x7A, 0x3A, 0x78, 150));                     // dark outline: a white ring does not show on a white horse
            Circle(54, 9, SKColors.White);
            Circle(42, 4, SKColors.White.WithAlpha(90));

            void Circle(float radius, float width, SKColor color)
            {
                using var line = new SKPaint { IsAntialias = true, IsStroke = true, StrokeWidth = width, Color = color };
                canvas.DrawCircle(64, 64, radius, line);
            }
        });
        registry.AddMesh(Hand, () => Glove().ToMesh());
        registry.AddMesh(Rim, () => Glove(0.03f, Hex(0x7A3A78)).ToMesh());
        registry.AddTemplate(HandHint.HINT_PREFAB_PATH, () =>
        {
            var root = new Node("HandHint");
            var player = root.Add<AnimationPlayer>();
            var arm = new Node("Arm", root);
            root.Add<ScaleIn>().ScaledNode = arm;
            var hand = new Node("Hand", arm);
            var renderer = hand.Add<MeshRenderer>();
            renderer.Mesh = Resources.LoadRequired<Mesh>(Hand);
            var material = renderer.SharedMaterial = new Material(Shader.Find("lit untextured")!);
            hand.LocalScale = V(90, 90, 90);
            var rim = new Node("Rim", hand) { LocalPosition = V(0, 0, 0.4f) }.Add<MeshRenderer>();          // white does not show on a white horse
            rim.Mesh = Resources.LoadRequired<Mesh>(Rim);
            rim.SharedMaterial = material;
            player.Clips = [MakeStillClip("Base", 1), MakeClip("StarAnim", 0.25f, (0, 1), (0.25f, 0.84f)),
                MakeStillClip("StillAnim", 0.84f), MakeClip("FinishAnim", 0.6f, (0, 0.84f), (0.2f, 1), (0.35f, 1), (HandHint.DEFAULT_TIMER_TIME, 0.01f)),
                MakeClip("ClickAnim", 0.7f, (0, 1), (0.2f, 0.80f), (0.4f, 1.04f), (0.7f, 1))];
            var trail = new Node("Trail", root).Add<Particles>();
            trail.InWorldSpace = true;
            trail.EmissionRate = 30;
            trail.Lifetime = 0.6f;
            trail.StartSize = ParticleValue.Between(8, 18);
            trail.StartSpeed = 4;
            trail.PlaysAtStart = false;
            trail.ColorOverLifetime = new((0, ToColor(Hex(0xFFF0B0))), (1, ToColor(Hex(0xFFC8E0), 0)));
            trail.SharedMaterial = Ripples.GlowMaterial("Textures/Sparks/Glint");
            return root;
        });
    }

    static AnimationClip MakeStillClip(string name, float size) => MakeClip(name, 0.1f, (0, size), (0.1f, size));

    static AnimationClip MakeClip(string name, float length, params (float time, float size)[] keys)
    {
        var clip = new AnimationClip(name, length, loops: false);
        clip.Scale("Hand", [.. keys.Select(it => (it.time, new Vector3(90 * it.size)))]);
        clip.Rotate("Hand", [.. keys.Select(it => (it.time, V(0, 0, Lean + (1 - it.size) * -60)))]);
        return clip;
    }

    // A fist with the index finger stretched, next to the thumb; a finger in the middle would be a rude gesture.
    static MeshBuilder Glove(float rim = 0, Vector3? color = null)
    {
        var c = new SdfModel { Blend = 0.02f, Color = color ?? Hex(0xFFFBF2), Gloss = 0.2f };
        c.Ellipsoid(V(0.15f, -0.45f, 0), V(0.23f, 0.22f, 0.11f) + V(rim, rim, 0));
        c.Capsule(V(0, -0.36f, 0), V(0, 0.0f, -0.02f), 0.078f + rim, 0.064f + rim);
        for (int i = 0; i < 3; i++)
            c.Capsule(V(0.13f + i * 0.11f, -0.26f - i * 0.035f, -0.06f), V(0.13f + i * 0.1f, -0.42f - i * 0.02f, -0.13f), 0.06f + rim, 0.054f + rim);
        c.Capsule(V(-0.02f, -0.5f, -0.04f), V(-0.2f, -0.33f, -0.06f), 0.07f + rim, 0.052f + rim);
        c.Color = color ?? Hex(0xF08AB8);
        c.Cylinder(V(0.15f, -0.66f + rim, 0), V(0.15f, -0.76f - rim, 0), 0.15f + rim, 0.17f + rim, 0.03f);
        return c.Build(0.025f, 0.9f, 0.05f);
    }
}

/// <summary>Grows quickly whenever it is shown.</summary>
sealed class ScaleIn : Component
{
    const float Duration = 0.15f;

    [Stored] public Node ScaledNode = null!;
    float progress;

    protected override void OnEnabled() => Show(0);

    protected override void OnLateFrame()
    {
        if (progress < 1) Show(MathF.Min(1, progress + Time.Delta / Duration));
    }

    void Show(float value)
    {
        progress = value;
        ScaledNode.LocalScale = new(MathF.Max(0.01f, value * (2 - value)));
    }
}
