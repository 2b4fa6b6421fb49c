using SkiaSharp;

namespace Velmora.Stage;

/// <summary>A small white glove that taps, presses and drags.</summary>
sealed class HandTemplate : StageModule
{
    const string Hand = "Shapes/Hand/Glove", Rim = "Shapes/Hand/Rim";

    public override void Register(Catalogue c)
    {
        c.Picture(Ripples.Ring, 128, 128, canvas =>
        {
            using var line = new SKPaint { IsAntialias = true, IsStroke = true, StrokeWidth = 9, Color = SKColors.White };
            canvas.DrawCircle(64, 64, 54, line);
            using var soft = new SKPaint { IsAntialias = true, IsStroke = true, StrokeWidth = 4, Color = SKColors.White.WithAlpha(90) };
            canvas.DrawCircle(64, 64, 44, soft);
        });
        c.Shape(Hand, () => Glove().ToMesh());
        c.Shape(Rim, () => Glove(0.03f, Hex(0x7A3A78)).ToMesh());
        c.Template(HandHint.HINT_PREFAB_PATH, () =>
        {
            var root = new Node("HandHint");
            var player = root.Add<ClipPlayer>();
            var hand = new Node("Hand", root);
            var renderer = hand.Add<MeshRenderer>();
            renderer.Mesh = Resources.Need<Mesh>(Hand);
            var paint = renderer.SharedMaterial = new Material(Shader.Find("painted")!);
            hand.LocalScale = V(90, 90, 90);
            var rim = new Node("Rim", hand) { LocalPosition = V(0, 0, 0.4f) }.Add<MeshRenderer>();          // white on a white horse is not seen
            rim.Mesh = Resources.Need<Mesh>(Rim);
            rim.SharedMaterial = paint;
            player.Clips = [Still("Base", 1), Move("StarAnim", 0.25f, (0, 1), (0.25f, 0.84f)),
                Still("StillAnim", 0.84f), Move("FinishAnim", 0.25f, (0, 0.84f), (0.25f, 1)),
                Move("ClickAnim", 0.7f, (0, 1), (0.2f, 0.80f), (0.4f, 1.04f), (0.7f, 1))];
            var trail = new Node("Trail", root).Add<Particles>();
            trail.InWorld = true;
            trail.OverTime = 30;
            trail.Lifetime = 0.6f;
            trail.StartSize = Amount.Between(8, 18);
            trail.StartSpeed = 4;
            trail.PlaysAtStart = false;
            trail.ColorOverLife = new((0, Ink(Hex(0xFFF0B0))), (1, Ink(Hex(0xFFC8E0), 0)));
            trail.SharedMaterial = Ripples.Light("Textures/Sparks/Glint");
            return root;
        });
    }

    static Clip Still(string name, float size) => Move(name, 0.1f, (0, size), (0.1f, size));

    static Clip Move(string name, float length, params (float time, float size)[] keys)
    {
        var clip = new Clip(name, length, loops: false);
        clip.Scale("Hand", [.. keys.Select(it => (it.time, new Vector3(90 * it.size)))]);
        clip.Turn("Hand", [.. keys.Select(it => (it.time, V(0, 0, (1 - it.size) * -60)))]);
        return clip;
    }

    static Shape Glove(float rim = 0, Vector3? ink = null)
    {
        var c = new Clay { Blend = 0.05f, Ink = ink ?? Hex(0xFFFBF2), Gloss = 0.2f };
        c.Egg(V(0.05f, -0.42f, 0), V(0.20f, 0.22f, 0.12f) + V(rim, rim, 0));
        c.Limb(V(0, -0.28f, 0), V(0, 0.0f, -0.02f), 0.075f + rim, 0.062f + rim);
        for (int i = 0; i < 3; i++) c.Limb(V(0.09f + i * 0.07f, -0.30f, -0.05f), V(0.09f + i * 0.07f, -0.36f, -0.12f), 0.058f + rim, 0.05f + rim);
        c.Limb(V(-0.10f, -0.42f, -0.04f), V(-0.17f, -0.30f, -0.06f), 0.06f + rim, 0.045f + rim);
        c.Ink = ink ?? Hex(0xF08AB8);
        c.Can(V(0.06f, -0.64f + rim, 0), V(0.06f, -0.74f - rim, 0), 0.14f + rim, 0.16f + rim, 0.03f);
        return c.Build(0.035f, 0.8f, 0.04f);
    }
}
