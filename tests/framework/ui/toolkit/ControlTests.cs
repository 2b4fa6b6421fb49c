using Engine;
using Engine.Canvases;
using Vorel.UI;
using Vorel.UI.ButtonEffects;

namespace Velmora.Tests.Framework.Ui;

public class ControlTests
{
    static List<string> RecordEvents(IVUIButton button)
    {
        List<string> events = [];
        button.Pressed += _ => events.Add("pressed");
        button.Released += _ => events.Add("released");
        return events;
    }

    [Fact]
    public void A_tap_releases_once_and_a_drag_only_if_it_is_still_a_click()
    {
        using var fixture = new ToolkitFixture();
        var button = fixture.CreateControl<VUIButton>(500, 300);
        var events = RecordEvents(button);
        fixture.Game.Frame(2);
        fixture.Game.Tap(500, 300);
        Assert.Equal(["pressed", "released"], events);
        Assert.Null(fixture.Dispatcher.Focused);
        events.Clear();
        fixture.Game.Drag(new(500, 300), new(500, 500), 0.1f);
        Assert.Equal(["pressed"], events);
        events.Clear();
        button.Interactable = false;
        fixture.Game.Tap(500, 300);
        Assert.Empty(events);
    }

    [Fact]
    public void A_drag_onto_a_button_opens_no_advertisement()
    {
        using var fixture = new ToolkitFixture();
        var button = fixture.CreateControl<VUIButtonAds>(500, 300);
        var events = RecordEvents(button);
        int clicks = 0;
        button.Clicked.Add(() => clicks++);
        fixture.Game.Frame(2);
        fixture.Game.Tap(500, 300);
        Assert.Equal((2, 1), (events.Count, clicks));
        fixture.Game.Drag(new(100, 100), new(500, 300), 0.2f);
        Assert.Equal((2, 1), (events.Count, clicks));
    }

    [Fact]
    public void A_button_changes_only_the_colors_that_its_mask_allows()
    {
        using var fixture = new ToolkitFixture();
        var style = DataAsset.Make<VUIStyleResource>();
        style.ButtonColors = new() { Normal = new(1, 0, 0), FadeDuration = 0 };
        var button = fixture.CreateControl<VUIButton>(500, 300);
        var styler = button.Node.Add<ButtonStyler>();
        styler.Reset();
        styler.Style = style;
        Assert.Equal(new(1, 1, 1), button.StateGraphic!.Tint);
        var other = fixture.CreateControl<VUIButton>(700, 300);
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
        var node = ToolkitFixture.CreateBox(fixture.Root, 500, 300);
        node.Active = false;
        var toggle = node.Add<VUIToggleSwitch>();
        toggle._offPositionAnchor = ToolkitFixture.CreateBox(node, 0, 0);
        toggle._onPositionAnchor = ToolkitFixture.CreateBox(node, 100, 0);
        toggle._stateIndicator = ToolkitFixture.CreateBox(node, 50, 0);
        toggle._animationDuration = 0.5f;
        node.Active = true;
        float GetOffset() => toggle._stateIndicator!.Position.X - toggle._offPositionAnchor!.Position.X;
        Assert.Equal(0, GetOffset(), 3);
        toggle.IsOn = true;
        Assert.Equal(100, GetOffset(), 3);
        fixture.Game.Frame(2);
        toggle.IsOn = false;                                         // the first change after the switch was set early is not animated either
        Assert.Equal(0, GetOffset(), 3);
        toggle.IsOn = true;
        Assert.Equal(0, GetOffset(), 3);
        fixture.Game.Seconds(0.6f);
        Assert.Equal(100, GetOffset(), 3);
        toggle.IsOn = false;
        fixture.Game.Seconds(0.3f);
        Assert.InRange(GetOffset(), 5, 95);
        fixture.Game.Seconds(0.4f);
        Assert.Equal(0, GetOffset(), 3);
    }

