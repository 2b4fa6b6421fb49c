using SkiaSharp;
using Vorel.TouchInput;
using Vorel.TouchInput.Components;
using Direction = Velmora.SwipeDetector.eSwipeDirection;

namespace Velmora.Stage;

/// <summary>A swipe is asked for: first the fairy flies it, arrows light up behind her, then a hand shows the same way. Below it is the key or button that does it, too.
/// All of it keeps beside the horse and what lies before it, and moves in real time: the ride is paused.</summary>
sealed class SwipeSign : Component
{
    public const float Aside = 285, Reach = 145;                        // from the middle of the picture; half the way
    const float Period = 1.9f, Press = 0.3f, Way = 1.1f, FairyWidth = 130, KeyHeight = -308;
    const int Arrows = 3;

    [Stored] public FTUXHint m_Hint = null!;
    [Stored] public SegmentFTUXContext m_Lessons = null!;

    Node? hand, gaze;
    LessonKey key = null!;
    ClipPlayer? fingers;
    Particles? tail;
    readonly MeshRenderer[] arrows = new MeshRenderer[Arrows];
    readonly float[] lit = new float[Arrows];
    float clock, alpha, handed;
    bool isPressed, wasInFront = true;
    string tool = "";
    Direction asked = Direction.RIGHT;

    protected override void OnFrame()
    {
        if (SegmentFTUXContext.IsInFront != wasInFront)
        {
            wasInFront = !wasInFront;
            if (m_Hint.FairyGuide is { } fairy)
            {
                fairy.EnableBody(wasInFront);
                fairy.ParticlesActive = wasInFront;
            }
        }
        if (m_Hint.Asked is { } wanted && wasInFront)
        {
            if (hand == null) Build();
            string used = Input.IsPadInUse ? SwipePictures.Stick : Input.IsFingerInUse ? SwipePictures.Button : SwipePictures.Key;
            if (asked != wanted || tool != used) key.Face.SharedMaterial!.Picture = Resources.Need<Texture>(SwipePictures.Of(used, wanted));
            (asked, tool) = (wanted, used);
            alpha = MathF.Min(1, alpha + Time.RealDelta * 4);
        }
        else if (alpha > 0) alpha = MathF.Max(0, alpha - Time.RealDelta * 5);
        else return;
        Show();
    }

    void Build()
    {
        hand = Copy(Resources.Need<Node>(HandHint.HINT_PREFAB_PATH)!, Node);
        fingers = hand.Find<ClipPlayer>(true);
        fingers?.IsUnscaled = true;
        tail = hand.Find<Particles>(true);
        // the fairy looks at the child, a little toward where she flies
        gaze = new Node("Gaze", Node);
        m_Hint.m_FairyGuide!.Node.Find<FairyGuideContext>()?.SetLookAt(gaze);
        for (int i = 0; i < Arrows; i++) arrows[i] = Picture("Arrow" + i, SwipePictures.Arrow, 50 + 12 * i);
        var face = Picture("Key", SwipePictures.Of(SwipePictures.Key, asked), LessonKey.Size);
        key = face.Node.Add<LessonKey>();
        key.Face = face;
        key.Pressed = () => m_Lessons.PlayerController.SwipeDetector.NotifyObservers(asked);
        Node.SetLayer(Node.Layer, below: true);
    }

    MeshRenderer Picture(string name, string path, float size)
    {
        var it = new Node(name, Node) { LocalScale = V(size, size, 1) }.Add<MeshRenderer>();
        (it.Mesh, it.SharedMaterial) = (Mesh.Quad, new Material(Shader.Find("Vorel Works/Unlit Transparent")!) { Name = name });
        it.SharedMaterial.Picture = Resources.Need<Texture>(path);
        return it;
    }

