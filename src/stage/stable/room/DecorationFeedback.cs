using Vorel.Audio;
using Vorel.Patterns.Observer;
using Vorel.Sprites;
using Vorel.TouchInput;
using Vorel.UI.Scrollers.Draggable;

namespace Velmora.Stage;

/// <summary>How a decoration moves when touched. Pivot: the height that stays in place, from bottom (-1) to top (1). Swing: degrees.</summary>
sealed record TouchMotion(float Pivot, float Seconds = 1.2f, float Swing = 0, float Oscillations = 2, float Hops = 0, float HopHeight = 0,
    float Squash = 0, bool Rolls = false,
    bool Shines = false, float AwakeSeconds = 0)
{
    static readonly TouchMotion[] motions =
    [
        new(-0.4f, 0.9f, Squash: 0.12f, Oscillations: 3), new(1, 2.2f, Swing: 15, Shines: true), new(-1), new(-1, Squash: 0.07f, Oscillations: 5, AwakeSeconds: 6),
        new(1, 2.6f, Swing: 14, Oscillations: 3), new(1, 1.6f, Swing: 6, AwakeSeconds: 4), new(-1, 1.5f, Swing: 9, Squash: 0.05f),
        new(-1, 0.7f, Squash: 0.12f, AwakeSeconds: 5),
    ];

    public static TouchMotion Of(Breed horse, int kind) => kind == 3 ? Home.Of(horse).Friend.Motion : motions[kind - 1];

    public static string Sound(Breed horse, int kind) => kind switch
    {
        1 => Home.Of(horse).Rug.Sound, 2 => "Decor_Lantern", 4 => "Decor_MusicBox_Start", 5 => Song(horse, kind) + "_Start", 6 => Home.Of(horse).Painting.sound,
        7 => "Decor_Pot", _ => "Menu_Unlock"
    };

    /// <summary>The tune of a music box, or the sound of a wind chime, which depends on its material.</summary>
    public static string Song(Breed horse, int kind) => kind == 4 ? "Decor_MusicBox_" + horse.Asset : Home.Of(horse).Chime.Sound;

    /// <summary>The particles that fly out of it.</summary>
    public static (string spark, int minColor, int maxColor) Sparks(Breed horse, int kind) => kind == 4 ? ("Music", 0x8A5AD8, 0xFF9AD0) : Home.Of(horse).Sparks;
}

/// <summary>Makes a decoration react to a touch in its own way: it hops, swings, glows, or opens. While decorations are being arranged, picking it up
/// triggers this.</summary>
sealed class DecorationFeedback : TapListener, IObserver
{
    [Stored] public DecorationTransformableController m_Decoration = null!;
    [Stored] public Node m_Body = null!, m_Light = null!;
    [Stored] public VorelSprite m_Sprite = null!;
    [Stored] public Particles m_Sparks = null!;
    [Stored] public Sound? m_Sound, m_PutDownSound;
    [Stored] public string m_AsleepSprite = "", m_AwakeSprite = "";
    [Stored] public float m_Seconds, m_Swing, m_Oscillations, m_Hops, m_HopHeight, m_Squash, m_AwakeSeconds;
    [Stored] public bool m_Rolls, m_Shines;
    Vector3 restPosition, startPosition;                            // of the body, of the decoration when it was picked up
    float elapsed = float.MaxValue;
    bool isAwake;

