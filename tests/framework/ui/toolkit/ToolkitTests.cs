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
    public void The_latest_input_system_is_active_until_it_is_removed()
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
        InputSystemHandler.DeregisterSystem(a);                      // not on top, so its name stays on the stack
        InputSystemHandler.DeactivateCurrentSystem();
        Assert.Equal("-D +A -A +B -B +D", string.Join(' ', log));
        Assert.Equal("D", InputSystemHandler.CurrentSystemId);
        InputSystemHandler.RegisterSystem(new System("D", log), true);
        Assert.Single(game.Errors);
    }

    [Fact]
    public void The_focus_moves_to_the_nearest_neighbor_within_90_degrees()
    {
        using var fixture = new ToolkitFixture();
        var row = ToolkitFixture.Box(fixture.Root, 512, 384);
        Control left = fixture.Control<VUIButton>(0, 0, parent: row), middle = fixture.Control<VUIButton>(150, 0, parent: row),
            right = fixture.Control<VUIButton>(300, 0, parent: row);
        Control above = fixture.Control<VUIButton>(390, 100, parent: row), off = fixture.Control<VUIButton>(150, -100, parent: row);
        off.Neighbors.IsNone = true;
        var group = row.Add<NavigationGroup>();
        group.UpdateNavigationLinks();
        Assert.Equal((left, right, null, null), (middle.Neighbors.Left, middle.Neighbors.Right, middle.Neighbors.Up, middle.Neighbors.Down));
        Assert.Equal(above, right.Neighbors.Up);
        Assert.Null(left.Neighbors.Left);
        Assert.True(off.Neighbors.IsNone);
        Assert.Equal(left, middle.FindNearestSelectable([null, middle, off, left, right]));
    }

    [Theory]
    [InlineData("一二三四五，六", 5, "一二三四\n五，六")]
    [InlineData("，一二三", 5, "，一二三")]
    [InlineData("一\n，二", 5, "一\n，二")]
    [InlineData("一二三四五，。！六", 5, "一二三四\n五，。！六")]
    [InlineData("，，，，，，，，，，，，", 5, "，，，，，，，，，，，，")]
    public void No_line_starts_with_a_comma_if_it_can_be_avoided(string text, int letters, string expected)
    {
        using var fixture = new ToolkitFixture();
        var label = ToolkitFixture.Box(fixture.Root, 500, 300, 400, 400).Add<VUIText>();
        label.FontSize = 20;
        label.Text = new('一', letters);
        label.Node.Rect!.SetSize(0, Layout.GetPreferredSize(label.Node, 0) + 3);  // whatever fallback font this machine has
        label.Text = text;
        TextLineBreakFormatter.FormatText(label);
        Assert.Equal(expected, label.Text);
    }

    [Fact]
    public void Curved_text_is_as_wide_as_its_arc()
    {
        using var fixture = new ToolkitFixture();
        var text = ToolkitFixture.Box(fixture.Root, 500, 300).Add<VUICurvedText>();
        text.wrapAngle = 180;
        fixture.Game.Frame();
        Assert.Equal(157.07964f, text.Node.Rect!.Size.X, 3);
    }

    [Fact]
    public void Text_content_is_built_from_pooled_texts_and_images()
    {
        using var fixture = new ToolkitFixture();
        var node = ToolkitFixture.Box(fixture.Root, 500, 300);
        node.Add<StackLayout>().IsVertical = true;
        var content = node.Add<VUITextContent>();
        (content._textPool, content._imagePool) = (fixture.Root.Add<VUITextPool>(), fixture.Root.Add<VUIImagePool>());
        int completed = 0;
        content.LayoutCompleted += () => completed++;
        content.Value = "one\n\n<IMG src='nowhere/at.png'/> lost\n<img src=\"../up\" />\ntwo";
        string[] Texts() => [.. node.FindAll<VUIText>().Select(text => text.Value)];
        Assert.Equal(["one", "", "two"], Texts());
        var first = node.Children[0];
        content.Value = "three";
        Assert.Equal(["three"], Texts());
        content.Value = "";
        Assert.Empty(Texts());
        fixture.Game.Frame(2);
        Assert.True(completed > 0 && first.Exists);
    }

    [Fact]
    public void A_split_row_takes_its_height_from_its_image()
    {
        using var fixture = new ToolkitFixture();
        var node = ToolkitFixture.Box(fixture.Root, 500, 300, 1000);
        node.Active = false;
        Node left = ToolkitFixture.Box(node, 0, 0), right = ToolkitFixture.Box(node, 0, 0);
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
        // there is nothing to divide by
        split._rightChildren = [];
        left.Active = false;
        Layout.Rebuild(node);
        Assert.True(float.IsFinite(split._widthRatio));
    }

    [Fact]
    public void Grid_cells_fill_their_columns()
    {
        using var fixture = new ToolkitFixture();
        var node = ToolkitFixture.Box(fixture.Root, 500, 300);
        node.Active = false;
        var grid = node.Add<Grid>();
        grid.Columns = 4;
        grid.CellSize = new(150);
        grid.Spacing = new(10);
        node.Add<GridLayoutGroupScaler>()._parentRectTransform = ToolkitFixture.Box(fixture.Root, 0, 0, 800);
        node.Active = true;
        node.Rect!.SetSize(0, 790);
        Assert.Equal((new(180), new(12)), (grid.CellSize, grid.Spacing));
    }

    [Fact]
    public void A_finalized_layout_does_not_change()
    {
        using var fixture = new ToolkitFixture();
        var node = ToolkitFixture.Box(fixture.Root, 500, 300);
        var wish = node.Add<VUILayoutElement>();
        wish.Height = 70;
        node.Add<AutoSize>().Height = true;
        node.Add<LayoutFinalizer>();
        fixture.Game.Frame(2);
        Assert.Equal(70, node.Rect!.Size.Y);
        wish.Height = 200;
        fixture.Game.Frame(2);
        Assert.Equal(70, node.Rect.Size.Y);
    }

    [Fact]
    public void An_element_hides_by_its_transition_and_a_pulse_ends_where_it_began()
    {
        using var fixture = new ToolkitFixture();
        var node = ToolkitFixture.Box(fixture.Root, 10, 20);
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
        fixture.Game.Seconds(0.3f);
        Assert.True(node.Active);
        Assert.Equal(new(10, -80), node.Rect!.AnchorOffset);
        Assert.Equal(["shown", "hidden"], heard);
        element.Show();
        fixture.Game.Seconds(1.6f);
        Assert.Equal(3, heard.Count);
        fixture.Game.Seconds(0.4f);
        Assert.Equal(["shown", "hidden", "hidden", "shown"], heard);
        Assert.Equal(Vector3.One, node.LocalScale);
    }

    [Fact]
    public void The_server_can_redirect_buttons()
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
