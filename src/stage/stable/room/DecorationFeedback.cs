using Vorel.Audio;
using Vorel.Patterns.Observer;
using Vorel.Sprites;
using Vorel.TouchInput;
using Vorel.UI.Scrollers.Draggable;

namespace Velmora.Stage;

/// <summary>How a decoration moves when touched. Pivot: the height that stays in place, from bottom (-1) to top (1). Swing: degrees.</summary>
sealed record TouchMotion(float Pivot, float Seconds = 1.2f, float Swing = 0, float Beats = 2, float Hops = 0, float High = 0, float Squash = 0, bool Rolls = false,
    bool Shines = false, float Awake = 0)
{
    static readonly TouchMotion[] kinds =
    [
        new(-0.4f, 0.9f, Squash: 0.12f, Beats: 3), new(1, 2.2f, Swing: 15, Shines: true), new(-1), new(-1, Squash: 0.07f, Beats: 5, Awake: 6),
        new(1, 2.6f, Swing: 14, Beats: 3), new(1, 1.6f, Swing: 6, Awake: 4), new(-1, 1.5f, Swing: 9, Squash: 0.05f), new(-1, 0.7f, Squash: 0.12f, Awake: 5),
    ];

    public static TouchMotion Of(Breed horse, int kind) => kind == 3 ? Home.Of(horse).Friend.Answer : kinds[kind - 1];

    public static string Sound(Breed horse, int kind) => kind switch
    {
        1 => Home.Of(horse).Rug.Sound, 2 => "Decor_Lantern", 4 => "Decor_MusicBox_Start", 5 => Song(horse, kind) + "_Start", 6 => Home.Of(horse).Painting.sound,
        7 => "Decor_Pot", _ => "Menu_Unlock"
    };

    /// <summary>The tune of a music box, or the sound of a wind chime, which depends on its material.</summary>
    public static string Song(Breed horse, int kind) => kind == 4 ? "Decor_MusicBox_" + horse.Asset : Home.Of(horse).Chime.Sound;

    /// <summary>The particles that fly out of it.</summary>
    public static (string spark, int low, int high) Sparks(Breed horse, int kind) => kind == 4 ? ("Music", 0x8A5AD8, 0xFF9AD0) : Home.Of(horse).Sparks;
}

/// <summary>Makes a decoration react to a touch in its own way: it hops, swings, glows, or opens. While decorations are being arranged, picking it up
/// triggers this.</summary>
sealed class DecorationFeedback : TapListener, IObserver
{
    [Stored] public DecorationTransformableController m_Decoration = null!;
    [Stored] public Node m_Body = null!, m_Light = null!;
    [Stored] public VorelSprite m_Picture = null!;
    [Stored] public Particles m_Sparks = null!;
    [Stored] public Sound? m_Sound;
    [Stored] public string m_Asleep = "", m_Awake = "";
    [Stored] public float m_Seconds, m_Swing, m_Beats, m_Hops, m_High, m_Squash, m_AwakeSeconds;
    [Stored] public bool m_Rolls, m_Shines;
    Vector3 home;
    float since = float.MaxValue;
    bool isAwake;

    /// <summary>Creates the sprite of a decoration, with its reaction to touches.</summary>
    public static VorelSprite Make(DecorationTransformableController thing, Breed horse, int kind, float size)
    {
        var answer = TouchMotion.Of(horse, kind);
        float held = answer.Pivot * size / 2;
        var body = new Node("Body", thing.Node) { LocalPosition = V(0, held, 0) };
        var picture = Ui.Sprite(body, "Picture", HorseAtlases.DecorationSprite(kind), 0, -held, atlas: HorseAtlases.AtlasOf(horse));
        var node = new Node("Answer", thing.Node);
        node.Add<BoxCollider>().Size = thing.Node.Get<BoxCollider>()!.Size;
        var it = node.Add<DecorationFeedback>();
        (it.m_Decoration, it.m_Body, it.m_Picture) = (thing, body, picture);
        it.m_Asleep = HorseAtlases.DecorationSprite(kind);
        it.m_Awake = HorseAtlases.DecorationSprite(kind, answer.Awake > 0);
        it.m_Seconds = answer.Seconds;
        it.m_Swing = answer.Swing;
        it.m_Beats = answer.Beats;
        it.m_Hops = answer.Hops;
        it.m_High = answer.High;
        it.m_Squash = answer.Squash;
        it.m_AwakeSeconds = answer.Awake;
        it.m_Rolls = answer.Rolls;
        it.m_Shines = answer.Shines;
        if (kind != 3) it.m_Sound = Sounds.Effect(TouchMotion.Sound(horse, kind));
        var (spark, low, high) = TouchMotion.Sparks(horse, kind);
        it.m_Sparks = Sparkles.Burst(node, "Sparks", spark, low, high, 9, 24, 210, 1.1f);
        it.m_Light = new Node("Light", body) { LocalPosition = V(0, -held - size * 0.1f, 2), LocalScale = default };
        if (answer.Shines) Shine(it.m_Light);
        return picture;
    }

    static void Shine(Node light)
    {
        var glow = light.Add<MeshRenderer>();
        var material = new Material(Shader.Find("sprite")!) { Name = "Light" };
        material.Texture = Resources.Load<Texture>("Textures/Stable/Glow");
        material.Tint = ToColor(Hex(0xFFF2A0));
        (glow.Mesh, glow.SharedMaterial) = (Mesh.Quad, material);
    }

    protected override void OnFirstFrame()
    {
        home = m_Body.LocalPosition;
        RegisterTouch(TouchPriority.Lowest, IsInFront);
        m_Decoration.RegisterObserver(this);
        if (m_Decoration.IsEnabled) since = 0;                      // just placed: a box opens, as on the shelf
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
        if (args is TransformableTouchStates.TouchStart) Begin();
    }

    void Begin()
    {
        if (m_Sound != null) AudioManager.Instance.PlaySFX(m_Sound);
        m_Sparks.Play();
        since = 0;
    }

    protected override void OnFrame()
    {
        if (since > MathF.Max(m_Seconds, m_AwakeSeconds)) return;
        since += Time.Delta;
        if (isAwake != since < m_AwakeSeconds) m_Picture.SwitchSprite((isAwake = !isAwake) ? m_Awake : m_Asleep);
        Pose(Math.Clamp(since / m_Seconds, 0, 1));
    }

    // t: from 0 to 1; at both ends the decoration is at rest.
    void Pose(float t)
    {
        float calm = (1 - t) * (1 - t), beat = MathF.Sin(t * m_Beats * MathF.Tau), give = m_Squash * calm * MathF.Sin(t * MathF.Max(m_Hops, m_Beats) * MathF.Tau);
        float up = m_High * MathF.Abs(MathF.Sin(t * m_Hops * MathF.PI)) * (1 - 0.5f * t);
        m_Body.LocalPosition = home + V(0, up, 0);
        m_Body.LocalAngles = V(0, 0, m_Rolls ? -360 * SmoothStep(0, 1, t) : m_Swing * calm * beat);
        m_Body.LocalScale = V(1 - give, 1 + give, 1);
        if (m_Shines) m_Light.LocalScale = new(460 * MathF.Sqrt(MathF.Sin(t * MathF.PI)) * (0.8f + 0.2f * MathF.Cos(t * 4 * MathF.Tau)));
    }
}