    /// <summary>Creates the sprite of a decoration, with its reaction to touches.</summary>
    public static VorelSprite Make(DecorationTransformableController decoration, Breed horse, int kind, float size)
    {
        var motion = TouchMotion.Of(horse, kind);
        float pivotY = motion.Pivot * size / 2;
        var body = new Node("Body", decoration.Node) { LocalPosition = V(0, pivotY, 0) };
        var sprite = Ui.Sprite(body, "Picture", HorseAtlases.DecorationSprite(kind), 0, -pivotY, atlas: HorseAtlases.AtlasOf(horse));
        var node = new Node("Answer", decoration.Node);
        node.Add<BoxCollider>().Size = decoration.Node.Get<BoxCollider>()!.Size;
        var it = node.Add<DecorationFeedback>();
        (it.m_Decoration, it.m_Body, it.m_Sprite) = (decoration, body, sprite);
        it.m_AsleepSprite = HorseAtlases.DecorationSprite(kind);
        it.m_AwakeSprite = HorseAtlases.DecorationSprite(kind, motion.AwakeSeconds > 0);
        it.m_Seconds = motion.Seconds;
        it.m_Swing = motion.Swing;
        it.m_Oscillations = motion.Oscillations;
        it.m_Hops = motion.Hops;
        it.m_HopHeight = motion.HopHeight;
        it.m_Squash = motion.Squash;
        it.m_AwakeSeconds = motion.AwakeSeconds;
        it.m_Rolls = motion.Rolls;
        it.m_Shines = motion.Shines;
        if (kind != 3) it.m_Sound = Sounds.Effect(TouchMotion.Sound(horse, kind));
        it.m_PutDownSound = Sounds.Effect("UI_Drop");
        var (spark, minColor, maxColor) = TouchMotion.Sparks(horse, kind);
        it.m_Sparks = Sparkles.Burst(node, "Sparks", spark, minColor, maxColor, 9, 24, 210, 1.1f);
        it.m_Light = new Node("Light", body) { LocalPosition = V(0, -pivotY - size * 0.1f, 2), LocalScale = default };
        if (motion.Shines) AddGlow(it.m_Light);
        return sprite;
    }

    static void AddGlow(Node light)
    {
        var glow = light.Add<MeshRenderer>();
        var material = new Material(Shader.Find("sprite")!) { Name = "Light" };
        material.Texture = Resources.Load<Texture>("Textures/Stable/Glow");
        material.Tint = ToColor(Hex(0xFFF2A0));
        (glow.Mesh, glow.SharedMaterial) = (Mesh.Quad, material);
    }

    protected override void OnFirstFrame()
    {
        restPosition = m_Body.LocalPosition;
        RegisterTouch(TouchPriority.Lowest, IsInFront);
        m_Decoration.RegisterObserver(this);
        if (m_Decoration.IsEnabled) elapsed = 0;                    // just placed: a box opens, as on the shelf
    }

    // Decorations behind the horse leave the touch to it as well.
    bool IsInFront => m_Decoration.m_StickerType == DecorationStickerOnStageManager.eStickerType.FRONT;

    public override bool OnTapped(TouchEvent touch)
    {
        if (m_Decoration.IsEnabled) return false;                   // OnNotify starts it once the decoration is picked up
        m_Decoration.PlayOneShotSFX();
        Begin();
        return IsInFront;
    }

    public void OnNotify(ISubject subject, object args)
    {
        var position = m_Decoration.Node.Position;
        if (args is TransformableTouchStates.TouchStart)
        {
            startPosition = position;
            Begin();
        }
        else if (args is TransformableTouchStates.TouchEnd && Vector3.Distance(startPosition, position) > Input.TouchSlop)
            AudioManager.Instance.PlaySFX(m_PutDownSound);
    }

    void Begin()
    {
        if (m_Sound != null) AudioManager.Instance.PlaySFX(m_Sound);
        m_Sparks.Play();
        elapsed = 0;
    }

    protected override void OnFrame()
    {
        if (elapsed > MathF.Max(m_Seconds, m_AwakeSeconds)) return;
        elapsed += Time.Delta;
        if (isAwake != elapsed < m_AwakeSeconds) m_Sprite.SwitchSprite((isAwake = !isAwake) ? m_AwakeSprite : m_AsleepSprite);
        Pose(Math.Clamp(elapsed / m_Seconds, 0, 1));
    }

    // t: from 0 to 1; at both ends the decoration is at rest.
    void Pose(float t)
    {
        float damping = (1 - t) * (1 - t), swing = MathF.Sin(t * m_Oscillations * MathF.Tau),
            squash = m_Squash * damping * MathF.Sin(t * MathF.Max(m_Hops, m_Oscillations) * MathF.Tau);
        float height = m_HopHeight * MathF.Abs(MathF.Sin(t * m_Hops * MathF.PI)) * (1 - 0.5f * t);
        m_Body.LocalPosition = restPosition + V(0, height, 0);
        m_Body.LocalAngles = V(0, 0, m_Rolls ? -360 * SmoothStep(0, 1, t) : m_Swing * damping * swing);
        m_Body.LocalScale = V(1 - squash, 1 + squash, 1);
        if (m_Shines) m_Light.LocalScale = new(460 * MathF.Sqrt(MathF.Sin(t * MathF.PI)) * (0.8f + 0.2f * MathF.Cos(t * 4 * MathF.Tau)));
    }
}