    [Fact]
    public void A_group_reports_each_change_once()
    {
        using var fixture = new ToolkitFixture();
        var group = fixture.Root.Add<VUIToggleGroup>();
        Toggle a = fixture.CreateControl<VUIToggle>(100, 100), b = fixture.CreateControl<VUIToggle>(300, 100);
        foreach (var toggle in (Toggle[])[a, b, a]) group.AddToggle(toggle);
        group.AllowsNone = true;
        List<Toggle?> reportedToggles = [];
        group.ActiveToggleChanged += reportedToggles.Add;
        a.IsOn = true;
        b.IsOn = true;
        b.IsOn = false;
        Assert.Equal(2, group._toggles.Count);
        Assert.Null(reportedToggles[^1]);
        Assert.Equal([a, b], reportedToggles.Where(it => it != null).Distinct());
    }

    [Fact]
    public void A_section_opens_closes_and_hides_its_contents()
    {
        using var fixture = new ToolkitFixture();
        var node = ToolkitFixture.CreateBox(fixture.Root, 300, 300);
        var content = ToolkitFixture.CreateBox(node, 0, 0);
        var section = node.Add<VUIExpandableLayoutElement>();
        section._toggleObjects = [content, null];
        section.Open();
        Assert.True(content.Active);
        fixture.Game.Seconds(0.1f);
        Assert.InRange(section.Height, 1, 299);
        fixture.Game.Seconds(0.3f);
        Assert.True(section.IsOpen());
        section.Close();
        fixture.Game.Seconds(0.4f);
        Assert.True(section.IsClosed());
        Assert.False(content.Active);
    }

    [Theory]
    [InlineData(3, 0, -1, 2)]
    [InlineData(3, 2, 1, 0)]
    [InlineData(0, 0, 1, 0)]
    public void Sprites_are_swapped_in_a_loop(int count, int from, int step, int expected)
    {
        using var game = Headless.Start();
        var swapper = new Node().Add<SpriteSwapper>();
        swapper._sprites = new Sprite?[count];
        swapper._index = from;
        if (step > 0) swapper.Next();
        else swapper.Previous();
        Assert.Equal(expected, swapper._index);
    }

    [Fact]
    public void Effects_follow_their_button()
    {
        using var fixture = new ToolkitFixture();
        var button = fixture.CreateControl<VUIButton>(500, 300);
        button.Node.LocalScale = new(2);
        var copy = EngineObject.Copy(button.Node, fixture.Root);
        var scaleEffect = copy.Add<ScaleButtonEffect>();
        Assert.Equal(2, scaleEffect._initialScale.X);
        scaleEffect._downScale = scaleEffect._initialScale * 0.9f;
        scaleEffect.OnButtonPressed(button);
        Assert.Equal(1.8f, copy.LocalScale.X, 4);
        scaleEffect.OnButtonDeselected(button);
        Assert.Equal(2, copy.LocalScale.X);

        var image = (VUIImage)button.StateGraphic!;
        var before = image.Sprite;
        var node = new Node("Effect") { Active = false };
        var imageEffect = node.Add<Vorel.Legal.UI.PressedImageButtonEffect>();
        (imageEffect._image, imageEffect._pressedImage) = (image, new(1, 1));
        node.Active = true;
        imageEffect.OnButtonPressed(button);
        Assert.Same(imageEffect._pressedImage, image.Sprite!.Texture);
        imageEffect.OnButtonReleased(button);
        Assert.Same(before, image.Sprite);
    }

    /// The pixels of such a screen are small, and it may not report its DPI.
    [Fact]
    public void The_drag_threshold_is_scaled_on_high_DPI_screens()
    {
        using var game = Headless.Start(it => (it.Width, it.Height) = (2880, 1920));
        var canvas = new Node("Sheet", rect: true).Add<Canvas>();
        canvas.Camera = new Node("Camera").Add<Camera>();
        var eventSystem = new Node("Taps").Add<VUIEventSystem>();
        eventSystem.SetPhysicalDragThreshold(canvas, 0.5f);
        Assert.InRange(eventSystem.DragThreshold, 60, 200);
    }
}
