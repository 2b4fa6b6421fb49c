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
    sealed class FakeInputSystem(string id, List<string> log) : IInputSystemController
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
        FakeInputSystem d = new("D", log), a = new("A", log), b = new("B", log);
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
        InputSystemHandler.RegisterSystem(new FakeInputSystem("D", log), true);
        Assert.Single(game.Errors);
    }

    [Fact]
    public void The_focus_moves_to_the_nearest_neighbor_within_90_degrees()
    {
        using var fixture = new ToolkitFixture();
        var row = ToolkitFixture.CreateBox(fixture.Root, 512, 384);
        Control left = fixture.CreateControl<VUIButton>(0, 0, parent: row), middle = fixture.CreateControl<VUIButton>(150, 0, parent: row),
            right = fixture.CreateControl<VUIButton>(300, 0, parent: row);
        Control above = fixture.CreateControl<VUIButton>(390, 100, parent: row), unreachable = fixture.CreateControl<VUIButton>(150, -100, parent: row);
        unreachable.Neighbors.IsNone = true;
        var group = row.Add<NavigationGroup>();
        group.UpdateNavigationLinks();
        Assert.Equal((left, right, null, null), (middle.Neighbors.Left, middle.Neighbors.Right, middle.Neighbors.Up, middle.Neighbors.Down));
        Assert.Equal(above, right.Neighbors.Up);
        Assert.Null(left.Neighbors.Left);
        Assert.True(unreachable.Neighbors.IsNone);
        Assert.Equal(left, middle.FindNearestSelectable([null, middle, unreachable, left, right]));
    }

    [Theory]
    [InlineData("一二三四五，六", 5, "一二三四\n五，六")]
    [InlineData("，一二三", 5, "，一二三")]
    [InlineData("一\n，二", 5, "一\n，二")]
    [InlineData("一二三四五，。！六", 5, "一二三四\n五，。！六")]
    [InlineData("，，，，，，，，，，，，", 5, "，，，，，，，，，，，，")]
    public void No_line_starts_with_a_comma_if_it_can_be_avoided(string text, int charactersPerLine, string expected)
    {
        using var fixture = new ToolkitFixture();
        var label = ToolkitFixture.CreateBox(fixture.Root, 500, 300, 400, 400).Add<VUIText>();
        label.FontSize = 20;
        label.Text = new('一', charactersPerLine);
        label.Node.Rect!.SetSize(0, Layout.GetPreferredSize(label.Node, 0) + 3);  // whatever fallback font this machine has
        label.Text = text;
        TextLineBreakFormatter.FormatText(label);
        Assert.Equal(expected, label.Text);
    }

    [Fact]
    public void Curved_text_is_as_wide_as_its_arc()
    {
        using var fixture = new ToolkitFixture();
        var text = ToolkitFixture.CreateBox(fixture.Root, 500, 300).Add<VUICurvedText>();
        text.wrapAngle = 180;
        fixture.Game.Frame();
        Assert.Equal(157.07964f, text.Node.Rect!.Size.X, 3);
    }

    [Fact]
    public void Text_content_is_built_from_pooled_texts_and_images()
    {
        using var fixture = new ToolkitFixture();
        var node = ToolkitFixture.CreateBox(fixture.Root, 500, 300);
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
        var node = ToolkitFixture.CreateBox(fixture.Root, 500, 300, 1000);
        node.Active = false;
        Node left = ToolkitFixture.CreateBox(node, 0, 0), right = ToolkitFixture.CreateBox(node, 0, 0);
        var layoutElement = node.Add<VUILayoutElement>();
        var split = node.Add<SplitLayoutGroup>();
        (split._parentRectTransform, split._leftTransform, split._rightTransform) = (node, left, right);
        split._leftChildren = [left];
        split._rightChildren = [right];
        split.Spacing = 20;
        split._defaultInverseRatio = 0.5f;
        node.Active = true;
        Layout.Rebuild(node);
        Assert.Equal((new(735, 367.5f), new(245, 367.5f)), (left.Rect!.Size, right.Rect!.Size));
        Assert.Equal(367.5f, layoutElement.Height);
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
        var node = ToolkitFixture.CreateBox(fixture.Root, 500, 300);
        node.Active = false;
        var grid = node.Add<Grid>();
        grid.Columns = 4;
        grid.CellSize = new(150);
        grid.Spacing = new(10);
        node.Add<GridLayoutGroupScaler>()._parentRectTransform = ToolkitFixture.CreateBox(fixture.Root, 0, 0, 800);
        node.Active = true;
        node.Rect!.SetSize(0, 790);
        Assert.Equal((new(180), new(12)), (grid.CellSize, grid.Spacing));
    }

    [Fact]
    public void A_finalized_layout_does_not_change()
    {
        using var fixture = new ToolkitFixture();
        var node = ToolkitFixture.CreateBox(fixture.Root, 500, 300);
        var layoutElement = node.Add<VUILayoutElement>();
        layoutElement.Height = 70;
        node.Add<AutoSize>().FitsHeight = true;
        node.Add<LayoutFinalizer>();
        fixture.Game.Frame(2);
        Assert.Equal(70, node.Rect!.Size.Y);
        layoutElement.Height = 200;
        fixture.Game.Frame(2);
        Assert.Equal(70, node.Rect.Size.Y);
    }

    [Fact]
    public void An_element_hides_by_its_transition_and_a_pulse_ends_where_it_began()
    {
        using var fixture = new ToolkitFixture();
        var node = ToolkitFixture.CreateBox(fixture.Root, 10, 20);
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
        List<string> events = [];
        element.Hidden += _ => events.Add("hidden");
        element.Shown += _ => events.Add("shown");
        node.Active = true;
        element.Hide();
        fixture.Game.Seconds(0.3f);
        Assert.True(node.Active);
        Assert.Equal(new(10, -80), node.Rect!.AnchorOffset);
        Assert.Equal(["shown", "hidden"], events);
        element.Show();
        fixture.Game.Seconds(1.6f);
        Assert.Equal(3, events.Count);
        fixture.Game.Seconds(0.4f);
        Assert.Equal(["shown", "hidden", "hidden", "shown"], events);
        Assert.Equal(Vector3.One, node.LocalScale);
    }

    [Fact]
    public void The_server_can_redirect_buttons()
    {
        using var game = Headless.Start();
        var configuration = DataAsset.Make<VorelUIConfiguration>();
        configuration.LoadFromJsonString("""{"ButtonEffects": {"Play": {"FlowAction": "RIDE", "UseAgeGate": false}, "Odd": 3}}""");
        bool usesAgeGate = true;
        configuration.ButtonEffectsSettings["Play"].UseAgeGate(ref usesAgeGate);
        Assert.Equal(("RIDE", false, ""),
            (configuration.ButtonEffectsSettings["Play"].FlowAction, usesAgeGate, configuration.ButtonEffectsSettings["Odd"].FlowAction));
        configuration.LoadFromJsonString("""{"Other": 1}""");
        Assert.Equal(2, configuration.ButtonEffectsSettings.Count);
        configuration.LoadFromJsonString("""{"ButtonEffects": 1}""");
        Assert.Empty(configuration.ButtonEffectsSettings);
    }
}
