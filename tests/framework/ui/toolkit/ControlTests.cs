using Engine;
using Engine.Canvases;
using Vorel.UI;
using Vorel.UI.ButtonEffects;

namespace Velmora.Tests.Framework.Ui;

public class ControlTests
{
    static List<string> Listen(IVUIButton button)
    {
        List<string> heard = [];
        button.Pressed += _ => heard.Add("pressed");
        button.Released += _ => heard.Add("released");
        return heard;
    }

    [Fact]
    public void A_tap_releases_once_and_a_drag_only_if_it_is_still_a_click()
    {
        using var fixture = new ToolkitFixture();
        var button = fixture.Control<VUIButton>(500, 300);
        var heard = Listen(button);
        fixture.Game.Frame(2);
        fixture.Game.Tap(500, 300);
        Assert.Equal(["pressed", "released"], heard);
        Assert.Null(fixture.Dispatcher.Focused);
        heard.Clear();
        fixture.Game.Drag(new(500, 300), new(500, 500), 0.1f);
        Assert.Equal(["pressed"], heard);
        heard.Clear();
        button.Interactable = false;
        fixture.Game.Tap(500, 300);
        Assert.Empty(heard);
    }

    [Fact]
    public void A_drag_onto_a_button_opens_no_advertisement()
    {
        using var fixture = new ToolkitFixture();
        var button = fixture.Control<VUIButtonAds>(500, 300);
        var heard = Listen(button);
        int clicks = 0;
        button.Clicked.Add(() => clicks++);
        fixture.Game.Frame(2);
        fixture.Game.Tap(500, 300);
        Assert.Equal((2, 1), (heard.Count, clicks));
        fixture.Game.Drag(new(100, 100), new(500, 300), 0.2f);
        Assert.Equal((2, 1), (heard.Count, clicks));
    }

    [Fact]
    public void A_button_changes_only_the_colors_that_its_mask_allows()
    {
        using var fixture = new ToolkitFixture();
        var style = DataAsset.Make<VUIStyleResource>();
        style.ButtonColors = new() { Normal = new(1, 0, 0), FadeDuration = 0 };
        var button = fixture.Control<VUIButton>(500, 300);
        var styler = button.Node.Add<ButtonStyler>();
        styler.Reset();
        styler.Style = style;
        Assert.Equal(new(1, 1, 1), button.StateGraphic!.Tint);
        var other = fixture.Control<VUIButton>(700, 300);
        other.DefaultStyleMask = VUIStyleMask.Background;
        styler._button = other;
        styler.Style = style;
        Assert.Equal(new(1, 0, 0), other.StateGraphic!.Tint);
    }

    [Fact]
    public void The_first_of_two_masks_for_one_platform_wins()
    {
        using var game = Headless.Start();
        PlatformStyleMaskDictionary masks = new();
        masks.Fill((11, VUIStyleMask.Text), (11, VUIStyleMask.Background), (13, VUIStyleMask.SoundEffects), (11, VUIStyleMask.Default));
        Assert.Equal(VUIStyleMask.Text, masks[11]);
        Assert.Equal(VUIStyleMask.Background, masks[12]);
        Assert.Equal([11, 12, 13, 14], masks.Keys.Order());
    }

    [Fact]
    public void A_switch_slides_and_jumps_when_set_before_its_first_frame()
    {
        using var fixture = new ToolkitFixture();
        var node = ToolkitFixture.Box(fixture.Root, 500, 300);
        node.Active = false;
        var it = node.Add<VUIToggleSwitch>();
        it._offPositionAnchor = ToolkitFixture.Box(node, 0, 0);
        it._onPositionAnchor = ToolkitFixture.Box(node, 100, 0);
        it._stateIndicator = ToolkitFixture.Box(node, 50, 0);
        it._animationDuration = 0.5f;
        node.Active = true;
        float Place() => it._stateIndicator!.Position.X - it._offPositionAnchor!.Position.X;
        Assert.Equal(0, Place(), 3);
        it.IsOn = true;
        Assert.Equal(100, Place(), 3);
        fixture.Game.Frame(2);
        it.IsOn = false;                                             // the first change after the switch was set early is not animated either
        Assert.Equal(0, Place(), 3);
        it.IsOn = true;
        Assert.Equal(0, Place(), 3);
        fixture.Game.Seconds(0.6f);
        Assert.Equal(100, Place(), 3);
        it.IsOn = false;
        fixture.Game.Seconds(0.3f);
        Assert.InRange(Place(), 5, 95);
        fixture.Game.Seconds(0.4f);
        Assert.Equal(0, Place(), 3);
    }

