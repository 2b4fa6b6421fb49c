using System.Numerics;
using Engine;
using Vorel.TouchInput;
using Vorel.TouchInput.Components;

namespace Velmora.Tests.Framework.Foundation;

public sealed class TouchTests : IDisposable
{
    readonly Headless game = Headless.Start();
    readonly List<string> log = [];

    public TouchTests()
    {
        // One unit is one pixel, and the origin is the center of the window.
        var camera = new Node("Camera") { Tag = "MainCamera", Position = new(0, 0, -100) }.Add<Camera>();
        camera.IsOrthographic = true;
        camera.Size = 384;
        camera.Near = 0;
        camera.Far = 1000;
        TouchManager.PrewarmInstance();
    }

    public void Dispose() => game.Dispose();

    public sealed class LoggingButton : Component, IButton
    {
        public List<string> Lines = [];
        public bool Accepts = true;
        public ButtonComponent Button = null!;

        public bool OnButtonDown() { Lines.Add(Node.Name + " down"); return Accepts; }
        public void OnButtonUp() => Lines.Add(Node.Name + " up");
        public void OnButtonFire() => Lines.Add(Node.Name + " fire");
        public void OnButtonCancel() => Lines.Add(Node.Name + " cancel");

        protected override void OnCreated() => Button = new ButtonComponent(this);
    }

    LoggingButton MakeButton(string name, float x = 0, float z = 0, TouchPriority priority = TouchPriority.Lowest)
    {
        var node = new Node(name) { Position = new(x, 0, z) };
        node.Add<BoxCollider>().Size = new(100, 100, 1);
        var button = node.Add<LoggingButton>();
        button.Lines = log;
        button.Button.RegisterTouchComponent(priority);
        return button;
    }

    static readonly Vector2 center = new(512, 384);
    void Tap(float x = 0) => game.Tap(center.X + x, center.Y);

    [Fact]
    public void A_button_fires_when_the_finger_lifts_over_it()
    {
        MakeButton("A");
        Tap();
        Tap(200);
        game.Frame(3);
        Assert.Equal(["A down", "A fire"], log);
    }

    [Fact]
    public void A_control_that_disappears_under_a_finger_can_be_touched_again()
    {
        var node = new Node("A");
        node.Add<BoxCollider>().Size = new(100, 100, 1);
        var control = node.Add<TouchHandlerBehaviour>();
        control.TouchStarted += (_, _) => log.Add("start");
        control.TouchEnded += (_, _) => log.Add("end");
        int moves = 0;
        control.TouchMoved += (_, _) =>
        {
            if (moves++ > 0) return;
            control.Enabled = false;
            control.Enabled = true;
        };
        game.Drag(center, center + new Vector2(20, 0), 0.1f);
        game.Frame(2);
        Tap();
        game.Frame(2);
        Assert.Equal("start end", string.Join(" ", log.TakeLast(2)));
    }

    [Fact]
    public void Priority_beats_distance_and_a_refused_touch_goes_to_the_next()
    {
        MakeButton("near", z: 0);
        var urgent = MakeButton("urgent", z: 20, priority: TouchPriority.Interface2);
        MakeButton("far", z: 10);
        Tap();
        urgent.Accepts = false;
        Tap();
        Assert.Equal(["urgent down", "urgent fire", "urgent down", "near down", "near fire"], log);
    }

    [Fact]
    public void Sliding_off_lifts_the_button_and_sliding_back_presses_it()
    {
        MakeButton("A");
        game.Drag(center, center + new Vector2(200, 0), 2 / 60f);
        Assert.Equal(["A down", "A up", "A up", "A cancel"], log);
        log.Clear();
        var button = MakeButton("B", x: -200);
        button.Button.CancelThreshold = 30;
        game.Drag(center - new Vector2(200, 0), center - new Vector2(170, 0), 1 / 60f);
        Assert.Equal(["B down", "B cancel", "B up"], log);
    }

    /// On a slow machine a whole swipe fits into one frame. It must not tap the object on which it started.
    [Theory]
    [InlineData(0)]
    [InlineData(2)]
    public void Sliding_off_and_lifting_in_one_frame_fires_nothing(int framesOfRest)
    {
        MakeButton("A");
        Headless.Finger(0, true, center);
        game.Frame(framesOfRest);
        Headless.MoveFinger(0, center + new Vector2(100, 0));
        Headless.Finger(0, false, center + new Vector2(200, 0));
        game.Frame(3);
        Assert.Equal(["A down", "A up", "A cancel"], log);
    }

