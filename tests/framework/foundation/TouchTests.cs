using System.Numerics;
using Engine;
using Vorel.TouchInput;
using Vorel.TouchInput.Components;

namespace Velmora.Tests.Framework.Foundation;

public sealed class TouchTests : IDisposable
{
    readonly Headless game = Headless.Start();
    readonly List<string> diary = [];

    public TouchTests()
    {
        // One unit of the plane is one pixel; the window's middle is the origin.
        var camera = new Node("Camera") { Tag = "MainCamera", Position = new(0, 0, -100) }.Add<Camera>();
        camera.IsFlat = true;
        camera.Size = 384;
        camera.Near = 0;
        camera.Far = 1000;
        TouchManager.PrewarmInstance();
    }

    public void Dispose() => game.Dispose();

    public sealed class Key : Component, IButton
    {
        public List<string> Diary = [];
        public bool Accepts = true;
        public ButtonComponent Button = null!;

        public bool OnButtonDown() { Diary.Add(Node.Name + " down"); return Accepts; }
        public void OnButtonUp() => Diary.Add(Node.Name + " up");
        public void OnButtonFire() => Diary.Add(Node.Name + " fire");
        public void OnButtonCancel() => Diary.Add(Node.Name + " cancel");

        protected override void OnCreated() => Button = new ButtonComponent(this);
    }

    Key MakeKey(string name, float x = 0, float z = 0, TouchPriority priority = TouchPriority.Lowest)
    {
        var node = new Node(name) { Position = new(x, 0, z) };
        node.Add<BoxCollider>().Size = new(100, 100, 1);
        var key = node.Add<Key>();
        key.Diary = diary;
        key.Button.RegisterTouchComponent(priority);
        return key;
    }

    static readonly Vector2 middle = new(512, 384);
    void Tap(float x = 0) => game.Tap(middle.X + x, middle.Y);

    [Fact]
    public void A_button_fires_when_the_finger_lifts_over_it()
    {
        MakeKey("A");
        Tap();
        Tap(200);
        game.Frame(3);
        Assert.Equal(["A down", "A fire"], diary);
    }

    [Fact]
    public void A_control_that_goes_away_under_a_finger_can_be_touched_again()
    {
        var node = new Node("A");
        node.Add<BoxCollider>().Size = new(100, 100, 1);
        var control = node.Add<TouchHandlerBehaviour>();
        control.TouchStarted += (_, _) => diary.Add("start");
        control.TouchEnded += (_, _) => diary.Add("end");
        int moves = 0;
        control.TouchMoved += (_, _) =>
        {
            if (moves++ > 0) return;
            control.Enabled = false;
            control.Enabled = true;
        };
        game.Drag(middle, middle + new Vector2(20, 0), 0.1f);
        game.Frame(2);
        Tap();
        game.Frame(2);
        Assert.Equal("start end", string.Join(" ", diary.TakeLast(2)));
    }

    [Fact]
    public void Priority_goes_before_nearness_and_a_refusal_passes_the_finger_on()
    {
        MakeKey("near", z: 0);
        var urgent = MakeKey("urgent", z: 20, priority: TouchPriority.Interface2);
        MakeKey("far", z: 10);
        Tap();
        urgent.Accepts = false;
        Tap();
        Assert.Equal(["urgent down", "urgent fire", "urgent down", "near down", "near fire"], diary);
    }

    [Fact]
    public void Sliding_off_lifts_the_button_and_sliding_back_presses_it()
    {
        MakeKey("A");
        game.Drag(middle, middle + new Vector2(200, 0), 2 / 60f);
        Assert.Equal(["A down", "A up", "A up", "A cancel"], diary);
        diary.Clear();
        var key = MakeKey("B", x: -200);
        key.Button.CancelThreshold = 30;
        game.Drag(middle - new Vector2(200, 0), middle - new Vector2(170, 0), 1 / 60f);
        Assert.Equal(["B down", "B cancel", "B up"], diary);
    }

