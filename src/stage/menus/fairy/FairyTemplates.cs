using Vorel.Patterns.States;

namespace Velmora.Stage;

/// <summary>The fairy guide, and the state machine that leads her.</summary>
sealed class FairyTemplates : StageModule
{
    const string Model = "Prefabs/FairyGuide/FairyGuide", Body = "Shapes/Fairy/Body", StateMachinePath = "Animations/Fairy", Spark = "Textures/Sparks/Glint";

    public override void Register(AssetRegistry registry)
    {
        registry.AddMesh(Body, () =>
        {
            // she glows by herself, so that her face is never in shadow
            var mesh = FairyBody.Make().ForEach((ref Vertex vertex) => vertex.Glow = MathF.Max(vertex.Glow, 0.42f)).ToMesh(isSkinned: true);
            mesh.InverseBindPoses = [.. FairyBody.RestPose.Select(it => Matrix4x4.CreateTranslation(-it.position))];
            return mesh;
        });
        registry.AddAsset(StateMachinePath, FairyClips.MakeStateMachine);
        registry.AddTemplate(Model, MakeModel);
        registry.AddTemplate(FairyGuideBehaviour.FAIRY_CONTEXT_PATH, MakeContext);
    }

    static Node MakeModel()
    {
        var root = new Node("FairyGuide");
        var fairy = root.Add<FairyGuide>();
        var hover = root.Add<Hover>();
        hover.m_RevertToInitialPositionOnStop = false;
        hover.m_HorizontalFloatDistance = 0.03f;
        hover.m_HorizontalFloatSpeed = 1.3f;
        hover.m_VerticalFloatDistance = 0.05f;
        hover.m_VerticalFloatSpeed = 2.1f;
        hover.m_RevertToInitialPositionOnStop = false;            // she stays where she was put when she points
        var scaledNode = new Node("Grows", root);
        var body = fairy.m_Body = new Node("Body", scaledNode);
        body.Add<Animator>().StateMachine = Resources.LoadRequired<StateMachine>(StateMachinePath);
        var bones = new Node[FairyBody.Count];
        for (int i = 0; i < bones.Length; i++)
        {
            var (parent, position) = FairyBody.RestPose[i];
            bones[i] = new Node(FairyBody.BoneNames[i], parent < 0 ? body : bones[parent]) { Position = position };
        }
        var skin = new Node("Skin", body).Add<SkinRenderer>();
        skin.Mesh = Resources.LoadRequired<Mesh>(Body);
        skin.Bones = bones;
        skin.RootBone = bones[0];
        skin.SharedMaterial = new Material(Shader.Find("horse")!);

        var lipSync = body.Add<FairyLipSync>();
        (lipSync.Mouth, lipSync.Head) = (bones[FairyBody.Mouth], bones[FairyBody.Head]);

        var fade = body.Add<FairyOpacity>();
        fade.Skin = skin;
        fade.ScaledNode = scaledNode;

        fairy.m_Tail = new Node("TailTip", bones[^1]) { Position = FairyBody.TailTip };
        fairy.m_ParticleDefaultParent = fairy.m_Tail;
        MakeTrail(fairy.m_Tail);
        fairy.m_Brush = MakeBrush(bones[FairyBody.HandRight]);
        var ripple = root.Add<FairyGuideTouchHint>().m_Ripple = Ripples.Make(new Node("Ripple", root), 2.4f, 0.45f);
        ripple.InWorldSpace = true;                                 // its size is set directly when she is resized, not by her node
        var glow = new Node("Glow", root) { LocalPosition = V(0, 0, 0.2f), LocalScale = V(1.5f, 1.5f, 1) };
        var halo = glow.Add<MeshRenderer>();
        fade.Halo = halo;
        (halo.Mesh, halo.SharedMaterial) = (Mesh.Quad, Ripples.GlowMaterial("Textures/Sparks/Puff"));
        halo.SharedMaterial.Tint = ToColor(Hex(0xFFE9A8));
        var pulse = fade.HaloPulse = glow.Add<Pulse>();
        pulse.m_PlayOnAwake = true;
        pulse.m_MaxScale = 1.1f;
        pulse.m_Speed = 2;
        glow.Add<FairyGuideGlow>();
        return root;
    }

