using System.Numerics;
using Engine;
using Engine.Canvases;
using Vorel.UI;
using Vorel.UI.Configurations;
using Vorel.UI.Extensions;
using Vorel.UI.Layouts;
using Vorel.UI.Navigation;
using Vorel.UI.Transitions;

namespace Velmora.Tests.Framework.Ui;

public class ToolkitTests
{
    sealed class System(string id, List<string> log) : IInputSystemController
    {
        public string Id => id;
        public void DisableInputSystem() => log.Add("-" + id);
        public void EnableInputSystem() => log.Add("+" + id);
    }

    [Fact]
    public void The_latest_screens_taps_are_awake_and_the_one_below_returns()
    {
        using var game = Headless.Start();
        List<string> log = [];
        System d = new("D", log), a = new("A", log), b = new("B", log);
        InputSystemHandler.RegisterDefaultSystem(d);
        InputSystemHandler.RegisterSystem(a, true);
        InputSystemHandler.RegisterSystem(b, true);
        InputSystemHandler.ActivateSystem("B");
        InputSystemHandler.DeregisterSystem(b);
        InputSystemHandler.DeregisterSystem(a);
        Assert.Equal("+D -D +A -A +B -B +A -A +D", string.Join(' ', log));

        log.Clear();
        InputSystemHandler.RegisterSystem(a, true);
        InputSystemHandler.RegisterSystem(b, true);
        InputSystemHandler.DeregisterSystem(a);                      // below the top: its name waits there
        InputSystemHandler.DeactivateCurrentSystem();
        Assert.Equal("-D +A -A +B -B +D", string.Join(' ', log));
        Assert.Equal("D", InputSystemHandler.CurrentSystemId);
        InputSystemHandler.RegisterSystem(new System("D", log), true);
        Assert.Single(game.Errors);
    }

    [Fact]
    public void Links_lead_to_the_nearest_neighbour_within_a_quarter_turn()
    {
        using var world = new ToolkitWorld();
        var row = ToolkitWorld.Box(world.Root, 512, 384);
        Choice left = world.Control<VUIButton>(0, 0, parent: row), middle = world.Control<VUIButton>(150, 0, parent: row),
            right = world.Control<VUIButton>(300, 0, parent: row);
        Choice above = world.Control<VUIButton>(390, 100, parent: row), off = world.Control<VUIButton>(150, -100, parent: row);
        off.Links.IsNone = true;
        var group = row.Add<NavigationGroup>();
        group.UpdateNavigationLinks();
        Assert.Equal((left, right, null, null), (middle.Links.Left, middle.Links.Right, middle.Links.Up, middle.Links.Down));
        Assert.Equal(above, right.Links.Up);
        Assert.Null(left.Links.Left);
        Assert.True(off.Links.IsNone);
        Assert.Equal(left, middle.FindNearestSelectable([null, middle, off, left, right]));
    }

    [Theory]
    [InlineData("一二三四五，六", 5, "一二三四\n五，六")]
    [InlineData("，一二三", 5, "，一二三")]
    [InlineData("一\n，二", 5, "一\n，二")]
    [InlineData("一二三四五，。！六", 5, "一二三四\n五，。！六")]
    [InlineData("，，，，，，，，，，，，", 5, "，，，，，，，，，，，，")]
    public void No_comma_begins_a_line_unless_nothing_can_go_along(string text, int letters, string expected)
    {
        using var world = new ToolkitWorld();
        var words = ToolkitWorld.Box(world.Root, 500, 300, 400, 400).Add<VUIText>();
        words.Size = 20;
        words.Text = new('一', letters);
        words.Node.Rect!.SetSize(0, Layout.WishOf(words.Node, 0) + 3);          // whatever font this machine has for them
        words.Text = text;
        TextLineBreakFormatter.FormatText(words);
        Assert.Equal(expected, words.Text);
    }

    [Fact]
    public void A_bent_text_is_as_wide_as_its_part_of_the_circle()
    {
        using var world = new ToolkitWorld();
        var text = ToolkitWorld.Box(world.Root, 500, 300).Add<VUICurvedText>();
        text.wrapAngle = 180;
        world.Game.Frame();
        Assert.Equal(157.07964f, text.Node.Rect!.Size.X, 3);
    }

    [Fact]
    public void Lines_of_a_content_are_texts_and_pictures_from_pools()
    {
        using var world = new ToolkitWorld();
        var node = ToolkitWorld.Box(world.Root, 500, 300);
        node.Add<Row>().IsVertical = true;
        var content = node.Add<VUITextContent>();
        (content._textPool, content._imagePool) = (world.Root.Add<VUITextPool>(), world.Root.Add<VUIImagePool>());
        int completed = 0;
        content.LayoutCompleted += () => completed++;
        content.Value = "one\n\n<IMG src='nowhere/at.png'/> lost\n<img src=\"../up\" />\ntwo";
        string[] Texts() => [.. node.All<VUIText>().Select(text => text.Value)];
        Assert.Equal(["one", "", "two"], Texts());
        var first = node.Children[0];
        content.Value = "three";
        Assert.Equal(["three"], Texts());
        content.Value = "";
        Assert.Empty(Texts());
        world.Game.Frame(2);
        Assert.True(completed > 0 && first.Exists);
    }