    void Show()
    {
        var way = asked switch { Direction.LEFT => -Vector3.UnitX, Direction.UP => Vector3.UnitY, Direction.DOWN => -Vector3.UnitY, _ => Vector3.UnitX };
        var middle = V(asked == Direction.LEFT ? -Aside : Aside, 0, 0);
        bool isFlown = m_Hint.IsPlaying;
        ShowArrows(middle, way, isFlown);

        // the hand waits until the fairy is gone
        handed = Math.Clamp(handed + Time.RealDelta * (isFlown ? -6 : 4), 0, 1);
        clock = handed == 0 ? 0 : MathF.Min(Period, clock + Time.RealDelta);
        float t = Smooth(Press, Press + Way, clock), there = alpha * handed * Smooth(0, 0.2f, clock) * Smooth(Period, Period - 0.25f, clock);
        hand!.LocalPosition = middle + way * (Reach * (2 * t - 1)) + V(0, 0, -40);
        hand.LocalScale = new Vector3(MathF.Max(0.001f, there * 1.7f));
        tail?.Enabled = alpha > 0;
        gaze!.Position = way * 700 + V(0, 100, -1000);
        bool press = clock > Press * 0.5f && clock < Press + Way;
        if (press != isPressed)
        {
            isPressed = press;
            fingers?.Play(press ? HandHint.ANIM_NAME_TOUCH_START : HandHint.ANIM_NAME_TOUCH_END);
            if (press) tail?.Play();
            else tail?.Stop();
        }
        key.Show(V(middle.X, KeyHeight, 0), alpha, isDown: clock > Press && clock < Press + 0.3f);
    }

    void ShowArrows(Vector3 middle, Vector3 way, bool isFlown)
    {
        float turn = asked switch { Direction.LEFT => 180, Direction.UP => 90, Direction.DOWN => -90, _ => 0 };
        for (int i = 0; i < Arrows; i++)
        {
            var place = middle + way * (i * 62 - 125);
            bool isPassed = m_Hint.FairyGuide is { } fairy && Vector3.Dot(fairy.Node.Position - Node.ToWorld(place), way) > FairyWidth * 0.75f;
            lit[i] = Math.Clamp(lit[i] + Time.RealDelta * (isFlown && isPassed ? 7 : isFlown ? -20 : -5), 0, 1);
            arrows[i].Node.LocalPosition = place;
            arrows[i].Node.LocalAngles = V(0, 0, turn);
            arrows[i].SharedMaterial!.Tint = new(1, 1, 1, alpha * lit[i]);
            arrows[i].Enabled = alpha * lit[i] > 0;
        }
    }
}

/// <summary>What the lesson shows besides the swipe. A finger may press it, whatever it looks like.</summary>
sealed class LessonKey : Component, ITappable
{
    public const float Size = 92;

    public MeshRenderer Face = null!;
    public Action? Pressed;
    TappableComponent? touches;

    protected override void OnCreated() => Node.Add<BoxCollider>().Size = V(1.4f, 1.4f, 1);

    protected override void OnFirstFrame()
    {
        touches = new(this);
        touches.RegisterTouchComponent(TouchPriority.High);
    }

    protected override void OnDestroyed() => touches?.UnregisterTouchComponent();

    public bool OnTapped(TouchEvent touch)
    {
        if (!Face.Enabled) return false;
        Pressed?.Invoke();
        return true;
    }

    public void Show(Vector3 place, float alpha, bool isDown)
    {
        Node.LocalPosition = place - V(0, isDown ? 7 : 0, 0);
        Face.SharedMaterial!.Tint = new(1, 1, 1, alpha);
        Face.Enabled = alpha > 0;
    }
}

/// <summary>The arrows, the keys of a keyboard, the stick of a gamepad, and buttons for those who play with their fingers.</summary>
sealed class SwipePictures : StageModule
{
    public const string Arrow = "Textures/Lessons/Arrow", Key = "Textures/Lessons/Key", Stick = "Textures/Lessons/Stick", Button = "Textures/Lessons/Button";

    public static string Of(string tool, Direction way) => tool + way switch
    {
        Direction.LEFT => "Left", Direction.UP => "Up", Direction.DOWN => "Down", _ => "Right",
    };