    [Fact]
    public void A_group_reports_each_change_once()
    {
        using var fixture = new ToolkitFixture();
        var group = fixture.Root.Add<VUIToggleGroup>();
        Toggle a = fixture.Control<VUIToggle>(100, 100), b = fixture.Control<VUIToggle>(300, 100);
        foreach (var toggle in (Toggle[])[a, b, a]) group.AddToggle(toggle);
        group.AllowsNone = true;
        List<Toggle?> heard = [];
        group.ActiveToggleChanged += heard.Add;
        a.IsOn = true;
        b.IsOn = true;
        b.IsOn = false;
        Assert.Equal(2, group._toggles.Count);
        Assert.Null(heard[^1]);
        Assert.Equal([a, b], heard.Where(it => it != null).Distinct());
    }

    [Fact]
    public void A_section_opens_closes_and_hides_its_contents()
    {
        using var fixture = new ToolkitFixture();
        var node = ToolkitFixture.Box(fixture.Root, 300, 300);
        var inside = ToolkitFixture.Box(node, 0, 0);
        var section = node.Add<VUIExpandableLayoutElement>();
        section._toggleObjects = [inside, null];
        section.Open();
        Assert.True(inside.Active);
        fixture.Game.Seconds(0.1f);
        Assert.InRange(section.Height, 1, 299);
        fixture.Game.Seconds(0.3f);
        Assert.True(section.IsOpen());
        section.Close();
        fixture.Game.Seconds(0.4f);
        Assert.True(section.IsClosed());
        Assert.False(inside.Active);
    }

    [Theory]
    [InlineData(3, 0, -1, 2)]
    [InlineData(3, 2, 1, 0)]
    [InlineData(0, 0, 1, 0)]
    public void Sprites_are_swapped_in_a_loop(int count, int from, int step, int expected)
    {
        using var game = Headless.Start();
        var it = new Node().Add<SpriteSwapper>();
        it._sprites = new Sprite?[count];
        it._index = from;
        if (step > 0) it.Next();
        else it.Previous();
        Assert.Equal(expected, it._index);
    }

    [Fact]
    public void Effects_follow_their_button()
    {
        using var fixture = new ToolkitFixture();
        var button = fixture.Control<VUIButton>(500, 300);
        button.Node.LocalScale = new(2);
        var scale = EngineObject.Copy(button.Node, fixture.Root);
        var made = scale.Add<ScaleButtonEffect>();
        Assert.Equal(2, made._initialScale.X);
        made._downScale = made._initialScale * 0.9f;
        made.OnButtonPressed(button);
        Assert.Equal(1.8f, scale.LocalScale.X, 4);
        made.OnButtonDeselected(button);
        Assert.Equal(2, scale.LocalScale.X);

        var picture = (VUIImage)button.StateGraphic!;
        var before = picture.Sprite;
        var home = new Node("Effect") { Active = false };
        var swap = home.Add<Vorel.Legal.UI.PressedImageButtonEffect>();
        (swap._image, swap._pressedImage) = (picture, new(1, 1));
        home.Active = true;
        swap.OnButtonPressed(button);
        Assert.Same(swap._pressedImage, picture.Sprite!.Texture);
        swap.OnButtonReleased(button);
        Assert.Same(before, picture.Sprite);
    }

    /// The pixels of such a screen are small, and it may not report its DPI.
    [Fact]
    public void The_drag_threshold_is_scaled_on_high_DPI_screens()
    {
        using var game = Headless.Start(it => (it.Width, it.Height) = (2880, 1920));
        var canvas = new Node("Sheet", rect: true).Add<Canvas>();
        canvas.Camera = new Node("Camera").Add<Camera>();
        var taps = new Node("Taps").Add<VUIEventSystem>();
        taps.SetPhysicalDragThreshold(canvas, 0.5f);
        Assert.InRange(taps.DragThreshold, 60, 200);
    }
}
