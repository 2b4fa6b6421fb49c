using Engine;
using Vorel.Cameras;
using Vorel.Flow;

namespace Velmora.Tests.Game;

/// What travels across the whole screen slows down before it stands.
public class SoftLandingTests
{
    const float Least = 20, Last = 6;                                       // units in one picture: at full speed, and before the halt

    static void Land(HubVisit visit, Func<float> place, Func<bool> isOver)
    {
        var steps = new List<float>();
        float at = place();
        visit.Game.Until(() =>
        {
            float now = place(), step = MathF.Abs(now - at);
            if (step > 0.01f) steps.Add(step);
            at = now;
            return isOver();
        }, 20);
        Assert.True(steps.Max() > Least, $"It never travelled: {steps.Max()}");
        Assert.InRange(steps.TakeLast(2).Max(), 0, Last);                          // the very last one may be cut short
    }

    [Fact]
    public void The_carousel_comes_gently_to_rest()
    {
        using var visit = HubVisit.AtTheDoors();
        var carousel = Node.Everywhere<CarouselScrollItemController>().Single();
        var door = carousel.ItemContainers[carousel.SelectedIndex];
        carousel.ScrollToNext();
        var coming = (LockableCarouselScrollDataItem)carousel.ScrollData!.ComponentList[carousel.CurrentScrollBehaviour!.ScrollToIndex];
        var ember = coming.m_AdjustVisuals!.m_LeftVisual!.Node;
        float place = ember.LocalPosition.X;
        Land(visit, () => door.Position.X, () => !carousel.IsScrolling);
        Assert.Equal(place, ember.LocalPosition.X, 1f);                            // nor does the price hop aside as its horse arrives
    }

    /// She hovers where the finger sets out.
    [Theory]
    [InlineData(0, 0), InlineData(-300, 1)]
    public void The_fairy_is_in_nobodys_way(int along, int turns)
    {
        using var visit = HubVisit.AtTheDoors();
        visit.Game.Seconds(2);
        var carousel = Node.Everywhere<CarouselScrollItemController>().Single();
        int before = carousel.SelectedIndex;
        var fairy = CameraManager.Instance.GUICamera!.ToScreen(Node.Everywhere<FairyGuide>().Single().Node.Position);
        visit.Game.Drag(new(fairy.X, fairy.Y), new System.Numerics.Vector2(fairy.X, fairy.Y) + WholeGame.Way(along, 0), 0.3f);
        visit.Game.Seconds(3);
        Assert.Equal((before + turns) % carousel.ItemContainers.Count, carousel.SelectedIndex);
    }

    /// A tap on it opens the horse's page, a finger that passes by does not.
    [Fact]
    public void Nor_is_a_price()
    {
        using var visit = HubVisit.AtTheDoors();
        EmberManager.Instance.SetTotalEmbers(5000);
        visit.Game.Seconds(1);
        visit.Game.Drag(WholeGame.At(-183, 116), WholeGame.At(-483, 116), 0.3f);
        visit.Game.Seconds(3);
        var carousel = Node.Everywhere<CarouselScrollItemController>().Single();
        int before = carousel.SelectedIndex;
        var price = ((LockableCarouselScrollDataItem)carousel.GetSelectedComponent()!).m_EmberPriceObject!;
        var at = CameraManager.Instance.GUICamera!.ToScreen(price.Position);
        visit.Game.Drag(new(at.X, at.Y), new System.Numerics.Vector2(at.X, at.Y) - WholeGame.Way(300, 0), 0.3f);
        visit.Game.Seconds(3);
        Assert.Equal((before + 1) % carousel.ItemContainers.Count, carousel.SelectedIndex);
        Assert.IsType<MainMenuView>(FlowManager.Instance.CurrentView);
    }

    /// Its price below it, too. A finger that rests a moment presses the button smaller.
    [Theory, InlineData(-50, -100), InlineData(50, -100), InlineData(0, 74), InlineData(-74, 0), InlineData(74, 0)]
    public void The_whole_lock_of_a_horse_opens_its_page(int aside, int up)
    {
        using var visit = HubVisit.AtTheDoors();
        visit.Game.Seconds(1);
        visit.Game.Press(Keys.Right);
        visit.Game.Seconds(3);
        var horse = (LockableCarouselScrollDataItem)Node.Everywhere<CarouselScrollItemController>().Single().GetSelectedComponent()!;
        Assert.False(horse.m_StartGameButton.Sprite!.MeshRenderer.Enabled);                   // it would look out from behind the lock
        var at = CameraManager.Instance.GUICamera!.ToScreen(horse.m_LockVisual!.Position + new System.Numerics.Vector3(aside, up, 0));
        visit.Game.Drag(new(at.X, at.Y), new(at.X, at.Y), 0.2f);
        visit.Arrive("STORE_POPUP");
        Assert.Equal(horse.CharacterId, CarouselItemManager.LastSelectedCharacter);
    }

    [Theory]
    [InlineData("GO_TO_TREETOP", "TREETOP"), InlineData("GO_TO_TROPHY_MENU", "TROPHY_MENU")]
    public void The_way_to_another_place_ends_gently(string action, string key)
    {
        using var visit = HubVisit.AtTheDoors();
        Assert.True(FlowManager.Instance.TriggerAction(action));
        Land(visit, () => CameraManager.Instance.GUICamera!.Node.Position.Y, () => HubVisit.Rests(key));
    }
}