    /// On a slow machine a whole swipe fits into one frame: it is no tap on what it began at.
    [Theory]
    [InlineData(0)]
    [InlineData(2)]
    public void Sliding_off_and_lifting_in_one_frame_fires_nothing(int framesOfRest)
    {
        MakeKey("A");
        Headless.Finger(0, true, middle);
        game.Frame(framesOfRest);
        Headless.Move(0, middle + new Vector2(100, 0));
        Headless.Finger(0, false, middle + new Vector2(200, 0));
        game.Frame(3);
        Assert.Equal(["A down", "A up", "A cancel"], diary);
    }

    [Fact]
    public void Switching_touches_off_cancels_every_finger()
    {
        var key = MakeKey("A");
        TouchManager.Instance.OnTouchBegan += _ => DelayOff();
        void DelayOff() => Vorel.Utilities.DelayCall.ByOneFrame(() => TouchManager.Instance.IsHandlingTouches = false);
        game.Drag(middle, middle, 5 / 60f);
        Assert.Equal(["A down", "A cancel"], diary);
        Assert.Empty(key.Button.TouchHandler.ClaimedTouches);

        TouchManager.Instance.IsHandlingTouches = true;
        diary.Clear();
        TouchManager.Instance.AddToAllowableTouches(MakeKey("B", x: 300).Button.TouchHandler);
        Tap();
        Assert.Empty(diary);
    }

    /// One show ends before the other, somebody switches on, a screen goes in the middle of its own: nothing wakes too early or stays deaf.
    [Fact]
    public void Touches_rest_until_nobody_needs_that_any_more()
    {
        MakeKey("A");
        var touches = TouchManager.Instance;
        Key one = MakeKey("One", x: 300), other = MakeKey("Other", x: -300);
        bool isShowing = true;
        touches.RestWhile(one, () => isShowing);
        touches.RestWhile(other, () => true);
        isShowing = false;
        touches.IsHandlingTouches = true;
        Tap();
        Assert.Equal((false, 0), (touches.IsHandlingTouches, diary.Count));

        EngineObject.Destroy(other.Node);
        game.Frame();
        Tap();
        Assert.Equal(["A down", "A fire"], diary);
    }

    [Fact]
    public void A_page_on_a_canvas_keeps_its_taps_from_the_buttons_behind()
    {
        MakeKey("A");
        var page = new Node("Page").Add<Vorel.UI.Views.VUIView>();
        page.OpenView(null);
        game.Frame();
        Tap();
        Assert.Empty(diary);
        Component.Destroy(page.Node);
        game.Frame();
        Tap();
        Assert.Equal(["A down", "A fire"], diary);
    }

    [Fact]
    public void A_blocker_hides_what_lies_behind()
    {
        MakeKey("A", z: 10);
        var blocker = new Node("Blocker").Add<TouchBlocker>();
        blocker.Node.Add<BoxCollider>().Size = new(500, 500, 1);
        game.Frame();
        Tap();
        Assert.Empty(diary);
        EngineObject.Destroy(blocker.Node);
        game.Frame();
        Tap();
        Assert.Equal(["A down", "A fire"], diary);
    }

    [Fact]
    public void The_second_handler_of_an_object_does_not_push_out_the_first()
    {
        var key = MakeKey("A");
        var second = new BlockingComponent(key);
        second.RegisterTouchComponent();
        second.UnregisterTouchComponent();
        Tap();
        Assert.Equal(["A down", "A fire"], diary);
    }

    public sealed class Slide : Component, ITouchable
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
        var slide = node.Add<Slide>();
        var component = new DraggableComponent(slide) { Axis = DragAxis.XAxis };
        component.RegisterTouchComponent();
        game.Drag(middle, middle + new Vector2(40, 30), 4 / 60f);
        Assert.True(Vector3.Distance(new(40, 5, 7), node.Position) < 0.01f, $"{node.Position}");
        Assert.Equal((1, 4, 1), (slide.Begun, slide.Moved, slide.Ended));
        Assert.Throws<ArgumentException>(() => new TouchableComponent(MakeKey("A")));
    }

    [Fact]
    public void A_cancelled_touch_ends_once()
    {
        var slide = new Node("Slide").Add<Slide>();
        var component = new TouchableComponent(slide);
        component.FingerBegin(default);
        component.FingerCancel(default);
        component.FingerEnd(default);
        Assert.Equal(1, slide.Ended);
    }
}
