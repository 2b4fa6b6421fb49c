using SkiaSharp;
using Vorel.TouchInput;
using Vorel.TouchInput.Components;
using Direction = Velmora.SwipeDetector.eSwipeDirection;

namespace Velmora.Stage;

/// <summary>Shows a swipe: the fairy flies it first while arrows light up behind her, then a hand repeats it. Below it is the matching key or button.
/// Stays beside the horse and what lies ahead of it, and runs in real time because the ride is paused.</summary>
sealed class SwipeHint : Component
{
    public const float SideOffset = 285, HalfLength = 145;              // from the center of the screen; half the length of the swipe
    const float HandDuration = 1.9f, SwipeDelay = 0.3f, SwipeTime = 1.1f, FairyWidth = 130, KeyY = -308;
    const int ArrowCount = 3;

    [Stored] public FTUXHint Hint = null!;
    [Stored] public SegmentFTUXContext Lessons = null!;

    Node? hand, lookTarget;
    ButtonPrompt key = null!;
    AnimationPlayer? handAnimation;
    Particles? trail;
    readonly MeshRenderer[] arrows = new MeshRenderer[ArrowCount];
    readonly float[] arrowAlphas = new float[ArrowCount];
    float elapsed, alpha, handAlpha;
    bool isPressed, wasInFront = true;
    string device = "";
    Direction direction = Direction.RIGHT;

    protected override void OnFrame()
    {
        if (SegmentFTUXContext.IsInFront != wasInFront)
        {
            wasInFront = !wasInFront;
            if (Hint.FairyGuide is { } fairy)
            {
                fairy.EnableBody(wasInFront);
                fairy.ParticlesActive = wasInFront;
            }
        }
        if (Hint.RequestedSwipe is { } requested && wasInFront)
        {
            if (hand == null) Build();
            string currentDevice = Input.IsGamepadInUse ? ButtonPromptTextures.Stick : Input.IsFingerInUse ? ButtonPromptTextures.Button : ButtonPromptTextures.Key;
            if (direction != requested || device != currentDevice)
                key.Face.SharedMaterial!.Texture = Resources.LoadRequired<Texture>(ButtonPromptTextures.PathOf(currentDevice, requested));
            (direction, device) = (requested, currentDevice);
            alpha = MathF.Min(1, alpha + Time.RealDelta * 4);
        }
        else if (alpha > 0) alpha = MathF.Max(0, alpha - Time.RealDelta * 5);
        else return;
        Show();
    }

    void Build()
    {
        hand = Copy(Resources.LoadRequired<Node>(HandHint.HINT_PREFAB_PATH)!, Node);
        handAnimation = hand.Find<AnimationPlayer>(true);
        handAnimation?.IsUnscaled = true;
        trail = hand.Find<Particles>(true);
        // the fairy looks at the player, slightly turned toward where she flies
        lookTarget = new Node("Gaze", Node);
        Hint.m_FairyGuide!.Node.Find<FairyGuideContext>()?.SetLookAt(lookTarget);
        for (int i = 0; i < ArrowCount; i++) arrows[i] = TexturedQuad("Arrow" + i, ButtonPromptTextures.Arrow, 50 + 12 * i);
        var face = TexturedQuad("Key", ButtonPromptTextures.PathOf(ButtonPromptTextures.Key, direction), ButtonPrompt.Size);
        key = face.Node.Add<ButtonPrompt>();
        key.Face = face;
        key.Pressed = () => Lessons.PlayerController.SwipeDetector.NotifyObservers(direction);
        Node.SetLayer(Node.Layer, includeChildren: true);
    }

    MeshRenderer TexturedQuad(string name, string path, float size)
    {
        var it = new Node(name, Node) { LocalScale = V(size, size, 1) }.Add<MeshRenderer>();
        (it.Mesh, it.SharedMaterial) = (Mesh.Quad, new Material(Shader.Find("Vorel Works/Unlit Transparent")!) { Name = name });
        it.SharedMaterial.Texture = Resources.LoadRequired<Texture>(path);
        return it;
    }

