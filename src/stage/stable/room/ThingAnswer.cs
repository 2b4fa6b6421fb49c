using Vorel.Audio;
using Vorel.Patterns.Observer;
using Vorel.Sprites;
using Vorel.TouchInput;
using Vorel.UI.Scrollers.Draggable;

namespace Velmora.Stage;

/// <summary>How a thing of the room moves when it is touched. Held: where it stands firm, from the lowest (-1) to the highest point (1).</summary>
sealed record Answer(float Held, float Seconds = 1.2f, float Swing = 0, float Beats = 2, float Hops = 0, float High = 0, float Give = 0, bool Rolls = false,
    bool Shines = false, float Awake = 0)
{
    static readonly Answer[] kinds =
    [
        new(-0.4f, 0.9f, Give: 0.12f, Beats: 3), new(1, 2.2f, Swing: 15, Shines: true), new(-1), new(-1, Give: 0.07f, Beats: 5, Awake: 6),
        new(1, 2.6f, Swing: 14, Beats: 3), new(1, 1.6f, Swing: 6, Awake: 4), new(-1, 1.5f, Swing: 9, Give: 0.05f), new(-1, 0.7f, Give: 0.12f, Awake: 5),
    ];

    public static Answer Of(Breed horse, int kind) => kind == 3 ? Home.Of(horse).Friend.Answer : kinds[kind - 1];

    public static string Sound(Breed horse, int kind) => kind switch
    {
        1 => Home.Of(horse).Rug.Sound, 2 => "Decor_Lantern", 4 => "Decor_MusicBox_Start", 5 => Song(horse, kind) + "_Start", 6 => Home.Of(horse).Painting.sound,
        7 => "Decor_Pot", _ => "Menu_Unlock"
    };

    /// <summary>What a music box plays and a wind chime is made of.</summary>
    public static string Song(Breed horse, int kind) => kind == 4 ? "Decor_MusicBox_" + horse.Asset : Home.Of(horse).Chime.Sound;

    /// <summary>What flies out of it.</summary>
    public static (string spark, int low, int high) Sparks(Breed horse, int kind) => kind == 4 ? ("Music", 0x8A5AD8, 0xFF9AD0) : Home.Of(horse).Sparks;
}

/// <summary>A thing of the room answers a finger in its own way: it hops, swings, shines, opens. While things are put about it answers whoever takes
/// it.</summary>
sealed class ThingAnswer : Tapped, IObserver
{
    [Stored] public DecorationTransformableController m_Thing = null!;
    [Stored] public Node m_Body = null!, m_Light = null!;
    [Stored] public VorelSprite m_Picture = null!;
    [Stored] public Particles m_Sparks = null!;
    [Stored] public Sound? m_Sound;
    [Stored] public string m_Asleep = "", m_Awake = "";
    [Stored] public float m_Seconds, m_Swing, m_Beats, m_Hops, m_High, m_Give, m_AwakeSeconds;
    [Stored] public bool m_Rolls, m_Shines;
    Vector3 home;
    float since = float.MaxValue;
    bool isAwake;

    /// <summary>The picture of a thing, ready to answer.</summary>
    public static VorelSprite Make(DecorationTransformableController thing, Breed horse, int kind, float size)
    {
        var answer = Answer.Of(horse, kind);
        float held = answer.Held * size / 2;
        var body = new Node("Body", thing.Node) { LocalPosition = V(0, held, 0) };
        var picture = Ui.Picture(body, "Picture", HorseThings.DecorationPicture(kind), 0, -held, atlas: HorseThings.AtlasOf(horse));
        var node = new Node("Answer", thing.Node);
        node.Add<BoxCollider>().Size = thing.Node.Get<BoxCollider>()!.Size;
        var it = node.Add<ThingAnswer>();
        (it.m_Thing, it.m_Body, it.m_Picture) = (thing, body, picture);
        it.m_Asleep = HorseThings.DecorationPicture(kind);
        it.m_Awake = HorseThings.DecorationPicture(kind, answer.Awake > 0);
        it.m_Seconds = answer.Seconds;
        it.m_Swing = answer.Swing;
        it.m_Beats = answer.Beats;
        it.m_Hops = answer.Hops;
        it.m_High = answer.High;
        it.m_Give = answer.Give;
        it.m_AwakeSeconds = answer.Awake;
        it.m_Rolls = answer.Rolls;
        it.m_Shines = answer.Shines;
        if (kind != 3) it.m_Sound = Sounds.Of(Answer.Sound(horse, kind));
        var (spark, low, high) = Answer.Sparks(horse, kind);
        it.m_Sparks = Sparkles.Burst(node, "Sparks", spark, low, high, 9, 24, 210, 1.1f);
        it.m_Light = new Node("Light", body) { LocalPosition = V(0, -held - size * 0.1f, 2), LocalScale = default };
        if (answer.Shines) Shine(it.m_Light);
        return picture;
    }

    static void Shine(Node light)
    {
        var glow = light.Add<MeshRenderer>();
        var material = new Material(Shader.Find("sprite")!) { Name = "Light" };
        material.Picture = Resources.Load<Texture>("Textures/Stable/Glow");
        material.Tint = Ink(Hex(0xFFF2A0));
        (glow.Mesh, glow.SharedMaterial) = (Mesh.Quad, material);
    }

    protected override void OnFirstFrame()
    {
        home = m_Body.LocalPosition;
        Listen(TouchPriority.Lowest, IsInFront);
        m_Thing.RegisterObserver(this);
        if (m_Thing.IsEnabled) since = 0;                           // just brought: a box opens, as on the shelf
    }

    // What stands behind the horse leaves the finger to it, too.
    bool IsInFront => m_Thing.m_StickerType == DecorationStickerOnStageManager.eStickerType.FRONT;

    public override bool OnTapped(TouchEvent touch)
    {
        if (m_Thing.IsEnabled) return false;                        // then it is taken, and tells
        m_Thing.PlayOneShotSFX();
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

    // t: from 0 to 1; at both ends it stands as it stood.
    void Pose(float t)
    {
        float calm = (1 - t) * (1 - t), beat = MathF.Sin(t * m_Beats * MathF.Tau), give = m_Give * calm * MathF.Sin(t * MathF.Max(m_Hops, m_Beats) * MathF.Tau);
        float up = m_High * MathF.Abs(MathF.Sin(t * m_Hops * MathF.PI)) * (1 - 0.5f * t);
        m_Body.LocalPosition = home + V(0, up, 0);
        m_Body.LocalAngles = V(0, 0, m_Rolls ? -360 * Smooth(0, 1, t) : m_Swing * calm * beat);
        m_Body.LocalScale = V(1 - give, 1 + give, 1);
        if (m_Shines) m_Light.LocalScale = new(460 * MathF.Sqrt(MathF.Sin(t * MathF.PI)) * (0.8f + 0.2f * MathF.Cos(t * 4 * MathF.Tau)));
    }
}
