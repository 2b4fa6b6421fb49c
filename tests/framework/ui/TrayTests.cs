using System.Numerics;
using Engine;
using Vorel.UI.Scrollers;
using Vorel.UI.Scrollers.Draggable;

namespace Velmora.Tests.Framework.Ui;

public class TrayTests
{
    const int ItemCount = 24;

    static (ScrollItemController tray, ScrollData list) CreateTray()
    {
        var list = new Node("List").Add<ScrollData>();
        for (int i = 0; i < ItemCount; i++)
        {
            var item = new Node($"{i:00}", list.Node).Add<ScrollDataItem>();
            item.ToBeDisplayed = new Node("Picture", item.Node);
            item.ItemID = $"Thing{i}";
            item.ToBeDisplayed.Add<BoxCollider>().Size = new(100, 100, 1);
        }
        var node = new Node("Tray") { Active = false };
        var tray = node.Add<ScrollItemController>();
        tray.BeginClippingPoint = new("Begin", node) { LocalPosition = new(-200, 0, 0) };
        tray.EndClippingPoint = new("End", node) { LocalPosition = new(200, 0, 0) };
        tray.NbItemContainer = 6;
        tray._fixedColliderSize = new(90, 90);
        tray._fixedPadding = 10;
        tray._scrollBehaviourType = ScrollItemBehaviour.Momentum;
        node.Active = true;
        tray.ScrollData = list;
        return (tray, list);
    }

    /// Six slots serve many items: whatever leaves on one side reappears on the other. On a slow machine, one frame scrolls past several items.
    [Theory]
    [InlineData(2000), InlineData(18_000)]
    public void A_tray_scrolls_to_any_item_and_back(float speed)
    {
        using var fixture = new WidgetFixture();
        var (tray, list) = CreateTray();
        fixture.Game.Frame(2);
        foreach (int index in (int[])[5, 0, 12, 3])
        {
            tray.ScrollTo(speed, index, true, false);
            fixture.Game.Until(() => !tray.IsScrolling, 5);
            var displayedNode = list.ComponentList[index].ToBeDisplayed!;
            Assert.True(displayedNode.ActiveInTree);
            Assert.InRange(displayedNode.Position.X, -200, 200);
            Assert.Equal(6, list.ComponentList.Count(it => it.ToBeDisplayed!.ActiveInTree));
        }
    }

    [Fact]
    public void Scrolling_far_past_the_end_keeps_the_last_items_in_view()
    {
        using var fixture = new WidgetFixture();
        var (tray, list) = CreateTray();
        fixture.Game.Frame(2);
        tray.ScrollTo(100_000, ItemCount - 3, true, false);
        fixture.Game.Frame(4);
        Assert.False(tray.IsScrolling);
        Assert.InRange(list.ComponentList[^1].ToBeDisplayed!.Position.X, 100, 200);
    }

    [Fact]
    public void A_finger_that_stops_a_scrolling_tray_lets_it_snap_to_an_item()
    {
        using var fixture = new WidgetFixture();
        var (tray, _) = CreateTray();
        tray.SnapItems = true;
        tray.SnapSpeed = 1500;
        tray.IsLoopable = true;
        fixture.Game.Frame(2);
        var touchController = new Node("Surface").Add<ScrollTouchController>();
        tray.ScrollTo(1000, 5, true, false);
        fixture.Game.Frame(4);
        tray.OnTouchStart(touchController);
        tray.OnTouchEnd(touchController);
        fixture.Game.Until(() => !tray.IsScrolling, 5);
        Assert.Equal(tray.CenterPoint.Position.X, tray.ItemContainers[tray.SelectedIndex].Position.X, 0.1f);
    }

    [Fact]
    public void After_a_rebuild_a_slow_scroll_does_not_jump()
    {
        using var fixture = new WidgetFixture();
        var (tray, list) = CreateTray();
        fixture.Game.Frame(2);
        tray.ScrollTo(2000, 10, true, false);
        fixture.Game.Until(() => !tray.IsScrolling, 5);
        tray.SnapToItem(3);
        fixture.Game.Frame(2);
        var displayedNode = list.ComponentList[4].ToBeDisplayed!;
        float before = displayedNode.Position.X;
        tray.ScrollTo(60, 5, true, false);
        fixture.Game.Frame(2);
        Assert.InRange(Math.Abs(displayedNode.Position.X - before), 0, 10);
    }

    [Fact]
    public void Inserting_a_listed_item_again_moves_it()
    {
        using var fixture = new WidgetFixture();
        var (_, list) = CreateTray();
        list.InsertBefore(list.ComponentList[6], list.ComponentList[1]);
        Assert.Equal(["Thing0", "Thing6", "Thing1"], list.ComponentList.Take(3).Select(it => it.ItemID));
        Assert.Equal(ItemCount, list.ComponentList.Count);
    }

    /// It is held by finger 0, and turns around the finger that rests.
    [Theory, InlineData(0), InlineData(1)]
    public void An_object_turns_with_either_finger(int movedFinger)
    {
        using var fixture = new WidgetFixture();
        var it = WidgetFixture.Create<TransformableController>();
        fixture.Game.Frame(3);
        Vector2[] fingers = [new(512, 384), new(712, 384)];
        for (int i = 0; i < 2; i++)
        {
            Headless.Finger(i, true, fingers[i]);
            fixture.Game.Frame(3);
        }
        Headless.MoveFinger(movedFinger, fingers[1 - movedFinger] + new Vector2(0, movedFinger == 1 ? 200 : -200));
        fixture.Game.Frame(3);
        Assert.Equal(90, it.Node.LocalAngles.Z, 0.1f);
    }
}