    [Fact]
    public void A_split_row_takes_its_height_from_its_picture()
    {
        using var world = new ToolkitWorld();
        var node = ToolkitWorld.Box(world.Root, 500, 300, 1000);
        node.Active = false;
        Node left = ToolkitWorld.Box(node, 0, 0), right = ToolkitWorld.Box(node, 0, 0);
        var wish = node.Add<VUILayoutElement>();
        var split = node.Add<SplitLayoutGroup>();
        (split._parentRectTransform, split._leftTransform, split._rightTransform) = (node, left, right);
        split._leftChildren = [left];
        split._rightChildren = [right];
        split.Spacing = 20;
        split._defaultInverseRatio = 0.5f;
        node.Active = true;
        Layout.Rebuild(node);
        Assert.Equal((new(735, 367.5f), new(245, 367.5f)), (left.Rect!.Size, right.Rect!.Size));
        Assert.Equal(367.5f, wish.Height);
        // nothing to divide by
        split._rightChildren = [];
        left.Active = false;
        Layout.Rebuild(node);
        Assert.True(float.IsFinite(split._widthRatio));
    }

    [Fact]
    public void Grid_cells_fill_their_columns()
    {
        using var world = new ToolkitWorld();
        var node = ToolkitWorld.Box(world.Root, 500, 300);
        node.Active = false;
        var grid = node.Add<Grid>();
        grid.Columns = 4;
        grid.Cell = new(150);
        grid.Spacing = new(10);
        node.Add<GridLayoutGroupScaler>()._parentRectTransform = ToolkitWorld.Box(world.Root, 0, 0, 800);
        node.Active = true;
        node.Rect!.SetSize(0, 790);
        Assert.Equal((new(180), new(12)), (grid.Cell, grid.Spacing));
    }

    [Fact]
    public void A_finished_layout_stays_as_it_is()
    {
        using var world = new ToolkitWorld();
        var node = ToolkitWorld.Box(world.Root, 500, 300);
        var wish = node.Add<VUILayoutElement>();
        wish.Height = 70;
        node.Add<Fit>().Height = true;
        node.Add<LayoutFinalizer>();
        world.Game.Frame(2);
        Assert.Equal(70, node.Rect!.Size.Y);
        wish.Height = 200;
        world.Game.Frame(2);
        Assert.Equal(70, node.Rect.Size.Y);
    }

    [Fact]
    public void An_element_hides_by_its_transition_and_a_pulse_ends_where_it_began()
    {
        using var world = new ToolkitWorld();
        var node = ToolkitWorld.Box(world.Root, 10, 20);
        node.Active = false;
        var element = node.Add<UIElementBehaviour>();
        var move = DataAsset.Make<MoveTransitionAsset>();
        move._isRelative = true;
        move._target = new(0, -100, 0);
        move._duration = 0.2f;
        var pulse = DataAsset.Make<PulseTransitionAsset>();
        pulse._target = new(2);
        pulse._pulseCount = 2;
        pulse._pulseInterval = 0.5f;
        pulse._duration = 0.2f;
        (element._hideTransition, element._showTransition) = (move, pulse);
        List<string> heard = [];
        element.Hidden += _ => heard.Add("hidden");
        element.Shown += _ => heard.Add("shown");
        node.Active = true;
        element.Hide();
        world.Game.Seconds(0.3f);
        Assert.True(node.Active);
        Assert.Equal(new(10, -80), node.Rect!.AnchoredPosition);
        Assert.Equal(["shown", "hidden"], heard);
        element.Show();
        world.Game.Seconds(1.6f);
        Assert.Equal(3, heard.Count);
        world.Game.Seconds(0.4f);
        Assert.Equal(["shown", "hidden", "hidden", "shown"], heard);
        Assert.Equal(Vector3.One, node.LocalScale);
    }

    [Fact]
    public void The_server_leads_buttons_elsewhere()
    {
        using var game = Headless.Start();
        var configuration = DataAsset.Make<VorelUIConfiguration>();
        configuration.LoadFromJsonString("""{"ButtonEffects": {"Play": {"FlowAction": "RIDE", "UseAgeGate": false}, "Odd": 3}}""");
        bool gate = true;
        configuration.ButtonEffectsSettings["Play"].UseAgeGate(ref gate);
        Assert.Equal(("RIDE", false, ""),
            (configuration.ButtonEffectsSettings["Play"].FlowAction, gate, configuration.ButtonEffectsSettings["Odd"].FlowAction));
        configuration.LoadFromJsonString("""{"Other": 1}""");
        Assert.Equal(2, configuration.ButtonEffectsSettings.Count);
        configuration.LoadFromJsonString("""{"ButtonEffects": 1}""");
        Assert.Empty(configuration.ButtonEffectsSettings);
    }
}