    // Golden dust from the bud at the tail's end.
    static void MakeTrail(Node parent)
    {
        var trail = new Node("Trail", parent).Add<Particles>();
        trail.InWorldSpace = true;
        trail.EmissionRate = 26;
        trail.Lifetime = ParticleValue.Between(0.5f, 1.1f);
        trail.StartSize = ParticleValue.Between(0.05f, 0.13f);
        trail.StartSpeed = 0.05f;
        trail.EmissionShape = Particles.Shape.Sphere;
        trail.Radius = 0.07f;
        trail.Gravity = 0.02f;
        trail.MaxParticles = 60;
        trail.Tint(0xFFE27A, 0xFFB8E0);
        trail.Fade(0.6f);
        trail.SharedMaterial = Ripples.GlowMaterial(Spark);
        trail.PlaysAtStart = false;
    }

    static Node MakeBrush(Node hand)
    {
        var brush = new Node("Brush", hand) { Position = V(0.21f, -0.10f, -0.12f) };
        var wood = new MeshBuilder { Gloss = 0.4f }.Box(default, V(0.055f, 0.018f, 0.03f), Hex(0x9A5A3A));
        for (int i = 0; i < 12; i++) wood.Box(V(-0.044f + i % 6 * 0.0176f, -0.03f, i < 6 ? -0.012f : 0.012f), V(0.004f, 0.016f, 0.004f), Hex(0xFFE8C8));
        var renderer = brush.Add<MeshRenderer>();
        (renderer.Mesh, renderer.SharedMaterial) = (wood.ToMesh(), new Material(Shader.Find("lit untextured")!));
        return brush;
    }

    static Node MakeContext()
    {
        var root = new Node("FairyGuideContext");
        var context = root.Add<FairyGuideContext>();
        context.States = [Add<FairyGuideFollowPathState>("FOLLOW_PATH_STATE"), Add<FairyGuideTapMeState>("TAP_ME_STATE"),
            Add<FairyGuideIdleState>("IDLE_STATE"),
            Add<FairyGuideGigglingState>("GIGGLING_STATE"), Add<FairyGuideLookAtState>("LOOK_AT_STATE"),
            Add<FairyGuideFlyingLookAtState>("FLYING_LOOK_AT_STATE"),
            Add<FairyGuideWheelState>("WHEEL_STATE"), Add<FairyGuideBrushState>("BRUSH_STATE")];
        return root;

        State Add<T>(string id) where T : FairyGuideState, new()
        {
            var state = root.Add<T>();
            state.m_FairyGuideStateId = id;
            return state;
        }
    }
}

/// <summary>Rings that run outward.</summary>
static class Ripples
{
    public const string Ring = "Textures/Menus/Ring";

    public static Material GlowMaterial(string texturePath) => MakeMaterial("glow", texturePath);

    static Material MakeMaterial(string shader, string texturePath)
    {
        var material = new Material(Shader.Find(shader)!);
        material.Texture = Resources.LoadRequired<Texture>(texturePath);
        return material;
    }

    public static Particles Make(Node node, float size, float lifetime, float duration = 1.2f)
    {
        var rings = node.Add<Particles>();
        rings.Loops = false;
        rings.Duration = duration;
        rings.PlaysAtStart = false;
        rings.EmissionRate = 0;
        rings.Lifetime = lifetime;
        rings.StartSize = size;
        rings.EmissionShape = Particles.Shape.Point;
        rings.StartSpeed = 0;
        rings.MaxParticles = 4;
        rings.Bursts = [(0, 1, 1), (0.28f, 1, 1)];
        rings.SizeOverLifetime = new((0, 0.15f), (1, 1));
        rings.ColorOverLifetime = new((0, ToColor(Hex(0xFFF6C8))), (0.55f, ToColor(Hex(0xFFEAA8))), (1, ToColor(Hex(0xFFD878), 0)));
        rings.SharedMaterial = MakeMaterial("sprite", Ring);
        return rings;
    }
}
