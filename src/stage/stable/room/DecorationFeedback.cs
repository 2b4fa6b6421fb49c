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
    [Stored] public DecorationTransformableController Decoration = null!;
    [Stored] public Node Body = null!, Light = null!;
    [Stored] public VorelSprite Sprite = null!;
    [Stored] public Particles Sparks = null!;
    [Stored] public Sound? Sound, PutDownSound;
    [Stored] public string AsleepSprite = "", AwakeSprite = "";
    [Stored] public float Seconds, Swing, Oscillations, Hops, HopHeight, Squash, AwakeSeconds;
    [Stored] public bool Rolls, Shines;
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
        (it.Decoration, it.Body, it.Sprite) = (decoration, body, sprite);
        it.AsleepSprite = HorseAtlases.DecorationSprite(kind);
        it.AwakeSprite = HorseAtlases.DecorationSprite(kind, motion.AwakeSeconds > 0);
        it.Seconds = motion.Seconds;
        it.Swing = motion.Swing;
        it.Oscillations = motion.Oscillations;
        it.Hops = motion.Hops;
        it.HopHeight = motion.HopHeight;
        it.Squash = motion.Squash;
        it.AwakeSeconds = motion.AwakeSeconds;
        it.Rolls = motion.Rolls;
        it.Shines = motion.Shines;
        if (kind != 3) it.Sound = Sounds.Effect(TouchMotion.Sound(horse, kind));
        it.PutDownSound = Sounds.Effect("UI_Drop");
        var (spark, minColor, maxColor) = TouchMotion.Sparks(horse, kind);
        it.Sparks = Sparkles.Burst(node, "Sparks", spark, minColor, maxColor, 9, 24, 210, 1.1f);
        it.Light = new Node("Light", body) { LocalPosition = V(0, -pivotY - size * 0.1f, 2), LocalScale = default };
        if (motion.Shines) AddGlow(it.Light);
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
        restPosition = Body.LocalPosition;
        RegisterTouch(TouchPriority.Lowest, IsInFront);
        Decoration.RegisterObserver(this);
        if (Decoration.IsEnabled) elapsed = 0;                      // just placed: a box opens, as on the shelf
    }

    // Decorations behind the horse leave the touch to it as well.
    bool IsInFront => Decoration.m_StickerType == DecorationStickerOnStageManager.eStickerType.FRONT;

    public override bool OnTapped(TouchEvent touch)
    {
        if (Decoration.IsEnabled) return false;                     // OnNotify starts it once the decoration is picked up
        Decoration.PlayOneShotSFX();
        Begin();
        return IsInFront;
    }

    public void OnNotify(ISubject subject, object args)
    {
        var position = Decoration.Node.Position;
        if (args is TransformableTouchStates.TouchStart)
        {
            startPosition = position;
            Begin();
        }
        else if (args is TransformableTouchStates.TouchEnd && Vector3.Distance(startPosition, position) > Input.TouchSlop)
            AudioManager.Instance.PlaySFX(PutDownSound);
    }

    void Begin()
    {
        if (Sound != null) AudioManager.Instance.PlaySFX(Sound);
        Sparks.Play();
        elapsed = 0;
    }

    protected override void OnFrame()
    {
        if (elapsed > MathF.Max(Seconds, AwakeSeconds)) return;
        elapsed += Time.Delta;
        if (isAwake != elapsed < AwakeSeconds) Sprite.SwitchSprite((isAwake = !isAwake) ? AwakeSprite : AsleepSprite);
        Pose(Math.Clamp(elapsed / Seconds, 0, 1));
    }

    // t: from 0 to 1; at both ends the decoration is at rest.
    void Pose(float t)
    {
        float damping = (1 - t) * (1 - t), swing = MathF.Sin(t * Oscillations * MathF.Tau),
            squash = Squash * damping * MathF.Sin(t * MathF.Max(Hops, Oscillations) * MathF.Tau);
        float height = HopHeight * MathF.Abs(MathF.Sin(t * Hops * MathF.PI)) * (1 - 0.5f * t);
        Body.LocalPosition = restPosition + V(0, height, 0);
        Body.LocalAngles = V(0, 0, Rolls ? -360 * SmoothStep(0, 1, t) : Swing * damping * swing);
        Body.LocalScale = V(1 - squash, 1 + squash, 1);
        if (Shines) Light.LocalScale = new(460 * MathF.Sqrt(MathF.Sin(t * MathF.PI)) * (0.8f + 0.2f * MathF.Cos(t * 4 * MathF.Tau)));
    }
}