    void Show()
    {
        var swipeVector = direction switch { Direction.LEFT => -Vector3.UnitX, Direction.UP => Vector3.UnitY, Direction.DOWN => -Vector3.UnitY, _ => Vector3.UnitX };
        var center = V(direction == Direction.LEFT ? -SideOffset : SideOffset, 0, 0);
        bool isFairyFlying = Hint.IsPlaying;
        ShowArrows(center, swipeVector, isFairyFlying);

        // the hand waits until the fairy is gone
        handAlpha = Math.Clamp(handAlpha + Time.RealDelta * (isFairyFlying ? -6 : 4), 0, 1);
        elapsed = handAlpha == 0 ? 0 : MathF.Min(HandDuration, elapsed + Time.RealDelta);
        float t = SmoothStep(SwipeDelay, SwipeDelay + SwipeTime, elapsed),
            handSize = alpha * handAlpha * SmoothStep(0, 0.2f, elapsed) * SmoothStep(HandDuration, HandDuration - 0.25f, elapsed);
        hand!.LocalPosition = center + swipeVector * (HalfLength * (2 * t - 1)) + V(0, 0, -40);
        hand.LocalScale = new Vector3(MathF.Max(0.001f, handSize * 1.7f));
        trail?.Enabled = alpha > 0;
        lookTarget!.Position = swipeVector * 700 + V(0, 100, -1000);
        bool shouldPress = elapsed > SwipeDelay * 0.5f && elapsed < SwipeDelay + SwipeTime;
        if (shouldPress != isPressed)
        {
            isPressed = shouldPress;
            handAnimation?.Play(shouldPress ? HandHint.ANIM_NAME_TOUCH_START : HandHint.ANIM_NAME_TOUCH_END);
            if (shouldPress) trail?.Play();
            else trail?.Stop();
        }
        key.Show(V(center.X, KeyY, 0), alpha, isDown: elapsed > SwipeDelay && elapsed < SwipeDelay + 0.3f);
    }

    void ShowArrows(Vector3 center, Vector3 swipeVector, bool isFairyFlying)
    {
        float turn = direction switch { Direction.LEFT => 180, Direction.UP => 90, Direction.DOWN => -90, _ => 0 };
        for (int i = 0; i < ArrowCount; i++)
        {
            var position = center + swipeVector * (i * 62 - 125);
            bool isPassed = Hint.FairyGuide is { } fairy && Vector3.Dot(fairy.Node.Position - Node.ToWorld(position), swipeVector) > FairyWidth * 0.75f;
            arrowAlphas[i] = Math.Clamp(arrowAlphas[i] + Time.RealDelta * (isFairyFlying && isPassed ? 7 : isFairyFlying ? -20 : -5), 0, 1);
            arrows[i].Node.LocalPosition = position;
            arrows[i].Node.LocalAngles = V(0, 0, turn);
            arrows[i].SharedMaterial!.Tint = new(1, 1, 1, alpha * arrowAlphas[i]);
            arrows[i].Enabled = alpha * arrowAlphas[i] > 0;
        }
    }
}

/// <summary>The key or button below the swipe. It can be tapped, whichever device it depicts.</summary>
sealed class ButtonPrompt : Component, ITappable
{
    public const float Size = 92;

    public MeshRenderer Face = null!;
    public Action? Pressed;
    TappableComponent? tappable;

    protected override void OnCreated() => Node.Add<BoxCollider>().Size = V(1.4f, 1.4f, 1);

    protected override void OnFirstFrame()
    {
        tappable = new(this);
        tappable.RegisterTouchComponent(TouchPriority.High);
    }

    protected override void OnDestroyed() => tappable?.UnregisterTouchComponent();

    public bool OnTapped(TouchEvent touch)
    {
        if (!Face.Enabled) return false;
        Pressed?.Invoke();
        return true;
    }

    public void Show(Vector3 position, float alpha, bool isDown)
    {
        Node.LocalPosition = position - V(0, isDown ? 7 : 0, 0);
        Face.SharedMaterial!.Tint = new(1, 1, 1, alpha);
        Face.Enabled = alpha > 0;
    }
}

/// <summary>The arrows, keyboard keys, the stick of a gamepad, and touch buttons.</summary>
sealed class ButtonPromptTextures : StageModule
{
    public const string Arrow = "Textures/Lessons/Arrow", Key = "Textures/Lessons/Key", Stick = "Textures/Lessons/Stick", Button = "Textures/Lessons/Button";

    public static string PathOf(string device, Direction direction) => device + direction switch
    {
        Direction.LEFT => "Left", Direction.UP => "Up", Direction.DOWN => "Down", _ => "Right",
    };