    [Fact]
    public void Switching_touches_off_cancels_every_finger()
    {
        var button = MakeButton("A");
        TouchManager.Instance.OnTouchBegan += _ => DisableInNextFrame();
        void DisableInNextFrame() => Vorel.Utilities.DelayCall.ByOneFrame(() => TouchManager.Instance.IsHandlingTouches = false);
        game.Drag(center, center, 5 / 60f);
        Assert.Equal(["A down", "A cancel"], log);
        Assert.Empty(button.Button.TouchHandler.ClaimedTouches);

        TouchManager.Instance.IsHandlingTouches = true;
        log.Clear();
        TouchManager.Instance.AddToAllowableTouches(MakeButton("B", x: 300).Button.TouchHandler);
        Tap();
        Assert.Empty(log);
    }

    /// One animation ends before the other, something enables touches, a screen closes during its animation:
    /// touches never resume too early, and never stay off.
    [Fact]
    public void Touches_are_suspended_until_nothing_requests_it()
    {
        MakeButton("A");
        var touches = TouchManager.Instance;
        LoggingButton one = MakeButton("One", x: 300), other = MakeButton("Other", x: -300);
        bool isShowing = true;
        touches.SuspendWhile(one, () => isShowing);
        touches.SuspendWhile(other, () => true);
        isShowing = false;
        touches.IsHandlingTouches = true;
        Tap();
        Assert.Equal((false, 0), (touches.IsHandlingTouches, log.Count));

        EngineObject.Destroy(other.Node);
        game.Frame();
        Tap();
        Assert.Equal(["A down", "A fire"], log);
    }

    [Fact]
    public void A_page_on_a_canvas_keeps_its_taps_from_the_buttons_behind()
    {
        MakeButton("A");
        var page = new Node("Page").Add<Vorel.UI.Views.VUIView>();
        page.OpenView(null);
        game.Frame();
        Tap();
        Assert.Empty(log);
        Component.Destroy(page.Node);
        game.Frame();
        Tap();
        Assert.Equal(["A down", "A fire"], log);
    }

    [Fact]
    public void A_blocker_shields_what_lies_behind_it()
    {
        MakeButton("A", z: 10);
        var blocker = new Node("Blocker").Add<TouchBlocker>();
        blocker.Node.Add<BoxCollider>().Size = new(500, 500, 1);
        game.Frame();
        Tap();
        Assert.Empty(log);
        EngineObject.Destroy(blocker.Node);
        game.Frame();
        Tap();
        Assert.Equal(["A down", "A fire"], log);
    }

    [Fact]
    public void The_second_handler_of_an_object_does_not_replace_the_first()
    {
        var button = MakeButton("A");
        var second = new BlockingComponent(button);
        second.RegisterTouchComponent();
        second.UnregisterTouchComponent();
        Tap();
        Assert.Equal(["A down", "A fire"], log);
    }

    public sealed class Draggable : Component, ITouchable
    {
        public int Begun, Moved, Ended;
        public bool OnTouchBegan(TouchEvent touch) { Begun++; return true; }
        public void OnTouchEnded(TouchEvent touch) => Ended++;
        public void OnTouchMoved(TouchEvent touch) => Moved++;
    }

    [Fact]
    public void A_dragged_object_follows_along_its_axis()
    {
        var node = new Node("Slide") { Position = new(0, 5, 7) };
        node.Add<BoxCollider>().Size = new(100, 100, 1);
        var slide = node.Add<Draggable>();
        var component = new DraggableComponent(slide) { Axis = DragAxis.XAxis };
        component.RegisterTouchComponent();
        game.Drag(center, center + new Vector2(40, 30), 4 / 60f);
        Assert.True(Vector3.Distance(new(40, 5, 7), node.Position) < 0.01f, $"{node.Position}");
        Assert.Equal((1, 4, 1), (slide.Begun, slide.Moved, slide.Ended));
        Assert.Throws<ArgumentException>(() => new TouchableComponent(MakeButton("A")));
    }

    [Fact]
    public void A_cancelled_touch_ends_once()
    {
        var slide = new Node("Slide").Add<Draggable>();
        var component = new TouchableComponent(slide);
        component.FingerBegin(default);
        component.FingerCancel(default);
        component.FingerEnd(default);
        Assert.Equal(1, slide.Ended);
    }
}