    public override void Register(Catalogue c)
    {
        c.Picture(Arrow, 96, 96, canvas =>
        {
            using var shape = SKPath.ParseSvgPathData("M24 14 Q16 10 16 20 L16 76 Q16 86 24 82 L78 54 Q86 48 78 42Z");
            using var glow = new SKPaint { IsAntialias = true, Color = Brush.Ink(0xFFB52E, 0.55f),
                MaskFilter = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 6) };
            using var face = Brush.Down(10, 86, (0, Brush.Ink(0xFFFFF4)), (1, Brush.Ink(0xFFE07A)));
            canvas.DrawPath(shape, glow);
            using var rim = new SKPaint { IsAntialias = true, Style = SKPaintStyle.Stroke, StrokeWidth = 9, StrokeJoin = SKStrokeJoin.Round,
                Color = Brush.Ink(0xC8642A) };
            canvas.DrawPath(shape, rim);
            canvas.DrawPath(shape, face);
        });
        foreach (var (way, turn) in new[] { (Direction.RIGHT, 0), (Direction.DOWN, 90), (Direction.LEFT, 180), (Direction.UP, 270) })
        {
            c.Picture(Of(Key, way), 128, 128, canvas => Cap(canvas, turn));
            c.Picture(Of(Stick, way), 128, 128, canvas => Well(canvas, turn));
            c.Picture(Of(Button, way), 128, 128, canvas => Round(canvas, turn));
        }
    }

    static void Cap(SKCanvas canvas, float turn)
    {
        using var side = Brush.Plain(0xC9A98A);
        using var top = Brush.Down(8, 108, (0, Brush.Ink(0xFFFFFA)), (1, Brush.Ink(0xFFF0D4)));
        using var ink = Brush.Plain(Brush.Letters);
        canvas.DrawRoundRect(8, 14, 112, 108, 22, 22, side);
        canvas.DrawRoundRect(8, 6, 112, 104, 22, 22, top);
        Point(canvas, turn, ink);
    }

    // Seen from above, pushed to where the arrow points.
    static void Well(SKCanvas canvas, float turn)
    {
        using var well = Brush.Down(6, 122, (0, Brush.Ink(0x4A2A5A)), (1, Brush.Ink(0x7A5488)));
        using var rim = Brush.Line(0xFFF4DC, 5);
        using var cap = Brush.Down(20, 108, (0, Brush.Ink(0xFFFFFA)), (1, Brush.Ink(0xFFE2B8)));
        using var ink = Brush.Plain(Brush.Letters);
        canvas.DrawCircle(64, 64, 58, well);
        canvas.DrawCircle(64, 64, 58, rim);
        var (sin, cos) = MathF.SinCos(turn * MathF.PI / 180);
        canvas.Translate(13 * cos, 13 * sin);
        canvas.DrawCircle(64, 64, 39, cap);
        canvas.Translate(0, 6);
        canvas.Scale(0.8f, 0.8f, 64, 58);
        Point(canvas, turn, ink);
    }

    static void Round(SKCanvas canvas, float turn)
    {
        using var side = Brush.Plain(0xC8642A);
        using var top = Brush.Down(6, 114, (0, Brush.Ink(0xFFF6D0)), (1, Brush.Ink(0xFFCE58)));
        using var rim = Brush.Line(0xFFFFF4, 6);
        using var ink = Brush.Plain(Brush.Letters);
        canvas.DrawCircle(64, 68, 57, side);
        canvas.DrawCircle(64, 60, 57, top);
        canvas.DrawCircle(64, 60, 52, rim);
        Point(canvas, turn, ink);
    }

    static void Point(SKCanvas canvas, float turn, SKPaint ink)
    {
        canvas.RotateDegrees(turn, 64, 58);
        using var arrow = SKPath.ParseSvgPathData("M32 48 L64 48 L64 32 Q66 28 70 31 L98 55 Q101 58 98 61 L70 85 Q66 88 64 84 L64 68 L32 68 Q28 68 28 64 L28 52 Q28 48 32 48Z");
        canvas.DrawPath(arrow, ink);
    }
}