    public override void Register(AssetRegistry registry)
    {
        registry.AddTexture(Arrow, 96, 96, canvas =>
        {
            using var path = SKPath.ParseSvgPathData("M24 14 Q16 10 16 20 L16 76 Q16 86 24 82 L78 54 Q86 48 78 42Z");
            using var glow = new SKPaint { IsAntialias = true, Color = Paints.FromRgb(0xFFB52E, 0.55f),
                MaskFilter = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 6) };
            using var fill = Paints.VerticalGradient(10, 86, (0, Paints.FromRgb(0xFFFFF4)), (1, Paints.FromRgb(0xFFE07A)));
            canvas.DrawPath(path, glow);
            using var rim = new SKPaint { IsAntialias = true, Style = SKPaintStyle.Stroke, StrokeWidth = 9, StrokeJoin = SKStrokeJoin.Round,
                Color = Paints.FromRgb(0xC8642A) };
            canvas.DrawPath(path, rim);
            canvas.DrawPath(path, fill);
        });
        foreach (var (direction, turn) in new[] { (Direction.RIGHT, 0), (Direction.DOWN, 90), (Direction.LEFT, 180), (Direction.UP, 270) })
        {
            registry.AddTexture(PathOf(Key, direction), 128, 128, canvas => DrawKeyCap(canvas, turn));
            registry.AddTexture(PathOf(Stick, direction), 128, 128, canvas => DrawStick(canvas, turn));
            registry.AddTexture(PathOf(Button, direction), 128, 128, canvas => DrawTouchButton(canvas, turn));
        }
    }

    static void DrawKeyCap(SKCanvas canvas, float turn)
    {
        using var side = Paints.FillPaint(0xC9A98A);
        using var top = Paints.VerticalGradient(8, 108, (0, Paints.FromRgb(0xFFFFFA)), (1, Paints.FromRgb(0xFFF0D4)));
        using var paint = Paints.FillPaint(Paints.TextColor);
        canvas.DrawRoundRect(8, 14, 112, 108, 22, 22, side);
        canvas.DrawRoundRect(8, 6, 112, 104, 22, 22, top);
        DrawArrow(canvas, turn, paint);
    }

    // Seen from above, pushed in the direction of the arrow.
    static void DrawStick(SKCanvas canvas, float turn)
    {
        using var well = Paints.VerticalGradient(6, 122, (0, Paints.FromRgb(0x4A2A5A)), (1, Paints.FromRgb(0x7A5488)));
        using var rim = Paints.StrokePaint(0xFFF4DC, 5);
        using var cap = Paints.VerticalGradient(20, 108, (0, Paints.FromRgb(0xFFFFFA)), (1, Paints.FromRgb(0xFFE2B8)));
        using var paint = Paints.FillPaint(Paints.TextColor);
        canvas.DrawCircle(64, 64, 58, well);
        canvas.DrawCircle(64, 64, 58, rim);
        var (sin, cos) = MathF.SinCos(turn * MathF.PI / 180);
        canvas.Translate(13 * cos, 13 * sin);
        canvas.DrawCircle(64, 64, 39, cap);
        canvas.Translate(0, 6);
        canvas.Scale(0.8f, 0.8f, 64, 58);
        DrawArrow(canvas, turn, paint);
    }

    static void DrawTouchButton(SKCanvas canvas, float turn)
    {
        using var side = Paints.FillPaint(0xC8642A);
        using var top = Paints.VerticalGradient(6, 114, (0, Paints.FromRgb(0xFFF6D0)), (1, Paints.FromRgb(0xFFCE58)));
        using var rim = Paints.StrokePaint(0xFFFFF4, 6);
        using var paint = Paints.FillPaint(Paints.TextColor);
        canvas.DrawCircle(64, 68, 57, side);
        canvas.DrawCircle(64, 60, 57, top);
        canvas.DrawCircle(64, 60, 52, rim);
        DrawArrow(canvas, turn, paint);
    }

    static void DrawArrow(SKCanvas canvas, float turn, SKPaint paint)
    {
        canvas.RotateDegrees(turn, 64, 58);
        using var arrow = SKPath.ParseSvgPathData("M32 48 L64 48 L64 32 Q66 28 70 31 L98 55 Q101 58 98 61 L70 85 Q66 88 64 84 L64 68 L32 68 Q28 68 28 64 L28 52 Q28 48 32 48Z");
        canvas.DrawPath(arrow, paint);
    }
}
